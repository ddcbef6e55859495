#include "vm/values/objects.h"

#include <cmath>

#include "base/format.h"
#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "vm/values/fields.h"

namespace KyxFm {

// ---- FrameMaker's objects ----

namespace {

bool IsFile(HostId object) {
    return HostTypeOf(object) == ObjectType::Book || HostTypeOf(object) == ObjectType::Doc;
}

}  // namespace

bool VmObjectIds::IsOfMenu() const {
    const HostObjectType type = HostTypeOf(object);
    return type >= ObjectType::Menu && type <= ObjectType::MenuItemSeparator;
}

HostId VmObjectIds::DocumentOfMembers() const {
    const bool isMenu = HostTypeOf(object) == ObjectType::Menu && !document;
    return IsFile(object) || isMenu ? object : document;
}

KyxHandle MakeVmObject(const KYxSessionT& session, HostId document, HostId object) {
    const HostObjectType type = HostTypeOf(object);
    const KYxExtCDBaseT* cls = type ? session.ClassForObjectType(type) : nullptr;
    if (!cls || !cls->id) return 0;
    const KyxHandle value = session.NewObject(*cls);
    session.SetNativeData(value, VmObjectIds{IsFile(object) ? 0 : document, object}.Packed());
    return value;
}

VmObjectIds GetObjectIds(const KYxSessionT& session, KyxHandle value) {
    const uint64_t packed = session.GetNativeData(value);
    return {static_cast<HostId>(packed >> 32), static_cast<HostId>(packed)};
}

VmObjectIds ReadVmObjectIds(const KYxSessionT& session, KyxHandle value) {
    if (!session.IsInstanceOf(value, FmClass::FmObject)) throw VmError{KyxStatus::InvalidDataType};
    return GetObjectIds(session, value);
}

std::string FormatObjectName(const KYxSessionT& session, HostId document, HostId object) {
    const KYxExtCDBaseT* cls = session.ClassForObjectType(HostTypeOf(object));
    const std::string name = cls && cls->row ? FromVmText(cls->row->name) : "";
    return FormatText("%s(%X,%X))", name, document, object);
}

// ---- New values ----

KyxHandle MakeVmMetric(const KYxSessionT& session, HostMetric metric) {
    const KyxHandle value = session.NewObject(session.Class(FmClass::FmMetric));
    session.SetNativeData(value, static_cast<uint32_t>(metric));
    return value;
}

KyxHandle MakeVmTextLoc(const KYxSessionT& session, const TextLocValue& place) {
    return MakeRecord(session, place);
}
KyxHandle MakeVmTextRange(const KYxSessionT& session, const TextRangeValue& range) {
    return MakeRecord(session, range);
}
KyxHandle MakeVmElementLoc(const KYxSessionT& session, const ElementLocValue& place) {
    return MakeRecord(session, place);
}
KyxHandle MakeVmElementRange(const KYxSessionT& session, const ElementRangeValue& range) {
    return MakeRecord(session, range);
}

namespace {

template <class Item, class Make>
KyxHandle MakeVmArray(const KYxSessionT& session, const HostList<Item>& list, Make make,
                      FmClass elements = FmClass::None) {
    const KyxHandle array = session.NewArray(list.count);
    for (uint32_t i = 0; i < list.count; ++i) session.ArrayAppend(array, make(list.items[i]));
    if (elements != FmClass::None) session.SetArrayClass(array, session.Class(elements).id);
    return array;
}

template <class Item>
KyxHandle MakeVmRecordArray(const KYxSessionT& session, const HostList<Item>& list) {
    return MakeVmArray(
        session, list, [&](const Item& item) { return MakeRecord(session, item); },
        ValueClass<Item>::Class);
}

}  // namespace

KyxHandle MakeVmStringArray(const KYxSessionT& session, const HostStringList& list) {
    return MakeVmArray(session, list,
                       [&](const char* text) { return session.NewString(View(text)); });
}
KyxHandle MakeVmIntArray(const KYxSessionT& session, const HostIntList& list) {
    return MakeVmArray(session, list, [&](int32_t item) { return session.NewInteger(item); });
}
KyxHandle MakeVmObjectArray(const KYxSessionT& session, HostId document, const HostIntList& list) {
    return MakeVmArray(
        session, list,
        [&](int32_t id) { return MakeVmObject(session, document, static_cast<HostId>(id)); },
        FmClass::FmObject);
}
KyxHandle MakeVmTextItemArray(const KYxSessionT& session, HostId document,
                              const HostTextItemList& list) {
    return MakeVmArray(
        session, list,
        [&](const HostTextItem& item) {
            return MakeRecord(session, TextItemValue{document, item});
        },
        FmClass::FmTextItem);
}
KyxHandle MakeVmAttributeArray(const KYxSessionT& session, const HostAttributeList& list) {
    return MakeVmRecordArray(session, list);
}
KyxHandle MakeVmAttributeExArray(const KYxSessionT& session, const HostAttributeExList& list) {
    return MakeVmRecordArray(session, list);
}
KyxHandle MakeVmAttributeDefArray(const KYxSessionT& session, const HostAttributeDefList& list) {
    return MakeVmRecordArray(session, list);
}

// ---- Reading ----

char* NewHostText(const std::string& text) {
    char* copy = StrDup(text);
    if (!copy) throw VmError{KyxStatus::MemoryFailure};
    return copy;
}

int32_t ReadVmInteger(const KYxSessionT& session, KyxHandle value, bool objectsAllowed) {
    if (session.IsInteger(value)) return Narrow32(session.ToInteger(value));
    if (session.IsBoolean(value)) return session.ToBoolean(value);
    if (session.IsNull(value)) return 0;
    if (session.IsInstanceOf(value, u"Number")) {
        const double number = session.ToReal(value);
        if (!(std::fabs(number) < 0x1p63)) throw VmError{KyxStatus::OutOfRange};
        return Narrow32(static_cast<int64_t>(number));
    }
    if (objectsAllowed) return static_cast<int32_t>(ReadVmObjectIds(session, value).object);
    throw VmError{KyxStatus::InvalidDataType};
}

namespace {

HostMetric MetricOfPoints(double points) {
    const double metric = points * 65536;
    if (!(metric > INT32_MIN - 1.0 && metric < INT32_MAX + 1.0))
        throw VmError{KyxStatus::OutOfRange};
    return static_cast<HostMetric>(metric);
}

// Objects that hold text stand for their beginning.
bool IsObjectWithText(const KYxSessionT& session, KyxHandle value, VmObjectIds& ids) {
    if (!session.IsInstanceOf(value, FmClass::FmObject)) return false;
    ids = GetObjectIds(session, value);
    const HostObjectType type = HostTypeOf(ids.object);
    return type == ObjectType::Pgf || type == ObjectType::TextLine;
}

template <class Record>
Record ReadPlace(const KYxSessionT& session, KyxHandle value) {
    Record record = {};
    ReadFields(session, value, record);
    return record;
}

}  // namespace

HostMetric ReadVmMetric(const KYxSessionT& session, KyxHandle value) {
    if (session.IsInstanceOf(value, FmClass::FmMetric))
        return static_cast<HostMetric>(session.GetNativeData(value));
    if (session.IsInstanceOf(value, u"Number")) return MetricOfPoints(session.ToReal(value));
    if (session.IsInteger(value))
        return MetricOfPoints(static_cast<double>(session.ToInteger(value)));
    throw VmError{KyxStatus::InvalidDataType};
}

TextLocValue ReadVmTextLoc(const KYxSessionT& session, KyxHandle value) {
    if (IsRecord<TextLocValue>(session, value)) return ReadPlace<TextLocValue>(session, value);
    const TextRangeValue range = ReadVmTextRange(session, value);
    return {range.document, range.range.begin};
}

TextRangeValue ReadVmTextRange(const KYxSessionT& session, KyxHandle value) {
    if (IsRecord<TextRangeValue>(session, value)) return ReadPlace<TextRangeValue>(session, value);
    TextLocValue place = {};
    VmObjectIds ids = {};
    if (IsRecord<TextLocValue>(session, value))
        place = ReadPlace<TextLocValue>(session, value);
    else if (IsObjectWithText(session, value, ids))
        place = {ids.document, {ids.object, 0}};
    else
        throw VmError{KyxStatus::InvalidDataType};
    return {place.document, {place.location, place.location}};
}

ElementLocValue ReadVmElementLoc(const KYxSessionT& session, KyxHandle value) {
    if (IsRecord<ElementLocValue>(session, value))
        return ReadPlace<ElementLocValue>(session, value);
    const ElementRangeValue range = ReadVmElementRange(session, value);
    return {range.document, range.range.begin};
}

ElementRangeValue ReadVmElementRange(const KYxSessionT& session, KyxHandle value) {
    if (IsRecord<ElementRangeValue>(session, value))
        return ReadPlace<ElementRangeValue>(session, value);
    if (!IsRecord<ElementLocValue>(session, value)) throw VmError{KyxStatus::InvalidDataType};
    const ElementLocValue place = ReadPlace<ElementLocValue>(session, value);
    return {place.document, {place.location, place.location}};
}

namespace {

// Grows with what was read, so that the owner can free it at any time.
template <class Item, class Read>
void ReadVmList(const KYxSessionT& session, KyxHandle value, HostList<Item>& list, Read read) {
    const bool isArray = session.IsArray(value);
    const int32_t count = isArray ? session.ArrayLength(value) : 1;
    FreeRecord(list);
    if (count < 1) return;
    list.items = static_cast<Item*>(HostAllocateZeroed(count, sizeof(Item)));
    if (!list.items) throw VmError{KyxStatus::MemoryFailure};
    for (int32_t i = 0; i < count; ++i) {
        const KyxHandle element = isArray ? session.ArrayGet(value, i) : value;
        // The item counts before it is read: half of it may stand there when that fails.
        ++list.count;
        if (!read(element, list.items[list.count - 1])) --list.count;
    }
}

// Elements of other classes are passed over, but a single value must be of this one.
template <class Item>
void ReadVmRecordList(const KYxSessionT& session, KyxHandle value, HostList<Item>& list) {
    if (!session.IsArray(value) && !IsRecord<Item>(session, value))
        throw VmError{KyxStatus::InvalidDataType};
    ReadVmList(session, value, list, [&](KyxHandle element, Item& item) {
        if (!IsRecord<Item>(session, element)) return false;
        ReadFields(session, element, item);
        return true;
    });
}

void ReadVmPoint(const KYxSessionT& session, KyxHandle value, HostPoint& point) {
    if (IsRecord<HostPoint>(session, value)) return ReadFields(session, value, point);
    point.x = point.y = ReadVmMetric(session, value);
}

void ReadVmTab(const KYxSessionT& session, KyxHandle value, HostTab& tab) {
    tab.alignment = 1;
    tab.decimal = '.';
    if (IsRecord<HostTab>(session, value)) return ReadFields(session, value, tab);
    tab.position = ReadVmMetric(session, value);
    tab.leader = NewHostText("");
}

void ReadVmIntList(const KYxSessionT& session, KyxHandle value, HostIntList& list) {
    ReadVmList(session, value, list, [&](KyxHandle element, int32_t& item) {
        item = ReadVmInteger(session, element, true);
        return true;
    });
}
void ReadVmMetricList(const KYxSessionT& session, KyxHandle value, HostMetricList& list) {
    ReadVmList(session, value, list, [&](KyxHandle element, HostMetric& item) {
        item = ReadVmMetric(session, element);
        return true;
    });
}
void ReadVmPointList(const KYxSessionT& session, KyxHandle value, HostPointList& list) {
    ReadVmList(session, value, list, [&](KyxHandle element, HostPoint& item) {
        ReadVmPoint(session, element, item);
        return true;
    });
}
void ReadVmTabList(const KYxSessionT& session, KyxHandle value, HostTabList& list) {
    ReadVmList(session, value, list, [&](KyxHandle element, HostTab& item) {
        ReadVmTab(session, element, item);
        return true;
    });
}

}  // namespace

void ReadVmStringList(const KYxSessionT& session, KyxHandle value, HostStringList& list) {
    ReadVmList(session, value, list, [&](KyxHandle element, char*& item) {
        item = NewHostText(session.ToString(element));
        return true;
    });
}
void ReadVmAttributeList(const KYxSessionT& session, KyxHandle value, HostAttributeList& list) {
    ReadVmRecordList(session, value, list);
}

// ---- Values of any type ----

bool ReadVmValueAs(const KYxSessionT& session, KyxHandle value, uint32_t type,
                   HostTypedValue& result) {
    result = {type, {}};
    switch (type) {
        case DataType::Integer:
        case DataType::Id:
            result.integer = ReadVmInteger(session, value, true);
            return true;
        case DataType::Metric:
            result.metric = ReadVmMetric(session, value);
            return true;
        case DataType::String:
            if (!session.IsNull(value)) result.text = NewHostText(session.ToString(value));
            return true;
        case DataType::Metrics:
            return ReadVmMetricList(session, value, result.metrics), true;
        case DataType::Strings:
            return ReadVmStringList(session, value, result.strings), true;
        case DataType::Points:
            return ReadVmPointList(session, value, result.points), true;
        case DataType::Tabs:
            return ReadVmTabList(session, value, result.tabs), true;
        case DataType::TextLoc:
            result.location = ReadVmTextLoc(session, value).location;
            return true;
        case DataType::TextRange:
            result.range = ReadVmTextRange(session, value).range;
            return true;
        case DataType::Ints:
            return ReadVmIntList(session, value, result.ints), true;
        case DataType::AttributeDefs:
            return ReadVmRecordList(session, value, result.attributeDefs), true;
        case DataType::Attributes:
            return ReadVmRecordList(session, value, result.attributes), true;
        case DataType::AttributesEx:
            return ReadVmRecordList(session, value, result.attributesEx), true;
        case DataType::ElementRange: {
            HostElementRange range = ReadVmElementRange(session, value).range;
            result.elementRange = &range;
            if (!MakeOwnCopy(result.elementRange)) throw VmError{KyxStatus::MemoryFailure};
            return true;
        }
        default:
            result = {};
            return false;
    }
}

namespace {

struct TypeOfClass {
    const char16_t* cls;
    uint32_t type;
};

// By the class of the elements.
uint32_t TypeOfArray(const KYxSessionT& session, KyxHandle array) {
    constexpr TypeOfClass types[] = {
        {u"String", DataType::Strings},         {u"Integer", DataType::Ints},
        {u"FmObject", DataType::Ints},          {u"FmMetric", DataType::Metrics},
        {u"FmPoint", DataType::Points},         {u"FmTab", DataType::Tabs},
        {u"FmAttribute", DataType::Attributes}, {u"FmAttributeDef", DataType::AttributeDefs},
    };
    const KyxHandle elements = session.GetArrayClass(array);
    for (const TypeOfClass& row : types)
        if (session.ClassIsA(elements, row.cls)) return row.type;
    return DataType::Metrics;
}

// By the first of these names that the value's class or one of its bases has.
uint32_t TypeOfValue(const std::string& classTree) {
    constexpr std::pair<const char*, uint32_t> types[] = {
        {"Integer<", DataType::Integer},      {"String<", DataType::String},
        {"FmMetric", DataType::Metric},       {"FmObject", DataType::Id},
        {"FmTextRange", DataType::TextRange}, {"FmTextLoc", DataType::TextLoc},
    };
    for (const auto& [name, type] : types)
        if (classTree.find(name) != classTree.npos) return type;
    return DataType::Bad;
}

}  // namespace

void ReadVmTypedValue(const KYxSessionT& session, KyxHandle value, HostId& document,
                      HostTypedValue& result) {
    const std::string classTree = session.GetClassTree(value);
    const bool isArray = classTree.find("Array<") != classTree.npos;
    const uint32_t type = isArray ? TypeOfArray(session, value) : TypeOfValue(classTree);
    if (type == DataType::Id) document = GetObjectIds(session, value).document;
    if (type == DataType::TextLoc || type == DataType::TextRange)
        document = ReadVmTextRange(session, value).document;
    ReadVmValueAs(session, value, type, result);
}

KyxHandle MakeVmFromTypedValue(const KYxSessionT& session, HostId document, bool areObjects,
                               const HostTypedValue& value) {
    switch (value.type) {
        case DataType::Integer:
            return session.NewInteger(value.integer);
        case DataType::Metric:
            return MakeVmMetric(session, value.metric);
        case DataType::String:
            return session.NewString(View(value.text));
        case DataType::Id:
            return MakeVmObject(session, document, value.object);
        case DataType::Metrics:
            return MakeVmArray(
                session, value.metrics,
                [&](HostMetric item) { return MakeVmMetric(session, item); }, FmClass::FmMetric);
        case DataType::Strings:
            return MakeVmStringArray(session, value.strings);
        case DataType::Points:
            return MakeVmRecordArray(session, value.points);
        case DataType::Tabs:
            return MakeVmRecordArray(session, value.tabs);
        case DataType::TextLoc:
            return MakeVmTextLoc(session, {document, value.location});
        case DataType::TextRange:
            return MakeVmTextRange(session, {document, value.range});
        case DataType::Ints:
            return areObjects ? MakeVmObjectArray(session, document, value.ints)
                              : MakeVmIntArray(session, value.ints);
        case DataType::UInts:
            return MakeVmArray(session, value.uints,
                               [&](uint32_t item) { return session.NewInteger(item); });
        case DataType::AttributeDefs:
            return MakeVmAttributeDefArray(session, value.attributeDefs);
        case DataType::Attributes:
            return MakeVmAttributeArray(session, value.attributes);
        case DataType::AttributesEx:
            return MakeVmAttributeExArray(session, value.attributesEx);
        case DataType::ElementRange:
            return MakeVmElementRange(session, {document, *value.elementRange});
        default:
            return 0;
    }
}

}  // namespace KyxFm
