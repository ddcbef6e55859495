#include "engine/client/options_file.h"

#include <algorithm>
#include <utility>
#include <variant>

#include "base/encodings.h"
#include "base/format.h"
#include "base/log_file.h"
#include "base/paths.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/streams.h"
#include "base/strings.h"
#include "base/text_settings.h"
#include "base/utilities.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "engine/client/installed_scripts.h"
#include "engine/language/report_output.h"
#include "engine/language/script_settings.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "hostkit/files.h"

namespace {

// ---- The settings ----

// Switches are "Yes" or "No"; whatever isn't "No" is on.
struct OffUnlessYes {
    bool* value;
};
struct UnlessEmpty {
    std::string* value;
};
struct Encoding {
    EngineState* state;
};
struct WrittenOnly {
    std::string value;
};
struct ReadOnly {  // an older spelling of another key
    bool* value;
};
using Setting = std::variant<bool*, int32_t*, std::string*, OffUnlessYes, UnlessEmpty, Encoding,
                             WrittenOnly, ReadOnly>;

struct Option {
    const char* section;
    const char* key;
    Setting setting;
};

// In the order in which they are written.
std::vector<Option> ListOptions(EngineState& state) {
    ProductMenu& menus = state.menus;
    ErrorSwitches& run = scriptSettings.runErrors;
    ErrorSwitches& compile = scriptSettings.compileErrors;
    const std::string version = FormatText("%d.%d%s", programInfo.majorVersion,
                                           programInfo.minorVersion, programInfo.revisionText);
    return {
        {"General", "Version", WrittenOnly{version}},
        {"General", "SignonScreen", &state.signonScreen},
        {"General", "SignonMessage", &state.signonMessage},
        {"General", "GlobalDataSpaceForInitialScript", &state.globalDataSpaceForInitialScript},
        {"General", "GlobalDataSpaceInitScript", ReadOnly{&state.globalDataSpaceForInitialScript}},
        {"General", "DisableMenuItems", OffUnlessYes{&state.disableMenuItems}},
        {"General", "Encoding", Encoding{&state}},
        {"Files", "InitScript", &state.initialScript},
        {"Files", "LogFile", &programInfo.logFile},
        {"Files", "CorvakDll", &state.extensionLibraryName},
        {"Defaults", "ScriptExtensions", &scriptSettings.extensions},
        {"Defaults", "UserAbortThreshold", &userAbortInterval.threshold},
        {"Defaults", "GCThreshold", &collectionInterval.threshold},
        {"Directories", "SearchScript", &programInfo.scriptFolder},
        {"MENUS", "RunMenuItem", &menus.run.isShown},
        {"MENUS", "InstallMenuItem", &menus.install.isShown},
        {"MENUS", "UninstallMenuItem", &menus.uninstall.isShown},
        {"MENUS", "OptionsMenuItem", &menus.options.isShown},
        {"MENUS", "ScriptWindowMenuItem", &menus.scriptWindow.isShown},
        {"MENUS", "CompileMenuItem", &menus.compile.isShown},
        {"MENUS", "ScriptsMenuItem", &menus.scripts.isShown},
        {"MENUS", "MRUMenuItem", &menus.recentScripts.isShown},
        {"MENUS", "MainMenuItem", &menus.main.isShown},
        {"MENUS", "UseNorvEdit", &state.useNorvEdit},
        {"MENUNAMES", "RunMenuItem", UnlessEmpty{&menus.run.label}},
        {"MENUNAMES", "RunDebugMenuItem", UnlessEmpty{&menus.runDebug.label}},
        {"MENUNAMES", "InstallMenuItem", UnlessEmpty{&menus.install.label}},
        {"MENUNAMES", "UninstallMenuItem", UnlessEmpty{&menus.uninstall.label}},
        {"MENUNAMES", "OptionsMenuItem", UnlessEmpty{&menus.options.label}},
        {"MENUNAMES", "ScriptWindowMenuItem", UnlessEmpty{&menus.scriptWindow.label}},
        {"MENUNAMES", "CompileMenuItem", UnlessEmpty{&menus.compile.label}},
        {"MENUNAMES", "ScriptsMenuItem", UnlessEmpty{&menus.scripts.label}},
        {"MENUNAMES", "MRUMenuItem", UnlessEmpty{&menus.recentScripts.label}},
        {"MENUNAMES", "MainMenuItem", UnlessEmpty{&menus.main.label}},
        {"ErrorHandling", "RunErrorConsole", &run.console},
        {"ErrorHandling", "RunErrorLogFile", &run.logFile},
        {"ErrorHandling", "RunErrorDisplay", &run.display},
        {"ErrorHandling", "CompileErrorConsole", &compile.console},
        {"ErrorHandling", "CompileErrorLogFile", &compile.logFile},
        {"ErrorHandling", "CompileErrorDisplay", &compile.display},
    };
}

// Sections whose lines are items; their keys only number them.
struct ListSection {
    const char* name;
    std::vector<std::string>* items;
};
std::vector<ListSection> ListListSections(EngineState& state) {
    return {{"ScriptSearchPath", &scriptSettings.searchPath},
            {"EventScriptsToInstall", &state.eventScriptsToInstall},
            {"StandardScriptsToInstall", &state.standardScriptsToInstall},
            {"MRU", &state.recentScripts}};
}

// ---- Reading ----

struct ApplyText {
    const std::string& text;

