// Assigning in records, data lists and lists of properties.
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/list_values.h"
#include "core/pointers.h"
#include "core/strings.h"
#include "core/utilities.h"
#include "engine/members/assignment.h"
#include "engine/members/members.h"
#include "host/symbols/symbols.h"

namespace {

// The rest of the assignment concerns the value of a field or an element.
int32_t PassOn(const PartAssignment& assignment, DPKTSTR* part) {
    if (!part) return Status::OutOfRange;
    THRSTR* run = assignment.run;
    DPKTSTR* name = assignment.name;
    DPKTSTR* index = assignment.secondIndex;
    if (part->typeCode != DataType::ZymObject && !part->IsReference())
        return SetValueProperty(run, part, assignment.value, name ? nullptr : index, name,
                                name ? index : nullptr);
    // Objects and references carry names and indices as keys.
    int32_t error = 0;
    PacketGuard place(part);
    if (name) place.Reset(GetValueProperty(run, part, name, &error));
    if (!error && place && index) place.Reset(GetValueElement(run, place.Get(), index, &error));
    return error ? error : AssignThroughPointer(run, place.HandOver(), assignment.value, true);
}

bool GoesDeeper(const PartAssignment& assignment) {
    return assignment.name || assignment.secondIndex;
}

// ---- Records ----

int32_t AddField(const PartAssignment& assignment, const char* name) {
    ZymDataRecord* record = assignment.target->value.record;
    return SetOrCreateVar(record, assignment.run, name, assignment.value, EVar::OwnName)
               ? 0
               : Status::MemoryFailure;
}

int32_t SetField(const PartAssignment& assignment, EVar* field) {
    return GoesDeeper(assignment) ? PassOn(assignment, field->GetData())
                                  : field->SetData(assignment.run, assignment.value);
}

int32_t SetFieldByName(const PartAssignment& assignment, const char* name) {
    if (EVar* field = FindVarByName(assignment.target->value.record, name))
        return SetField(assignment, field);
    return GoesDeeper(assignment) ? Status::OutOfRange : AddField(assignment, name);
}

}  // namespace

int32_t SetInRecord(const PartAssignment& assignment) {
    if (!assignment.target->value.record) return Status::InternalError;
    const DPKTSTR* index = assignment.index;
    if (!index) {
        PartAssignment toField = assignment;
        toField.name = nullptr;
        const char* name = NameText(assignment.name);
        return name ? SetFieldByName(toField, name) : 0;
    }
    switch (index->typeCode) {
        case DataType::String:
        case DataType::VarName:
            return SetFieldByName(assignment, index->value.text);
        case DataType::Integer: {
            EVar* field = FindVarByIndex(assignment.target->value.record, index->value.integer - 1);
            return field ? SetField(assignment, field) : Status::OutOfRange;
        }
    }
    return Status::WrongDataType;
}

int32_t SetInDataList(const PartAssignment& assignment) {
    ZymDataList* list = assignment.target->value.list;
    if (!list) return 0;
    if (!assignment.index) return Status::InvalidProperty;
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(assignment.index, list->count, &position, &notAnElement))
        return Status::WrongDataType;
    if (GoesDeeper(assignment))
        return notAnElement ? Status::OutOfRange
                            : PassOn(assignment, list->GetValueAt(assignment.run, position));
    DataPacket holder(assignment.value);
    return notAnElement ? list->InsertAt(assignment.run, position, &holder)
                        : list->SetValueAt(assignment.run, position, &holder);
}

// ---- Lists of properties ----

namespace {

int32_t SetPropertyAt(const PartAssignment& assignment) {
    HostPropValList& list = assignment.target->value.propertyList.list;
    int32_t error = 0;
    const SpentPacket property(
        ConvertNewValue(assignment.run, DataType::Property, assignment.value, &error));
    int32_t position = 0;
    bool notAnElement = false;
    if (int32_t status = NormalizeListIndex(assignment.index, static_cast<int32_t>(list.count),
                                            &position, &notAnElement))
        return status;
    if (notAnElement) return Status::OutOfRange;
    if (!property.Get()) return error;
    OwnedRecord<HostPropVal> copy;
    copy.record = property.Get()->value.property.property;
    if (!MakeOwnCopy(copy.record)) return Status::MemoryFailure;
    std::swap(list.items[position - 1], copy.record);
    return 0;
}

// A property that the list lacks is added.
int32_t SetPropertyNamed(const PartAssignment& assignment, const HostPropertyRow& property) {
    PropertyListValue& properties = assignment.target->value.propertyList;
    const auto find = [&] { return FindPropertyEntry(properties.list, &property, property.name); };
    const HostPropVal* former = find();
    OwnedRecord<HostPropVal> entry;
    entry.record.identifier.number = static_cast<uint32_t>(property.code);
    entry.record.value.type = former ? former->value.type : property.type;
    uint32_t document = properties.document;
    GetPacketDocumentId(assignment.value, &document);
    const int32_t error =
        ConvertPacketToHostValue(assignment.run, assignment.value, &entry.record.value);
    if (error) return error;
    properties.document = document;
    if (HostPropVal* place = find()) {
        std::swap(place->value, entry.record.value);
    } else {
        if (!AdoptIntoList(properties.list, entry.record)) return Status::MemoryFailure;
        entry.record = {};
    }
    return 0;
}

}  // namespace

int32_t SetInPropertyList(const PartAssignment& assignment) {
    if (assignment.index) return SetPropertyAt(assignment);
    if (!assignment.name) return Status::OutOfRange;
    const MemberMeaning meaning = MeaningOf(*assignment.target, assignment.name);
    if (meaning.row)
        return AssignMember(assignment, DataType::PropertyList,
                            [&](auto set) { return set(assignment.target->value); });
    return meaning.property && assignment.value ? SetPropertyNamed(assignment, *meaning.property)
                                                : 0;
}
