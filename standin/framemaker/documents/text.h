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
#include <memory>
#include <set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/runs.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

struct Anchored;
struct Paragraph;
struct TextHolder;
struct TextObject;

// Whose a text is.
struct TextOwner {
    TextHolder* holder;
};

// Paragraphs and text lines: the objects of text locations.
struct TextHolder : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
    // All that stands in the texts goes along, however much it is.
    void ExchangeText(TextHolder& other);

    Runs runs;
    std::unique_ptr<TextOwner> owner;  // once an object stands in the text
};

// The paragraph or text line that an object stands in; it follows the text to another one.
class HolderLink {
  public:
    HolderLink(TextHolder* holder = nullptr);
    operator TextHolder*() const { return owner_ ? owner_->holder : nullptr; }
    explicit operator Paragraph*() const;  // for one that is known to be a paragraph
    TextHolder* operator->() const { return *this; }

  private:
    const TextOwner* owner_ = nullptr;
};

struct Paragraph : TextHolder {
    using TextHolder::TextHolder;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    TextObject* container = nullptr;
    Paragraph* next = nullptr;  // in the container
    Paragraph* previous = nullptr;
    uint64_t rank = 0;   // grows along the container
    std::string number;  // documents/numbering.h
};

// Objects of one container: by type, then as they follow each other in the text.
struct InTextOrder {
    using is_transparent = void;
    bool operator()(const Anchored* one, const Anchored* other) const;
    bool operator()(const Anchored* one, HostObjectType type) const;
    bool operator()(HostObjectType type, const Anchored* other) const;
};
using AnchorIndex = std::set<Anchored*, InTextOrder>;

// What can stand in a text: where its begin and its end item are, which is the same for one
// character. Null for an object that isn't anchored.
struct Anchored : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    HolderLink begin;
    HolderLink end;
    TextObject* listedIn = nullptr;  // its container, if that lists objects of this type
    AnchorIndex::iterator inIndex;
    int32_t number = 0;  // among its type there, from 1, once they are numbered
};

// Flows and table cells aren't anchored themselves.
struct TextObject : Anchored {
    using Anchored::Anchored;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    Paragraph* first = nullptr;
    Paragraph* last = nullptr;
    AnchorIndex anchors;  // footnotes, anchored frames and tables
    bool areNumbered = false;
};

// An empty paragraph that looks like its neighbour, after `previous` or first.
Paragraph& AddParagraph(Contents& contents, TextObject& container, Paragraph* previous);

// Null when the id is none of these; no error is set.
TextHolder* FindTextHolder(const Contents& contents, HostId object);
Paragraph* FindParagraph(const Contents& contents, HostId object);
TextObject* FindTextObject(const Contents& contents, HostId object);

// A place in the text. Clients name it by a location, in which a flow, text frame, cell, footnote
// or table means its first paragraph. `holder` is null, with the error word set, when there is no
// such place.
struct Place {
    TextHolder* holder;
    int32_t offset;
};
Place FindPlace(const Contents& contents, HostTextLocation location);
// The greatest offset and the one before it mean the end of whatever the location names.
constexpr bool IsEndOfObject(HostTextLocation location) {
    return location.offset >= HostConstant::OBJENDOFFSET - 1;
}
// Both ends of a range, which must stand in the same text and follow each other: 0, or the error.
int32_t FindRange(const Contents& contents, const HostTextRange& range, Place& begin, Place& end);
// Whether one place comes before or at another one, in the same text.
bool IsInOrder(Place begin, Place end);

// Puts an object into the text. Those that span text get their begin and end side by side, and what
// is inserted between them is theirs.
bool CanAnchor(const Contents& contents, HostObjectType type, HostTextLocation location);
void Anchor(Contents& contents, Anchored& object, HostTextLocation location);
// At this very place, which may be between paragraphs that are elements.
void AnchorAt(Contents& contents, Anchored& object, Place place);

// Where its anchor stands; zeros when it isn't anchored.
HostTextLocation LocationOf(const Anchored& object);
// From before its anchor or begin to after its anchor or end.
HostTextRange RangeOf(const Anchored& object);
// The text object around it; null for none.
TextObject* ContainerOf(const Anchored& object);
// The text frame that it is in, through all footnotes and tables; 0 for none.
HostId TextFrameOf(const Contents& contents, const TextObject& object);
// As clients see it: itself or, for a flow, the column that shows it.
HostId HolderAsSeen(const Contents& contents, const TextObject& container);

// The footnotes, anchored frames or tables of a text object in the order of the text; null at the
// ends.
Anchored* FirstAnchored(const TextObject& object, HostObjectType type);
Anchored* LastAnchored(const TextObject& object, HostObjectType type);
Anchored* NextAnchored(const Anchored& object);
Anchored* PreviousAnchored(const Anchored& object);
// Its number among those of its type, from 1.
int32_t NumberOf(const Anchored& object);

// ---- Flows ----

// A text frame stands in a flow. The first frame of a flow shows all of its paragraphs, since the
// host knows no layout; the others are there for more.
struct TextFlow : TextObject {
    using TextObject::TextObject;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};
struct TextFrameColumn : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};
// The text frame gets a flow of its own, or it follows another one of a flow or is its first.
TextFlow& AddFlow(Contents& contents, Object& textFrame);
void JoinFlow(Contents& contents, Object& textFrame, Object& flow, Object* previousFrame);
// Before a text frame is deleted. A flow goes with its last frame: it is added to the doomed.
void LeaveFlow(Contents& contents, Object& textFrame, std::vector<HostId>& doomed);
// The flow whose text a text frame or one of its columns shows; null for none.
TextObject* ShownText(const Contents& contents, const Object& frameOrColumn);

}  // namespace framemaker
