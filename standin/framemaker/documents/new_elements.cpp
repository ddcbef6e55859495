// Elements that clients add.
#include <algorithm>
#include <span>
#include <string>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Answers an empty span for a null object or an unset property, so the result of a lookup can be
// passed in directly. The span only points into the stored value and must not outlive a change to
// it.
std::span<const int32_t> Ints(const Object* object, HostProperty property) {
    const Value* value = object ? object->Find(property) : nullptr;
    if (!value) return {};
    return {value->Record().ints.items, value->Record().ints.count};
}

// Elements that stand for an object, which is made with them.
struct ObjectElement {
    int32_t elementType;
    HostObjectType object;
};
constexpr ObjectElement objectElements[] = {
    {HostConstant::FOMARKER, ObjectType::Marker},  {HostConstant::FOFOOTNOTE, ObjectType::Fn},
    {HostConstant::FOGRAPHIC, ObjectType::AFrame}, {HostConstant::FOEQN, ObjectType::AFrame},
    {HostConstant::FOTBL, ObjectType::Tbl},        {HostConstant::FOXREF, ObjectType::XRef},
    {HostConstant::FOSYSVAR, ObjectType::Var}};

// 0 means that the element type stands for no object. Graphics and equations both answer an
// anchored frame.
HostObjectType ObjectOf(const Object& definition) {
    int32_t type = definition.Int(ElementDefType);
    auto row = std::ranges::find(objectElements, type, &ObjectElement::elementType);
    return row != std::end(objectElements) ? row->object : 0;
}

// In the first format of its kind, if it has one.
HostId NewObjectAt(const Contents& contents, HostObjectType type, HostTextLocation location) {
    HostId document = contents.file.id;
    if (type == ObjectType::Tbl) return Services().NewTable(document, "", -1, -1, -1, -1, location);
    if (type != ObjectType::XRef && type != ObjectType::Var)
        return Services().NewAnchoredObject(document, type, location);
    // Only cross-references and variables get here. If the document has no format of that kind,
    // the call is made with an empty name.
    const Object* format =
        contents.First(type == ObjectType::XRef ? ObjectType::XRefFmt : ObjectType::VarFmt);
    std::string name = format ? format->Text(Name) : "";
    return Services().NewAnchoredFormattedObject(document, type, name.c_str(), location);
}

// The object is put at the start of the element's content, and then the two are linked to each
// other. If the object cannot be made, the element stays without one.
void AddItsObject(const Contents& contents, Object& element, HostObjectType type) {
    Place place = ContentBegin(static_cast<Element&>(element));
    HostId object = NewObjectAt(contents, type, {place.holder->id, place.offset});
    if (!object) return;
    element.Set(PropertyCode::Object, Value::Id(object));
    contents.Find(object)->Set(PropertyCode::Element, Value::Id(element.id));
}

// The paragraph takes over all properties of the format, so numbers worked out before may no
// longer hold. If no format has the name, the paragraph stays as it is.
void ApplyFormat(const Contents& contents, const Object& definition, Paragraph& paragraph) {
    const Object* format =
        contents.FindNamed(ObjectType::PgfFmt, definition.Text(ElementPgfFormat));
    if (!format) return;
    paragraph.properties = format->properties;
    NumbersHaveChanged();
}

// The place stands in a paragraph that holds nothing but elements around it then.
Place InOwnParagraph(Contents& contents, Place place) {
    auto& paragraph = static_cast<Paragraph&>(*place.holder);
    // Asked before any split, because the first split can change what stands around the place.
    bool isFirst = IsFirstInParagraph(place);
    // Splits off what follows the place, then what precedes it. For "abcd" and offset 2, the first
    // split gives "ab" and "cd", and the second puts an empty paragraph between them, which is
    // answered with offset 0. At offset 0 the first split is enough, since it leaves the original
    // paragraph empty in front of "abcd".
    if (!IsLastInParagraph(place)) SplitParagraph(contents, paragraph, place.offset);
    if (isFirst) return place;
    return {&SplitParagraph(contents, paragraph, place.offset), 0};
}

// Into the uppermost element when it stands before or after that.
Place InsideRoot(const Contents& contents, const Element& root, Place place) {
    HostElementLocation location = ToElementLocation(contents, place);
    // A location with a parent is inside the uppermost element already. Without one, a child means
    // that the place is before that element, and no child means that it is behind it.
    if (location.parent) return place;
    return location.child ? ContentBegin(root) : ContentEnd(root);
}

// A cursor that stood where the element is now stands in it.
void MoveCursorInto(Contents& contents, const Element& element) {
    HostTextRange range = RangeOf(element);
    HostTextRange& selected = contents.selection.text;
    auto isAfter = [&](HostTextLocation location) {
        return location.object == range.end.object && location.offset == range.end.offset;
    };
    // Only an empty selection directly behind the element is moved. A selection that spans text
    // has at most one end there and stays.
    if (!isAfter(selected.begin) || !isAfter(selected.end)) return;
    selected.begin = selected.end = {range.begin.object, range.begin.offset + 1};
}

// Null, with the error word set, when it is no element definition.
const Object* FindDefinition(HostId document, HostId definition) {
    const Object* found = FindObject(document, definition);
    if (!found || found->Type() == ObjectType::ElementDef) return found;
    Fail(HostErrors::BadElementDefId);
    return nullptr;
}

