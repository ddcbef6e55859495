#include "standin/framemaker/objects/properties.h"

#include <algorithm>
#include <map>
#include <string_view>

#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using Rows = std::vector<Property>;

bool IsChain(const HostPropertyRow& row) {
    std::string_view name = row.name;
    return row.type == DataType::Id && (name.starts_with("First") || name.starts_with("Next") ||
                                        name.starts_with("Prev") || name.starts_with("Last"));
}

std::map<HostObjectType, Rows>& Tables() {
    static std::map<HostObjectType, Rows> tables = [] {
        std::map<HostObjectType, Rows> made;
        for (const HostObjectTypeRow& type : HostObjectTypeIndex) {
            Rows& rows = made[type.objectType];
            for (const HostPropertyRow& row : std::span(type.properties, type.rowCount))
                rows.push_back(
                    {static_cast<HostProperty>(row.code), row.type, row.name, IsChain(row)});
            std::ranges::sort(rows, {}, &Property::code);
        }
        return made;
    }();
    return tables;
}

Property* Row(HostObjectType type, HostProperty code) {
    auto table = Tables().find(type);
    if (table == Tables().end()) return nullptr;
    auto row = std::ranges::lower_bound(table->second, code, {}, &Property::code);
    return row != table->second.end() && row->code == code ? &*row : nullptr;
}

void ApplyRules() {
    static const bool applied = [] {
        PropertyRules rules;
        AddSessionRules(rules);
        AddCatalogueRules(rules);
        AddOpenFileRules(rules);
        AddMenuRules(rules);
        AddBookRules(rules);
        AddLayoutRules(rules);
        AddDocumentRules(rules);
        return true;
    }();
    (void)applied;
}

Value Get(const Target& target, const Property& property) {
    if (property.get) {
        HostTypedValue record = property.get(target).Release();
        record.type = property.type;  // a number can come as an id
        return Value(record);
    }
    const Value* value = target.object->Find(property.code);
    return value ? *value : EmptyValue(property.type);
}

int32_t Set(const Target& target, const Property& property, Value value) {
    if (property.readOnly) return Fail(HostErrors::ReadOnly);
    // Documents and books may be named without themselves.
    HostId file = target.object->contents ? target.object->id : target.document;
    const Object* holder = SessionObjects().Find(file);  // a menu has no text
    if (holder && holder->contents && holder != target.object && !property.keepsFile)
        if (int32_t error = CheckLock(*holder->contents, *target.object)) return error;
    if (property.set) {
        if (int32_t error = property.set(target, value)) return Fail(error);
    } else {
        HostTypedValue record = value.Release();
        record.type = property.type;
        target.object->Set(property.code, Value(record));
    }
    if (file && !property.keepsFile) MarkModified(file);
    return 0;
}

// Its row, or null with the error word set.
const Property* Check(const Target& target, HostProperty code, uint32_t type) {
    if (!target.object) return nullptr;
    const Property* property = FindProperty(target.object->Type(), code);
    if (property && Fits(type, property->type)) return property;
    Fail(property ? HostErrors::BadPropType : HostErrors::BadPropNum);
    return nullptr;
}

// ---- The calls: one pair for each type of value ----

template <uint32_t type, auto member>
auto GetValue(HostId document, HostId object, HostProperty code) {
    return ReadProperty(document, object, code, type).Release().*member;
}

char* Lend(const char* text) {
    return const_cast<char*>(text);
}
template <class Given>
const Given& Lend(const Given& given) {
    return given;
}

template <uint32_t type, auto member, class Given>
int32_t SetValue(HostId document, HostId object, HostProperty code, Given given) {
    HostTypedValue record{.type = type};
    record.*member = Lend(given);
    return WriteProperty(document, object, code, Value::Of(record));
}

HostElementRange GetElementRange(HostId document, HostId object, HostProperty code) {
    Value value = ReadProperty(document, object, code, DataType::ElementRange);
    const HostElementRange* range = value.Record().elementRange;
    return range ? *range : HostElementRange{};
}

int32_t SetElementRange(HostId document, HostId object, HostProperty code,
                        const HostElementRange& range) {
    HostTypedValue record{.type = DataType::ElementRange};
    record.elementRange = const_cast<HostElementRange*>(&range);
    return WriteProperty(document, object, code, Value::Of(record));
}

