/*
 * Translates between places in the text and positions in the element tree, and keeps the two in
 * step when elements come and go. In text an element is a pair of items, a begin and an end, each
 * one character long; its place in the tree is held in link properties. To get from a place to the
 * tree, the code searches back for the nearest item, and the way back counts characters from such
 * an item. New elements are located by the text first and linked into the tree afterwards. Other
 * functions keep typed text and new paragraphs within the elements around them.
 */
#include "standin/framemaker/documents/elements.h"

#include <algorithm>
#include <ranges>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace TextItemType;

// The last link is a property of the root, while the others belong to the elements.
constexpr TreeLinks links = {.parent = ParentElement,
                             .firstChild = FirstChildElement,
                             .lastChild = LastChildElement,
                             .next = NextSiblingElement,
                             .previous = PrevSiblingElement,
                             .firstInRoot = HighestLevelElement};

// The last begin or end of an element before a place, and the characters from there on.
struct Boundary {
    // ElementBegin or ElementEnd; 0 when no item was found.
    uint32_t item;
    HostId element;  // 0 at the begin of the text
    int32_t distance;
};
// Goes back paragraph by paragraph, and the end of each counts as one character. From offset 3,
// with the item ending at 2 in a previous paragraph of length 5, the distance is 3 + 1 + 3 = 7. A
// holder that isn't a paragraph is searched alone.
Boundary BoundaryBefore(Place place) {
    const TextHolder* holder = place.holder;
    int32_t distance = 0;
    for (int32_t end = place.offset;; end = holder->runs.Length()) {
        const auto [run, offset] = holder->runs.FindBefore(end, ElementBegin | ElementEnd);
        if (run) return {run->item, run->object, distance + end - (offset + run->length)};
        distance += end;
        const Paragraph* previous = holder->Type() == ObjectType::Pgf
                                        ? static_cast<const Paragraph*>(holder)->previous
                                        : nullptr;
        if (!previous) return {0, 0, distance};
        ++distance;  // the end of the paragraph
        holder = previous;
    }
}

// So many characters on; null when the text is shorter.
Place Advance(Place place, int32_t distance) {
    // Counts like BoundaryBefore: 7 characters on from offset 2 in a paragraph of length 5, 4 are
    // used up to reach the next paragraph, and the place is at 3 there. The holder must be tested
    // afterwards, as the offset is set even when it is null.
    while (place.holder && place.offset + distance > place.holder->runs.Length()) {
        distance -= place.holder->runs.Length() - place.offset + 1;
        place = {static_cast<Paragraph*>(place.holder)->next, 0};
    }
    place.offset += distance;
    return place;
}

}  // namespace

Tree ElementsOf(Contents& contents, Object& root) {
    return {contents, root, links};
}

// Null for the id of another kind of object, which also makes the cast valid.
Element* FindElement(const Contents& contents, HostId element) {
    if (HostTypeOf(element) != ObjectType::Element) return nullptr;
    return static_cast<Element*>(contents.Find(element));
}

// ---- Places ----

HostElementLocation ToElementLocation(const Contents& contents, Place place) {
    // The child in the answer is the element that follows the place, or 0, and the offset counts
    // from the last item before it. In <P>ab<C>cd</C>ef</P>, the place after "a" is P, C, 1 and
    // the one after "ef" is P, 0, 2.
    Boundary boundary = BoundaryBefore(place);
    const Element* element = FindElement(contents, boundary.element);
    // Before the uppermost element there is no parent, and the offset counts from the begin of the
    // text. A text without elements answers only zeros.
    if (!element) {
        const Object* text = place.holder->Type() == ObjectType::Pgf
                                 ? static_cast<Paragraph*>(place.holder)->container
                                 : nullptr;
        HostId root = text ? text->Id(HighestLevelElement) : 0;
        return {0, root, root ? boundary.distance : 0};
    }
    // Behind a begin, the place lies in that element, before its first child. Behind an end, it
    // lies in the parent, before the next sibling.
    if (boundary.item == ElementBegin)
        return {element->id, element->Id(FirstChildElement), boundary.distance};
    return {element->Id(ParentElement), element->Id(NextSiblingElement), boundary.distance};
}

// The reverse of ToElementLocation. If a child is given, its own parent counts and the one in the
// location is ignored.
Place ToPlace(const Contents& contents, const HostElementLocation& location) {
    const Element* child = FindElement(contents, location.child);
    const Element* parent =
        FindElement(contents, child ? child->Id(ParentElement) : location.parent);
    // Counting starts behind the sibling before the child, or behind the last child if none is
    // given. Failing that, it starts at the content of the parent, or at the begin of the text for
    // the uppermost element.
    const Element* previous = FindElement(contents, child    ? child->Id(PrevSiblingElement)
                                                    : parent ? parent->Id(LastChildElement)
                                                             : 0);
    Place place{};
    if (previous && previous->begin) {
        HostTextRange range = RangeOf(*previous);
        place = {previous->end, range.end.offset};
    } else if (parent && parent->begin) {
        place = ContentBegin(*parent);
    } else if (child && child->begin) {
        place = {ContainerOf(*child)->first, 0};
    }
    // Elements without text, as in a book, have no place.
    if (!place.holder) return Fail(HostErrors::BadElementId), Place{};
    if (location.offset >= 0) place = Advance(place, location.offset);
    // A negative offset fails here, as does one beyond the end of the text, for which Advance
    // leaves no holder.
    if (location.offset < 0 || !place.holder) return Fail(HostErrors::OffsetNotFound), Place{};
    return place;
}

