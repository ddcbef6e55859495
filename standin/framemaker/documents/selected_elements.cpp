#include "standin/framemaker/documents/selected_elements.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

bool IsNothing(const HostElementRange& range) {
    return !range.begin.parent && !range.begin.child && !range.end.parent && !range.end.child;
}

// Zeros when the document has no structure there.
HostElementRange ElementsOfText(const Contents& contents) {
    const HostTextRange& text = contents.selection.text;
    TextHolder* begin = FindTextHolder(contents, text.begin.object);
    TextHolder* end = FindTextHolder(contents, text.end.object);
    if (!begin || !end) return {};
    return {ToElementLocation(contents, {begin, text.begin.offset}),
            ToElementLocation(contents, {end, text.end.offset})};
}

// Null when the text selection counts.
const HostElementRange* ChosenElements(const Contents& contents) {
    const HostElementRange& chosen = contents.selection.elements;
    const HostElementLocation& begin = chosen.begin;
    bool isThere = FindElement(contents, begin.child ? begin.child : begin.parent);
    return isThere ? &chosen : nullptr;
}

Value GetElementSelection(const Target& target) {
    const Contents& contents = *target.object->contents;
    const HostElementRange* chosen = ChosenElements(contents);
    HostElementRange selected = chosen ? *chosen : ElementsOfText(contents);
    HostTypedValue range{.type = DataType::ElementRange};
    range.elementRange = &selected;
    return Value::Of(range);
}

// Elements are chosen as {parent, first child} to {parent, child after the last}; the text in them
// is selected as well. Places in a text select that text. Zeros leave no element selected.
int32_t SetElementSelection(const Target& target, const Value& value) {
    Contents& contents = *target.object->contents;
    const HostElementRange* wanted = value.Record().elementRange;
    if (!wanted || IsNothing(*wanted)) {
        contents.selection.elements = {};
        return 0;
    }
    for (const HostElementLocation* location : {&wanted->begin, &wanted->end})
        for (HostId element : {location->parent, location->child})
            if (element && !FindElement(contents, element)) return HostErrors::BadElementSelection;
    contents.selection.elements = *wanted;
    contents.selection.cells = {};
    if (target.object->Type() == ObjectType::Book) return 0;
    SelectedElements selected = FindSelectedElements(contents, true);
    if (!selected.begin.holder || !selected.end.holder) return HostErrors::BadElementSelection;
    contents.selection.text = {{selected.begin.holder->id, selected.begin.offset},
                               {selected.end.holder->id, selected.end.offset}};
    bool areWhole = !wanted->begin.offset && !wanted->end.offset && !selected.elements.empty();
    if (!areWhole) contents.selection.elements = {};
    return 0;
}

// In the tree of a text. A row and a part of a table have none: what stands in them is uppermost.
HostId ParentAt(const Contents& contents, const HostElementLocation& location) {
    const Element* child = FindElement(contents, location.child);
    if (child) return child->Id(ParentElement);
    const Element* parent = FindElement(contents, location.parent);
    const bool hasPlace = parent && (parent->begin || contents.file.Type() == ObjectType::Book);
    return hasPlace ? parent->id : 0;
}

// ---- Calls ----

HostTextLocation ElementToTextLocation(HostId document, const HostElementLocation& location) {
    Contents* contents = FindContents(document);
    Place place = contents ? ToPlace(*contents, location) : Place{};
    if (!place.holder) return {};
    return {place.holder->id, place.offset};
}

HostElementLocation TextToElementLocation(HostId document, HostTextLocation location) {
    Contents* contents = FindContents(document);
    Place place = contents ? FindPlace(*contents, location) : Place{};
    return place.holder ? ToElementLocation(*contents, place) : HostElementLocation{};
}

}  // namespace

SelectedElements FindSelectedElements(Contents& contents, bool asText) {
    const HostElementRange* chosen = ChosenElements(contents);
    const HostElementRange range = chosen ? *chosen : ElementsOfText(contents);
    SelectedElements selected;
    selected.parent = ParentAt(contents, range.begin);
    if (selected.parent != ParentAt(contents, range.end)) return {};
    for (HostId id = range.begin.child; id && id != range.end.child;
         id = contents.Find(id)->Id(NextSiblingElement))
        selected.elements.push_back(id);
    bool isWhole = chosen && !selected.elements.empty();
    if (!asText && selected.elements.empty() && selected.parent) {
        isWhole = true;
        selected.elements = {selected.parent};
        selected.parent = contents.Find(selected.parent)->Id(ParentElement);
    }
    if (contents.file.Type() == ObjectType::Book) return selected;
    if (isWhole) {
        const Element& first = *FindElement(contents, selected.elements.front());
        const Element& last = *FindElement(contents, selected.elements.back());
        selected.begin = {first.begin, RangeOf(first).begin.offset};
        selected.end = {last.end, RangeOf(last).end.offset};
    } else if (chosen) {
        selected.begin = ToPlace(contents, range.begin);
        selected.end = ToPlace(contents, range.end);
    } else {
        const HostTextRange& text = contents.selection.text;
        selected.begin = {FindTextHolder(contents, text.begin.object), text.begin.offset};
        selected.end = {FindTextHolder(contents, text.end.object), text.end.offset};
    }
    return selected;
}

void SelectElements(Contents& contents, HostId first, HostId last) {
    const Element& begin = *FindElement(contents, first);
    const Element& end = *FindElement(contents, last);
    HostId parent = begin.Id(ParentElement);
    contents.selection.cells = {};
    contents.selection.elements = {{parent, first, 0}, {parent, end.Id(NextSiblingElement), 0}};
    if (begin.begin) contents.selection.text = {RangeOf(begin).begin, RangeOf(end).end};
}

void AddElementSelectionRules(PropertyRules& rules) {
    for (HostObjectType type : {ObjectType::Doc, ObjectType::Book}) {
        rules.Derive(type, ElementSelection, GetElementSelection, SetElementSelection);
        rules.KeepsFile(type, ElementSelection);
    }
}

void ServeElementLocations(HostCallTable& calls) {
    calls.ElementToTextLocation = ElementToTextLocation;
    calls.TextToElementLocation = TextToElementLocation;
}

}  // namespace framemaker
