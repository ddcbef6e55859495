// The engine's own records and lists, and script objects: values whose parts are any values. What
// was read already is safe from the script functions that a later option calls: it belongs to the
// record or the list, or the list of arguments holds it.

#include "base/format.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/symbols/symbols.h"
#include "statements/new_rows.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"
#include "values/data_list.h"
#include "values/data_space.h"

namespace {

struct MadeValue {
    const ZymCommandOption* target = nullptr;
};
constexpr OptionRow<MadeValue> Options[] = {{"NewVar", FillTarget<&MadeValue::target>}};

// Every option after the first is a part of the value, but the one that names the variable.
template <class Take>
int32_t TakeParts(THRSTR* run, ZymCommand* command, MadeValue& made, Take take) {
    return FillFromOptions(run, command, Options, made, command->options.first, take);
}

// Each is named after what it sets: `set(name, value)`. A name alone is a flag.
template <class Set>
int32_t TakeNamedParts(THRSTR* run, ZymCommand* command, MadeValue& made, Set set) {
    return TakeParts(run, command, made, [&](ZymCommandOption& option) {
        option.used = 1;
        if (!option.IsPositional()) {
            Result value = EvalExprValue(run, &option);
            if (value) set(option.name, value.Take());
            return value.Status();
        }
        // Behind a forgotten semicolon.
        const bool isCall =
            option.value.find_first_of(option.line ? "{." : "{") != option.value.npos;
        if (isCall) return InvalidOption(run, command, option);
        set(option.value, Value(1));
        return 0;
    });
}

}  // namespace

int32_t NewDataRecordValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    MadeValue made;
    ZymDataRecord record(static_cast<uint32_t>(kind));
    const auto set = [&](const std::string& name, Value value) {
        SetOrCreateVar(record, run, name, std::move(value));
    };
    const int32_t status = TakeNamedParts(run, command, made, set);
    if (status || !made.target) return Status::MissingSubroutine;
    return AssignToExprTarget(run, made.target,
                              Value::Adopt<DataType::DataRecord>(std::move(record)));
}

int32_t NewDataListValue(THRSTR* run, ZymCommand* command, int32_t) {
    constexpr int32_t room = 10;
    MadeValue made;
    ZymDataList list(room, room);
    const int32_t status = TakeParts(run, command, made, [&](ZymCommandOption& option) {
        option.used = 1;
        Result value = EvalExprValue(run, &option);
        return value ? list.Append(value.Take(), room) : value.Status();
    });
    if (status || !made.target) return Status::MissingSubroutine;
    return AssignToExprTarget(run, made.target, Value::Adopt<DataType::DataList>(std::move(list)));
}

// Null and an empty text say that there is none.
static bool IsWorthAWord(const Value& value) {
    return !value.ReadsNull() && !(value.Is(DataType::String) && value.AsText().empty());
}

int32_t NewScriptObject(THRSTR* run, const char* typeName, ZymCommand* command) {
    if (!engineState || !engineState->HasObjectType(typeName)) return 0;
    MadeValue made;
    std::vector<NamedArgument> values;
    const auto add = [&](const std::string& name, Value value) {
        values.push_back({name, std::move(value)});
    };
    if (const int32_t status = TakeNamedParts(run, command, made, add)) return status;
    Result object = engineState->NewObject(run, typeName, values);
    for (const NamedArgument& value : values)
        if (value.ignored && IsWorthAWord(value.value))
            run->Warn(FormatText("%s ignores %s", typeName, value.name));
    if (!object && object.Status() != Status::MissingSubroutine)
        run->Fail(object.Status(),
                  FormatText("Cannot make %s--%s", typeName, ErrorCodeText(object.Status())));
    if (!object || object->IsNull()) return Status::MissingSubroutine;
    return made.target ? AssignToExprTarget(run, made.target, object.Take()) : 0;
}
