// Members of places: locations and ranges in text and among elements.
#include "core/conversions.h"
#include "core/list_values.h"
#include "core/strings.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "host/kit/host_calls.h"
#include "host/kit/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/kit.h"

namespace {

// ---- Steps that the tables share ----

// `Field` is an object of the value's document.
template <auto Record, auto Field>
DPKTSTR* GetObject(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return MakeResultId(run, value, {value->value.id.document, value->value.*Record.*Field}, error);
}
template <auto Record, auto Field>
int32_t SetObject(const MemberAssignment& assignment) {
    assignment.target.id.document = assignment.value->value.id.document;
    assignment.target.*Record.*Field = assignment.value->value.id.object;
    return 0;
}
template <auto Record, auto Field>
constexpr Member ObjectMember(const char* name) {
    return {name, GetObject<Record, Field>, DataType::Id, SetObject<Record, Field>};
}

constexpr Member documentMember{"Doc", GetDocument, DataType::Id, SetDocument};

// The value as a place in the text, then that one's member.
template <uint32_t Type, MemberGetter* Get>
DPKTSTR* GetInText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    DPKTSTR* place = ConvertPacketToType(run, Type, value, error, ResultMode::Reuse);
    return place ? Get(run, place, error) : nullptr;
}

int32_t ApplyTextProperties(uint32_t document, const HostTextRange& range, const DPKTSTR* value) {
    HostSetError(0);
    ConvSetTextProps(document, range, value->value.propertyList.list);
    return HostError();
}
int32_t ApplyTextProperties(uint32_t document, HostTextLocation location, const DPKTSTR* value) {
    return ApplyTextProperties(document, HostTextRange{location, location}, value);
}

// ---- Locations in text ----

DPKTSTR* GetRangeFrom(THRSTR* run, DPKTSTR* value, int32_t characters, int32_t* error) {
    const TextLocValue& location = value->value.textLoc;
    return MakeResultTextRange(run, value,
                               {location.document, location.object, location.offset,
                                location.object, location.offset + characters},
                               error);
}
DPKTSTR* GetEmptyRange(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return GetRangeFrom(run, value, 0, error);
}
DPKTSTR* GetOneCharacterRange(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return GetRangeFrom(run, value, 1, error);
}
DPKTSTR* GetNoText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return MakeResultString(run, value, "", error);
}

DPKTSTR* GetTextProperties(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const TextLocValue location = value->value.textLoc;
    HostSetError(0);
    return AnswerProperties(run, value, location.document,
                            ConvGetTextProps(location.document, HostPlace(location)), error);
}

// A property of the text at the location or, where the text has none of that name, of the object
// that the text belongs to.
DPKTSTR* GetTextProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    const HostPropertyRow* property = MeaningOf(*value, name).property;
    if (!property) {
        *error = Status::InvalidProperty;
        return nullptr;
    }
    const TextLocValue location = value->value.textLoc;
    HostSetError(0);
    const OwnedRecord found(ConvGetTextVal(location.document, HostPlace(location),
                                           static_cast<HostProperty>(property->code)));
    if (!HostError())
        return MakeResultOfDocument(run, value, location.document, found.record, error);
    HostSetError(0);
    DPKTSTR* object = MakeResultId(run, value, {location.document, location.object}, error);
    DPKTSTR* result = object ? GetHostPropertyByName(run, object, name, error) : nullptr;
    if (result && !*error) return result;
    result = MakeResultInteger(run, object, 0);
    *error = Status::InvalidProperty;
    return result;
}

int32_t SetTextLocProperties(const MemberAssignment& assignment) {
    const TextLocValue location = assignment.target.textLoc;
    return ApplyTextProperties(location.document, HostPlace(location), assignment.value);
}

