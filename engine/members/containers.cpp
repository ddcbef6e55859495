// Members of the values that hold others: records, data lists, properties and their lists.
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/strings.h"
#include "engine/members/value_members.h"
#include "host/symbols/symbols.h"

DPKTSTR* MakeResultOfSlot(THRSTR* run, const DPKTSTR* container, EVarData* slot, int32_t* error) {
    if (container->binding) return MakeResultVarDataReference(run, nullptr, slot, error);
    DPKTSTR* part = slot->GetData();
    if (part) part = container->IsReusable() ? slot->DetachData() : DuplicateDataPacket(part);
    return part ? part : MakeResultNull(run, nullptr, error);
}

namespace {

// ---- Records ----

DPKTSTR* GetFieldNames(THRSTR* run, DPKTSTR* value, int32_t* error) {
    if (!value->value.record) return nullptr;
    HostStringList names{};
    *error = GetVarNames(value->value.record, &names);
    if (*error) return nullptr;
    return MakeResultAdoptStrings(run, value, &names, error);
}

DPKTSTR* GetField(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    EVar* field = FindVarByName(value->value.record, NameText(name));
    return field ? MakeResultOfSlot(run, value, field, error) : nullptr;
}

constexpr Member dataRecordRows[] = {
    {"NameList", GetFieldNames},
};

// ---- Data lists ----

DPKTSTR* GetNothing(THRSTR* run, DPKTSTR* value, DPKTSTR*, int32_t* error) {
    return MakeResultNull(run, value, error);
}

// ---- Properties ----

DPKTSTR* GetPropertyName(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const HostPropertyIdentifier& identifier = value->value.property.property.identifier;
    if (!identifier.number) return MakeResultString(run, value, identifier.name, error);
    const HostPropertyRow* property = FindPropertyByCode(static_cast<int32_t>(identifier.number));
    return property ? MakeResultString(run, value, property->name, error) : nullptr;
}

DPKTSTR* GetPropertyContent(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const PropertyValue& property = value->value.property;
    return MakeResultFromHostValue(run, value, property.document, &property.property.value, error);
}

constexpr Member propertyRows[] = {
    {"PropName", GetPropertyName, 0, [](const MemberAssignment&) { return Status::ReadOnly; }},
    {"PropVal", GetPropertyContent, 0,
     [](const MemberAssignment& assignment) {
         return PacketToHostValue(assignment.value, &assignment.target.property.property);
     }},
};

DPKTSTR* GetEntryOfProperties(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    const PropertyListValue& properties = value->value.propertyList;
    const HostPropVal* entry =
        FindPropertyEntry(properties.list, MeaningOf(*value, name).property, NameText(name));
    if (entry) return MakeResultOfDocument(run, value, properties.document, entry->value, error);
    *error = Status::InvalidProperty;
    return nullptr;
}

constexpr Member propertyListRows[] = {
    {"Doc", nullptr, DataType::Id, SetDocument},
};

}  // namespace

HostPropVal* FindPropertyEntry(const HostPropValList& list, const HostPropertyRow* property,
                               const char* name) {
    if (!name) return nullptr;
    for (uint32_t i = 0; i < list.count; ++i) {
        const HostPropertyIdentifier& identifier = list.items[i].identifier;
        const bool isWanted = property ? identifier.number == static_cast<uint32_t>(property->code)
                                       : StrEqualNoCase(identifier.name, name);
        if (isWanted) return &list.items[i];
    }
    return nullptr;
}

constinit const ValueMembers dataRecordMembers{"DataRecord", dataRecordRows, GetField, true, true};
constinit const ValueMembers dataListMembers{"DataList", {}, GetNothing, true, true};
constinit const ValueMembers propertyMembers{"Property", propertyRows};
constinit const ValueMembers propertyListMembers{"PropertyList", propertyListRows,
                                                 GetEntryOfProperties, true, true};
