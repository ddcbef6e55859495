// The one tree of elements that clients see. The texts of a document have trees of their own
// (elements.h): here those of cells, titles and footnotes stand in the element around their text,
// with the elements of rows and of the parts of a table, which have no text, between them.
#pragma once

#include "standin/framemaker/documents/elements.h"

namespace framemaker {

enum class Way { Forward, Back };

HostId ParentInStructure(const Contents& contents, const Element& element);
// The first one, or the last one on the way back.
HostId ChildInStructure(const Contents& contents, const Element& element, Way way);
HostId SiblingInStructure(const Contents& contents, const Element& element, Way way);

// The text of a footnote may begin with an element that only repeats the one outside. Clients see
// the two as one. Null when there is none.
Element* RepeatedInFootnote(const Contents& contents, const Element& element);

}  // namespace framemaker
