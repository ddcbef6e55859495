// Members of places: locations and ranges in text and among elements.
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/state/late_events.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/operations/replaced_text.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/conversions.h"
#include "values/converters.h"

namespace {

// ---- Steps that the tables share ----

// An object of the value's document. A range of elements keeps the document that it has.
template <uint32_t Type, auto... Path>
Result GetObject(THRSTR*, const Value& value) {
    const auto& place = value.As<Type>();
    return Value(IdValue{place.document, FieldOf<Path...>(place)});
}
template <uint32_t Type, auto... Path>
int32_t SetObject(THRSTR*, Value& target, const Value& value) {
    auto& place = target.Change<Type>();
    if (Type != DataType::ElementRange || !place.document) place.document = value.AsId().document;
    FieldOf<Path...>(place) = value.AsId().object;
    return 0;
}
template <uint32_t Type, auto... Path>
constexpr Member ObjectMember(const char* name) {
    return {name, GetObject<Type, Path...>, DataType::Id, SetObject<Type, Path...>};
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
    return GiveProperties(value.As<DataType::PropertyList>(), ConvSetTextProperties, document,
                          range);
}
int32_t ApplyTextProperties(uint32_t document, HostTextLocation location, const Value& value) {
    return ApplyTextProperties(document, HostTextRange{location, location}, value);
}

// ---- Locations in text ----

template <int32_t Characters>
Result GetRangeFrom(THRSTR*, const Value& value) {
    const auto& [document, begin] = value.As<DataType::TextLoc>();
    return Value(TextRangeValue{document, {begin, {begin.object, begin.offset + Characters}}});
}
Result GetNoText(THRSTR*, const Value&) {
    return Value::Missing(Value(""));
}

Result GetTextProperties(THRSTR*, const Value& value) {
    const auto [document, location] = value.As<DataType::TextLoc>();
    HostSetError(0);
    return AnswerProperties(document, ConvGetTextProperties(document, location));
}

// A property of the text at the location or, where the text has none of that name, of the object
// that the text belongs to.
Result GetTextProperty(THRSTR* run, const Value& value, const Value& name) {
    const HostPropertyRow* property = MeaningOf(value, name).property;
    if (!property) return Failure{Status::InvalidProperty};
    const auto [document, location] = value.As<DataType::TextLoc>();
    HostSetError(0);
    const OwnedRecord found(
        ConvGetTextProperty(document, location, static_cast<HostProperty>(property->code)));
    if (!HostError()) return ValueOfDocument(document, found.record);
    HostSetError(0);
    const Value object(IdValue{document, location.object});
    Result result = GetHostPropertyByName(run, object, name);
    return result ? result : Failure{Status::InvalidProperty};
}

int32_t SetTextLocProperties(THRSTR*, Value& target, const Value& value) {
    const auto [document, location] = target.As<DataType::TextLoc>();
    return ApplyTextProperties(document, location, value);
}

constexpr Member textLocRows[] = {
    ObjectMember<DataType::TextLoc, &TextLocValue::location, &HostTextLocation::object>("Object"),
    IntegerMember<DataType::TextLoc, &TextLocValue::location, &HostTextLocation::offset>("Offset"),
    {"TextRange", GetRangeFrom<0>},
    {"TextRange1", GetRangeFrom<1>},
    documentMember<DataType::TextLoc>,
    {"Props", GetTextProperties, DataType::PropertyList, SetTextLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of text ----

template <auto End>
Result GetTextRangeEnd(THRSTR*, const Value& value) {
    const auto& text = value.As<DataType::TextRange>();
    return Value(TextLocValue{text.document, text.range.*End});
}

// Another range gives its own end, any other value the place in the text that it names. One that
// names none doesn't mean the user's cursor.
template <auto End>
int32_t SetTextRangeEnd(THRSTR*, Value& target, const Value& value) {
    TextRangeValue given{};
    if (!ReadTextRange(value, &given) || !given.range.begin.object ||
        given.document != target.As<DataType::TextRange>().document)
        return Status::WrongDataType;
    target.Change<DataType::TextRange>().range.*End =
        value.Is(DataType::TextRange) ? given.range.*End : given.range.begin;
    return 0;
}

Result GetRangeText(THRSTR*, const Value& value) {
    const auto& text = value.As<DataType::TextRange>();
    HostSetError(0);
    const OwnedRecord items(ConvGetTextForRange(text.document, text.range, TextItemType::String));
    return AnswerText(items.record);
}

// The range then covers the new text. But one that was made without characters stays without:
// scripts put one text after the other there. What reaches to the end of a text goes on doing so.
int32_t SetRangeText(THRSTR* run, Value& target, const Value& value) {
    // A misspelt member isn't the empty text, which would delete the old one.
    if (value.NamesNothing()) return Status::MissingObject;
    const Result text = ConvertValue(run, DataType::String, value);
    if (!text) return text.Status();
    auto [document, range, emptiedAt] = target.As<DataType::TextRange>();
    const bool isPlace = range.begin == range.end && !(range.begin == emptiedAt);
    const bool endsWithText = range.end.offset == HostConstant::OBJENDOFFSET;
    const LateEvents late;
    const int32_t error = ReplaceText(document, range, text->Characters());
    if (error || (isPlace && endsWithText)) return error;
    emptiedAt = {};
    if (isPlace)
        range.end = range.begin;
    else if (endsWithText)
        range.end.offset = HostConstant::OBJENDOFFSET;
    else if (range.begin == range.end)
        emptiedAt = range.begin;
    target.Change<DataType::TextRange>() = {document, range, emptiedAt};
    return 0;
}
int32_t SetRangeProperties(THRSTR*, Value& target, const Value& value) {
    const auto text = target.As<DataType::TextRange>();
    // FrameMaker would format the character behind an empty range.
    return text.range.begin == text.range.end
               ? 0
               : ApplyTextProperties(text.document, text.range, value);
}

// Everything else is asked of the range's beginning.
Result GetOfRangeBegin(THRSTR* run, const Value& value, const Value& name) {
    const Result begin = GetTextRangeEnd<&HostTextRange::begin>(run, value);
    return GetValueProperty(run, *begin, name);
}

template <auto End>
constexpr Member TextRangeEnd(const char* name) {
    return {name, GetTextRangeEnd<End>, 0, SetTextRangeEnd<End>};
}
template <auto End>
constexpr Member TextRangeObject(const char* name) {
    return ObjectMember<DataType::TextRange, &TextRangeValue::range, End,
                        &HostTextLocation::object>(name);
}
template <auto End>
constexpr Member TextRangeOffset(const char* name) {
    return IntegerMember<DataType::TextRange, &TextRangeValue::range, End,
                         &HostTextLocation::offset>(name);
}

// A range whose ends are set is made anew, also where its text was deleted.
template <MemberSetter* Set>
int32_t SetAnew(THRSTR* run, Value& target, const Value& value) {
    const int32_t status = Set(run, target, value);
    if (!status) target.Change<DataType::TextRange>().emptiedAt = {};
    return status;
}
template <Member (*MakeRow)(const char* name)>
constexpr Member MakesAnew(const char* name) {
    constexpr Member row = MakeRow("");
    return {name, row.get, row.takes, SetAnew<row.set>};
}

constexpr Member textRangeRows[] = {
    documentMember<DataType::TextRange>,
    MakesAnew<TextRangeEnd<&HostTextRange::begin>>("Begin"),
    MakesAnew<TextRangeObject<&HostTextRange::begin>>("BeginObject"),
    MakesAnew<TextRangeOffset<&HostTextRange::begin>>("BeginOffset"),
    MakesAnew<TextRangeEnd<&HostTextRange::end>>("End"),
    MakesAnew<TextRangeObject<&HostTextRange::end>>("EndObject"),
    MakesAnew<TextRangeOffset<&HostTextRange::end>>("EndOffset"),
    {"Text", GetRangeText, 0, SetRangeText},
    {"Props", nullptr, DataType::PropertyList, SetRangeProperties, "Properties"},
};

// ---- Locations among elements ----

int32_t SetElementLocProperties(THRSTR*, Value& target, const Value& value) {
    const auto [document, element] = target.As<DataType::ElementLoc>();
    HostSetError(0);
    const HostTextLocation location = HostElementToTextLocation(document, element);
    return HostError() ? HostError() : ApplyTextProperties(document, location, value);
}

constexpr auto ElementLocation = &ElementLocValue::location;

constexpr Member elementLocRows[] = {
    ObjectMember<DataType::ElementLoc, ElementLocation, &HostElementLocation::parent>("Parent"),
    ObjectMember<DataType::ElementLoc, ElementLocation, &HostElementLocation::child>("Child"),
    IntegerMember<DataType::ElementLoc, ElementLocation, &HostElementLocation::offset>("Offset"),
    {"TextRange", GetInText<DataType::TextLoc, GetRangeFrom<0>>},
    {"TextRange1", GetInText<DataType::TextLoc, GetRangeFrom<1>>},
    documentMember<DataType::ElementLoc>,
    {"Props", GetInText<DataType::TextLoc, GetTextProperties>, DataType::PropertyList,
     SetElementLocProperties, "Properties"},
    {"Text", GetNoText},
};

// ---- Ranges of elements ----

template <auto End>
Result GetElementRangeEnd(THRSTR*, const Value& value) {
    const auto& [document, range] = value.As<DataType::ElementRange>();
    return Value(ElementLocValue{document, range.*End});
}

// A place in another document changes nothing.
template <auto End>
int32_t SetElementRangeEnd(THRSTR* run, Value& target, const Value& value) {
    const uint32_t type = value.Is(DataType::ElementRange) ? value.Type() : DataType::ElementLoc;
    const Result place = ConvertValue(run, type, value);
    if (!place) return Status::WrongDataType;
    if (DocumentOfValue(*place) != target.As<DataType::ElementRange>().document) return 0;
    target.Change<DataType::ElementRange>().range.*End =
        type == DataType::ElementRange ? place->As<DataType::ElementRange>().range.*End
                                       : place->As<DataType::ElementLoc>().location;
    return 0;
}
template <auto End>
constexpr Member ElementRangeEnd(const char* name) {
    return {name, GetElementRangeEnd<End>, 0, SetElementRangeEnd<End>};
}
template <auto End, auto Object>
constexpr Member ElementRangeObject(const char* name) {
    return ObjectMember<DataType::ElementRange, &ElementRangeValue::range, End, Object>(name);
}
template <auto End>
constexpr Member ElementRangeOffset(const char* name) {
    return IntegerMember<DataType::ElementRange, &ElementRangeValue::range, End,
                         &HostElementLocation::offset>(name);
}

// What the host is to do with the elements, it does with their text.
template <MemberSetter* Apply>
int32_t SetInElementText(THRSTR* run, Value& target, const Value& value) {
    Result text = ConvertValue(run, DataType::TextRange, target);
    return text ? Apply(run, *text, value) : text.Status();
}

constexpr Member elementRangeRows[] = {
    documentMember<DataType::ElementRange>,
    ElementRangeEnd<&HostElementRange::begin>("Begin"),
    ElementRangeObject<&HostElementRange::begin, &HostElementLocation::parent>("BeginParent"),
    ElementRangeObject<&HostElementRange::begin, &HostElementLocation::child>("BeginChild"),
    ElementRangeOffset<&HostElementRange::begin>("BeginOffset"),
    ElementRangeEnd<&HostElementRange::end>("End"),
    ElementRangeObject<&HostElementRange::end, &HostElementLocation::parent>("EndParent"),
    ElementRangeObject<&HostElementRange::end, &HostElementLocation::child>("EndChild"),
    ElementRangeOffset<&HostElementRange::end>("EndOffset"),
    {"Text", GetInText<DataType::TextRange, GetRangeText>, 0, SetInElementText<SetRangeText>},
    {"Props", nullptr, DataType::PropertyList, SetInElementText<SetRangeProperties>, "Properties"},
};

}  // namespace

constinit const ValueMembers textLocMembers{"TextLoc", textLocRows, GetTextProperty};
constinit const ValueMembers textRangeMembers{"TextRange", textRangeRows, GetOfRangeBegin};
constinit const ValueMembers elementLocMembers{"ElementLoc", elementLocRows};
constinit const ValueMembers elementRangeMembers{"ElementRange", elementRangeRows};