constexpr Member textLocRows[] = {
    ObjectMember<&Value::textLoc, &TextLocValue::object>("Object"),
    IntegerMember<&Value::textLoc, &TextLocValue::offset>("Offset"),
    {"TextRange", GetEmptyRange},
    {"TextRange1", GetOneCharacterRange},
    documentMember,
    {"Props", GetTextProperties, DataType::PropertyList, SetTextLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of text ----

template <auto Object, auto Offset>
DPKTSTR* GetTextRangeEnd(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const TextRangeValue& range = value->value.textRange;
    return MakeResultTextLoc(run, value, {range.document, range.*Object, range.*Offset}, error);
}

// Another range gives its own end, any other value the place in the text that it names.
template <auto Object, auto Offset>
int32_t SetTextRangeEnd(const MemberAssignment& assignment) {
    TextRangeValue& range = assignment.target.textRange;
    if (assignment.value->typeCode == DataType::TextRange) {
        const TextRangeValue& source = assignment.value->value.textRange;
        if (source.document != range.document) return Status::WrongDataType;
        range.*Object = source.*Object;
        range.*Offset = source.*Offset;
        return 0;
    }
    int32_t error = 0;
    const SpentPacket place(ConvertPacketToType(assignment.run, DataType::TextLoc, assignment.value,
                                                &error, ResultMode::Reuse));
    if (!place.Get() || place.Get()->value.textLoc.document != range.document)
        return Status::WrongDataType;
    range.*Object = place.Get()->value.textLoc.object;
    range.*Offset = place.Get()->value.textLoc.offset;
    return 0;
}

DPKTSTR* GetRangeText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const TextRangeValue range = value->value.textRange;
    HostSetError(0);
    const OwnedRecord items(
        ConvGetTextForRange(range.document, HostRange(range), TextItemType::String));
    return AdoptText(run, value, TextItemsToString(items.record, error), error);
}

int32_t ReplaceRangeText(const TextRangeValue& range, const DPKTSTR* value) {
    HostSetError(0);
    HostDeleteText(range.document, HostRange(range));
    if (HostError()) return HostError();
    const char* text = value->value.text;
    if (text && *text)
        ConvAddText(range.document, HostTextLocation{range.beginObject, range.beginOffset}, text);
    return HostError();
}

// Everything else is asked of the range's beginning.
DPKTSTR* GetOfRangeBegin(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    DPKTSTR* begin = GetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>(
        run, value, error);
    return begin ? GetValueProperty(run, begin, name, error) : nullptr;
}

constexpr Member textRangeRows[] = {
    documentMember,
    {"Begin", GetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>, 0,
     SetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>},
    ObjectMember<&Value::textRange, &TextRangeValue::beginObject>("BeginObject"),
    IntegerMember<&Value::textRange, &TextRangeValue::beginOffset>("BeginOffset"),
    {"End", GetTextRangeEnd<&TextRangeValue::endObject, &TextRangeValue::endOffset>, 0,
     SetTextRangeEnd<&TextRangeValue::endObject, &TextRangeValue::endOffset>},
    ObjectMember<&Value::textRange, &TextRangeValue::endObject>("EndObject"),
    IntegerMember<&Value::textRange, &TextRangeValue::endOffset>("EndOffset"),
    {"Text", GetRangeText, DataType::String,
     [](const MemberAssignment& assignment) {
         return ReplaceRangeText(assignment.target.textRange, assignment.value);
     }},
    {"Props", nullptr, DataType::PropertyList,
     [](const MemberAssignment& assignment) {
         const TextRangeValue range = assignment.target.textRange;
         return ApplyTextProperties(range.document, HostRange(range), assignment.value);
     },
     "Properties"},
};

// ---- Locations among elements ----

int32_t SetElementLocProperties(const MemberAssignment& assignment) {
    const auto [document, parent, child, offset] = assignment.target.elementLoc;
    HostSetError(0);
    const HostTextLocation location = HostElementToTextLocation(document, {parent, child, offset});
    return HostError() ? HostError() : ApplyTextProperties(document, location, assignment.value);
}

constexpr Member elementLocRows[] = {
    ObjectMember<&Value::elementLoc, &ElementLocValue::parent>("Parent"),
    ObjectMember<&Value::elementLoc, &ElementLocValue::child>("Child"),
    IntegerMember<&Value::elementLoc, &ElementLocValue::offset>("Offset"),
    {"TextRange", GetInText<DataType::TextLoc, GetEmptyRange>},
    {"TextRange1", GetInText<DataType::TextLoc, GetOneCharacterRange>},
    documentMember,
    {"Props", GetInText<DataType::TextLoc, GetTextProperties>, DataType::PropertyList,
     SetElementLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of elements ----

template <auto Parent, auto Child, auto Offset>
DPKTSTR* GetElementRangeEnd(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const ElementRangeValue& range = value->value.elementRange;
    return MakeResultElementLoc(
        run, value, {range.document, range.*Parent, range.*Child, range.*Offset}, error);
}

// A place in another document changes nothing.
template <auto Parent, auto Child, auto Offset>
int32_t SetElementRangeEnd(const MemberAssignment& assignment) {
    ElementRangeValue& range = assignment.target.elementRange;
    if (assignment.value->typeCode == DataType::ElementRange) {
        const ElementRangeValue& source = assignment.value->value.elementRange;
        if (source.document != range.document) return 0;
        range.*Parent = source.*Parent;
        range.*Child = source.*Child;
        range.*Offset = source.*Offset;
        return 0;
    }
    int32_t error = 0;
    const SpentPacket place(ConvertPacketToType(assignment.run, DataType::ElementLoc,
                                                assignment.value, &error, ResultMode::Reuse));
    if (!place.Get()) return Status::WrongDataType;
    const ElementLocValue& location = place.Get()->value.elementLoc;
    if (location.document != range.document) return 0;
    range.*Parent = location.parent;
    range.*Child = location.child;
    range.*Offset = location.offset;
    return 0;
}

template <auto Parent, auto Child, auto Offset>
constexpr Member ElementRangeEnd(const char* name) {
    return {name, GetElementRangeEnd<Parent, Child, Offset>, 0,
            SetElementRangeEnd<Parent, Child, Offset>};
}

// The range keeps the document that it has.
template <auto Field>
constexpr Member ElementMember(const char* name) {
    return {name, GetObject<&Value::elementRange, Field>, DataType::Id,
            [](const MemberAssignment& assignment) {
                ElementRangeValue& range = assignment.target.elementRange;
                if (!range.document) range.document = assignment.value->value.id.document;
                range.*Field = assignment.value->value.id.object;
                return 0;
            }};
}

// What the host is to do with the elements, it does with their text.
template <int32_t (*Apply)(const TextRangeValue& range, const DPKTSTR* value)>
int32_t SetInElementText(const MemberAssignment& assignment) {
    int32_t error = 0;
    DPKTSTR* elements =
        MakeResultElementRange(assignment.run, nullptr, assignment.target.elementRange, &error);
    const SpentPacket text(ConvertPacketToType(assignment.run, DataType::TextRange, elements,
                                               &error, ResultMode::Reuse));
    return text.Get() ? Apply(text.Get()->value.textRange, assignment.value) : error;
}
int32_t ApplyRangeProperties(const TextRangeValue& range, const DPKTSTR* value) {
    return ApplyTextProperties(range.document, HostRange(range), value);
}

constexpr Member elementRangeRows[] = {
    documentMember,
    ElementRangeEnd<&ElementRangeValue::beginParent, &ElementRangeValue::beginChild,
                    &ElementRangeValue::beginOffset>("Begin"),
    ElementMember<&ElementRangeValue::beginParent>("BeginParent"),
    ElementMember<&ElementRangeValue::beginChild>("BeginChild"),
    IntegerMember<&Value::elementRange, &ElementRangeValue::beginOffset>("BeginOffset"),
    ElementRangeEnd<&ElementRangeValue::endParent, &ElementRangeValue::endChild,
                    &ElementRangeValue::endOffset>("End"),
    ElementMember<&ElementRangeValue::endParent>("EndParent"),
    ElementMember<&ElementRangeValue::endChild>("EndChild"),
    IntegerMember<&Value::elementRange, &ElementRangeValue::endOffset>("EndOffset"),
    {"Text", GetInText<DataType::TextRange, GetRangeText>, DataType::String,
     SetInElementText<ReplaceRangeText>},
    {"Props", nullptr, DataType::PropertyList, SetInElementText<ApplyRangeProperties>,
     "Properties"},
};

}  // namespace

constinit const ValueMembers textLocMembers{"TextLoc", textLocRows, GetTextProperty};
constinit const ValueMembers textRangeMembers{"TextRange", textRangeRows, GetOfRangeBegin};
constinit const ValueMembers elementLocMembers{"ElementLoc", elementLocRows};
constinit const ValueMembers elementRangeMembers{"ElementRange", elementRangeRows};
