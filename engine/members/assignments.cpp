// Assigning members and elements, by the type of the value that they are a part of.
#include "core/conversions.h"
#include "core/pointers.h"
#include "core/type_table.h"
#include "engine/members/assignment.h"
#include "engine/members/members.h"
#include "host/symbols/symbols.h"

DPKTSTR* ConvertNewValue(THRSTR* run, uint32_t type, DPKTSTR* value, int32_t* error) {
    DPKTSTR* converted = ConvertPacketToType(run, type, value, error, ResultMode::Reuse);
    if (converted && !*error) return converted;
    if (type == DataType::Id)
        *error = Status::WrongDataType;
    else if (!*error)
        *error = Status::InvalidDataType;
    return nullptr;
}

namespace {

int32_t SetMember(const PartAssignment& assignment) {
    if (assignment.index) return Status::OutOfRange;
    return AssignMember(assignment, assignment.target->typeCode,
                        [&](auto set) { return set(assignment.target->value); });
}

// An element of a property's value is changed in the whole value, which the host gets back.
int32_t SetElementOfProperty(const PartAssignment& assignment, const char* name) {
    const IdValue id = assignment.target->value.id;
    const HostPropertyRow* property = FindObjectProperty(HostTypeOf(id.object), name);
    if (!property) return Status::InvalidProperty;
    int32_t error = 0;
    DPKTSTR* place =
        MakeResultFrameObjectReferenceTo(assignment.run, nullptr, id, property, &error);
    if (place) place = GetValueElement(assignment.run, place, assignment.secondIndex, &error);
    return error ? error : AssignThroughPointer(assignment.run, place, assignment.value, true);
}

// What is no member of the value itself is a property of the host's object.
int32_t SetInObject(const PartAssignment& assignment) {
    if (assignment.index) return Status::OutOfRange;
    const char* name = NameText(assignment.name);
    if (!name) return Status::WrongDataType;
    if (FindMember(idMembers.rows, name)) return SetMember(assignment);
    if (assignment.secondIndex) return SetElementOfProperty(assignment, name);
    return SetHostObjectPropertyByName(assignment.run, assignment.target->value.id, name,
                                       assignment.value);
}

int32_t SetInPointer(const PartAssignment& assignment) {
    return SetPointerValueProperty(assignment.run, assignment.target, assignment.name,
                                   assignment.index, assignment.value);
}

template <int32_t AtIndex, int32_t OfMember>
int32_t Refuse(const PartAssignment& assignment) {
    return assignment.index ? AtIndex : OfMember;
}
constexpr PartSetter* refuseReadOnly = Refuse<Status::ReadOnly, Status::ReadOnly>;

constexpr TypeTable<PartSetter*> setters = {
    {DataType::String, SetInText},
    {DataType::Strings, SetInStrings},
    {DataType::PropertyList, SetInPropertyList},
    {DataType::DataRecord, SetInRecord},
    {DataType::DataList, SetInDataList},
    {DataType::Id, SetInObject},
    {DataType::ElementCatalog, refuseReadOnly},
    {DataType::TextItemList, refuseReadOnly},
    {DataType::ElementCatalogEntry, refuseReadOnly},
    {DataType::TextItem, Refuse<Status::OutOfRange, Status::ReadOnly>},
    {DataType::VarDataPointer, SetInPointer},
    {DataType::DataPacketPointer, SetInPointer},
    {DataType::FrameObjectPointer, SetInPointer},
    {DataType::ZymObjectPointer, SetInPointer},
};

}  // namespace

int32_t SetValueProperty(THRSTR* run, DPKTSTR* target, DPKTSTR* value, DPKTSTR* index,
                         DPKTSTR* name, DPKTSTR* secondIndex) {
    const SpentPacket spent(value);
    if (!target) return Status::InternalError;
    const PacketGuard held(target);
    target->DropDeadObject();
    PartSetter* set = setters[target->typeCode];
    if (!set) set = FindListSetter(target->typeCode);
    if (!set && MembersOfType(target->typeCode)) set = SetMember;
    return set ? set({run, target, value, index, name, secondIndex}) : Status::InvalidObject;
}