    void operator()(bool* value) const { *value = !EqualNoCase(text, "NO"); }
    void operator()(int32_t* value) const {
        *value = static_cast<int32_t>(ParseIntInRadix(10, text));
    }
    void operator()(std::string* value) const { *value = text; }
    void operator()(OffUnlessYes setting) const { *setting.value = EqualNoCase(text, "YES"); }
    void operator()(UnlessEmpty setting) const {
        if (!text.empty()) *setting.value = text;
    }
    void operator()(Encoding setting) const { setting.state->SetEncoding(text); }
    void operator()(const WrittenOnly&) const {}
    void operator()(ReadOnly setting) const { (*this)(setting.value); }
};

void ApplyOption(const std::vector<Option>& options, const std::string& section,
                 const std::string& key, const std::string& value) {
    for (const Option& option : options)
        if (EqualNoCase(section, option.section) && EqualNoCase(key, option.key))
            std::visit(ApplyText{value}, option.setting);
}

// The section that a heading names; a heading that names none leaves the one before.
void EnterSection(const std::vector<Option>& options, const std::vector<ListSection>& lists,
                  const std::string& line, std::string& section) {
    const std::string name = line.substr(1, line.find(']') - 1);
    for (const Option& option : options)
        if (EqualNoCase(name, option.section)) section = name;
    for (const ListSection& list : lists)
        if (EqualNoCase(name, list.name)) section = name;
    if (EqualNoCase(name, "Objects")) section = name;  // of older versions; nothing in it is used
}

struct Line {
    // Lines from before the encoding was UTF-8 are still in the Windows code page.
    std::string Value() const {
        return textSettings.EncodingMode == EncodingModes::Utf8 ? ReadAsUtf8(value) : value;
    }
    std::string section, key, value;
};
int32_t ReadLines(EngineState& state, const char* path, std::vector<Line>& lines) {
    FileInputTextStream file;
    if (const int32_t status = file.Open(path, 5000)) return status;
    file.SkipByteOrderMark();
    const std::vector<Option> options = ListOptions(state);
    const std::vector<ListSection> lists = ListListSections(state);
    std::string section;
    while (!file.AtEnd()) {
        const std::string line(TrimBlanks(file.ReadLine(), true, false));
        if (line.empty() || line[0] == ';' || line[0] == '=') continue;
        if (line[0] == '[') {
            EnterSection(options, lists, line, section);
            continue;
        }
        const size_t sign = line.find('=');
        const std::string value(
            sign == std::string::npos ? "" : TrimBlanks(std::string_view(line).substr(sign + 1)));
        lines.push_back({section, line.substr(0, sign), value});
    }
    return file.SystemError() ? Status::BadIo : 0;
}

std::vector<std::string> ItemsOf(const std::vector<Line>& lines, const char* section) {
    std::vector<std::string> items;
    for (const Line& line : lines)
        if (EqualNoCase(line.section, section) && !line.value.empty())
            items.push_back(line.Value());
    return items;
}

// Waits a little while another program keeps the file to itself.
void WaitUntilFree(const char* path, DWORD access) {
    for (int tries = 0; tries < 40; ++tries) {
        HANDLE file = CreateFileW(TextToWide(path).c_str(), access,
                                  FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
                                  OPEN_EXISTING, 0, nullptr);
        if (file != INVALID_HANDLE_VALUE) CloseHandle(file);
        if (file != INVALID_HANDLE_VALUE || GetLastError() != ERROR_SHARING_VIOLATION) return;
        Sleep(50);
    }
}

// ---- Writing ----

struct FormatSetting {
    std::string operator()(const bool* value) const { return *value ? "Yes" : "No"; }
    std::string operator()(const int32_t* value) const { return FormatText("%d", *value); }
    std::string operator()(const std::string* value) const { return *value; }
    std::string operator()(OffUnlessYes setting) const { return (*this)(setting.value); }
    std::string operator()(UnlessEmpty setting) const { return *setting.value; }
    std::string operator()(Encoding setting) const {
        const std::string& name = setting.state->encodingName;
        return name.empty() ? "FrameRoman" : name;
    }
    std::string operator()(const WrittenOnly& setting) const { return setting.value; }
    std::string operator()(ReadOnly) const { return {}; }
};

std::vector<std::string> FormatValues(EngineState& state) {
    std::vector<std::string> values;
    for (const Option& option : ListOptions(state))
        values.push_back(std::visit(FormatSetting(), option.setting));
    return values;
}

// What wasn't changed here is left as another host may have changed it in the file. All texts of
// the file are in one encoding, which is this engine's.
void TakeFromFile(EngineState& state, const std::vector<Line>& lines,
                  std::vector<std::string>& values) {
    const std::vector<Option> options = ListOptions(state);
    const std::vector<std::string>& before = state.optionsInFile.values;
    for (size_t i = 0; i < before.size(); ++i) {
        const Option& option = options[i];
        if (values[i] != before[i] || std::holds_alternative<WrittenOnly>(option.setting) ||
            std::holds_alternative<Encoding>(option.setting))
            continue;
        for (const Line& line : lines)
            if (EqualNoCase(line.section, option.section) && EqualNoCase(line.key, option.key))
                values[i] = line.Value();
    }
}

std::string FormatOptions(EngineState& state, const std::vector<std::string>& values) {
    std::string text;
    std::string_view section;
    auto value = values.begin();
    for (const Option& option : ListOptions(state)) {
        const std::string& written = *value++;
        if (std::holds_alternative<ReadOnly>(option.setting)) continue;
        if (section != option.section) {
            if (!section.empty()) text += "\r\n";
            section = option.section;
            text += FormatText("[%s]\r\n", section);
        }
        text += FormatText("%s=%s\r\n", option.key, written);
    }
    return text + "\r\n";
}

std::string FormatList(const char* section, const std::vector<std::string>& items) {
    std::string text = FormatText("[%s]\r\n", section);
    for (size_t i = 0; i < items.size(); ++i) text += FormatText("%d=%s\r\n", i + 1, items[i]);
    return text + "\r\n";
}

}  // namespace

