// Calls script objects as the evaluator does, with plain C++ values.
#pragma once

#include <concepts>
#include <initializer_list>
#include <string>

#include "core/collector.h"
#include "core/reference.h"
#include "core/strings.h"
#include "objects/model/object_manager.h"

// A value: a number, a text, Null, an object.
struct Plain {
    Plain(int number) : cell(MakeResultInteger(nullptr, nullptr, number)) {}
    Plain(const char* text) : cell(MakeResultString(nullptr, nullptr, text)) {}
    Plain(std::nullptr_t) : cell(MakeResultNull(nullptr, nullptr)) {}
    Plain(ZymObjectInterface* object) : cell(MakeResultZymObject(nullptr, nullptr, object)) {}
    DPKTSTR* cell;
};
struct Argument {
    template <class Value>
    requires std::convertible_to<Value, Plain> Argument(Value value) : value(value) {}
    Argument(const char* name, Plain value) : name(name), value(value) {}
    const char* name = nullptr;
    Plain value;
};

// The text of a value, with references followed; "status -2528" when something went wrong.
inline std::string TextOf(int32_t status, DPKTSTR* packet) {
    if (!status && packet) packet = DereferencePointer(nullptr, packet, false, &status);
    if (status) return "status " + std::to_string(status);
    if (!packet) return "nothing";
    if (packet->IsNull()) return "Null";
    const HeapText text(packet->GetTextCopy(nullptr));
    return std::string(View(text.get()));
}

class ScriptObject {
  public:
    ScriptObject(ZymObjectManager& manager, const char* type,
                 std::initializer_list<Argument> arguments = {}) {
        NamedArgList list(static_cast<int32_t>(arguments.size()));
        Fill(list, arguments);
        DataPacket result;
        status = manager.NewObject(nullptr, type, &list, &result);
        value.SetData(nullptr, result.packet);
    }

    explicit ScriptObject(ZymObjectInterface* object) {
        value.SetData(nullptr, Plain(object).cell);
    }

    ZymObjectInterface* Object() { return value.GetData()->Object(); }

    std::string Get(const char* name) {
        DataPacket key(MakeResultVarName(nullptr, nullptr, name)), result;
        const int32_t error = ObjectCall(Object())->GetValueByProperty(nullptr, &key, &result);
        return TextOf(error, result.packet);
    }
    int32_t Set(const char* name, Plain content) {
        DataPacket key(MakeResultVarName(nullptr, nullptr, name)), holder(content.cell);
        return ObjectCall(Object())->SetValueByProperty(nullptr, &key, &holder);
    }
    std::string operator[](Plain index) {
        DataPacket key(index.cell), result;
        const int32_t error = ObjectCall(Object())->GetValueByIndex(nullptr, &key, &result);
        return TextOf(error, result.packet);
    }
    int32_t SetAt(Plain index, Plain content) {
        DataPacket key(index.cell), holder(content.cell);
        return ObjectCall(Object())->SetValueByIndex(nullptr, &key, &holder);
    }
    std::string Call(const char* method, std::initializer_list<Argument> arguments = {}) {
        NamedArgList list(static_cast<int32_t>(arguments.size()));
        Fill(list, arguments);
        DataPacket result;
        const int32_t error = ObjectCall(Object())->RunMethod(nullptr, method, &list, &result);
        return TextOf(error, result.packet);
    }
    // All elements, from first to last.
    std::string Elements() {
        DataPacket result;
        ObjectCall(Object())->ConvertToDataType(nullptr, DataType::Strings, &result);
        std::string text;
        const HostStringList& list = result.packet->value.strings;
        for (uint32_t i = 0; i < list.count; ++i)
            text += (i ? " " : "") + std::string(list.items[i]);
        return text;
    }

    EVarData value;
    int32_t status = 0;

  private:
    static void Fill(NamedArgList& list, std::initializer_list<Argument> arguments) {
        int32_t i = 0;
        for (const Argument& argument : arguments) {
            const std::string positional = "FuncArg" + std::to_string(i + 1);
            list.Set(i++, argument.name ? argument.name : positional.c_str(), argument.value.cell);
        }
    }
};
