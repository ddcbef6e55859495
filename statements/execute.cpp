// Execute: commands of FrameMaker, other scripts, the compiler, a pause, and steps of Undo.
#include <algorithm>
#include <cstdlib>

#include "base/format.h"
#include "engine/client/script_requests.h"
#include "engine/run/executor.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"

namespace {

// ---- Commands of FrameMaker ----

struct Hypertext {
    HostId document = 0;
    HeapText text;
};

int32_t ExecHypertext(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Hypertext> Options[] = {
        {"DocObject", FillDocument<&Hypertext::document>},
        {"Command", FillField<GetArgAsString, &Hypertext::text>},
        {PositionalOptionName, FillField<GetArgAsString, &Hypertext::text>, nullptr, Takes::Last},
    };
    Hypertext given;
    if (const int32_t status = FillFromOptions(run, command, Options, given, word)) return status;
    if (!given.text) return MissingParameter(run, command, "Missing Command");
    if (const int32_t status = NeedDocument(&given.document)) return status;
    return ConvRunHypertextCommand(given.document, given.text.get());
}

// The code of the menu command with that tag; 0 without one.
int32_t FunctionCodeOfCommand(const char* tag) {
    const HostId item = tag && *tag ? ConvGetNamedObject(0, ObjectType::Command, tag) : 0;
    return item ? HostGetInt(0, item, PropertyCode::Fcode) : 0;
}

// Each option is a command of its own. They are carried out when all are known.
struct FrameCommands {
    ZymCommand* command;
    std::vector<int32_t> codes;
};
int32_t TakeCode(THRSTR* run, ZymCommandOption& option, FrameCommands& commands) {
    uint32_t found = 0;
    int32_t code = FCodeByName(option.value.c_str(), &found);
    if (!found) code = static_cast<int32_t>(std::strtol(option.value.c_str(), nullptr, 10));
    if (!code) return InvalidOption(run, commands.command, option);
    commands.codes.push_back(code);
    return 0;
}
int32_t TakeExpression(THRSTR* run, ZymCommandOption& option, FrameCommands& commands) {
    return TakeOption<GetArgAsInt>(run, option, &commands.codes.emplace_back());
}
int32_t TakeMenuCommand(THRSTR* run, ZymCommandOption& option, FrameCommands& commands) {
    HeapText tag;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &tag)) return status;
    const int32_t code = FunctionCodeOfCommand(tag.get());
    // Other commands may rely on it: Cut on what it selects.
    const bool isAlone = commands.command->options.first->next == &option && !option.next;
    if (!code && !isAlone) return InvalidOption(run, commands.command, option);
    if (code)
        commands.codes.push_back(code);
    else
        run->Warn(FormatText("There is no menu command %s", View(tag.get())));
    return 0;
}

int32_t ExecFrameCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<FrameCommands> Options[] = {
        {"Code", TakeCode},
        {PositionalOptionName, TakeCode},
        {"Expr", TakeExpression},
        {"MenuCommand", TakeMenuCommand},
    };
    FrameCommands commands{command, {}};
    int32_t status = FillFromOptions(run, command, Options, commands, word);
    for (int32_t code : commands.codes)
        if (!status) status = HostErrorOf(HostExecuteFunctionCodes, HostIntList{1, &code});
    return status;
}

// ---- Scripts ----

struct ScriptSource {
    HeapText file;
    HeapText text;
    HeapText output;
};

// Where FrameMaker's characters are expected, scripts write names in the Windows code page, too.
std::string ScriptPathOf(THRSTR* run, const char* given) {
    const std::string path = run->ToEngineText(given);
    const bool isFound =
        engineState && !engineState->FindFileOnSearchPath(path.c_str(), nullptr).empty();
    return isFound ? path : given;
}

int32_t ExecScriptCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<ScriptSource> Options[] = {
        {"File", FillField<GetArgAsString, &ScriptSource::file>},
        {"FileName", FillField<GetArgAsString, &ScriptSource::file>},
        {"ScriptText", FillField<GetArgAsString, &ScriptSource::text>},
    };
    ScriptSource source;
    if (const int32_t status = FillFromOptions(run, command, Options, source, word)) return status;
    if (!source.file && !source.text)
        return MissingParameter(run, command, "Missing Filename or Script text");
    ScriptRequest request{.runMode = RunMode::Ordinary, .keepsCalledScripts = true};
    return run->WithScript([&] {
        request.runName = source.file ? "ExecScriptFile" : "ExecScriptText";
        return source.file
                   ? RunScriptFile(ScriptPathOf(run, source.file.get()).c_str(), std::move(request))
                   : RunScriptMemory(source.text.get(), std::move(request));
    });
}

