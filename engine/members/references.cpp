// Members through variables, pointers and references.
//
// A dot after a variable, a script object or a reference does not read the member yet: it answers a
// reference that carries the name as a key, so that the same expression can be read or assigned. A
// reference that has its key already is followed first, and the dot goes on from its value.
#include "core/list_items.h"
#include "core/pointers.h"
#include "core/strings.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "host/symbols/symbols.h"

namespace {

DPKTSTR* Refuse(int32_t* error) {
    *error = Status::InternalError;
    return nullptr;
}

// ---- Members whose name is written in two steps ----

struct CompoundName {
    const char* key;
    const char* name;
    const char* compound;
};
constexpr CompoundName textRangeNames[] = {
    {"Begin", "Object", "BeginObject"},
    {"Begin", "Offset", "BeginOffset"},
    {"End", "Object", "EndObject"},
    {"End", "Offset", "EndOffset"},
};
constexpr CompoundName elementRangeNames[] = {
    {"Begin", "Parent", "BeginParent"}, {"Begin", "Child", "BeginChild"},
    {"Begin", "Offset", "BeginOffset"}, {"End", "Parent", "EndParent"},
    {"End", "Child", "EndChild"},       {"End", "Offset", "EndOffset"},
};

const char* FindCompound(std::span<const CompoundName> names, const DPKTSTR* key,
                         const DPKTSTR* name) {
    const char* first = NameText(key);
    const char* second = NameText(name);
    for (const CompoundName& row : names)
        if (first && second && StrEqualNoCase(row.key, first) && StrEqualNoCase(row.name, second))
            return row.compound;
    return nullptr;
}

// The reference with `Begin.Offset` as one key, so that the part of a range can be assigned; null
// when the two names don't belong together.
template <class Pointer>
DPKTSTR* JoinKeys(THRSTR* run, DPKTSTR* reference, Pointer* pointer, uint32_t type, DPKTSTR* name,
                  int32_t* error) {
    if (pointer->HasSecondIndexKey()) return nullptr;
    const DPKTSTR* key = pointer->GetPropertyKey();
    const char* compound = type == DataType::TextRange      ? TextRangeCompoundName(key, name)
                           : type == DataType::ElementRange ? ElementRangeCompoundName(key, name)
                                                            : nullptr;
    if (!compound) return nullptr;
    DPKTSTR* joined = MakeResultVarName(run, name, compound, error);
    return joined ? SetReferencePropertyKey(run, reference, joined, error) : nullptr;
}

// ---- What is asked in the place of a reference ----

DPKTSTR* AskObject(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    DPKTSTR* reference = MakeResultZymObjectReferenceTo(run, nullptr, value->Object(), error);
    return reference ? GetValueProperty(run, reference, name, error) : nullptr;
}

DPKTSTR* AskReferenceTo(THRSTR* run, DPKTSTR* offered, DPKTSTR* target, DPKTSTR* name,
                        int32_t* error) {
    DPKTSTR* reference = MakeResultDataPacketReferenceTo(run, offered, target, error);
    return reference ? GetValueProperty(run, reference, name, error) : nullptr;
}

// What the reference stands for. It may be used up by this.
DPKTSTR* Follow(THRSTR* run, DPKTSTR* reference, int32_t* error) {
    DPKTSTR* value = DereferencePointer(run, reference, false, error);
    return value || *error ? value : MakeResultNull(run, nullptr, error);
}

// What can be assigned to the value that holds the object, and is no property of the object.
bool ConcernsIdItself(const DPKTSTR& id, DPKTSTR* name) {
    const Member* row = MeaningOf(id, name).row;
    return row && row->set;
}

// ---- Pointers ----

// The pointer turned into its reference.
DPKTSTR* GetPointedTo(THRSTR* run, DPKTSTR* value, int32_t* error) {
    DPKTSTR* reference = CopyPacketIfBound(run, value, error);
    if (reference) ++reference->typeCode;  // the odd code next to a pointer's
    return reference;
}

constexpr Member pointerRows[] = {
    {"P", GetPointedTo},
    {"Pointer", GetPointedTo},
    {"Ptr", GetPointedTo},
};

bool FollowsPointer(const DPKTSTR& value, DPKTSTR* name) {
    const Member* row = MeaningOf(value, name).row;
    return row && row->get == GetPointedTo;
}

// A value that was reached on the way. A plain one gets a reference that takes the name as its key.
DPKTSTR* AskValue(THRSTR* run, DPKTSTR* offered, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (value->typeCode == DataType::ZymObject) return AskObject(run, value, name, error);
    if (value->IsReference() || FollowsPointer(*value, name))
        return GetValueProperty(run, value, name, error);
    return AskReferenceTo(run, offered, value, name, error);
}

// The same for a value that a variable, a record or a list holds. An object's properties are the
// host's, and need no reference to the value.
DPKTSTR* AskReached(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (value->typeCode == DataType::Id && !ConcernsIdItself(*value, name))
        return GetValueProperty(run, value, name, error);
    return AskValue(run, nullptr, value, name, error);
}

}  // namespace

const char* TextRangeCompoundName(const DPKTSTR* key, const DPKTSTR* name) {
    return FindCompound(textRangeNames, key, name);
}
const char* ElementRangeCompoundName(const DPKTSTR* key, const DPKTSTR* name) {
    return FindCompound(elementRangeNames, key, name);
}

