// Where a text stands in the paragraphs of a document.
#pragma once

#include "base/text_search.h"
#include "values/value_records.h"

struct DocumentSearch {
    // A document, a flow, a paragraph or a text line. A range takes its place.
    IdValue object{};
    // Without an end the search goes on to the end of the object.
    TextRangeValue inRange{};
    // Where to begin in there. Behind it there is nothing to find.
    TextLocValue start{};
    SearchWay way;
};

// All zero when it is nowhere. Whatever its direction, the search takes the paragraphs from the
// first on; backward means the last match of a paragraph.
int32_t FindInDocument(const std::string& pattern, const DocumentSearch& search,
                       TextRangeValue* found);

// Of a range that is nowhere, nothing.
std::string TextOfRange(const TextRangeValue& place);
