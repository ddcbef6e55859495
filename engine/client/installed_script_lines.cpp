// Installed scripts as lines of the options file: "path,name", and for Standard scripts
// "path,name,label,shortcut,flags,Menu,menu name".
#include <algorithm>

#include "base/file_path.h"
#include "base/format.h"
#include "base/log_file.h"
#include "base/program_info.h"
#include "base/strings.h"
#include "base/utilities.h"
#include "engine/client/installed_scripts.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"

// An entry with a comma stands in double quotes; in there a double quote is written twice.
static std::vector<std::string> SplitLine(std::string_view line) {
    std::vector<std::string> entries(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == ',' && !quoted) {
            entries.emplace_back();
        } else if (line[i] != '"' || !(quoted || entries.back().empty())) {
            entries.back() += line[i];
        } else if (quoted && line.substr(i + 1).starts_with('"')) {
            entries.back() += line[i++];
        } else {
            quoted = !quoted;
        }
    }
    return entries;
}

static std::string JoinLine(const std::vector<std::string>& entries) {
    std::string line;
    for (std::string entry : entries) {
        if (entry.find(',') != std::string::npos || entry.starts_with('"')) {
            ReplaceAllOccurrences(entry, "\"", "\"\"");
            entry = '"' + entry + '"';
        }
        line += entry + ',';
    }
    line.pop_back();
    return line;
}

static InstallRequest ReadInstallLine(const std::string& line) {
    std::vector<std::string> entries = SplitLine(line);
    entries.resize(std::max<size_t>(entries.size(), 7));
    const bool hasMenu = EqualNoCase(TrimBlanks(entries[5]), "MENU");
    return {.path = entries[0],
            .name = entries[1],
            .label = entries[2],
            .shortcut = entries[3],
            .menuName = hasMenu ? entries[6] : "",
            .enabledWhen = static_cast<int32_t>(ParseIntInRadix(10, entries[4])),
            .alwaysInstall = true,
            .inPlatformEncoding = true};
}

// A line stays for the next start when its script can't be installed this time, or leaves while it
// is. A script may save the options while it is being installed: it stands in the list of lines or
// in that of the installed scripts, never in both. It may also uninstall others that are listed.
static void InstallListed(std::vector<std::string>& lines, std::vector<std::string>& failures) {
    for (const std::string& line : std::vector(lines)) {
        const auto found = std::find(lines.begin(), lines.end(), line);
        if (found == lines.end()) continue;
        const size_t place = found - lines.begin();
        lines.erase(found);
        ListedOutcome outcome;
        int32_t error = 0;
        InstallRequest request = ReadInstallLine(line);
        request.listed = &outcome;
        RegisterInstalledScript(request, &error);
        if (error) {
            failures.push_back(FormatText("%s %s", request.path, outcome.failure));
            WriteLogLine(failures.back().c_str(), false, true);
        }
        if (error || outcome.hasLeft)
            lines.insert(lines.begin() + std::min(place, lines.size()), line);
    }
}

// In one note: when the scripts' drive is offline they all fail.
static void ShowFailures(const std::vector<std::string>& failures) {
    constexpr size_t most = 20;  // of which the screen has room
    std::string text;
    for (size_t i = 0; i < std::min(failures.size(), most); ++i) text += failures[i] + "\n";
    if (failures.size() > most) text += FormatText("... and %d more\n", failures.size() - most);
    if (text.empty()) return;
    text.pop_back();
    programServices.showNote(text.c_str());
}

void InstallListedScripts(EngineState& state) {
    std::vector<std::string> failures;
    InstallListed(state.eventScriptsToInstall, failures);
    if (state.menus.scripts.isShown) InstallListed(state.standardScriptsToInstall, failures);
    ShowFailures(failures);
}

// A line without a name goes by its path.
static const std::string& NameOf(const InstallRequest& listed) {
    return listed.name.empty() ? listed.path : listed.name;
}

std::vector<std::string> ListWaitingScriptNames(const EngineState& state) {
    std::vector<std::string> names;
    for (const auto* lines : {&state.eventScriptsToInstall, &state.standardScriptsToInstall})
        for (const std::string& line : *lines) names.push_back(NameOf(ReadInstallLine(line)));
    return names;
}

bool ForgetListedScripts(EngineState& state, const std::string& name, const std::string& path) {
    if (name.empty()) return false;
    const auto isMeant = [&](const std::string& line) {
        const InstallRequest listed = ReadInstallLine(line);
        return EqualNoCase(NameOf(listed), name) &&
               (path.empty() || FilePath(listed.path).SamePathAs(path));
    };
    size_t count = 0;
    for (auto* lines : {&state.eventScriptsToInstall, &state.standardScriptsToInstall})
        count += std::erase_if(*lines, isMeant);
    if (count) programInfo.optionsChanged = true;
    return count != 0;
}

std::vector<std::string> ListEventScriptLines(const EngineState& state) {
    std::vector<std::string> lines = state.eventScriptsToInstall;
    for (THRSTR& run : Items<THRSTR>(state.scriptManager.installedRuns))
        if (run.runMode == RunMode::AlwaysInstalled)
            lines.push_back(JoinLine({run.mainScript->Name(), run.Name()}));
    return lines;
}

std::vector<std::string> ListStandardScriptLines(const EngineState& state) {
    std::vector<std::string> lines = state.standardScriptsToInstall;
    for (const StandardScriptItem& item : state.scriptManager.standardItems) {
        if (!item.alwaysInstall) continue;
        std::vector<std::string> entries = {item.path, item.name, item.label, item.shortcut,
                                            FormatText("%d", item.enabledWhen)};
        if (!item.menuName.empty()) entries.insert(entries.end(), {"Menu", item.menuName});
        lines.push_back(JoinLine(entries));
    }
    return lines;
}

// A line may lack the name that the script got when it was installed.
static const std::string* FindScript(const std::vector<std::string>& lines,
                                     const std::string& line) {
    const InstallRequest script = ReadInstallLine(line);
    const auto found = std::ranges::find_if(lines, [&](const std::string& each) {
        const InstallRequest other = ReadInstallLine(each);
        return FilePath(other.path).SamePathAs(script.path) &&
               (other.name.empty() || script.name.empty() || EqualNoCase(other.name, script.name));
    });
    return found == lines.end() ? nullptr : &*found;
}

std::vector<std::string> MergeScriptLines(std::vector<std::string> own,
                                          const std::vector<std::string>& before,
                                          const std::vector<std::string>& now) {
    std::erase_if(own, [&](const std::string& line) {
        return FindScript(before, line) && !FindScript(now, line);
    });
    for (std::string& line : own)
        if (std::ranges::find(before, line) != before.end()) line = *FindScript(now, line);
    for (const std::string& line : now)
        if (!FindScript(before, line) && !FindScript(own, line)) own.push_back(line);
    return own;
}
