// A document or book as a text, and back. Everything comes back under its own id: text, formats,
// tables, frames, markers, elements, the components of a book.
//
// Most objects of a document look like others, so a list of property values stands in the text once
// and has a number. The last line proves that the text is whole.
#pragma once

#include <string>
#include <string_view>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

// For the file `name`. Chapters, pictures and the sources of references and imported texts are
// named as they are seen from there, so a file that is copied or moved with its folder has its own.
// Where a document's copy has none beside it, it leads to those of the old file.
std::string SavedText(const Object& file, const std::string& name = {});
// The last line, to all that stands before it.
void AppendProof(std::string& text);

// What such a text begins with: Doc or Book; 0 for any other text.
HostObjectType TypeOfSaved(std::string_view text);
// Fills a new document or book. False when the text is damaged: then a part of it may be there.
bool ReadSaved(std::string_view text, Object& file, const std::string& name = {});

}  // namespace framemaker
