#include "values/list_objects.h"

#include <algorithm>

#include "base/strings.h"
#include "values/conversions.h"
#include "values/engine_services.h"

// ---- What the three share ----

ListObject::ListObject(const char* typeName, int32_t objectKind) : ZymObjectInterface(typeName) {
    kind = objectKind;
    freedWithoutReferences = true;
}

int32_t ListObject::FreeContents() {
    const ValueRow former = std::exchange(elements.values, ValueRow());
    return 0;
}

Result ListObject::ConvertToDataType(THRSTR* run, uint32_t target) {
    if (target != DataType::Strings) return ZymObjectInterface::ConvertToDataType(run, target);
    return Value::Adopt<DataType::Strings>(elements.ToStringList(run));
}

Result ListObject::GetValueByIndex(THRSTR* run, const Value& index) {
    if (index.Is(DataType::Integer)) return elements.GetValueAt(index.AsInteger());
    const Result position = ConvertValue(run, DataType::Integer, index);
    return position ? elements.GetValueAt(position->AsInteger()) : position;
}

int32_t ListObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    const Result position = ConvertValue(run, DataType::Integer, index);
    return position ? elements.SetValueAt(position->AsInteger(), std::move(value))
                    : position.Status();
}

Value* ListObject::FindPlace(const Value* key, bool isIndex) {
    return key && isIndex && key->Is(DataType::Integer) ? elements.PlaceAt(key->AsInteger())
                                                        : nullptr;
}

Result ListObject::GetCount(THRSTR*) {
    return Value(elements.count);
}
Result ListObject::GetSlotCount(THRSTR*) {
    return Value(elements.capacity);
}
int32_t ListObject::SetSlotCount(THRSTR* run, Value value) {
    const Result slots = ConvertValue(run, DataType::Integer, std::move(value));
    return !slots || slots->AsInteger() < 1 ? slots.Status()
                                            : elements.SetCapacity(slots->AsInteger());
}
Result ListObject::GetIncrement(THRSTR*) {
    return Value(increment);
}
int32_t ListObject::SetIncrement(THRSTR* run, Value value) {
    const Result slots = ConvertValue(run, DataType::Integer, std::move(value));
    if (slots && slots->AsInteger() >= 0) increment = slots->AsInteger();
    return slots.Status();
}

Result ListObject::FindPos(THRSTR*, Arguments arguments) {
    const Value* wanted = nullptr;
    for (const NamedArgument& argument : arguments) {
        if (!IsNamed(argument, {"Value", "FuncArg1"})) return Failure{Status::InvalidParameter};
        wanted = &argument.value;
    }
    return Value(wanted ? elements.FindPos(*wanted) : 0);
}

namespace {

// The words after Sort: one that begins with D sorts downwards, one with N ignores case.
struct SortOptions {
    bool ascending = true;
    bool withCase = true;
    int32_t error = 0;  // of the last word, when it cannot be read

    SortOptions(THRSTR* run, Arguments arguments) {
        for (const NamedArgument& argument : arguments) {
            const std::string word = TakeArgAsString(run, argument, &error);
            if (!word.empty() && UpperCase(word[0]) == 'D') ascending = false;
            if (!word.empty() && UpperCase(word[0]) == 'N') withCase = false;
        }
    }
};

}  // namespace

Result ListObject::Sort(THRSTR* run, Arguments arguments) {
    const SortOptions options(run, arguments);
    const int32_t status =
        options.error ? options.error : elements.Sort(run, options.ascending, options.withCase);
    if (status) engineServices.setErrorCode(RunOrCurrent(run), status);
    return Value(status);
}

Result ListObject::SortIndirect(THRSTR* run, Arguments arguments) {
    const SortOptions options(run, arguments);
    if (!options.error) return elements.SortIndirect(run, options.ascending, options.withCase);
    engineServices.setErrorCode(RunOrCurrent(run), options.error);
    return Value();
}

// The last one decides.
static Result StatusOf(int32_t status) {
    return status ? Result(Failure{status}) : Value();
}