HostByteList GetBytes(HostId document, HostId object, HostProperty code) {
    Value value = ReadProperty(document, object, code, DataType::UBytes);
    return NextChunk(document, object, std::to_string(code), value.Record().bytes);
}

// ---- All properties at once ----

HostPropValList GetProps(HostId document, HostId object) {
    Target target{document, FindObject(document, object)};
    if (!target.object) return {};
    auto properties = PropertiesOf(target.object->Type());
    HostPropValList list = MakeParameterList(properties.size());
    if (!list.items) return {};
    int32_t error = TheSession().error;
    for (const Property& property : properties)
        list.items[list.count++] = {{property.code, nullptr}, Get(target, property).Release()};
    TheSession().error = error;  // some have no value at times
    return list;
}

// The name of a format becomes the tag of what it is given to.
HostProperty WhereItGoes(HostObjectType type, const HostPropVal& entry) {
    HostProperty code = entry.identifier.number;
    if (code != PropertyCode::Name || FindProperty(type, code)) return code;
    for (HostProperty tag : {PropertyCode::TblTag, PropertyCode::StyleTag, PropertyCode::CharTag})
        if (FindProperty(type, tag)) return tag;
    return code;
}

// A value that the object refuses doesn't keep the others from it; the first error is answered.
int32_t SetProps(HostId document, HostId object, const HostPropValList& properties) {
    if (!FindObject(document, object)) return TheSession().error;
    int32_t firstError = 0;
    for (const HostPropVal& entry : std::span(properties.items, properties.count)) {
        Target target{document, FindObject(document, object)};
        if (!target.object) return TheSession().error;  // the client heard of a change
        HostObjectType type = target.object->Type();
        const Property* property = FindProperty(type, WhereItGoes(type, entry));
        if (!property || property->readOnly || !Fits(entry.value.type, property->type)) continue;
        const int32_t errorBefore = TheSession().error;
        int32_t error = Set(target, *property, Value::Of(entry.value));
        // What takes over all that another one has keeps its own name.
        if (error == HostErrors::DupName) {
            TheSession().error = errorBefore;
            continue;
        }
        if (!firstError) firstError = error;
    }
    return firstError ? Fail(firstError) : 0;
}

// Without an active document `ActiveDoc` is 0: that must not pass for an object, though the session
// is found by it.
int32_t IsValidObject(HostId document, HostId object) {
    if (!object) return false;
    int32_t error = TheSession().error;
    bool valid = FindObject(document, object) != nullptr;
    TheSession().error = error;
    return valid;
}

}  // namespace

bool Fits(uint32_t wanted, uint32_t type) {
    auto isNumber = [](uint32_t type) { return type == DataType::Integer || type == DataType::Id; };
    return wanted == type || (isNumber(wanted) && isNumber(type));
}

void PropertyRules::Derive(HostObjectType type, HostProperty property, decltype(Property::get) get,
                           decltype(Property::set) set) {
    Property* row = Row(type, property);
    row->get = get;
    row->set = set;
    row->readOnly = !set;
}
void PropertyRules::DeriveIfThere(HostObjectType type, HostProperty property,
                                  decltype(Property::get) get) {
    if (Row(type, property)) Derive(type, property, get);
}
void PropertyRules::Add(HostObjectType type, HostProperty property, const char* name,
                        decltype(Property::get) get) {
    Rows& rows = Tables()[type];
    auto place = std::ranges::lower_bound(rows, property, {}, &Property::code);
    rows.insert(
        place,
        {.code = property, .type = DataType::Id, .name = name, .readOnly = true, .get = get});
}
void PropertyRules::Protect(HostObjectType type, HostProperty property) {
    Row(type, property)->readOnly = true;
}

void PropertyRules::KeepsFile(HostObjectType type, HostProperty property) {
    Row(type, property)->keepsFile = true;
}

const Property* FindProperty(HostObjectType type, HostProperty code) {
    ApplyRules();
    return Row(type, code);
}

std::span<const Property> PropertiesOf(HostObjectType type) {
    ApplyRules();
    return Tables()[type];
}

