// Installed scripts as lines of the options file: "path,name", and for Standard scripts
// "path,name,label,shortcut,flags,Menu,menu name".
#include <algorithm>

#include "core/format.h"
#include "core/log_file.h"
#include "core/strings.h"
#include "core/utilities.h"
#include "engine/client/engine_state.h"
#include "engine/client/installed_scripts.h"
#include "engine/language/report_output.h"
#include "engine/run/run_state.h"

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

// A line stays for the next start when its script can't be installed this time. A script may save
// the options while it is being installed: it stands in the list of lines or in that of the
// installed scripts, never in both.
static void InstallListed(std::vector<std::string>& lines) {
    for (size_t i = 0; i < lines.size();) {
        const std::string line = lines[i];
        lines.erase(lines.begin() + i);
        int32_t error = 0;
        RegisterInstalledScript(ReadInstallLine(line), &error);
        if (!error) continue;
        ++reportedErrors;
        WriteLogLine(FormatText("%s can't be installed", SplitLine(line)[0]).c_str(), true, true);
        lines.insert(lines.begin() + i++, line);
    }
}

void InstallListedScripts(EngineState& state) {
    InstallListed(state.eventScriptsToInstall);
    if (state.menus.scripts.isShown) InstallListed(state.standardScriptsToInstall);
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