Result ListObject::AppendAll(THRSTR*, Arguments arguments) {
    int32_t status = 0;
    for (NamedArgument& argument : arguments)
        status = elements.Append(std::move(argument.value), increment);
    return StatusOf(status);
}

Result ListObject::PopLast(THRSTR*, Arguments) {
    return elements.PopLast();
}

int32_t ListObject::SetUpGrowing(THRSTR* run, Arguments arguments) {
    int32_t capacity = 0;
    for (NamedArgument& argument : arguments) {
        if (IsNamed(argument, {"InitCount", "InitSize"}))
            capacity = TakeArgAsInt(run, argument);
        else if (IsNamed(argument, {"Incr", "SlotIncr"}))
            increment = TakeArgAsInt(run, argument);
        else  // those of an EArray aren't needed here
            argument.ignored = !IsNamed(argument, {"Count", "Size"});
    }
    if (increment < 1) increment = 10;
    return elements.SetCapacity(capacity < 1 ? 10 : capacity);
}

int32_t ListObject::SetUpCount(int32_t capacity, int32_t growth) {
    increment = growth;
    return capacity < 1 ? 0 : elements.SetCapacity(capacity);
}

// ---- EArray ----

const ObjectMembers& ZymFixedArrayObject::Members() const {
    using Array = ZymFixedArrayObject;
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Array::GetObjectName>},
        {"ObjectSize", Get<&Array::GetCount>, Set<&Array::SetSize>},
        {"Size", Get<&Array::GetCount>, Set<&Array::SetSize>},
        {"Count", Get<&Array::GetCount>, Set<&Array::SetSize>},
    };
    static constexpr ObjectMethod methods[] = {
        {"FindPos", Call<&Array::FindPos>},
        {"Sort", Call<&Array::Sort>},
        {"SortIndirect", Call<&Array::SortIndirect>},
    };
    static constexpr const char* const shown[] = {"ObjectName", "Count"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

int32_t ZymFixedArrayObject::SetUp(THRSTR* run, Arguments arguments) {
    int32_t size = 0;
    for (NamedArgument& argument : arguments) {
        if (IsNamed(argument, {"Count", "Size"}))
            size = TakeArgAsInt(run, argument);
        else
            argument.ignored = true;
    }
    return SetUpCount(size, 0);
}

// The elements exist at once, and are empty until they are written.
int32_t ZymFixedArrayObject::SetUpCount(int32_t count, int32_t) {
    if (count < 1) return 0;
    const int32_t error = elements.SetCapacity(count);
    if (!error) elements.SetCount(count);
    return error;
}

int32_t ZymFixedArrayObject::SetSize(THRSTR* run, Value value) {
    const Result size = ConvertValue(run, DataType::Integer, std::move(value));
    if (!size || size->AsInteger() < 0) return size.Status();
    // An empty array keeps its slots.
    if (size->AsInteger())
        if (const int32_t error = elements.SetCapacity(size->AsInteger())) return error;
    elements.SetCount(size->AsInteger());
    return 0;
}

// ---- EVector ----

const ObjectMembers& ZymVectorObject::Members() const {
    using Vector = ZymVectorObject;
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Vector::GetObjectName>},
        {"ObjectSize", Get<&Vector::GetCount>},
        {"Size", Get<&Vector::GetCount>},
        {"Count", Get<&Vector::GetCount>},
        {"SlotCount", Get<&Vector::GetSlotCount>, Set<&Vector::SetSlotCount>},
        {"Incr", Get<&Vector::GetIncrement>, Set<&Vector::SetIncrement>},
        {"SlotIncr", Get<&Vector::GetIncrement>, Set<&Vector::SetIncrement>},
    };
    static constexpr ObjectMethod methods[] = {
        {"PopBack", Call<&Vector::PopLast>},    {"PopFront", Call<&Vector::PopFront>},
        {"PushBack", Call<&Vector::AppendAll>}, {"PushFront", Call<&Vector::PushFront>},
        {"Insert", Call<&Vector::Insert>},      {"Remove", Call<&Vector::Remove>},
        {"ClearAll", Call<&Vector::ClearAll>},  {"FindPos", Call<&Vector::FindPos>},
        {"Sort", Call<&Vector::Sort>},          {"SortIndirect", Call<&Vector::SortIndirect>},
    };
    static constexpr const char* const shown[] = {"ObjectName", "Count", "SlotCount", "SlotIncr"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

// How it went is the result; the call itself never fails.
Result ZymVectorObject::Insert(THRSTR* run, Arguments arguments) {
    int32_t status = 0;
    int32_t before = 1;
    NamedArgument* value = nullptr;
    for (NamedArgument& argument : arguments) {
        if (IsNamed(argument, {"Value", "FuncArg1"}))
            value = &argument;
        else if (!IsNamed(argument, {"Before", "FuncArg2"}))
            status = Status::InvalidParameter;
        else if (!argument.value.IsNull())
            before = TakeArgAsInt(run, argument, &status);
    }
    if (!status && value) status = elements.InsertAt(before, std::move(value->value), increment);
    return Value(status);
}

Result ZymVectorObject::Remove(THRSTR* run, Arguments arguments) {
    int32_t status = 0;
    int32_t position = -1;
    for (const NamedArgument& argument : arguments) {
        if (!IsNamed(argument, {"Number", "FuncArg1"}))
            status = Status::InvalidParameter;
        else if (!argument.value.IsNull())
            position = std::min(TakeArgAsInt(run, argument, &status), elements.count);
    }
    return status || position < 1 ? Result(Value()) : elements.RemoveAt(position);
}

Result ZymVectorObject::ClearAll(THRSTR*, Arguments) {
    return Value(elements.ClearAll());
}

Result ZymVectorObject::PopFront(THRSTR*, Arguments) {
    return elements.RemoveAt(1);
}

// From the last to the first, so that they end up in their own order.
Result ZymVectorObject::PushFront(THRSTR*, Arguments arguments) {
    int32_t status = 0;
    for (size_t i = arguments.size(); i-- > 0;)
        status = elements.InsertAt(1, std::move(arguments[i].value), increment);
    return StatusOf(status);
}

// ---- EStackList ----

const ObjectMembers& ZymStackListObject::Members() const {
    using Stack = ZymStackListObject;
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Stack::GetObjectName>},
        {"ObjectSize", Get<&Stack::GetCount>},
        {"Size", Get<&Stack::GetCount>},
        {"Count", Get<&Stack::GetCount>},
        {"SlotCount", Get<&Stack::GetSlotCount>, Set<&Stack::SetSlotCount>},
        {"Incr", Get<&Stack::GetIncrement>, Set<&Stack::SetIncrement>},
        {"SlotIncr", Get<&Stack::GetIncrement>, Set<&Stack::SetIncrement>},
        {"Peek", Get<&Stack::Peek>, Set<&Stack::SetPeek>},
        {"IsEmpty", Get<&Stack::IsEmpty>},
    };
    static constexpr ObjectMethod methods[] = {
        {"Pop", Call<&Stack::PopLast>},
        {"Push", Call<&Stack::AppendAll>},
    };
    static constexpr const char* const shown[] = {"ObjectName", "Count", "SlotCount",
                                                  "SlotIncr",   "Peek",  "IsEmpty"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

Result ZymStackListObject::Peek(THRSTR*) {
    return elements.GetValueAt(elements.count);
}
int32_t ZymStackListObject::SetPeek(THRSTR*, Value value) {
    return elements.SetValueAt(elements.count, std::move(value));
}
Result ZymStackListObject::IsEmpty(THRSTR*) {
    return Value(int32_t{elements.count < 1});
}
// The value on top can be changed where it is.
Value* ZymStackListObject::FindPlace(const Value* key, bool isIndex) {
    const bool isTop =
        key && !isIndex && key->Is(DataType::VarName) && EqualNoCase(key->AsText(), "Peek");
    return isTop ? elements.PlaceAt(elements.count) : nullptr;
}
