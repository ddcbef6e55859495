/*
 * Keeps track of where objects such as footnotes, tables and cross-references stand in a text,
 * through items in its runs that carry their ids. AnchorAt inserts the items; SetHolder then notes
 * on the object which paragraph or text line holds them, and PutInIndex lists it in its container.
 * Offsets are never stored but searched for in the runs, so they stay right when text moves. The
 * index serves first, last, next and previous, and the numbers, which are counted again on the
 * first question after an insertion.
 */
#include "standin/framemaker/documents/anchors.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace TextItemType;
// Equal begin and end mean an object of one character. The text insets share one pair of items, so
// a type leads to its items, but an item doesn't lead back to one type.
constexpr AnchorItems anchorItems[] = {
    {ObjectType::Marker, MarkerAnchor, MarkerAnchor},
    {ObjectType::Fn, FnAnchor, FnAnchor},
    {ObjectType::AFrame, FrameAnchor, FrameAnchor},
    {ObjectType::Tbl, TblAnchor, TblAnchor},
    {ObjectType::XRef, XRefBegin, XRefEnd},
    {ObjectType::Var, VarBegin, VarEnd},
    {ObjectType::Element, ElementBegin, ElementEnd},
    {ObjectType::TiFlow, TextInsetBegin, TextInsetEnd},
    {ObjectType::TiText, TextInsetBegin, TextInsetEnd},
    {ObjectType::TiTextTable, TextInsetBegin, TextInsetEnd},
    {ObjectType::TiApiClient, TextInsetBegin, TextInsetEnd},
    {ObjectType::InlineComponent, InlineComponentItem::InlineComponentBegin,
     InlineComponentItem::InlineComponentEnd},
};

// The types whose order in the text clients can follow.
bool IsIndexed(HostObjectType type) {
    return type == ObjectType::Fn || type == ObjectType::AFrame || type == ObjectType::Tbl;
}

// Needs an object that is anchored and whose type has a row. The id is part of the search, as
// other objects of the type may have the same item in these runs.
int32_t OffsetOf(const Anchored& object) {
    return object.begin->runs.Find(AnchorItemsOf(object.Type())->begin, object.id);
}

// The index holds several types one after the other, so a neighbour may already belong to the next
// type. That counts as none, just like the end.
Anchored* OfType(const AnchorIndex& index, AnchorIndex::iterator object, HostObjectType type) {
    return object != index.end() && (*object)->Type() == type ? *object : nullptr;
}

}  // namespace

const AnchorItems* AnchorItemsOf(HostObjectType type) {
    auto row = std::ranges::find(anchorItems, type, &AnchorItems::type);
    return row != std::end(anchorItems) ? row : nullptr;
}

// Looked up by end, then compared with begin. FnAnchor finds its row and matches; XRefEnd finds a
// row that begins with XRefBegin, and XRefBegin is no end at all, so both answer false.
bool IsSingleItem(uint32_t item) {
    auto row = std::ranges::find(anchorItems, item, &AnchorItems::end);
    return row != std::end(anchorItems) && row->begin == item;
}
// True for single items as well, because their end is the same as their begin. SetHolder therefore
// asks IsSingleItem first.
bool IsEndItem(uint32_t item) {
    return std::ranges::count(anchorItems, item, &AnchorItems::end) != 0;
}

// ---- Order ----

bool InTextOrder::operator()(const Anchored* one, const Anchored* other) const {
    // Type comes first, so the objects of one type lie together; then the paragraph's rank, then
    // the offset in it. The casts hold because PutInIndex takes nothing that stands outside a
    // paragraph. What is in the index must keep its order relative to the others, or lookups go
    // astray.
    if (one->Type() != other->Type()) return one->Type() < other->Type();
    if (one->begin != other->begin)
        return static_cast<Paragraph*>(one->begin)->rank <
               static_cast<Paragraph*>(other->begin)->rank;
    return one != other && OffsetOf(*one) < OffsetOf(*other);
}
// These two compare with a bare type, so lower_bound finds the first object of a type and
// upper_bound the place behind its last, without an object to compare with.
bool InTextOrder::operator()(const Anchored* one, HostObjectType type) const {
    return one->Type() < type;
}
bool InTextOrder::operator()(HostObjectType type, const Anchored* other) const {
    return type < other->Type();
}

// Needs begin to be set, so SetHolder comes first. The position is kept in inIndex, from which the
// neighbours are reached without a search.
void PutInIndex(Anchored& object) {
    TextObject* container = ContainerOf(object);
    if (!container || !IsIndexed(object.Type())) return;
    container->areNumbered = false;
    object.listedIn = container;
    object.inIndex = container->anchors.insert(&object).first;
}

Anchored* FirstAnchored(const TextObject& object, HostObjectType type) {
    return OfType(object.anchors, object.anchors.lower_bound(type), type);
}
Anchored* LastAnchored(const TextObject& object, HostObjectType type) {
    // This is one behind the last of the type. With footnotes F1, F2 and a frame A1 next in the
    // index, asking for footnotes stops at A1 and the step back gives F2. If nothing lies before
    // it there is nothing to step back to, hence the check against begin.
    auto next = object.anchors.upper_bound(type);
    return next != object.anchors.begin() ? OfType(object.anchors, std::prev(next), type) : nullptr;
}
Anchored* NextAnchored(const Anchored& object) {
    if (!object.listedIn) return nullptr;
    return OfType(object.listedIn->anchors, std::next(object.inIndex), object.Type());
}
Anchored* PreviousAnchored(const Anchored& object) {
    // There is no stepping back from the first entry, so it is caught here. NextAnchored needs no
    // such check, as OfType handles the end.
    if (!object.listedIn || object.inIndex == object.listedIn->anchors.begin()) return nullptr;
    return OfType(object.listedIn->anchors, std::prev(object.inIndex), object.Type());
}

