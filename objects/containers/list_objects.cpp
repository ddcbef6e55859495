#include "objects/containers/list_objects.h"

#include <algorithm>

#include "objects/containers/argument_names.h"

// ---- What the three share ----

ListObject::ListObject(const char* typeName, int32_t objectKind) : ZymObjectInterface(typeName) {
    kind = objectKind;
    freedWithoutReferences = true;
    elements.container = this;
}

int32_t ListObject::ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result) {
    if (target != DataType::Strings)
        return ZymObjectInterface::ConvertToDataType(run, target, result);
    HostStringList texts = elements.ToStringList(run);
    return result->AdoptStrings(run, &texts);
}

int32_t ListObject::GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) {
    int32_t error = 0;
    const int32_t position = index->GetInt(run, &error);
    return error ? error : elements.CopyValueAt(run, position, result);
}

int32_t ListObject::SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) {
    int32_t error = 0;
    const int32_t position = index->GetInt(run, &error);
    return error ? error : elements.SetValueAt(run, position, value);
}

int32_t ListObject::GetCount(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, elements.count);
}
int32_t ListObject::GetSlotCount(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, elements.capacity);
}
int32_t ListObject::SetSlotCount(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    const int32_t slots = value->GetInt(run, &error);
    return error || slots < 1 ? error : elements.SetCapacity(run, slots);
}
int32_t ListObject::GetIncrement(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, increment);
}
int32_t ListObject::SetIncrement(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    const int32_t slots = value->GetInt(run, &error);
    if (!error && slots >= 0) increment = slots;
    return error;
}

int32_t ListObject::FindPos(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    DataPacket value;
    for (const NamedArg& argument : Arguments(arguments)) {
        if (!IsNamed(argument, {"Value", "FuncArg1"})) return Status::InvalidParameter;
        value.packet = argument.value;
    }
    return result->SetInt(run, elements.FindPos(run, &value));
}

namespace {

// The words after Sort: one that begins with D sorts downwards, one with N ignores case.
struct SortOptions {
    uint32_t ascending = 1;
    uint32_t caseFlag = 1;
    int32_t error = 0;  // of the last word, when it cannot be read

    SortOptions(THRSTR* run, NamedArgList* arguments) {
        for (int32_t i = 0; arguments && i < arguments->count; ++i) {
            const HeapText word(TakeArgAsString(run, arguments, i, &error));
            switch (word ? FoldCase(*word) : 0) {
                case 'd':
                case 'D':
                    ascending = 0;
                    break;
                case 'n':
                case 'N':
                    caseFlag = 0;
                    break;
            }
        }
    }
};

}  // namespace

int32_t ListObject::Sort(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    const SortOptions options(run, arguments);
    const int32_t status =
        options.error ? options.error : elements.Sort(run, options.ascending, options.caseFlag, 0);
    if (status) engineServices.setErrorCode(RunOrCurrent(run), status);
    return result->SetInt(run, status);
}

int32_t ListObject::SortIndirect(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    const SortOptions options(run, arguments);
    const int32_t status =
        options.error ? options.error
                      : elements.SortIndirect(run, options.ascending, options.caseFlag, 0, result);
    if (!status) return 0;
    engineServices.setErrorCode(RunOrCurrent(run), status);
    return result->SetNull(run);
}

int32_t ListObject::AppendAll(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    int32_t status = 0;
    for (const NamedArg& argument : Arguments(arguments)) {
        DataPacket value(argument.value);
        status = AppendValue(run, &value);
    }
    return status;
}

int32_t ListObject::PopLast(THRSTR* run, NamedArgList*, DataPacket* result) {
    return elements.PopLast(run, result);
}

int32_t ListObject::SetUpGrowing(THRSTR* run, NamedArgList* list) {
    int32_t capacity = 0;
    for (int32_t i = 0; list && i < list->count; ++i) {
        if (IsNamed(list->items[i], {"InitCount", "InitSize"}))
            capacity = TakeArgAsInt(run, list, i);
        else if (IsNamed(list->items[i], {"Incr", "SlotIncr"}))
            increment = TakeArgAsInt(run, list, i);
    }
    if (increment < 1) increment = 10;
    return elements.SetCapacity(run, capacity < 1 ? 10 : capacity);
}

int32_t ListObject::SetUpCount(THRSTR* run, int32_t capacity, int32_t growth) {
    increment = growth;
    return capacity < 1 ? 0 : elements.SetCapacity(run, capacity);
}

// ---- EArray ----

std::span<const ZymFixedArrayObject::Property> ZymFixedArrayObject::Properties() {
    using Array = ZymFixedArrayObject;
    static constexpr Property rows[] = {
        {"ObjectName", &Array::GetObjectName},
        {"ObjectSize", &Array::GetCount, &Array::SetSize},
        {"Size", &Array::GetCount, &Array::SetSize},
        {"Count", &Array::GetCount, &Array::SetSize},
    };
    return rows;
}

std::span<const ZymFixedArrayObject::Method> ZymFixedArrayObject::Methods() {
    using Array = ZymFixedArrayObject;
    static constexpr Method rows[] = {
        {"FindPos", &Array::FindPos},
        {"Sort", &Array::Sort},
        {"SortIndirect", &Array::SortIndirect},
    };
    return rows;
}

int32_t ZymFixedArrayObject::SetUp(THRSTR* run, NamedArgList* list) {
    int32_t size = 0;
    for (int32_t i = 0; list && i < list->count; ++i)
        if (IsNamed(list->items[i], {"Count", "Size"})) size = TakeArgAsInt(run, list, i);
    return SetUpCount(run, size, 0);
}

