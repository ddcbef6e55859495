// How text hangs together in a document.
//
// Text objects hold paragraphs, always at least one: flows, table cells, footnotes and the titles
// of tables. Paragraphs hold their text as runs (documents/runs.h); so do text lines, which have no
// paragraphs. Objects stand in the text as anchors: markers, footnotes, anchored frames and tables
// as one character, cross-references, variables, insets, inline components and elements as a begin
// and an end.
//
// All of them are linked by pointers and found by id in their document, so that every step takes
// the same time in a large document as in a small one.
//
// A table cell, for example:
//
//     TextObject& cell = contents.Make<TextObject>(ObjectType::Cell);
//     AddParagraph(contents, cell, nullptr);
//
// and a table at a place in the text:
//
//     if (!CanAnchor(contents, ObjectType::Tbl, location)) return 0;  // the error word is set
//     Table& table = contents.Make<Table>(ObjectType::Tbl);  // struct Table : TextObject
//     Anchor(contents, table, location);
//
// DeleteFrom (objects/object.h) takes all of them out of the text again, with what they hold. A
// type with parts of its own adds them:
//
//     void Table::Detach(HostId document, std::vector<HostId>& doomed) {
//         TextObject::Detach(document, doomed);
//         for (...) doomed.push_back(row);
//     }
#pragma once

#include <cstdint>
#include <set>

#include "standin/framemaker/documents/runs.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

struct Paragraph;
struct TextObject;

// Paragraphs and text lines: the objects of text locations.
struct TextHolder : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    Runs runs;
};

struct Paragraph : TextHolder {
    using TextHolder::TextHolder;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    TextObject* container = nullptr;
    Paragraph* next = nullptr;  // in the container
    Paragraph* previous = nullptr;
    uint64_t rank = 0;  // grows along the container
};

// What can stand in a text. `end` is the same as `begin` for one character, and where the end item
// stands for the others. Both are null for an object that isn't anchored.
struct Anchored : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    TextHolder* begin = nullptr;
    TextHolder* end = nullptr;
};

struct InTextOrder {
    bool operator()(const Anchored* one, const Anchored* other) const;
};

// Flows and table cells aren't anchored themselves.
struct TextObject : Anchored {
    using Anchored::Anchored;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    Paragraph* first = nullptr;
    Paragraph* last = nullptr;
    // The footnotes, anchored frames and tables in its text, by type and place.
    std::set<Anchored*, InTextOrder> anchors;
};

// An empty paragraph that looks like its neighbour, after `previous` or first.
Paragraph& AddParagraph(Contents& contents, TextObject& container, Paragraph* previous);

// Null when the id is none of these; no error is set.
TextHolder* FindTextHolder(const Contents& contents, HostId object);
Paragraph* FindParagraph(const Contents& contents, HostId object);
TextObject* FindTextObject(const Contents& contents, HostId object);

// A place in the text as clients name it, found. A flow, cell, footnote or table means the begin of
// its first paragraph. Offsets from 1342177279 on mean the end. `holder` is null, with the error
// word set, when there is no such place.
struct Place {
    TextHolder* holder;
    int32_t offset;
};
Place FindPlace(const Contents& contents, HostTextLocation location);

// Puts an object into the text. Those that span text get their begin and end side by side, and what
// is inserted between them is theirs.
bool CanAnchor(const Contents& contents, HostObjectType type, HostTextLocation location);
void Anchor(Contents& contents, Anchored& object, HostTextLocation location);

// Where it stands: the location of its anchor, or of its begin and end. Zeros when it isn't
// anchored.
HostTextLocation LocationOf(const Anchored& object);
HostTextRange RangeOf(const Anchored& object);
// The text object around it, null for none, and the text frame that this stands in, through all
// footnotes and tables, 0 for none.
TextObject* ContainerOf(const Anchored& object);
HostId TextFrameOf(const TextObject& object);
// The next or previous one of the same type in the same text object; null at the ends.
Anchored* NextAnchored(const Anchored& object);
Anchored* PreviousAnchored(const Anchored& object);

// ---- Flows ----

// A text frame stands in a flow. Its first frame shows all of the paragraphs, since the host knows
// no layout; the others are there for more.
TextObject& AddFlow(Contents& contents, Object& textFrame);
void JoinFlow(Contents& contents, Object& textFrame, Object& previousFrame);
// Before a text frame is deleted. A flow goes with its last frame: it is added to the doomed.
void LeaveFlow(Contents& contents, Object& textFrame, std::vector<HostId>& doomed);

}  // namespace framemaker
