/*
 * Extends, describes, compares and marks references. A Reference does not know its own kind: the
 * type code is kept in the Value around it and passed in, and it decides whether the host id, the
 * script object or the slot is looked at. Callers must therefore pass the code of the value that
 * the reference came from. Keys are handled after the target and in the order in which they were
 * added.
 */
#include "values/reference.h"
#include "host/symbols/symbols.h"

#include "base/format.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/var_data.h"
#include "values/zym_object.h"

Value AddKey(Value reference, PartKey key) {
    reference.Change<DataType::VarDataReference>().keys.push_back(std::move(key));
    const bool isSlot = reference.Is(DataType::VarDataReference);
    // A slot reference changes its type with its first key, but the slot stays set. That is why
    // the code for other types looks at the slot before the value.
    return isSlot ? std::move(reference).WithType(DataType::DataPacketReference) : reference;
}

static bool IsObjectPointer(uint32_t type) {
    return type == DataType::ZymObjectPointer || type == DataType::ZymObjectReference;
}
bool Value::HasLostObject() const {
    if (Is(DataType::ZymObject)) return !AsObject();
    return IsObjectPointer(type_) && !ReferenceOf(*this).value.AsObject();
}
static bool IsHostPointer(uint32_t type) {
    return type == DataType::FrameObjectPointer || type == DataType::FrameObjectReference;
}

static std::string DescribeTarget(const Reference& reference, uint32_t type, THRSTR* run) {
    if (IsHostPointer(type)) {
        std::string text = TextOfValue(run, Value(reference.hostId));
        if (reference.property) text.append(".").append(reference.property->name);
        return text;
    }
    if (IsObjectPointer(type)) {
        ObjectCall object{reference.value.AsObject()};
        return object ? object->GetName() : std::string();
    }
    EVarData* slot = reference.slot.Get();
    return slot ? slot->Describe() : reference.value.IsNull() ? "Unknown" : "DATA";
}

std::string Reference::Describe(uint32_t type, THRSTR* run) const {
    const bool isSlot = type == DataType::VarDataPointer || type == DataType::VarDataReference;
    // A slot reference that has lost its slot gives an empty text, without the "Pointer->" around
    // it.
    if (isSlot && !slot) return {};
    std::string text = DescribeTarget(*this, type, run);
    for (const PartKey& key : keys) {
        const std::string name = TextOfValue(run, key.value);
        // For a target described as vList with the keys 2, an index, and Name, the text grows to
        // vList[2].Name.
        text += key.isIndex ? "[" + name + "]" : "." + name;
    }
    return FormatText("Pointer->{%s}", text);
}

int32_t Reference::CompareTo(const Reference& other, uint32_t type) const {
    const bool isSame = IsHostPointer(type)
                            ? !CompareValues(Value(hostId), Value(other.hostId), true)
                        : IsObjectPointer(type) ? value.AsObject() == other.value.AsObject()
                                                : slot.Get() == other.slot.Get();
    // Different targets give -1 whichever side is asked, so the result tells them apart but cannot
    // sort them.
    if (!isSame) return -1;
    for (size_t i = 0; i < std::min(keys.size(), other.keys.size()); ++i)
        if (const int32_t order = CompareValues(keys[i].value, other.keys[i].value, true))
            return order;
    // The side that has a key more is the greater one.
    return (keys.size() > other.keys.size()) - (keys.size() < other.keys.size());
}

bool Reference::IsTrue(uint32_t type) const {
    const bool isSlot = type == DataType::VarDataPointer || type == DataType::VarDataReference;
    // Only the two slot types can be false; other references are true whatever they point to.
    return !isSlot || slot;
}

void Reference::MarkValues() const {
    value.Mark();
    for (const PartKey& key : keys) key.value.Mark();
}