// The elements exist at once, and are empty until they are written.
int32_t ZymFixedArrayObject::SetUpCount(THRSTR* run, int32_t count, int32_t) {
    if (count < 1) return 0;
    const int32_t error = elements.SetCapacity(run, count);
    return error ? error : elements.SetCount(run, count);
}

int32_t ZymFixedArrayObject::SetSize(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    const int32_t size = value->GetInt(run, &error);
    if (error || size < 0) return error;
    if (size) error = elements.SetCapacity(run, size);  // an empty array keeps its slots
    return error ? error : elements.SetCount(run, size);
}

// ---- EVector ----

std::span<const ZymVectorObject::Property> ZymVectorObject::Properties() {
    using Vector = ZymVectorObject;
    static constexpr Property rows[] = {
        {"ObjectName", &Vector::GetObjectName},
        {"ObjectSize", &Vector::GetCount},
        {"Size", &Vector::GetCount},
        {"Count", &Vector::GetCount},
        {"SlotCount", &Vector::GetSlotCount, &Vector::SetSlotCount},
        {"Incr", &Vector::GetIncrement, &Vector::SetIncrement},
        {"SlotIncr", &Vector::GetIncrement, &Vector::SetIncrement},
    };
    return rows;
}

std::span<const ZymVectorObject::Method> ZymVectorObject::Methods() {
    using Vector = ZymVectorObject;
    static constexpr Method rows[] = {
        {"PopBack", &Vector::PopLast},    {"PopFront", &Vector::PopFront},
        {"PushBack", &Vector::AppendAll}, {"PushFront", &Vector::PushFront},
        {"Insert", &Vector::Insert},      {"Remove", &Vector::Remove},
        {"ClearAll", &Vector::ClearAll},  {"FindPos", &Vector::FindPos},
        {"Sort", &Vector::Sort},          {"SortIndirect", &Vector::SortIndirect},
    };
    return rows;
}

int32_t ZymVectorObject::InsertValueAt(THRSTR* run, int32_t position, DataPacket* value) {
    if (position > elements.count) return AppendValue(run, value);
    position = std::max(position, 1);
    if (int32_t error = elements.MakeRoomAt(run, position, increment)) return error;
    return elements.SetValueAt(run, position, value);
}

// How it went is the result; the call itself never fails.
int32_t ZymVectorObject::Insert(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    int32_t status = 0;
    int32_t before = 1;
    PacketGuard value;
    for (int32_t i = 0; arguments && i < arguments->count; ++i) {
        const NamedArg& argument = arguments->items[i];
        if (IsNamed(argument, {"Value", "FuncArg1"}))
            value.Reset(arguments->Take(i));
        else if (!IsNamed(argument, {"Before", "FuncArg2"}))
            status = Status::InvalidParameter;
        else if (argument.value && !argument.value->IsNull())
            before = TakeArgAsInt(run, arguments, i, &status);
    }
    if (!status && value) {
        DataPacket holder(value.Get());
        status = InsertValueAt(run, before, &holder);
    }
    return result->SetInt(run, status);
}

int32_t ZymVectorObject::Remove(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    int32_t status = 0;
    int32_t position = -1;
    for (int32_t i = 0; arguments && i < arguments->count; ++i) {
        const NamedArg& argument = arguments->items[i];
        if (!IsNamed(argument, {"Number", "FuncArg1"}))
            status = Status::InvalidParameter;
        else if (argument.value && !argument.value->IsNull())
            position = std::min(TakeArgAsInt(run, arguments, i, &status), elements.count);
    }
    if (status || position < 1) return result->SetNull(run);
    return elements.RemoveAt(run, position, result);
}

int32_t ZymVectorObject::ClearAll(THRSTR* run, NamedArgList*, DataPacket* result) {
    return elements.ReleaseAll(run, result);
}

int32_t ZymVectorObject::PopFront(THRSTR* run, NamedArgList*, DataPacket* result) {
    return elements.RemoveAt(run, 1, result);
}

// From the last to the first, so that they end up in their own order.
int32_t ZymVectorObject::PushFront(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    int32_t status = 0;
    for (int32_t i = arguments ? arguments->count : 0; i-- > 0;) {
        DataPacket value(arguments->items[i].value);
        status = InsertValueAt(run, 1, &value);
    }
    return status;
}

// ---- EStackList ----

std::span<const ZymStackListObject::Property> ZymStackListObject::Properties() {
    using Stack = ZymStackListObject;
    static constexpr Property rows[] = {
        {"ObjectName", &Stack::GetObjectName},
        {"ObjectSize", &Stack::GetCount},
        {"Size", &Stack::GetCount},
        {"Count", &Stack::GetCount},
        {"SlotCount", &Stack::GetSlotCount, &Stack::SetSlotCount},
        {"Incr", &Stack::GetIncrement, &Stack::SetIncrement},
        {"SlotIncr", &Stack::GetIncrement, &Stack::SetIncrement},
        {"Peek", &Stack::Peek},
        {"IsEmpty", &Stack::IsEmpty},
    };
    return rows;
}

std::span<const ZymStackListObject::Method> ZymStackListObject::Methods() {
    using Stack = ZymStackListObject;
    static constexpr Method rows[] = {
        {"Pop", &Stack::PopLast},
        {"Push", &Stack::AppendAll},
    };
    return rows;
}

int32_t ZymStackListObject::Peek(THRSTR* run, DataPacket* result) {
    return elements.ReferenceLast(run, result);
}
int32_t ZymStackListObject::IsEmpty(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, elements.count < 1);
}