// The range of an element includes its two items: with the begin at 4 and the end at 9 it runs
// from 4 to 10, and the content from 5 to 9.
Place ContentBegin(const Element& element) {
    return {element.begin, RangeOf(element).begin.offset + 1};
}
Place ContentEnd(const Element& element) {
    return {element.end, RangeOf(element).end.offset - 1};
}

// Begins and markers may stand before the place, and an empty paragraph qualifies too. An end
// before it means that another element came first.
bool IsFirstInParagraph(Place place) {
    return !place.holder->runs.FindBefore(place.offset, ~(ElementBegin | MarkerAnchor)).run;
}

bool IsLastInParagraph(Place place) {
    return !place.holder->runs.FindBehind(place.offset, ~(ElementEnd | MarkerAnchor)).run;
}

// An element that stands for an object holds nothing else: what is beside the object there stands
// beside the element.
static Place OutOfObjectElement(const Contents& contents, Place place) {
    // Only this paragraph is searched. After an end, the place lies in the parent of that element.
    const Run* last = place.holder->runs.FindBefore(place.offset, ElementBegin | ElementEnd).run;
    if (!last) return place;
    const Element* around = FindElement(contents, last->object);
    if (last->item == ElementEnd) around = FindElement(contents, around->Id(ParentElement));
    const Object* found = around ? contents.Find(around->Id(PropertyCode::Object)) : nullptr;
    const auto* object = dynamic_cast<const Anchored*>(found);
    // Only an object in the same paragraph as the place and the begin of its element can be
    // compared by offsets.
    if (!object || object->begin != place.holder || around->begin != place.holder) return place;
    const HostTextRange range = RangeOf(*around);
    // With the begin item at 3, the object at 4 and the end item at 5, place 4 moves to 3 and
    // place 5 to 6.
    const bool isBefore = place.offset <= LocationOf(*object).offset;
    return {place.holder, isBefore ? range.begin.offset : range.end.offset};
}

// Moves a place at the rim of a paragraph past the items of the elements that surround the whole
// paragraph. In <P>ab</P>, place 0 becomes 1 and place 4 becomes 3. Elements that cover only part
// of the text don't count, so a place may stay outside them.
Place InsideElements(const Contents& contents, Place place) {
    place = OutOfObjectElement(contents, place);
    const Runs& runs = place.holder->runs;
    const int32_t length = runs.Length();
    const Runs::Found behindBegins = runs.FindBehind(0, ~ElementBegin);
    const Runs::Found beforeEnds = runs.FindBefore(length, ~ElementEnd);
    // The begins take the offsets before `begins`, and the ends those from `ends` on. A paragraph
    // of nothing but begins has no other run, so its length is taken.
    const int32_t begins = behindBegins.run ? behindBegins.offset : length;
    const int32_t ends = beforeEnds.run ? beforeEnds.offset + beforeEnds.run->length : 0;
    // Whether both the begin and the end of the element whose item is there stand at the rim of the
    // paragraph, or one of them in another paragraph.
    auto isAround = [&](int32_t offset) {
        const Runs::Found item = runs.FindBehind(offset, ElementBegin | ElementEnd);
        const Element& element = *FindElement(contents, item.run->object);
        const Object* definition = contents.Find(element.Id(ElementDef));
        // The uppermost element and those without a definition skip this test.
        if (element.Id(ParentElement) && definition && !IsParagraphElement(contents, *definition))
            return false;
        bool beginsHere = element.begin == place.holder, endsHere = element.end == place.holder;
        HostTextRange range = RangeOf(element);
        return (!beginsHere || IsFirstInParagraph({place.holder, range.begin.offset})) &&
               (!endsHere || IsLastInParagraph({place.holder, range.end.offset}));
    };
    // Those within an element that isn't around aren't, either.
    auto countAround = [&](auto offsets) {
        // The search for the partition point needs all that are around to come first, counted from
        // the rim inwards.
        return static_cast<int32_t>(std::ranges::partition_point(offsets, isAround) -
                                    offsets.begin());
    };
    const int32_t first = countAround(std::views::iota(0, begins));
    const int32_t last = length - countAround(std::views::iota(ends, length) | std::views::reverse);
    // std::clamp requires bounds in order, which the maximum ensures.
    return {place.holder, std::clamp(place.offset, first, std::max(first, last))};
}

