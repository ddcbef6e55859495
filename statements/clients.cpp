// CallClient: a message to another client of FrameMaker, or to an installed script.
#include "base/utilities.h"
#include "engine/client/events.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"
#include "values/conversions.h"

namespace {

struct ClientCall {
    const ZymCommandOption* clientOption = nullptr;
    const ZymCommandOption* scriptOption = nullptr;
    HeapText client;
    HeapText script;
    std::string message;
    HeapText separator;
    const ZymCommandOption* answer = nullptr;
};

template <auto Given, auto Name>
int32_t FillReceiver(THRSTR* run, ZymCommandOption& option, ClientCall& call) {
    call.*Given = &option;
    return FillField<GetArgAsString, Name>(run, option, call);
}

// The texts of a list are joined with NULs.
int32_t FillMessage(THRSTR* run, ZymCommandOption& option, ClientCall& call) {
    option.used = 1;
    Result value = EvalExprValue(run, &option);
    if (value && !value->Is(DataType::Strings))
        value = ConvertValue(run, DataType::String, value.Take());
    if (!value) return value.Status();
    if (value->Is(DataType::String)) {
        call.message = value->AsText();
        return 0;
    }
    const HostStringList& texts = value->As<DataType::Strings>();
    call.message.clear();
    for (uint32_t i = 0; i < texts.count; ++i) {
        if (i) call.message += '\0';
        call.message += View(texts.items[i]);
    }
    return 0;
}

constexpr OptionRow<ClientCall> Options[] = {
    {"FrameClient", FillReceiver<&ClientCall::clientOption, &ClientCall::client>},
    {"ScriptName", FillReceiver<&ClientCall::scriptOption, &ClientCall::script>},
    {"Message", FillMessage},
    {"Msg", FillMessage},
    {"ReplaceWithNull", FillField<GetArgAsString, &ClientCall::separator>},
    {"ReturnVal", FillTarget<&ClientCall::answer>},
};

int32_t CallScript(THRSTR* run, const ClientCall& call, int32_t* answer) {
    const std::string name = run->ToEngineText(std::string(View(call.script.get())));
    return SendNoteClientCallToScript(name.c_str(), ActiveDocumentOrBook(), call.message, answer);
}

}  // namespace

int32_t ExecCallClientCommand(THRSTR* run, ZymCommand* command) {
    if (!command->options.first) return Status::MissingObject;
    ClientCall call;
    if (const int32_t status = FillFromOptions(run, command, Options, call, nullptr)) return status;
    if (call.clientOption && call.scriptOption) return Status::InvalidParameter;
    if (!call.clientOption && !call.scriptOption) return Status::MissingObject;
    if (call.separator && *call.separator)
        ReplaceAllOccurrences(call.message, call.separator.get(), std::string_view("", 1));
    int32_t answer = 0;
    int32_t status = 0;
    if (call.clientOption) {
        HostSetError(0);
        answer = SendToClient(call.client.get(), call.message);
        status = HostError();
    } else {
        status = CallScript(run, call, &answer);
    }
    return !status && call.answer ? SetVarAsInt(run, call.answer, answer) : status;
}