// `insert` makes the element and answers it; null with the error word set. It is called after the
// client agreed, who may have changed everything.
template <class Insert>
HostId Announce(HostId document, HostId definition, Insert insert) {
    if (!FindDefinition(document, definition)) return 0;
    if (AskClient(Notification::NotePreInsertElement, document) != Verdict::GoOn) return 0;
    // Looked up a second time because the client may have deleted the definition in the meantime,
    // and the first pointer must not be used again.
    const Object* found = FindDefinition(document, definition);
    Element* element = found ? insert(*FindContents(document), *found) : nullptr;
    if (!element) return 0;
    // The id is kept before clients are told, since they may delete the element in response.
    HostId id = element->id;
    MarkModified(document);
    TellClient(Notification::NotePostInsertElement, document, {}, static_cast<int32_t>(id));
    return id;
}

// All refusals come before InsertElement, so a failed call leaves the text unchanged. The holder
// must be a paragraph, because the functions below cast it to one without a test.
Element* InsertAt(Contents& contents, const Object& definition, Place place) {
    if (!place.holder) return nullptr;
    if (place.holder->Type() != ObjectType::Pgf) return Fail(HostErrors::BadNew), nullptr;
    if (CheckLock(contents, place, place)) return nullptr;
    Element& element = InsertElement(contents, definition, AfterField(place),
                                     IsParagraphElement(contents, definition));
    const HostObjectType object = ObjectOf(definition);
    // An element without a parent is the uppermost one, which encloses the whole text, and it gets
    // no object.
    if (object && element.Id(ParentElement)) AddItsObject(contents, element, object);
    // Comes after the object is in place, so that the range of the element already includes it.
    MoveCursorInto(contents, element);
    return &element;
}

HostId NewElement(HostId document, HostId definition, HostTextLocation location) {
    return Announce(document, definition, [&](Contents& contents, const Object& found) {
        // The location is turned into a place only after the client has answered, so it is looked
        // up in the text as it is then.
        return InsertAt(contents, found, FindPlace(contents, location));
    });
}

// Books have elements without text.
Element* AddToBook(Contents& contents, const Object& definition,
                   const HostElementLocation& location) {
    Tree elements = ElementsOf(contents, contents.file);
    // A child decides the position and its parent replaces the one in the location. Without a
    // child the element goes to the end of the parent, and without either to the end of the root.
    // In a book with no elements the parent stays 0, and the new element becomes the root.
    const Element* next = FindElement(contents, location.child);
    HostId parent = next ? next->Id(ParentElement) : location.parent;
    if (!parent) parent = elements.First(0);
    // Ids that are given but not found are refused before Make, so no loose element is left
    // behind.
    if ((parent && !FindElement(contents, parent)) || (location.child && !next))
        return Fail(HostErrors::BadElementId), nullptr;
    auto& element = contents.Make<Element>(ObjectType::Element);
    element.Set(ElementDef, Value::Id(definition.id));
    // Insert takes the sibling in front. To stand before B in A, B the new element goes behind A;
    // before A there is none, and the id is 0.
    elements.Insert(parent, next ? next->Id(PrevSiblingElement) : elements.Last(parent),
                    element.id);
    return &element;
}

HostId NewElementInHierarchy(HostId document, HostId definition,
                             const HostElementLocation& location) {
    return Announce(document, definition, [&](Contents& contents, const Object& found) {
        if (HostTypeOf(document) == ObjectType::Book) return AddToBook(contents, found, location);
        const TextObject* flow = FindTextObject(contents, contents.file.Id(MainFlowInDoc));
        // An empty location in a main flow without elements has no element to refer to, so the
        // start of the flow is taken. InsertElement then encloses the whole flow.
        bool isFirst = !location.parent && !location.child && flow &&
                       !FindElement(contents, flow->Id(HighestLevelElement));
        return InsertAt(contents, found,
                        isFirst ? Place{flow->first, 0} : ToPlace(contents, location));
    });
}

}  // namespace

// An element is a paragraph unless it stands for an object or some clause of its text format rules
// makes it a text range. One such clause in any rule is enough, and a definition without rules
// counts as a paragraph.
bool IsParagraphElement(const Contents& contents, const Object& definition) {
    if (ObjectOf(definition)) return false;
    for (int32_t rule : Ints(&definition, TextFmtRules))
        for (int32_t clause : Ints(contents.Find(rule), FmtRuleClauses))
            if (const Object* found = contents.Find(clause); found && found->Int(IsTextRange))
                return false;
    return true;
}

// The place is moved inside the uppermost element before the paragraph is split, so that the new
// paragraph comes to lie within that element.
Place PlaceForParagraph(Contents& contents, Place place) {
    const TextObject& text = *static_cast<Paragraph&>(*place.holder).container;
    const Element* root = FindElement(contents, text.Id(HighestLevelElement));
    return InOwnParagraph(contents, root ? InsideRoot(contents, *root, place) : place);
}

// In a text without elements the first one encloses everything from the start of the first
// paragraph to the end of the last, whatever place was asked for. Later ones start empty, with the
// same place for begin and end.
Element& InsertElement(Contents& contents, const Object& definition, Place place,
                       bool isParagraph) {
    TextObject& text = *static_cast<Paragraph&>(*place.holder).container;
    const Element* root = FindElement(contents, text.Id(HighestLevelElement));
    if (!root)
        return AddElement(contents, definition.id, {text.first, 0},
                          {text.last, text.last->runs.Length()});
    place = isParagraph ? PlaceForParagraph(contents, place) : InsideRoot(contents, *root, place);
    if (isParagraph) {
        // The paragraph is the element's own by now, so the format does not reach text that was
        // there before.
        ApplyFormat(contents, definition, static_cast<Paragraph&>(*place.holder));
    }
    return AddElement(contents, definition.id, place, place);
}

void ServeNewElements(HostCallTable& calls) {
    calls.NewElement = NewElement;
    calls.NewElementInHierarchy = NewElementInHierarchy;
}

}  // namespace framemaker
