// The value classes: their constructors, texts, conversions and comparisons. What they do with
// documents stands in text_operations.cpp.
#include <cmath>

#include "base/format.h"
#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/metrics.h"
#include "vm/values/fields.h"
#include "vm/values/names.h"
#include "vm/values/text_operations.h"
#include "vm/values/value_class_methods.h"

namespace KyxFm {

namespace {

constexpr int32_t MissingParm = KyxStatus::MissingParm;

[[noreturn]] void Refuse(int32_t status = KyxStatus::InvalidDataType) {
    throw VmError{status};
}

template <class Record>
void ReadSelf(const VmCall& call, Record& record) {
    ReadFields(call.session, call.self, record);
}

// ---- Comparisons ----

// An object with text counts as its beginning.
bool ReadOther(const KYxSessionT& session, KyxHandle value, TextLocValue& record) {
    if (session.IsInstanceOf(value, FmClass::FmObject)) {
        const VmObjectIds ids = GetObjectIds(session, value);
        record = {ids.document, {ids.object, 0}};
        return true;
    }
    if (!IsRecord<TextLocValue>(session, value)) return false;
    ReadFields(session, value, record);
    return true;
}
template <class Record>
bool ReadOther(const KYxSessionT& session, KyxHandle value, Record& record) {
    if (!IsRecord<Record>(session, value)) return false;
    ReadFields(session, value, record);
    return true;
}

// `direction` is -1 where the argument stands on the left.
template <class Record, int direction>
KyxHandle Compare(VmCall& call) {
    OwnedRecord<Record> own, other;
    ReadSelf(call, own.record);
    if (!call.Has(0) || !ReadOther(call.session, call.Argument(0), other.record))
        return call.CompareIdentity();
    return call.session.NewInteger(direction * CompareFields(own.record, other.record));
}

// ---- Constructors ----

void SetField(const VmCall& call, const char16_t* name, KyxHandle value) {
    call.session.SetField(call.self, name, value);
}

HostMetric ScaledMetric(double value, HostMetric unit) {
    const double metric = value * unit;
    if (!(metric > INT32_MIN - 1.0 && metric < INT32_MAX + 1.0)) Refuse(KyxStatus::OutOfRange);
    return static_cast<HostMetric>(metric);
}

KyxHandle InitMetric(VmCall& call) {
    const KYxSessionT& session = call.session;
    HostMetric metric = 0;
    if (const KyxHandle value = call.Has(0) ? session.GetArgument(call.scope, 0) : 0) {
        if (session.IsInstanceOf(value, FmClass::FmMetric)) {
            metric = ReadVmMetric(session, value);
        } else {
            const HostMetric unit = call.Has(1) ? UnitFactorByName(call.TextAt(1)) : HostOnePoint;
            const bool isNumber =
                session.IsInteger(value) || session.IsInstanceOf(value, u"Number");
            if (!unit || !isNumber) Refuse();
            metric = ScaledMetric(session.ToReal(value), unit);
        }
    }
    session.SetNativeData(call.self, static_cast<uint32_t>(metric));
    return 0;
}

KyxHandle InitTextLoc(VmCall& call) {
    const KYxSessionT& session = call.session;
    const KyxHandle object = call.Has(0) ? call.Argument(0) : session.NewNull();
    if (call.Has(0)) ReadVmObjectIds(session, object);
    SetField(call, u"textObject", object);
    SetField(call, u"offset", session.NewInteger(call.IntegerAt(1, 0)));
    return 0;
}

KyxHandle InitElementLoc(VmCall& call) {
    const KYxSessionT& session = call.session;
    const auto elementAt = [&](int32_t index) {
        if (!call.Has(index)) return session.NewNull();
        const KyxHandle element = call.Argument(index);
        if (!session.IsNull(element) && !session.IsInstanceOf(element, u"FmElement")) Refuse();
        return element;
    };
    const KyxHandle parent = elementAt(0), child = elementAt(1);
    SetField(call, u"parent", parent);
    SetField(call, u"child", child);
    SetField(call, u"offset", session.NewInteger(call.IntegerAt(2, 0)));
    return 0;
}

// A range is made from the selection, another range, or one or two places.
template <class Range, class Place>
KyxHandle InitRange(VmCall& call) {
    const KYxSessionT& session = call.session;
    Range range = {};
    if (!call.Has(0)) {
        range.document = HostGetId(0, 0, PropertyCode::ActiveDoc);
        HostSetError(0);
        if constexpr (std::is_same_v<Range, TextRangeValue>)
            range.range = HostGetTextRange(0, range.document, PropertyCode::TextSelection);
        else
            range.range = HostGetElementRange(0, range.document, PropertyCode::ElementSelection);
        if (!range.document || HostError()) Refuse(MissingParm);
    } else if (const KyxHandle first = call.Argument(0); IsRecord<Range>(session, first)) {
        ReadFields(session, first, range);
    } else {
        Place begin = {}, end = {};
        if (!IsRecord<Place>(session, first)) Refuse();
        ReadFields(session, first, begin);
        end = begin;
        if (call.Has(1)) {
            if (!IsRecord<Place>(session, call.Argument(1))) Refuse();
            ReadFields(session, call.Argument(1), end);
            if (end.document != begin.document) Refuse();
        }
        range = {begin.document, {begin.location, end.location}};
    }
    WriteFields(session, call.self, range);
    return 0;
}

KyxHandle InitAttribute(VmCall& call) {
    const KYxSessionT& session = call.session;
    if (!call.Has(0)) Refuse(MissingParm);
    if (session.IsString(call.Argument(0))) SetField(call, u"name", call.Argument(0));
    const KyxHandle values = call.Has(1) ? call.Argument(1) : session.NewNull();
    if (!session.IsArray(values) && !session.IsString(values) && !session.IsNull(values)) Refuse();
    SetField(call, u"values", values);
    bool isAllowed = false;
    if (call.Has(2))
        if (const KyxHandle given = call.Argument(2);
            session.IsInteger(given) || session.IsBoolean(given))
            isAllowed = session.ToBoolean(given);
    SetField(call, u"allowAsSpecial", session.NewBoolean(isAllowed));
    return 0;
}

KyxHandle InitAttributeDef(VmCall& call) {
    if (!call.Has(0)) Refuse(MissingParm);
    OwnedRecord<HostAttributeDef> definition;
    definition.record.name = NewHostText(call.TextAt(0));
    definition.record.type = call.IntegerAt(1, 0);
    WriteFields(call.session, call.self, definition.record);
    return 0;
}

KyxHandle InitPoint(VmCall& call) {
    const auto metricAt = [&](int32_t index) {
        return call.Has(index) ? ReadVmMetric(call.session, call.Argument(index)) : 0;
    };
    WriteFields(call.session, call.self, HostPoint{metricAt(0), metricAt(1)});
    return 0;
}

KyxHandle InitTab(VmCall& call) {
    OwnedRecord<HostTab> tab({0, 1, nullptr, '.'});
    if (call.Has(0)) tab.record.position = ReadVmMetric(call.session, call.Argument(0));
    tab.record.alignment = static_cast<uint8_t>(call.IntegerAt(1, 1));
    if (call.Has(2)) tab.record.leader = NewHostText(call.TextAt(2));
    if (call.Has(3)) tab.record.decimal = static_cast<uint8_t>(call.TextAt(3).c_str()[0]);
    WriteFields(call.session, call.self, tab.record);
    return 0;
}

KyxHandle InitTextItem(VmCall& call) {
    const KYxSessionT& session = call.session;
    SetField(call, u"dataType", session.NewInteger(call.IntegerAt(0, TextItemType::LineBegin)));
    SetField(call, u"offset", session.NewInteger(call.IntegerAt(1, 0)));
    SetField(call, u"data", call.Has(2) ? call.Argument(2) : session.NewInteger(0));
    return 0;
}

KyxHandle InitCatalogEntry(VmCall& call) {
    const KYxSessionT& session = call.session;
    if (call.Has(0) && !session.IsFmObjectOfType(call.Argument(0), ObjectType::ElementDef))
        Refuse();
    if (call.Has(1) && !session.IsInteger(call.Argument(1))) Refuse();
    SetField(call, u"eltDef", call.Has(0) ? call.Argument(0) : session.NewNull());
    SetField(call, u"type", call.Has(1) ? call.Argument(1) : session.NewNull());
    return 0;
}

// ---- Metrics ----

// A conversion takes no arguments.
void RefuseArguments(const VmCall& call) {
    if (call.Has(0)) Refuse(KyxStatus::ReadOnly);
}

HostMetric OwnMetric(const VmCall& call) {
    return static_cast<HostMetric>(call.session.GetNativeData(call.self));
}

KyxHandle MetricToNumber(VmCall& call) {
    RefuseArguments(call);
    return call.session.NewReal(OwnMetric(call) / 65536.0);
}
KyxHandle MetricToString(VmCall& call) {
    RefuseArguments(call);
    return call.session.NewString(FormatText("FmMetric(%f)", HostMetricToPoints(OwnMetric(call))));
}
KyxHandle MetricToInteger(VmCall& call) {
    RefuseArguments(call);
    return call.session.NewInteger(OwnMetric(call) >> 16);
}

// Numbers count as points, and are cut as they are when a property gets them.
template <int direction>
KyxHandle CompareMetrics(VmCall& call) {
    const KYxSessionT& session = call.session;
    const double own = OwnMetric(call) / 65536.0;
    double other = 0;
    if (const KyxHandle value = call.Has(0) ? call.Argument(0) : 0) {
        if (session.IsInstanceOf(value, FmClass::FmMetric))
            other = ReadVmMetric(session, value) / 65536.0;
        else if (session.IsInteger(value) || session.IsInstanceOf(value, u"Number"))
            other = std::trunc(session.ToReal(value) * 65536) / 65536;
        else
            return call.CompareIdentity();
    }
    return session.NewInteger(direction * (own < other ? -1 : own > other));
}

// ---- Places ----

template <class Place>
std::string NameObject(const KYxSessionT& session, const Place& place, HostId object) {
    return FormatObjectName(session, place.document, object);
}

KyxHandle TextLocToString(VmCall& call) {
    TextLocValue own = {};
    ReadSelf(call, own);
    if (call.Has(0)) return 0;
    return call.session.NewString(FormatText("FmTextLoc(%s,%ld)",
                                             NameObject(call.session, own, own.location.object),
                                             own.location.offset));
}
KyxHandle TextLocToInteger(VmCall& call) {
    TextLocValue own = {};
    ReadSelf(call, own);
    return call.Has(0) ? 0 : call.session.NewInteger(own.location.offset);
}
KyxHandle TextLocToRange(VmCall& call) {
    TextLocValue own = {};
    ReadSelf(call, own);
    return call.Has(0)
               ? 0
               : MakeVmTextRange(call.session, {own.document, {own.location, own.location}});
}
KyxHandle TextRangeToString(VmCall& call) {
    TextRangeValue own = {};
    ReadSelf(call, own);
    return call.session.NewString(
        FormatText("FmTextRange((%s,%ld},{%s,%ld})",
                   NameObject(call.session, own, own.range.begin.object), own.range.begin.offset,
                   NameObject(call.session, own, own.range.end.object), own.range.end.offset));
}
KyxHandle ElementLocToString(VmCall& call) {
    RefuseArguments(call);
    ElementLocValue own = {};
    ReadSelf(call, own);
    return call.session.NewString(
        FormatText("FmElementLoc(%s,%s,%ld)", NameObject(call.session, own, own.location.parent),
                   NameObject(call.session, own, own.location.child), own.location.offset));
}
KyxHandle ElementLocToInteger(VmCall& call) {
    RefuseArguments(call);
    ElementLocValue own = {};
    ReadSelf(call, own);
    return call.session.NewInteger(own.location.offset);
}
KyxHandle ElementRangeToString(VmCall& call) {
    ElementRangeValue own = {};
    ReadSelf(call, own);
    const auto name = [&](HostId element) { return NameObject(call.session, own, element); };
    const HostElementLocation &begin = own.range.begin, &end = own.range.end;
    return call.session.NewString(FormatText("FmElementRange((%s,%s,%ld},(%s,%s,%ld})",
                                             name(begin.parent), name(begin.child), begin.offset,
                                             name(end.parent), name(end.child), end.offset));
}

// ---- Texts of the other values ----

// " <No values>", " value=a" or " values=a,b".
std::string ListTexts(const HostStringList& texts, const char* none, const char* one,
                      const char* several) {
    if (!texts.count) return none;
    std::string list = texts.count == 1 ? one : several;
    for (uint32_t i = 0; i < texts.count; ++i) {
        if (i) list += ',';
        list += View(texts.items[i]);
    }
    return list;
}

template <class Attribute>
std::string TextOf(const KYxSessionT&, const Attribute& attribute, const char* format) {
    return FormatText(format, View(attribute.name), attribute.flags,
                      attribute.allowed ? "True" : "False") +
           ListTexts(attribute.values, " <No values>", " value=", " values=");
}
std::string TextOf(const KYxSessionT& session, const HostAttribute& attribute) {
    return TextOf(session, attribute, "FmAttribute Name=%s(%X,%s)");
}
std::string TextOf(const KYxSessionT& session, const HostAttributeEx& attribute) {
    return TextOf(session, attribute, "FmAttributeEx Name=%s(%X,%s)");
}
std::string TextOf(const KYxSessionT&, const HostAttributeDef& definition) {
    std::string text = FormatText("FmAttributeDef name=%s type=%s", View(definition.name),
                                  AttributeTypeName(definition.type));
    if (definition.required) text += " required=True";
    if (definition.flags & 2) text += " hidden=True";
    if (definition.flags & 1) text += " readOnly=True";
    if (definition.flags & 4) text += " fixed=True";
    if (definition.rangeMinimum) text += std::string(" rangeMin=") + definition.rangeMinimum;
    if (definition.rangeMaximum) text += std::string(" rangeMax=") + definition.rangeMaximum;
    constexpr uint32_t choices = 2;
    if (definition.type == choices)
        text += ListTexts(definition.choices, " <no choices>", " choice=", " choice=");
    return text + ListTexts(definition.defaults, " <no defValues>", " defValue=", " defValue=");
}
std::string TextOf(const KYxSessionT&, const HostPoint& point) {
    return FormatText("FmPoint(%f,%f)", HostMetricToPoints(point.x), HostMetricToPoints(point.y));
}
std::string TextOf(const KYxSessionT&, const HostTab& tab) {
    std::string text =
        FormatText("FmTab(%f,%s", HostMetricToPoints(tab.position), TabTypeName(tab.alignment));
    if (!View(tab.leader).empty()) text += std::string(",leader=") + tab.leader;
    if (tab.decimal) text += std::string(",decimal=") + static_cast<char>(tab.decimal);
    return text + ")";
}
std::string TextOf(const KYxSessionT& session, const TextItemValue& record) {
    const HostTextItem& item = record.item;
    const std::string text =
        FormatText("FmTextItem %X offset=%ld type=%s data=", record.document, item.offset,
                   TextItemTypeName(static_cast<int32_t>(item.type)));
    switch (item.type) {
        case TextItemType::String:
            return text + std::string(View(item.text));
        case TextItemType::LineBegin:
            return text + "<None>";
        case TextItemType::LineEnd:
            return text + (item.object == 1   ? "ftiHardLineEnd"
                           : item.object == 2 ? "ftiHyphenLineEnd"
                                              : "0");
        case TextItemType::CharPropsChange:
            return text + FormatText("%ld", static_cast<int32_t>(item.object));
        default:
            return text + FormatObjectName(session, record.document, item.object);
    }
}
std::string TextOf(const KYxSessionT& session, const ElementCatalogEntryValue& record) {
    return FormatText("FmEltCatEntry %s type=%s",
                      FormatObjectName(session, record.document, record.entry.object),
                      ValidityFlagsName(static_cast<int32_t>(record.entry.flags)));
}

template <class Record>
KyxHandle ToString(VmCall& call) {
    OwnedRecord<Record> own;
    ReadSelf(call, own.record);
    return call.session.NewString(TextOf(call.session, own.record));
}

// ---- The methods ----

constexpr MethodRow MetricRows[] = {
    {u"onInit", Native<InitMetric>},       {u"toNumber", Native<MetricToNumber>},
    {u"toString", Native<MetricToString>}, {u"toInteger", Native<MetricToInteger>},
    {u"<=>", Native<CompareMetrics<1>>},   {u"<=>R", Native<CompareMetrics<-1>>},
};
constexpr MethodRow TextLocRows[] = {
    {u"onInit", Native<InitTextLoc>},
    {u"<=>", Native<Compare<TextLocValue, 1>>},
    {u"<=>R", Native<Compare<TextLocValue, -1>>},
    {u"toString", Native<TextLocToString>},
    {u"toInteger", Native<TextLocToInteger>},
    {u"toTextRange", Native<TextLocToRange>},
    {u"toElementLoc", Native<TextLocToElementLoc>},
    {u"addText", Native<AddTextAtLoc>},
    {u"appendText", Native<AddTextAtLoc>},
    {u"getTextProp", Native<GetTextProp>},
    {u"getTextProps", Native<GetTextProps>},
    {u"importFile", Native<ImportFile>},
    {u"find", Native<FindFromLoc>},
    {u"makeVar", Native<MakeAtLoc>, ObjectType::Var},
    {u"makeXRef", Native<MakeAtLoc>, ObjectType::XRef},
    {u"makeTable", Native<MakeTable>, ObjectType::Tbl},
    {u"makeElement", Native<MakeAtLoc>, ObjectType::Element},
    {u"makeRubi", Native<MakeAtLoc>, ObjectType::Rubi},
    {u"makeAFrame", Native<MakeAtLoc>, ObjectType::AFrame},
    {u"makeFootnote", Native<MakeAtLoc>, ObjectType::Fn},
    {u"makeMarker", Native<MakeAtLoc>, ObjectType::Marker},
    {u"makeTiApiClient", Native<MakeAtLoc>, ObjectType::TiApiClient},
};
constexpr MethodRow TextRangeRows[] = {
    {u"onInit", Native<InitRange<TextRangeValue, TextLocValue>>},
    {u"<=>", Native<Compare<TextRangeValue, 1>>},
    {u"<=>R", Native<Compare<TextRangeValue, -1>>},
    {u"addText", Native<AddTextToRange>},
    {u"appendText", Native<AppendTextToRange>},
    {u"toString", Native<TextRangeToString>},
    {u"setTextProp", Native<SetTextProp>},
    {u"setTextProps", Native<SetTextProps>},
    {u"toElementRange", Native<TextRangeToElementRange>},
    {u"textItems", Native<ListTextItems>},
    {u"text", Native<ReadText>},
    {u"deleteText", Native<DeleteRange>},
    {u"scrollTo", Native<ScrollToRange>},
};
constexpr MethodRow ElementLocRows[] = {
    {u"onInit", Native<InitElementLoc>},
    {u"<=>", Native<Compare<ElementLocValue, 1>>},
    {u"<=>R", Native<Compare<ElementLocValue, -1>>},
    {u"toString", Native<ElementLocToString>},
    {u"toInteger", Native<ElementLocToInteger>},
    {u"toTextLoc", Native<ElementLocToTextLoc>},
    {u"addText", Native<AddTextAtElementLoc>},
    {u"appendText", Native<AddTextAtElementLoc>},
    {u"makeElement", Native<MakeElementInHierarchy>},
    {u"makeBookComponent", Native<MakeBookComponentInHierarchy>},
};
constexpr MethodRow ElementRangeRows[] = {
    {u"onInit", Native<InitRange<ElementRangeValue, ElementLocValue>>},
    {u"<=>", Native<Compare<ElementRangeValue, 1>>},
    {u"<=>R", Native<Compare<ElementRangeValue, -1>>},
    {u"addText", Native<AddTextToElementRange>},
    {u"appendText", Native<AppendTextToElementRange>},
    {u"toString", Native<ElementRangeToString>},
    {u"toTextRange", Native<ElementRangeToTextRange>},
};
template <class Record, NativeFunction init>
constexpr MethodRow RecordRows[] = {
    {u"onInit", Native<init>},
    {u"<=>", Native<Compare<Record, 1>>},
    {u"<=>R", Native<Compare<Record, -1>>},
    {u"toString", Native<ToString<Record>>},
};
constexpr MethodRow PropValsRows[] = {
    {u"onInit", Native<InitPropVals>},
    {u"onDelete", Native<DeletePropVals>},
};

}  // namespace

constinit const std::span<const MethodRow> FmMetricMethods = MetricRows;
constinit const std::span<const MethodRow> FmTextLocMethods = TextLocRows;
constinit const std::span<const MethodRow> FmTextRangeMethods = TextRangeRows;
constinit const std::span<const MethodRow> FmElementLocMethods = ElementLocRows;
constinit const std::span<const MethodRow> FmElementRangeMethods = ElementRangeRows;
constinit const std::span<const MethodRow> FmAttributeMethods =
    RecordRows<HostAttribute, InitAttribute>;
constinit const std::span<const MethodRow> FmAttributeExMethods =
    RecordRows<HostAttributeEx, InitAttribute>;
constinit const std::span<const MethodRow> FmAttributeDefMethods =
    RecordRows<HostAttributeDef, InitAttributeDef>;
constinit const std::span<const MethodRow> FmPointMethods = RecordRows<HostPoint, InitPoint>;
constinit const std::span<const MethodRow> FmTabMethods = RecordRows<HostTab, InitTab>;
constinit const std::span<const MethodRow> FmTextItemMethods =
    RecordRows<TextItemValue, InitTextItem>;
constinit const std::span<const MethodRow> FmEltCatEntryMethods =
    RecordRows<ElementCatalogEntryValue, InitCatalogEntry>;
constinit const std::span<const MethodRow> FmPropValsMethods = PropValsRows;

}  // namespace KyxFm