int32_t ReadOptionsFile(EngineState& state, const char* path) {
    WaitUntilFree(path, GENERIC_READ);
    const HostReplacingTurn turn;
    std::vector<Line> lines;
    if (const int32_t status = ReadLines(state, path, lines)) return status;
    const std::vector<Option> options = ListOptions(state);
    for (const Line& line : lines) ApplyOption(options, line.section, line.key, line.Value());
    for (const ListSection& list : ListListSections(state)) *list.items = ItemsOf(lines, list.name);
    state.optionsInFile = {FormatValues(state), scriptSettings.searchPath,
                           state.eventScriptsToInstall, state.standardScriptsToInstall};
    programInfo.optionsChanged = programInfo.choicesChanged = false;
    return 0;
}

int32_t WriteOptionsFile(EngineState& state, const char* path) {
    WaitUntilFree(path, GENERIC_READ | GENERIC_WRITE);
    const HostReplacingTurn turn;  // nobody else writes between reading and writing
    std::vector<Line> lines;
    const int32_t unread = ReadLines(state, path, lines);
    if (unread && FileExists(path)) return unread;
    OptionsInFile& before = state.optionsInFile;
    if (lines.empty()) before = {};  // a file that is gone, or empty, has uninstalled nothing
    FileOutputTextStream file;
    if (const int32_t status = file.Open(path, 5000, false)) return status;
    const auto writeScripts = [&](const char* section, const std::vector<std::string>& own,
                                  const std::vector<std::string>& formerly) {
        file.WriteString(
            FormatList(section, MergeScriptLines(own, formerly, ItemsOf(lines, section))));
    };
    OptionsInFile own{FormatValues(state), scriptSettings.searchPath, ListEventScriptLines(state),
                      ListStandardScriptLines(state)};
    std::vector<std::string> values = own.values;
    TakeFromFile(state, lines, values);
    file.WriteString(FormatOptions(state, values));
    file.WriteString(FormatList("ScriptSearchPath", own.searchPath == before.searchPath
                                                        ? ItemsOf(lines, "ScriptSearchPath")
                                                        : own.searchPath));
    writeScripts("EventScriptsToInstall", own.eventScripts, before.eventScripts);
    writeScripts("StandardScriptsToInstall", own.standardScripts, before.standardScripts);
    file.WriteString(FormatList("MRU", state.recentScripts));
    if (const int32_t status = file.Close()) return status;
    before = std::move(own);
    return 0;
}

