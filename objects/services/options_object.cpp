#include "objects/services/options_object.h"

#include <variant>

#include "base/code_names.h"
#include "base/format.h"
#include "base/program_info.h"
#include "engine/client/options_file.h"
#include "engine/language/script_settings.h"
#include "engine/services/vm_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "objects/services/given.h"
#include "objects/services/system_object.h"
#include "values/engine_services.h"

namespace {

// A number, and the values that it can take; others leave it as it is.
struct Number {
    int32_t* value;
    int32_t least;
    int32_t most;
};
// What scripts can't change, and the code that says so.
struct Fixed {
    std::string text;
    int32_t refusal;
};
struct SearchPath {};
struct EncodingNames {};

struct Option {
    const char* name;
    std::variant<bool*, std::string*, Number, Fixed, SearchPath, EncodingNames> setting;
};

std::vector<Option> ListOptions(EngineState& state) {
    ProductMenu& menus = state.menus;
    ErrorSwitches& run = scriptSettings.runErrors;
    ErrorSwitches& compile = scriptSettings.compileErrors;
    const std::string version =
        FormatText("%d.%d%sp%d", programInfo.majorVersion, programInfo.minorVersion,
                   programInfo.revisionText, programInfo.buildNumber);
    return {
        {"UserSettingsDir", Fixed{state.userDataDirectory, Status::ReadOnly}},
        {"ProductName", Fixed{programInfo.productName, Status::InvalidProperty}},
        {"Version", Fixed{version, Status::ReadOnly}},
        {"SignonScreen", &state.signonScreen},
        {"SignonMessage", &state.signonMessage},
        {"UseGlobalDataSpaceForInitialScript", &state.globalDataSpaceForInitialScript},
        {"InitialScriptFileName", &state.initialScript},
        {"LogFileName", &programInfo.logFile},
        {"ScriptExtensions", &scriptSettings.extensions},
        {"ScriptSearchPath", SearchPath{}},
        {"IncludeMainMenuItem", &menus.main.isShown},
        {"IncludeRunMenuItem", &menus.run.isShown},
        {"IncludeInstallMenuItem", &menus.install.isShown},
        {"IncludeUninstallMenuItem", &menus.uninstall.isShown},
        {"IncludeOptionsMenuItem", &menus.options.isShown},
        {"IncludeScriptWindowMenuItem", &menus.scriptWindow.isShown},
        {"IncludeCompileMenuItem", &menus.compile.isShown},
        {"IncludeScriptsMenuItem", &menus.scripts.isShown},
        {"IncludeMRUMenuItem", &menus.recentScripts.isShown},
        {"MaxMRUMenuItems", Number{&state.recentScriptCapacity, 1, 20}},
        {"MainMenuItemName", &menus.main.label},
        {"RunMenuItemName", &menus.run.label},
        {"InstallMenuItemName", &menus.install.label},
        {"UninstallMenuItemName", &menus.uninstall.label},
        {"OptionsMenuItemName", &menus.options.label},
        {"ScriptWindowMenuItemName", &menus.scriptWindow.label},
        {"CompileMenuItemName", &menus.compile.label},
        {"ScriptsMenuItemName", &menus.scripts.label},
        {"MRUMenuItemName", &menus.recentScripts.label},
        {"RunErrorDisplay", &run.display},
        {"RunErrorConsole", &run.console},
        {"RunErrorLogfile", &run.logFile},
        {"CompileErrorDisplay", &compile.display},
        {"CompileErrorConsole", &compile.console},
        {"CompileErrorLogfile", &compile.logFile},
        {"UseNorvEdit", &state.useNorvEdit},
        {"UserAbortThreshold", Number{&userAbortInterval.threshold, 0, INT32_MAX}},
        {"EncodingNames", EncodingNames{}},
    };
}

struct Read {
    Value operator()(const bool* setting) const { return Value(int32_t{*setting}); }
    Value operator()(const std::string* setting) const { return Value(*setting); }
    Value operator()(const Number& setting) const { return Value(*setting.value); }
    Value operator()(const Fixed& setting) const { return Value(setting.text); }
    Value operator()(SearchPath) const { return StringsValue(scriptSettings.searchPath); }
    Value operator()(EncodingNames) const {
        return StringsValue(EngineState::GetEncodingNameList());
    }
};

struct Write {
    THRSTR* run;
    Value& value;

    int32_t operator()(bool* setting) const {
        const Result number = ConvertValue(run, DataType::Integer, std::move(value));
        if (number) *setting = number->AsInteger() != 0;
        return number.Status();
    }
    int32_t operator()(std::string* setting) const {
        const Result text = ConvertValue(run, DataType::String, std::move(value));
        if (text) *setting = text->AsText();
        return text.Status();
    }
    int32_t operator()(const Number& setting) const {
        const Result number = ConvertValue(run, DataType::Integer, std::move(value));
        if (number && number->AsInteger() >= setting.least && number->AsInteger() <= setting.most)
            *setting.value = number->AsInteger();
        return number.Status();
    }
    int32_t operator()(const Fixed& setting) const { return setting.refusal; }
    int32_t operator()(SearchPath) const {
        const Result list = ConvertValue(run, DataType::Strings, std::move(value));
        if (!list) return list.Status();
        const HostStringList& folders = list->As<DataType::Strings>();
        scriptSettings.searchPath.clear();
        for (uint32_t i = 0; i < folders.count; ++i)
            scriptSettings.searchPath.emplace_back(View(folders.items[i]));
        vmServices.searchPathChanged();
        return 0;
    }
    int32_t operator()(EncodingNames) const { return Status::InvalidProperty; }
};

}  // namespace

const ObjectMembers& OptionsZymObject::Members() const {
    static constexpr ObjectMethod methods[] = {{"SaveToFile", Call<&OptionsZymObject::SaveToFile>}};
    static constexpr ObjectMembers members{{}, methods};
    return members;
}

Result OptionsZymObject::GetValueByProperty(THRSTR* run, const Value& name) {
    if (name.Is(DataType::VarName) && engineState) {
        const std::vector<Option> options = ListOptions(*engineState);
        for (const Option& option : options)
            if (EqualNoCase(option.name, name.AsText())) return std::visit(Read(), option.setting);
        TellKnownNames(name.AsText(), options);
    }
    return ZymObjectInterface::GetValueByProperty(run, name);
}

int32_t OptionsZymObject::SetValueByProperty(THRSTR* run, const Value& name, Value value) {
    if (IsPrivileged(run) && name.Is(DataType::VarName) && engineState)
        for (const Option& option : ListOptions(*engineState))
            if (EqualNoCase(option.name, name.AsText()))
                return std::visit(Write{run, value}, option.setting);
    return Status::InvalidProperty;
}

// What can't be written is told in ErrorCode.
Result OptionsZymObject::SaveToFile(THRSTR* run, Arguments) {
    if (!IsPrivileged(run)) return Failure{Status::MissingSubroutine};
    programInfo.optionsChanged = true;
    run = RunOrCurrent(run);
    if (engineState && !SaveOptionsOrTell(*engineState) && run) run->SetErrorCode(Status::BadIo);
    return Value();
}
