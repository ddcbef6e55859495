// What has been copied: text with all that is anchored in it, or cells of a table. It is a small
// document of its own, so that it outlives the one that it came from.
#pragma once

#include <memory>

#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

struct Clip {
    Object file{0};
    Contents contents{file};
    TextObject* text = nullptr;
    // Cells are a table. They can go between those of another one when they were whole rows or
    // columns.
    Table* cells = nullptr;
    bool areWholeRows = false;
    bool areWholeColumns = false;
};

// The selected text or cells of a document; null when there are none.
std::shared_ptr<const Clip> CopySelected(const Contents& contents, bool visibleOnly);

// The begin and end of the selected text; false when there is none. The elements around it only
// belong to it when they are selected as such.
bool FindSelectedText(const Contents& contents, Place& begin, Place& end);

}  // namespace framemaker
