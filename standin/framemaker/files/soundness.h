// Proving that a document that was read from a file hangs together. Whoever changed the file can
// have left out or doubled anything, and the host follows links without looking.
#pragma once

#include <unordered_map>
#include <vector>

#include "standin/framemaker/documents/runs.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

// The links between objects: chains that lead there and back, parents that know their children.
bool IsStructureSound(const Contents& contents);

// Texts by the paragraphs and text lines that hold them.
using SavedTexts = std::unordered_map<HostId, std::vector<Run>>;

// Puts them in, in the order of the text. False when an object stands where it can't, twice or by
// halves.
bool PutTextsIn(Contents& contents, SavedTexts& texts);

}  // namespace framemaker
