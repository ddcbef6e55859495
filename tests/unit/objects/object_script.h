// Calls script objects as the evaluator does, with plain C++ values.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "values/collector.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/object_manager.h"

struct Argument {
    Argument(auto value) : value(value) {}
    Argument(const char* name, auto value) : name(name), value(value) {}
    const char* name = nullptr;  // null: given by its position
    Value value;
};

inline std::vector<NamedArgument> ArgumentList(std::initializer_list<Argument> arguments) {
    std::vector<NamedArgument> list;
    for (const Argument& each : arguments)
        list.push_back({each.name ? each.name : NameOfArgument(list.size() + 1), each.value});
    return list;
}

// The text of a value; "status -2528" when something went wrong.
inline std::string TextOf(const Result& result) {
    if (!result) return "status " + std::to_string(result.Status());
    return result->IsNull() ? "Null" : TextOfValue(nullptr, *result);
}

class ScriptObject {
  public:
    ScriptObject(ZymObjectManager& manager, const char* type,
                 std::initializer_list<Argument> arguments = {}) {
        std::vector<NamedArgument> list = ArgumentList(arguments);
        value = manager.NewObject(nullptr, type, list).Take();
    }
    explicit ScriptObject(Value object) : value(std::move(object)) {}

    ZymObjectInterface* Object() const { return value.AsObject(); }

    Result Read(const char* name) {
        return ObjectCall(Object())->GetValueByProperty(nullptr, Value::Name(name));
    }
    std::string Get(const char* name) { return TextOf(Read(name)); }
    int32_t Set(const char* name, auto content) {
        return ObjectCall(Object())->SetValueByProperty(nullptr, Value::Name(name), Value(content));
    }
    std::string operator[](auto index) {
        return TextOf(ObjectCall(Object())->GetValueByIndex(nullptr, Value(index)));
    }
    int32_t SetAt(auto index, auto content) {
        return ObjectCall(Object())->SetValueByIndex(nullptr, Value(index), Value(content));
    }
    std::string Call(const char* method, std::initializer_list<Argument> arguments = {}) {
        std::vector<NamedArgument> list = ArgumentList(arguments);
        return TextOf(ObjectCall(Object())->RunMethod(nullptr, method, list));
    }
    // All elements, from first to last.
    std::string Elements() {
        const Value strings =
            ObjectCall(Object())->ConvertToDataType(nullptr, DataType::Strings).Take();
        const HostStringList& list = strings.As<DataType::Strings>();
        std::string text;
        for (uint32_t i = 0; i < list.count; ++i)
            text += (i ? " " : "") + std::string(list.items[i]);
        return text;
    }

    Value value;
};