Value ReadProperty(HostId document, HostId object, HostProperty code, uint32_t type) {
    Target target{document, FindObject(document, object)};
    const Property* property = Check(target, code, type);
    return property ? Get(target, *property) : Value();
}

int32_t WriteProperty(HostId document, HostId object, HostProperty code, Value value) {
    Target target{document, FindObject(document, object)};
    const Property* property = Check(target, code, value.Record().type);
    return property ? Set(target, *property, std::move(value)) : TheSession().error;
}

Value EmptyValue(uint32_t type) {
    if (type == DataType::String) return Value::String("");
    return Value(HostTypedValue{.type = type});
}

HostByteList NextChunk(HostId document, HostId object, const std::string& property,
                       const HostByteList& bytes) {
    static struct {
        HostId document;
        HostId object;
        std::string property;
        size_t next;
    } reader{};
    constexpr size_t chunkSize = 65536;
    if (reader.document != document || reader.object != object || reader.property != property)
        reader = {document, object, property, 0};
    if (reader.next >= bytes.count) {
        reader = {};
        return {};
    }
    size_t count = std::min(chunkSize, bytes.count - reader.next);
    HostByteList chunk{static_cast<uint32_t>(count), bytes.items + reader.next};
    MakeOwnCopy(chunk);
    reader.next += count;
    return chunk;
}

void MarkModified(HostId file) {
    bool isBook = HostTypeOf(file) == ObjectType::Book;
    HostProperty flag = isBook ? PropertyCode::BookIsModified : PropertyCode::DocIsModified;
    Object* holder = SessionObjects().Find(file);
    if (!holder || holder->Int(flag)) return;
    holder->Set(flag, Value::Integer(1));
    TheSession().changed.push_back(file);
}

void TellOfChanges() {
    if (TheSession().changed.empty()) return;
    for (HostId file : std::exchange(TheSession().changed, {})) {
        if (!SessionObjects().Find(file)) continue;
        const bool isBook = HostTypeOf(file) == ObjectType::Book;
        TellClient(isBook ? Notification::NoteDirtyBook : Notification::NoteDirtyDoc, file);
    }
}

void ServeProperties(HostCallTable& calls) {
    using Record = HostTypedValue;
    calls.IsValidObject = IsValidObject;
    calls.GetInt = GetValue<DataType::Integer, &Record::integer>;
    calls.GetMetric = GetValue<DataType::Metric, &Record::metric>;
    calls.GetString = GetValue<DataType::String, &Record::text>;
    calls.GetId = GetValue<DataType::Id, &Record::object>;
    calls.GetMetrics = GetValue<DataType::Metrics, &Record::metrics>;
    calls.GetStrings = GetValue<DataType::Strings, &Record::strings>;
    calls.GetPoints = GetValue<DataType::Points, &Record::points>;
    calls.GetTabs = GetValue<DataType::Tabs, &Record::tabs>;
    calls.GetTextLocation = GetValue<DataType::TextLoc, &Record::location>;
    calls.GetTextRange = GetValue<DataType::TextRange, &Record::range>;
    calls.GetInts = GetValue<DataType::Ints, &Record::ints>;
    calls.GetElementRange = GetElementRange;
    calls.GetBytes = GetBytes;
    calls.SetInt = SetValue<DataType::Integer, &Record::integer>;
    calls.SetMetric = SetValue<DataType::Metric, &Record::metric>;
    calls.SetString = SetValue<DataType::String, &Record::text>;
    calls.SetId = SetValue<DataType::Id, &Record::object>;
    calls.SetMetrics = SetValue<DataType::Metrics, &Record::metrics>;
    calls.SetStrings = SetValue<DataType::Strings, &Record::strings>;
    calls.SetPoints = SetValue<DataType::Points, &Record::points>;
    calls.SetTabs = SetValue<DataType::Tabs, &Record::tabs>;
    calls.SetTextLocation = SetValue<DataType::TextLoc, &Record::location>;
    calls.SetTextRange = SetValue<DataType::TextRange, &Record::range>;
    calls.SetInts = SetValue<DataType::Ints, &Record::ints>;
    calls.SetElementRange = SetElementRange;
    calls.GetProps = GetProps;
    calls.SetProps = SetProps;
}

}  // namespace framemaker
