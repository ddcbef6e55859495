// Members of places: locations and ranges in text and among elements.
#include "base/strings.h"
#include "engine/members/value_members.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/converters.h"

namespace {

// ---- Steps that the tables share ----

// An object of the value's document. A range of elements keeps the document that it has.
template <uint32_t Type, auto Field>
Result GetObject(THRSTR*, const Value& value) {
    return Value(IdValue{value.As<Type>().document, value.As<Type>().*Field});
}
template <uint32_t Type, auto Field>
int32_t SetObject(THRSTR*, Value& target, const Value& value) {
    auto& place = target.Change<Type>();
    if (Type != DataType::ElementRange || !place.document) place.document = value.AsId().document;
    place.*Field = value.AsId().object;
    return 0;
}
template <uint32_t Type, auto Field>
constexpr Member ObjectMember(const char* name) {
    return {name, GetObject<Type, Field>, DataType::Id, SetObject<Type, Field>};
}

template <uint32_t Type>
constexpr Member documentMember{"Doc", GetDocument, DataType::Id, SetDocument<Type>};

// The value as a place in the text, then that one's member.
template <uint32_t Type, MemberGetter* Get>
Result GetInText(THRSTR* run, const Value& value) {
    const Result place = ConvertValue(run, Type, value);
    return place ? Get(run, *place) : place;
}

int32_t ApplyTextProperties(uint32_t document, const HostTextRange& range, const Value& value) {
    return HostErrorOf(ConvSetTextProps, document, range, value.As<DataType::PropertyList>().list);
}
int32_t ApplyTextProperties(uint32_t document, HostTextLocation location, const Value& value) {
    return ApplyTextProperties(document, HostTextRange{location, location}, value);
}

// ---- Locations in text ----

template <int32_t Characters>
Result GetRangeFrom(THRSTR*, const Value& value) {
    const auto& [document, object, offset] = value.As<DataType::TextLoc>();
    return Value(TextRangeValue{document, object, offset, object, offset + Characters});
}
Result GetNoText(THRSTR*, const Value&) {
    return Value("");
}

Result GetTextProperties(THRSTR*, const Value& value) {
    const TextLocValue location = value.As<DataType::TextLoc>();
    HostSetError(0);
    return AnswerProperties(location.document,
                            ConvGetTextProps(location.document, HostPlace(location)));
}

// A property of the text at the location or, where the text has none of that name, of the object
// that the text belongs to.
Result GetTextProperty(THRSTR* run, const Value& value, const Value& name) {
    const HostPropertyRow* property = MeaningOf(value, name).property;
    if (!property) return Failure{Status::InvalidProperty};
    const TextLocValue location = value.As<DataType::TextLoc>();
    HostSetError(0);
    const OwnedRecord found(ConvGetTextVal(location.document, HostPlace(location),
                                           static_cast<HostProperty>(property->code)));
    if (!HostError()) return ValueOfDocument(location.document, found.record);
    HostSetError(0);
    const Value object(IdValue{location.document, location.object});
    Result result = GetHostPropertyByName(run, object, name);
    return result ? result : Failure{Status::InvalidProperty};
}

int32_t SetTextLocProperties(THRSTR*, Value& target, const Value& value) {
    const TextLocValue location = target.As<DataType::TextLoc>();
    return ApplyTextProperties(location.document, HostPlace(location), value);
}

constexpr Member textLocRows[] = {
    ObjectMember<DataType::TextLoc, &TextLocValue::object>("Object"),
    IntegerMember<DataType::TextLoc, &TextLocValue::offset>("Offset"),
    {"TextRange", GetRangeFrom<0>},
    {"TextRange1", GetRangeFrom<1>},
    documentMember<DataType::TextLoc>,
    {"Props", GetTextProperties, DataType::PropertyList, SetTextLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of text ----

template <auto Object, auto Offset>
Result GetTextRangeEnd(THRSTR*, const Value& value) {
    const TextRangeValue& range = value.As<DataType::TextRange>();
    return Value(TextLocValue{range.document, range.*Object, range.*Offset});
}

// Another range gives its own end, any other value the place in the text that it names. One that
// names none doesn't mean the user's cursor.
template <auto Object, auto Offset>
int32_t SetTextRangeEnd(THRSTR*, Value& target, const Value& value) {
    TextRangeValue place{};
    if (!ReadTextRange(value, &place) || !place.beginObject ||
        place.document != target.As<DataType::TextRange>().document)
        return Status::WrongDataType;
    TextRangeValue& range = target.Change<DataType::TextRange>();
    const bool isRange = value.Is(DataType::TextRange);
    range.*Object = isRange ? place.*Object : place.beginObject;
    range.*Offset = isRange ? place.*Offset : place.beginOffset;
    return 0;
}

Result GetRangeText(THRSTR*, const Value& value) {
    const TextRangeValue range = value.As<DataType::TextRange>();
    HostSetError(0);
    const OwnedRecord items(
        ConvGetTextForRange(range.document, HostRange(range), TextItemType::String));
    int32_t error = 0;
    const HeapText text(TextItemsToString(items.record, &error));
    return error ? Result(Failure{error}) : Value(text.get());
}

int32_t ReplaceRangeText(const TextRangeValue& range, const Value& value) {
    if (const int32_t error = HostErrorOf(HostDeleteText, range.document, HostRange(range)))
        return error;
    if (!value.AsText().empty())
        ConvAddText(range.document, HostTextLocation{range.beginObject, range.beginOffset},
                    value.Characters());
    return HostError();
}
int32_t SetRangeText(THRSTR*, Value& target, const Value& value) {
    return ReplaceRangeText(TextRangeValue(target.As<DataType::TextRange>()), value);
}
int32_t SetRangeProperties(THRSTR*, Value& target, const Value& value) {
    const TextRangeValue range = target.As<DataType::TextRange>();
    return ApplyTextProperties(range.document, HostRange(range), value);
}

// Everything else is asked of the range's beginning.
Result GetOfRangeBegin(THRSTR* run, const Value& value, const Value& name) {
    const Result begin =
        GetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>(run, value);
    return GetValueProperty(run, *begin, name);
}

constexpr Member textRangeRows[] = {
    documentMember<DataType::TextRange>,
    {"Begin", GetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>, 0,
     SetTextRangeEnd<&TextRangeValue::beginObject, &TextRangeValue::beginOffset>},
    ObjectMember<DataType::TextRange, &TextRangeValue::beginObject>("BeginObject"),
    IntegerMember<DataType::TextRange, &TextRangeValue::beginOffset>("BeginOffset"),
    {"End", GetTextRangeEnd<&TextRangeValue::endObject, &TextRangeValue::endOffset>, 0,
     SetTextRangeEnd<&TextRangeValue::endObject, &TextRangeValue::endOffset>},
    ObjectMember<DataType::TextRange, &TextRangeValue::endObject>("EndObject"),
    IntegerMember<DataType::TextRange, &TextRangeValue::endOffset>("EndOffset"),
    {"Text", GetRangeText, DataType::String, SetRangeText},
    {"Props", nullptr, DataType::PropertyList, SetRangeProperties, "Properties"},
};

// ---- Locations among elements ----

int32_t SetElementLocProperties(THRSTR*, Value& target, const Value& value) {
    const auto [document, parent, child, offset] = target.As<DataType::ElementLoc>();
    HostSetError(0);
    const HostTextLocation location = HostElementToTextLocation(document, {parent, child, offset});
    return HostError() ? HostError() : ApplyTextProperties(document, location, value);
}

constexpr Member elementLocRows[] = {
    ObjectMember<DataType::ElementLoc, &ElementLocValue::parent>("Parent"),
    ObjectMember<DataType::ElementLoc, &ElementLocValue::child>("Child"),
    IntegerMember<DataType::ElementLoc, &ElementLocValue::offset>("Offset"),
    {"TextRange", GetInText<DataType::TextLoc, GetRangeFrom<0>>},
    {"TextRange1", GetInText<DataType::TextLoc, GetRangeFrom<1>>},
    documentMember<DataType::ElementLoc>,
    {"Props", GetInText<DataType::TextLoc, GetTextProperties>, DataType::PropertyList,
     SetElementLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of elements ----

template <auto Parent, auto Child, auto Offset>
Result GetElementRangeEnd(THRSTR*, const Value& value) {
    const ElementRangeValue& range = value.As<DataType::ElementRange>();
    return Value(ElementLocValue{range.document, range.*Parent, range.*Child, range.*Offset});
}

// A place in another document changes nothing.
template <auto Parent, auto Child, auto Offset>
int32_t SetElementRangeEnd(THRSTR* run, Value& target, const Value& value) {
    const uint32_t type = value.Is(DataType::ElementRange) ? value.Type() : DataType::ElementLoc;
    const Result place = ConvertValue(run, type, value);
    if (!place) return Status::WrongDataType;
    if (DocumentOfValue(*place) != target.As<DataType::ElementRange>().document) return 0;
    ElementRangeValue& range = target.Change<DataType::ElementRange>();
    if (type == DataType::ElementRange) {
        const ElementRangeValue& source = place->As<DataType::ElementRange>();
        range.*Parent = source.*Parent;
        range.*Child = source.*Child;
        range.*Offset = source.*Offset;
    } else {
        const ElementLocValue& location = place->As<DataType::ElementLoc>();
        range.*Parent = location.parent;
        range.*Child = location.child;
        range.*Offset = location.offset;
    }
    return 0;
}
template <auto Parent, auto Child, auto Offset>
constexpr Member ElementRangeEnd(const char* name) {
    return {name, GetElementRangeEnd<Parent, Child, Offset>, 0,
            SetElementRangeEnd<Parent, Child, Offset>};
}

// What the host is to do with the elements, it does with their text.
template <MemberSetter* Apply>
int32_t SetInElementText(THRSTR* run, Value& target, const Value& value) {
    Result text = ConvertValue(run, DataType::TextRange, target);
    return text ? Apply(run, *text, value) : text.Status();
}

constexpr Member elementRangeRows[] = {
    documentMember<DataType::ElementRange>,
    ElementRangeEnd<&ElementRangeValue::beginParent, &ElementRangeValue::beginChild,
                    &ElementRangeValue::beginOffset>("Begin"),
    ObjectMember<DataType::ElementRange, &ElementRangeValue::beginParent>("BeginParent"),
    ObjectMember<DataType::ElementRange, &ElementRangeValue::beginChild>("BeginChild"),
    IntegerMember<DataType::ElementRange, &ElementRangeValue::beginOffset>("BeginOffset"),
    ElementRangeEnd<&ElementRangeValue::endParent, &ElementRangeValue::endChild,
                    &ElementRangeValue::endOffset>("End"),
    ObjectMember<DataType::ElementRange, &ElementRangeValue::endParent>("EndParent"),
    ObjectMember<DataType::ElementRange, &ElementRangeValue::endChild>("EndChild"),
    IntegerMember<DataType::ElementRange, &ElementRangeValue::endOffset>("EndOffset"),
    {"Text", GetInText<DataType::TextRange, GetRangeText>, DataType::String,
     SetInElementText<SetRangeText>},
    {"Props", nullptr, DataType::PropertyList, SetInElementText<SetRangeProperties>, "Properties"},
};

}  // namespace

constinit const ValueMembers textLocMembers{"TextLoc", textLocRows, GetTextProperty};
constinit const ValueMembers textRangeMembers{"TextRange", textRangeRows, GetOfRangeBegin};
constinit const ValueMembers elementLocMembers{"ElementLoc", elementLocRows};
constinit const ValueMembers elementRangeMembers{"ElementRange", elementRangeRows};
