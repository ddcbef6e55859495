// The choice of the encoding in which the engine exchanges texts with the host.
#include <set>

#include "base/program_info.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/text_settings.h"
#include "engine/language/loaded_scripts.h"
#include "engine/language/script_settings.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "hostkit/encodings.h"

namespace {

int32_t ModeOf(int32_t encodingIndex) {
    switch (GetConversionEncoding(encodingIndex)) {
        case HostEncoding::FrameRoman:
            return EncodingModes::FrameRoman;
        case HostEncoding::Utf8:
            return EncodingModes::Utf8;
    }
    return EncodingModes::DoubleByte;
}

// Texts of the engine's own are in the Windows code page while the host has single bytes.
uint32_t OwnEncoding() {
    const uint32_t encoding = GetConversionEncoding(textSettings.HostEncodingIndex);
    return encoding ? encoding : HostEncoding::Ansi;
}

std::vector<std::string*> ListOwnTexts(EngineState& state) {
    ProductMenu& menus = state.menus;
    std::vector<std::string*> texts = {
        &state.userDataDirectory, &state.userOptionsPath,       &state.initialScript,
        &programInfo.logFile,     &programInfo.scriptFolder,    &menus.main.label,
        &programInfo.productName, &programInfo.engineDirectory, &state.sharedDataDirectory,
        &menus.run.label,         &menus.runDebug.label,        &menus.install.label,
        &menus.uninstall.label,   &menus.options.label,         &menus.scriptWindow.label,
        &menus.compile.label,     &menus.scripts.label,         &menus.recentScripts.label,
    };
    for (auto* list : {&scriptSettings.searchPath, &state.eventScriptsToInstall,
                       &state.standardScriptsToInstall, &state.recentScripts})
        for (std::string& text : *list) texts.push_back(&text);
    for (StandardScriptItem& item : state.scriptManager.standardItems)
        texts.insert(texts.end(),
                     {&item.path, &item.name, &item.label, &item.shortcut, &item.menuName});
    return texts;
}

void ConvertOwnTexts(EngineState& state, uint32_t from, uint32_t to) {
    for (std::string* text : ListOwnTexts(state)) *text = HostConvertText(*text, from, to);
    const auto rename = [=](auto& named) {
        named.SetName(HostConvertText(View(named.Name()), from, to).c_str());
    };
    // Scripts go by their paths. An installed one may have been released since.
    const std::vector<ZymScript*> loaded = ListLoadedScripts();
    std::set<ZymScript*> scripts(loaded.begin(), loaded.end());
    for (THRSTR& run : Items<THRSTR>(state.scriptManager.installedRuns)) {
        rename(run);
        scripts.insert(run.mainScript.Get());
    }
    for (ZymScript* script : scripts) rename(*script);
}

}  // namespace

int32_t EngineState::SetEncoding(std::string_view name) {
    const char* const known = FindAcceptedEncoding(name);
    if (!known) return Status::ItemNotFound;
    const uint32_t former = OwnEncoding();
    textSettings.HostEncodingIndex = std::max(HostFindEncoding(known), 0);
    textSettings.EncodingMode = ModeOf(textSettings.HostEncodingIndex);
    encodingName = known;
    HostSetFileNameEncoding(GetConversionEncoding(textSettings.HostEncodingIndex));
    if (former != OwnEncoding()) ConvertOwnTexts(*this, former, OwnEncoding());
    return 0;
}

std::vector<std::string> EngineState::GetEncodingNameList() {
    std::vector<std::string> names;
    for (const AcceptedEncoding& encoding : AcceptedEncodings())
        if (names.empty() || names.back() != encoding.name) names.push_back(encoding.name);
    return names;
}