Paragraph& AddParagraphInElements(Contents& contents, TextObject& container, Paragraph* previous) {
    HostId root = container.Id(HighestLevelElement);
    if (!root) return AddParagraph(contents, container, previous);
    if (!previous) {
        // Taken before the new paragraph is added, since that one becomes the first of the
        // container.
        Paragraph& next = *container.first;
        Paragraph& made = AddParagraph(contents, container, nullptr);
        // If the uppermost element begins in the old first paragraph, its begin item moves to the
        // new one. Otherwise the new paragraph would stand outside the element.
        bool beginsHere = !next.runs.All().empty() && next.runs.All().front().object == root;
        if (!beginsHere) return made;
        contents.selection.Removed(next.id, 0, 1);
        InsertRuns(contents, {&made, 0}, next.runs.Cut(0, 1));
        return made;
    }
    // Ends of elements that began in an earlier paragraph, and that of the uppermost one, move on
    // to the new paragraph, so that these elements enclose it. In <P>ab</P></S>, where S began
    // earlier, the split falls between the two ends: P stays complete and S goes on.
    int32_t end = previous->runs.Length();
    for (const Run& run : previous->runs.All() | std::views::reverse) {
        if (run.item != ElementEnd) break;
        if (run.object != root && FindElement(contents, run.object)->begin == previous) break;
        --end;
    }
    return SplitParagraph(contents, *previous, end);
}

// ---- Coming and going ----

Element& AddElement(Contents& contents, HostId definition, Place begin, Place end) {
    // Both are read before the items go in, because the new items would be found as the nearest
    // ones.
    HostElementLocation where = ToElementLocation(contents, begin);
    HostElementLocation until = ToElementLocation(contents, end);
    auto& element = contents.Make<Element>(ObjectType::Element);
    element.Set(ElementDef, Value::Id(definition));
    element.root = static_cast<Paragraph*>(begin.holder)->container;
    PropertyBag look = LookOfNewText(contents, end);
    // The end goes in first. If the begin went in before it in the same paragraph, the offset of
    // the end would be one too low.
    InsertRuns(contents, end, {Run::Item(ElementEnd, element.id, look)});
    look = LookOfNewText(contents, begin);
    InsertRuns(contents, begin, {Run::Item(ElementBegin, element.id, look)});

    Tree elements = ElementsOf(contents, *element.root);
    // The sibling before the range stays where it is, so it can tell the place even after the
    // children are taken out.
    HostId previous = where.child ? contents.Find(where.child)->Id(PrevSiblingElement)
                                  : elements.Last(where.parent);
    std::vector<HostId> children;
    // The children are the siblings from the first one behind the begin up to the one behind the
    // end. They are collected first, as removing them changes the links that the loop follows.
    for (HostId child = where.child; child && child != until.child; child = elements.Next(child))
        children.push_back(child);
    for (HostId child : children) elements.Remove(child);
    elements.Insert(where.parent, previous, element.id);
    for (HostId child : children) elements.Insert(element.id, elements.Last(element.id), child);
    return element;
}

void JoinTree(Contents& contents, Element& element) {
    // An element with a root is already in a tree.
    if (element.root) return;
    element.root = ContainerOf(element);
    // The links that it came with may lead to elements that aren't here yet.
    for (HostProperty link : {ParentElement, FirstChildElement, LastChildElement,
                              NextSiblingElement, PrevSiblingElement})
        element.Set(link, Value::Id(0));
    // The root may already name this element as its uppermost one. Left so, the search below could
    // find the element as its own neighbour.
    if (element.root->Id(HighestLevelElement) == element.id)
        element.root->Set(HighestLevelElement, Value::Id(0));
    // The place before its own begin item, so that the item found belongs to another element.
    HostElementLocation where =
        ToElementLocation(contents, {element.begin, LocationOf(element).offset});
    Tree elements = ElementsOf(contents, *element.root);
    elements.Insert(where.parent,
                    where.child ? contents.Find(where.child)->Id(PrevSiblingElement)
                                : elements.Last(where.parent),
                    element.id);
}

// A paragraph that an element filled goes with it, unless another element needs it.
void Element::Detach(HostId document, std::vector<HostId>& doomed) {
    Contents& contents = *FindContents(document);
    if (begin) {
        auto& paragraph = *static_cast<Paragraph*>(begin);
        // Whether the element filled its paragraph must be found out now, as its items and text
        // are gone after the next step.
        HostTextRange range = RangeOf(*this);
        bool isFirst = IsFirstInParagraph({begin, range.begin.offset});
        bool isLast = IsLastInParagraph({end, range.end.offset});
        Anchored::Detach(document, doomed);
        const auto rest = paragraph.runs.All();
        // What is left between a begin and an end item still belongs to another element, which
        // would lose its paragraph.
        bool isNeeded =
            !rest.empty() && rest.front().item == ElementBegin && rest.back().item == ElementEnd;
        // The only paragraph of a text stays, even when it is empty.
        if (isFirst && isLast && !isNeeded && (paragraph.previous || paragraph.next))
            doomed.push_back(paragraph.id);
    } else {
        // Without text there is nothing to cut that would bring the children along, so they are
        // doomed one by one. Dissolve avoids this by moving them out first.
        for (HostId child = Id(FirstChildElement); child;
             child = contents.Find(child)->Id(NextSiblingElement))
            doomed.push_back(child);
    }
    ElementsOf(contents, root ? *root : contents.file).Remove(id);
}

}  // namespace framemaker