// All are numbered at once, when somebody asks after a change.
int32_t NumberOf(const Anchored& object) {
    if (!object.listedIn) return 0;
    TextObject& container = *object.listedIn;
    HostObjectType type = 0;
    int32_t number = 0;
    // The exchange reads the flag and sets it in one go, so further questions skip the loop until
    // PutInIndex clears it.
    if (!std::exchange(container.areNumbered, true))
        for (Anchored* anchored : container.anchors) {
            // The count starts anew with each type: two footnotes followed by a frame get 1, 2 and
            // 1.
            if (std::exchange(type, anchored->Type()) != anchored->Type()) number = 0;
            anchored->number = ++number;
        }
    // Read after the loop, which may just have changed it through the index.
    return object.number;
}

// ---- Anchoring ----

std::vector<HostId> SetHolder(Contents& contents, const std::vector<Run>& runs,
                              TextHolder& holder) {
    std::vector<HostId> anchored;
    for (const Run& run : runs) {
        if (!run.item) continue;
        auto& object = *static_cast<Anchored*>(contents.Find(run.object));
        // Asked before begin is set below. For a new pair in these runs the begin item reports the
        // object, and the end item then finds begin filled, so the id is answered once.
        if (!object.begin) anchored.push_back(object.id);
        if (IsSingleItem(run.item))
            object.begin = object.end = &holder;
        else
            (IsEndItem(run.item) ? object.end : object.begin) = &holder;
    }
    return anchored;
}

bool CanAnchor(const Contents& contents, HostObjectType type, HostTextLocation location) {
    Place place = FindPlace(contents, location);
    if (!place.holder || CheckLock(contents, place, place)) return false;
    // Lines of text in a drawing hold nothing but variables.
    bool isPlain = place.holder->Type() == ObjectType::TextLine;
    // A type with a row may go anywhere but into a text line, which takes Var alone. AnchorAt uses
    // the row without a check, so callers have to ask here first.
    if (AnchorItemsOf(type) && (!isPlain || type == ObjectType::Var)) return true;
    Fail(HostErrors::BadNew);
    return false;
}

void Anchor(Contents& contents, Anchored& object, HostTextLocation location) {
    AnchorAt(contents, object, InsideElements(contents, AfterField(FindPlace(contents, location))));
}

void AnchorAt(Contents& contents, Anchored& object, Place place) {
    // Taken before anything is inserted, so both items get the look that belongs to the place
    // itself.
    PropertyBag look = LookOfNewText(contents, place);
    const AnchorItems& items = *AnchorItemsOf(object.Type());
    std::vector<Run> runs{Run::Item(items.begin, object.id, look)};
    // The pair goes in with nothing between. A cross-reference put at offset 5 has its begin item
    // at 5 and its end item at 6, and RangeOf answers 5 to 7.
    if (items.end != items.begin) runs.push_back(Run::Item(items.end, object.id, look));
    InsertRuns(contents, place, std::move(runs));
}

// All that stands between begin and end goes along.
void Anchored::Detach(HostId document, std::vector<HostId>& doomed) {
    // The element that stands for it goes, too. That of a cell is in the cell's own text.
    if (HostId element = Id(PropertyCode::Element); element && Type() != ObjectType::Cell)
        doomed.push_back(element);
    // An object that is nowhere in a text has no items to cut.
    if (!begin) return;
    HostTextRange range = RangeOf(*this);
    // The range includes both items, so they leave the text with what they enclose. Begin and end
    // may be in different paragraphs, which is why each offset goes with its own holder.
    CutText(*FindContents(document), {begin, range.begin.offset}, {end, range.end.offset}, doomed);
}

HostTextLocation LocationOf(const Anchored& object) {
    if (!object.begin) return {};
    return {object.begin->id, OffsetOf(object)};
}

HostTextRange RangeOf(const Anchored& object) {
    if (!object.begin) return {};
    uint32_t endItem = AnchorItemsOf(object.Type())->end;
    // One is added to get behind the end item. For a single item at offset 4 the range is 4 to 5.
    return {LocationOf(object), {object.end->id, object.end->runs.Find(endItem, object.id) + 1}};
}

// Null for an object in a text line too, since the cast to Paragraph is right for a Pgf alone.
TextObject* ContainerOf(const Anchored& object) {
    if (!object.begin || object.begin->Type() != ObjectType::Pgf) return nullptr;
    return static_cast<Paragraph*>(object.begin)->container;
}

// A cell is where its table is.
HostId TextFrameOf(const Contents& contents, const TextObject& object) {
    // Climbs from text to text until it reaches a flow. For a footnote in a table cell the steps
    // are footnote, cell, row, table, and then the flow the table is anchored in. If a link is
    // missing on the way, the answer is 0.
    const TextObject* container = &object;
    while (container && container->Type() != ObjectType::Flow) {
        const Object* part = container;
        // A cell isn't anchored itself, so the climb goes on from its table, which is.
        if (part->Type() == ObjectType::Cell) {
            const Object* row = contents.Find(part->Id(PropertyCode::CellRow));
            part = row ? contents.Find(row->Id(PropertyCode::RowTbl)) : nullptr;
        }
        container = part ? ContainerOf(*static_cast<const Anchored*>(part)) : nullptr;
    }
    return container ? container->Id(PropertyCode::FirstTextFrameInFlow) : 0;
}

}  // namespace framemaker
