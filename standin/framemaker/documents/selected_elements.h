// Which elements an operation on the selection is about: siblings that follow each other.
#pragma once

#include <vector>

#include "standin/framemaker/documents/elements.h"

namespace framemaker {

struct SelectedElements {
    HostId parent = 0;
    std::vector<HostId> elements;
    // Around them, and around the text that is selected with them. Without holders in a book.
    Place begin{};
    Place end{};
};

// Those of the element selection or, without one, those in the selected text. A selection that
// holds no element means the one that it stands in, unless only text is asked for.
SelectedElements FindSelectedElements(Contents& contents, bool asText);

void SelectElements(Contents& contents, HostId first, HostId last);

}  // namespace framemaker
