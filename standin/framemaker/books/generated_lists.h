// Lists and indexes that a book gets from the paragraphs and markers of its files: a table of
// contents, an index. The type of a component says which.
//
// An entry has the tag of its source with the suffix of the list, such as "Heading1TOC". A flow
// named by the suffix on a reference page of the list's file can hold a format for each tag;
// otherwise entries show the number, the text and the page.
#pragma once

#include <string>
#include <vector>

#include "standin/framemaker/books/index_text.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

enum class ListSource { Paragraphs, Markers, References, Formats };

struct ListKind {
    int32_t type;  // of HostConstant: BKTOC, ...
    const char* suffix;
    ListSource source;
    bool isSorted;
    bool isIndex;
    const char* markers;  // the type of its markers, when the component names none
};
// Null for components that are ordinary files.
const ListKind* KindOfList(const Object& component);

struct ListEntry {
    std::string tag;
    std::string text;
    std::vector<ListLink> links;
};
// From the documents of a book, or from one document. `formats` is the document that may hold the
// formats of the entries.
std::vector<ListEntry> MakeList(const ListKind& kind, const Object& component,
                                const std::vector<const Contents*>& documents,
                                const Contents& formats);

// Lists that stand in the text of a document and are about that document.
void RefreshInlineComponents(Contents& contents);

// In place of the text of the main flow.
void WriteList(Contents& contents, const std::vector<ListEntry>& entries);

}  // namespace framemaker