DPKTSTR* FollowToElement(THRSTR* run, DPKTSTR* reference, int32_t* error) {
    reference = CopyPacketIfBound(run, reference, error);
    if (!reference) return nullptr;
    const SpentPacket index(reference->value.packetPointer->TakeSecondIndexKey());
    DPKTSTR* list = Follow(run, reference, error);
    if (*error) return list;
    const bool isPlace = list->IsBound() && IsHostList(list->typeCode);
    if (isPlace) list = MakeResultDataPacketReferenceTo(run, nullptr, list, error);
    DPKTSTR* element = list ? GetValueElement(run, list, index.Get(), error) : nullptr;
    return isPlace || *error ? element : Follow(run, element, error);
}

DPKTSTR* SetReferencePropertyKey(THRSTR* run, DPKTSTR* reference, DPKTSTR* name, int32_t* error) {
    DPKTSTR* result = CopyPacketIfBound(run, reference, error);
    if (!result || !result->value.pointer) return Refuse(error);
    *error = result->value.pointer->propertyKey.SetData(run, name);
    return result;
}

constinit const ValueMembers varDataPointerMembers{"VarDataPointer", pointerRows};
constinit const ValueMembers dataPacketPointerMembers{"DataPointer", pointerRows};
constinit const ValueMembers frameObjectPointerMembers{"FrameObjectPointer", pointerRows};
constinit const ValueMembers zymObjectPointerMembers{"ZymObjectPointer", pointerRows};

bool IsPointerKeyword(const DPKTSTR* name) {
    return FindMember(pointerRows, NameText(name));
}

DPKTSTR* GetVarReferenceProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    EVarData* slot = value->Slot();
    if (!slot) return Refuse(error);
    DPKTSTR* held = slot->GetData();
    if (!held) return nullptr;
    if (held->typeCode != DataType::Id || ConcernsIdItself(*held, name))
        return AskValue(run, value, held, name, error);
    DPKTSTR* object = MakeResultId(run, value, held->value.id, error);
    return object ? GetValueProperty(run, object, name, error) : nullptr;
}

DPKTSTR* GetPacketReferenceProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    E_DataPacketPointer* pointer = value->value.packetPointer;
    if (!pointer) return Refuse(error);
    if (!pointer->HasPropertyKey()) return SetReferencePropertyKey(run, value, name, error);
    DPKTSTR* joined = JoinKeys(run, value, pointer, pointer->GetTargetType(), name, error);
    if (joined || *error) return joined;
    DPKTSTR* reached = pointer->HasSecondIndexKey() ? FollowToElement(run, value, error)
                                                    : Follow(run, value, error);
    return *error ? reached : AskReached(run, reached, name, error);
}

// The stored key names a property of the object that the host's property yields: the reference
// moves on to that object and property.
static DPKTSTR* RetargetHostReference(THRSTR* run, E_FrameObjectPointer* pointer, int32_t* error) {
    const SpentPacket object(
        GetHostObjectPropertyPacket(run, pointer->hostId, pointer->property, error));
    if (*error || !object.Get() || object.Get()->typeCode != DataType::Id) return nullptr;
    const IdValue id = object.Get()->value.id;
    DPKTSTR* key = pointer->GetPropertyKey();
    const HostPropertyRow* property = FindObjectProperty(HostTypeOf(id.object), NameText(key));
    DPKTSTR* result = property ? MakeResultFrameObjectReferenceTo(run, nullptr, id, property, error)
                               : GetComputedHostProperty(run, nullptr, id, key, error);
    if (!result && !*error) *error = Status::InvalidProperty;
    if (!result || *error || !pointer->HasSecondIndexKey()) return result;
    return GetValueElement(run, result, pointer->GetSecondIndexKey(), error);
}

DPKTSTR* GetHostObjectReferenceProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name,
                                        int32_t* error) {
    E_FrameObjectPointer* pointer = value->value.framePointer;
    if (!pointer) return Refuse(error);
    if (!pointer->property) {
        DPKTSTR* object = MakeResultId(run, value, pointer->hostId, error);
        return object ? GetValueProperty(run, object, name, error) : nullptr;
    }
    if (!pointer->HasPropertyKey()) return SetReferencePropertyKey(run, value, name, error);
    DPKTSTR* joined = JoinKeys(run, value, pointer, pointer->property->type, name, error);
    if (joined || *error) return joined;
    const bool yieldsObject = pointer->property->type == DataType::Id && !pointer->HasIndexKey();
    DPKTSTR* next = yieldsObject ? RetargetHostReference(run, pointer, error) : nullptr;
    if (*error) return nullptr;
    if (next) return GetValueProperty(run, next, name, error);
    DPKTSTR* reached = Follow(run, value, error);
    if (*error) return reached;
    if (reached->typeCode == DataType::Id) return AskReached(run, reached, name, error);
    return GetValueProperty(run, reached, name, error);
}

DPKTSTR* GetObjectReferenceProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    E_ZymObjectPointer* pointer = value->value.objectPointer;
    if (!pointer) return Refuse(error);
    if (!pointer->HasPropertyKey() && !pointer->HasIndexKey())
        return SetReferencePropertyKey(run, value, name, error);
    DPKTSTR* reached = Follow(run, value, error);
    if (*error) return reached;
    // Parts of a value that the object holds can be assigned.
    return reached->IsBound() ? AskReached(run, reached, name, error)
                              : GetValueProperty(run, reached, name, error);
}

DPKTSTR* GetObjectValueProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    return value->Object() ? AskObject(run, value, name, error) : nullptr;
}
