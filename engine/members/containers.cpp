// Members of the values that hold others: records, data lists, properties and their lists.
#include "engine/members/value_members.h"
#include "host/operations/given_properties.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/list_values.h"

namespace {

// ---- Records and data lists ----

Result GetFieldNames(THRSTR*, const Value& value) {
    return Value::Adopt<DataType::Strings>(value.As<DataType::DataRecord>().GetNames());
}
Result GetField(THRSTR*, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return NoMember;
    EVar* field = value.As<DataType::DataRecord>().Find(NameKey(name.AsText()));
    return field ? Result(field->GetData()) : NoMember;
}
constexpr Member dataRecordRows[] = {
    {"NameList", GetFieldNames},
};

Result GetNothing(THRSTR*, const Value&, const Value&) {
    return Value::Missing();
}

// ---- Properties ----

Result GetPropertyName(THRSTR*, const Value& value) {
    const HostPropertyIdentifier& identifier = value.As<DataType::Property>().property.identifier;
    if (!identifier.number) return Value(static_cast<const char*>(identifier.name));
    const HostPropertyRow* property = FindPropertyByCode(static_cast<int32_t>(identifier.number));
    return property ? Result(Value(property->name)) : NoMember;
}
Result GetPropertyContent(THRSTR*, const Value& value) {
    const auto& [document, property] = value.As<DataType::Property>();
    return Value::FromHost(document, property.value);
}
int32_t SetPropertyContent(THRSTR*, Value& target, const Value& value) {
    return ValueToHostProperty(value, &target.Change<DataType::Property>().property);
}

constexpr Member propertyRows[] = {
    {"PropName", GetPropertyName, 0, RefuseChange},
    {"PropVal", GetPropertyContent, 0, SetPropertyContent},
};

Result GetEntryOfProperties(THRSTR*, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return Failure{Status::InvalidProperty};
    const auto& [document, list] = value.As<DataType::PropertyList>();
    const HostPropVal* entry =
        FindPropertyEntry(list, MeaningOf(value, name).property, name.Characters());
    return entry ? Result(ValueOfDocument(document, entry->value))
                 : Failure{Status::InvalidProperty};
}

constexpr Member propertyListRows[] = {
    {"Doc", nullptr, DataType::Id, SetDocument<DataType::PropertyList>},
};

}  // namespace

HostPropVal* FindPropertyEntry(const HostPropValList& list, const HostPropertyRow* property,
                               const char* name) {
    for (uint32_t i = 0; i < list.count; ++i) {
        const HostPropertyIdentifier& identifier = list.items[i].identifier;
        const bool isWanted = property ? identifier.number == static_cast<uint32_t>(property->code)
                                       : StrEqualNoCase(identifier.name, name);
        if (isWanted) return &list.items[i];
    }
    return nullptr;
}

uint32_t TypeOfPropertyNamed(const Value& list, const HostPropertyRow& property) {
    const HostPropVal* entry =
        FindPropertyEntry(list.As<DataType::PropertyList>().list, &property, property.name);
    return entry ? entry->value.type : property.type;
}

int32_t SetPropertyNamed(THRSTR* run, Value& target, const HostPropertyRow& property,
                         const Value& value) {
    OwnedRecord<HostPropVal> entry;
    entry.record.identifier.number = static_cast<uint32_t>(property.code);
    entry.record.value.type = TypeOfPropertyNamed(target, property);
    const Result given = GivenTo(run, property, value);
    if (LacksFont(given)) return 0;
    if (!given) return given.Status();
    if (const int32_t error = ConvertValueToHost(run, *given, &entry.record.value)) return error;
    return PutProperty(target.Change<DataType::PropertyList>(), entry.record,
                       DocumentOfValue(value));
}

constinit const ValueMembers dataRecordMembers{"DataRecord", dataRecordRows, GetField, true, true};
constinit const ValueMembers dataListMembers{"DataList", {}, GetNothing, true, true};
constinit const ValueMembers propertyMembers{"Property", propertyRows};
constinit const ValueMembers propertyListMembers{"PropertyList", propertyListRows,
                                                 GetEntryOfProperties, true, true};
