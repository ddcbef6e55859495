// The engine's own records and lists, and script objects: values whose parts are any values. What
// was read already is safe from the script functions that a later option calls: it belongs to the
// record or the list, or the list of arguments holds it.

#include "base/format.h"
#include "engine/client/engine_state.h"
#include "engine/run/run_state.h"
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

// The value of an option that is named after the part which it sets. A bare name is a flag.
Result GetPartValue(THRSTR* run, ZymCommandOption& option) {
    option.used = 1;
    return option.IsPositional() ? Result(Value(1)) : EvalExprValue(run, &option);
}
const std::string& PartName(const ZymCommandOption& option) {
    return option.IsPositional() ? option.value : option.name;
}

// Every option after the first is a part of the value, but the one that names the variable.
template <class Take>
int32_t TakeParts(THRSTR* run, ZymCommand* command, MadeValue& made, Take take) {
    return FillFromOptions(run, command, Options, made, command->options.first, take);
}

}  // namespace

int32_t NewDataRecordValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    MadeValue made;
    ZymDataRecord record(static_cast<uint32_t>(kind));
    const int32_t status = TakeParts(run, command, made, [&](ZymCommandOption& option) {
        Result value = GetPartValue(run, option);
        if (value) SetOrCreateVar(record, run, PartName(option), value.Take());
        return value.Status();
    });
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

int32_t NewScriptObject(THRSTR* run, const char* typeName, ZymCommand* command) {
    if (!engineState || !engineState->HasObjectType(typeName)) return 0;
    MadeValue made;
    std::vector<NamedArgument> values;
    const int32_t status = TakeParts(run, command, made, [&](ZymCommandOption& option) {
        Result value = GetPartValue(run, option);
        if (value) values.push_back({PartName(option), value.Take()});
        return value.Status();
    });
    if (status) return status;
    Result object = engineState->NewObject(run, typeName, values);
    if (object.Status() == Status::InvalidParameter) return object.Status();
    if (!object && object.Status() != Status::MissingSubroutine)
        run->Fail(object.Status(),
                  FormatText("Cannot make %s--%s", typeName, ErrorCodeText(object.Status())));
    if (!object || object->IsNull()) return Status::MissingSubroutine;
    return made.target ? AssignToExprTarget(run, made.target, object.Take()) : 0;
}