std::string ReadProductName(const std::string& clientDirectory) {
    std::wstring name(300, 0);
    name.resize(GetPrivateProfileStringW(
        L"General", L"ProductName", L"", name.data(), static_cast<DWORD>(name.size()),
        TextToWide((clientDirectory + "\\ZymReg.ini").c_str()).c_str()));
    return WideToText(name);
}

// How many letters must be changed, added or left out to make one name of the other.
static size_t CountDifferences(const std::string& name, const std::string& other) {
    std::vector<size_t> row(other.size() + 1);
    for (size_t i = 0; i < row.size(); ++i) row[i] = i;
    for (size_t i = 0; i < name.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < other.size(); ++j) {
            const size_t changed = diagonal + !EqualNoCase(name.substr(i, 1), other.substr(j, 1));
            diagonal = std::exchange(row[j + 1], std::min({changed, row[j] + 1, row[j + 1] + 1}));
        }
    }
    return row.back();
}

std::string FindNearestOption(const std::string& name) {
    EngineState state;
    const std::string section = name.substr(0, name.find('.'));
    for (const ListSection& list : ListListSections(state))
        if (EqualNoCase(section, list.name)) return name;
    std::string nearest;
    size_t fewest = std::string::npos;
    for (const Option& option : ListOptions(state)) {
        const std::string known = FormatText("%s.%s", option.section, option.key);
        const size_t differences = CountDifferences(name, known);
        if (differences >= fewest) continue;
        nearest = known;
        fewest = differences;
    }
    return nearest;
}

bool SaveOptionsIfDirty(EngineState& state) {
    if ((programInfo.optionsChanged || programInfo.choicesChanged) &&
        WriteOptionsFile(state, state.userOptionsPath.c_str()) == 0)
        programInfo.optionsChanged = programInfo.choicesChanged = false;
    return !programInfo.optionsChanged;
}

bool SaveOptionsOrTell(EngineState& state) {
    if (SaveOptionsIfDirty(state)) return true;
    ++reportedErrors;
    WriteLogLine("The options file can't be written. The next start won't know what has changed.",
                 true, true);
    return false;
}