int32_t ExecCompileCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<ScriptSource> Options[] = {
        {"File", FillField<GetArgAsString, &ScriptSource::file>},
        {"FileName", FillField<GetArgAsString, &ScriptSource::file>},
        {"ScriptText", FillField<GetArgAsString, &ScriptSource::text>},
        {"OutputFileName", FillField<GetArgAsFileName, &ScriptSource::output>},
    };
    ScriptSource source;
    if (const int32_t status = FillFromOptions(run, command, Options, source, word)) return status;
    if (!source.output) return MissingParameter(run, command, "Missing Output Filename");
    if (!source.file && !source.text)
        return MissingParameter(run, command, "Missing Filename or Script text");
    return run->WithScript([&] {
        const char* output = source.output.get();
        return source.file ? CompileScriptFile(ScriptPathOf(run, source.file.get()).c_str(), output)
                           : CompileScriptTextToFile(source.text.get(), output);
    });
}

// ---- A pause ----

struct Pause {
    static constexpr int32_t NotGiven = -1;
    double seconds = NotGiven;
    int32_t microseconds = NotGiven;
};

int32_t ExecWaitCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Pause> Options[] = {
        {"Second", FillField<GetArgAsReal, &Pause::seconds>},
        {"Seconds", FillField<GetArgAsReal, &Pause::seconds>},
        {"MicroSecond", FillField<GetArgAsInt, &Pause::microseconds>},
        {"MicroSeconds", FillField<GetArgAsInt, &Pause::microseconds>},
    };
    Pause pause;
    if (const int32_t status = FillFromOptions(run, command, Options, pause, word)) return status;
    if (pause.seconds == Pause::NotGiven && pause.microseconds != Pause::NotGiven) {
        HostSleepMicroseconds(pause.microseconds);
        return 0;
    }
    const double seconds = pause.seconds == Pause::NotGiven ? 5 : pause.seconds;
    const int32_t whole = static_cast<int32_t>(std::clamp(seconds, 0.0, double{INT32_MAX}));
    if (whole) HostSleepSeconds(whole);
    if (seconds > whole) HostSleepMicroseconds(static_cast<int32_t>((seconds - whole) * 1'000'000));
    return 0;
}

// ---- Undo ----

struct UndoStep {
    HostId document = 0;
    HeapText description;
};

int32_t ExecStartUndoCheckPoint(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<UndoStep> Options[] = {
        {"DocObject", FillDocument<&UndoStep::document>},
        {"Desc", FillField<GetArgAsString, &UndoStep::description>},
        {"Description", FillField<GetArgAsString, &UndoStep::description>},
        {PositionalOptionName, FillField<GetArgAsString, &UndoStep::description>, nullptr,
         Takes::Last},
    };
    UndoStep step;
    int32_t status = FillFromOptions(run, command, Options, step, word);
    if (!status) status = NeedDocument(&step.document);
    if (status) return status;
    return HostErrorOf(ConvStartUndo, step.document,
                       step.description ? step.description.get() : "");
}

template <const auto& Call>
int32_t WithUndoOf(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<UndoStep> Options[] = {
        {"DocObject", FillDocument<&UndoStep::document>}};
    UndoStep step;
    int32_t status = FillFromOptions(run, command, Options, step, word);
    if (!status) status = NeedDocument(&step.document);
    if (status) return status;
    HostSetError(0);
    Call(step.document);
    return HostError();
}
constexpr StatementForm* ExecEndUndoCheckPoint = WithUndoOf<HostEndUndo>;
constexpr StatementForm* ExecClearUndoHistory = WithUndoOf<HostClearUndoHistory>;

constexpr FormRow Forms[] = {
    {"Hypertext", ExecHypertext},
    {"FrameCommand", ExecFrameCommand},
    {"FCommand", ExecFrameCommand},
    {"FC", ExecFrameCommand},
    {"Script", ExecScriptCommand},
    {"Compile", ExecCompileCommand},
    {"Wait", ExecWaitCommand},
    {"StartUndoCP", ExecStartUndoCheckPoint},
    {"StartUndoCheckPoint", ExecStartUndoCheckPoint},
    {"EndUndoCP", ExecEndUndoCheckPoint},
    {"EndUndoCheckPoint", ExecEndUndoCheckPoint},
    {"ClearUndoHistory", ExecClearUndoHistory},
};

}  // namespace

int32_t ExecExecuteCommand(THRSTR* run, ZymCommand* command) {
    return RunForm(run, command, Forms, "Missing Parm");
}
