// The engine's own records and lists, and script objects: values whose parts are any values. What
// was read already is safe from the script functions that a later option calls: it belongs to the
// record or the list, or the list of arguments holds it.
#include <memory>

#include "core/data_list.h"
#include "core/data_space.h"
#include "engine/client/engine_state.h"
#include "host/statements/new_rows.h"
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"

namespace {

constexpr CodeNameRow TargetWord[] = {{ValueOption::NewVar, "NewVar"}, {0, nullptr}};

bool IsTarget(ZymCommandOption& option) {
    uint32_t found = 0;
    OptionCode(TargetWord, option, &found);
    return found;
}

// The value of an option that is named after the part which it sets. A bare name is a flag.
DPKTSTR* GetPartValue(THRSTR* run, ZymCommandOption& option, int32_t* error) {
    option.used = 1;
    return option.IsPositional() ? MakeResultInteger(run, nullptr, 1, error)
                                 : GetArgValue(run, &option, error);
}
const char* PartName(const ZymCommandOption& option) {
    return option.IsPositional() ? option.value.c_str() : option.name.c_str();
}

// Every option after the first is a part of the value, but the one that names the variable.
template <class Take>
int32_t WalkParts(ZymCommand* command, const ZymCommandOption** target, Take take) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        if (&option == command->options.first) continue;
        const int32_t status = IsTarget(option) ? TakeTarget(option, target) : take(option);
        if (status) return status;
    }
    return 0;
}

}  // namespace

int32_t NewDataRecordValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    const ZymCommandOption* target = nullptr;
    auto record = std::make_unique<ZymDataRecord>(static_cast<uint32_t>(kind));
    const int32_t status = WalkParts(command, &target, [&](ZymCommandOption& option) {
        int32_t error = 0;
        DPKTSTR* value = GetPartValue(run, option, &error);
        if (error) return error;
        const EVar* part =
            SetOrCreateVar(record.get(), run, PartName(option), value, EVar::OwnName);
        return part ? 0 : Status::MemoryFailure;
    });
    if (status || !target) return Status::MissingSubroutine;
    return SetVarAdoptDataRecord(run, target, record.release());
}

int32_t NewDataListValue(THRSTR* run, ZymCommand* command, int32_t) {
    constexpr int32_t room = 10;
    const ZymCommandOption* target = nullptr;
    auto list = std::make_unique<ZymDataList>(room, room);
    const int32_t status = WalkParts(command, &target, [&](ZymCommandOption& option) {
        option.used = 1;
        int32_t error = 0;
        DataPacket value(GetArgValue(run, &option, &error));
        return error ? error : list->Append(run, &value);
    });
    if (status || !target) return Status::MissingSubroutine;
    return SetVarAdoptDataList(run, target, list.release());
}

int32_t NewScriptObject(THRSTR* run, const char* typeName, ZymCommand* command) {
    if (!engineState || !engineState->HasObjectType(typeName)) return 0;
    const ZymCommandOption* target = nullptr;
    int32_t count = 0;
    for (ZymCommandOption& option : command->options)
        count += &option != command->options.first && !IsTarget(option);

    NamedArgList values(count);
    int32_t filled = 0;
    const int32_t status = WalkParts(command, &target, [&](ZymCommandOption& option) {
        int32_t error = 0;
        DPKTSTR* value = GetPartValue(run, option, &error);
        if (!error) values.Set(filled++, PartName(option), value);
        return error;
    });
    if (status) return status;

    DataPacket object;
    if (engineState->NewObject(run, typeName, &values, &object) || !object.packet)
        return Status::MissingSubroutine;
    if (target) return AssignToExprTarget(run, target, object.packet);
    ReleaseDataPacket(object.packet);
    return 0;
}
