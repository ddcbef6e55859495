#include "editor/tools/tool_command.h"

#include <optional>
#include <span>

#include "base/numbers.h"
#include "base/utilities.h"
#include "editor/core/zed_ovoved.h"

namespace {

// "command.save.before.3."
std::string NumberedKey(const std::string& key, int32_t number) {
    return key + std::to_string(number) + ".";
}

// What "command.mode." says, until a setting of its own says otherwise.
struct ToolModes {
    int32_t subsystem = Subsystem::Console, saveBefore = 0, replaceSelection = 0;
    bool quiet = false, filter = false, groupUndo = false;

    void Take(std::string_view name, std::string_view value);
};

struct ModeValue {
    std::string_view word;
    int32_t value;
};
constexpr ModeValue Subsystems[] = {
    {"console", Subsystem::Console},        {"windows", Subsystem::Windows},
    {"shellexec", Subsystem::ShellExecute}, {"lua", Subsystem::Extension},
    {"director", Subsystem::Extension},     {"htmlhelp", Subsystem::HtmlHelp},
    {"winhelp", Subsystem::WindowsHelp}};
constexpr ModeValue SavePolicies[] = {{"", 1}, {"yes", 1}, {"no", 2}, {"prompt", 0}};
constexpr ModeValue ReplacePolicies[] = {{"", 1}, {"yes", 1}, {"no", 0}, {"auto", 2}};
constexpr ModeValue Switches[] = {{"", 1}, {"yes", 1}, {"no", 0}};

template <class Field>
void SetMode(Field& field, std::span<const ModeValue> values, std::string_view value) {
    // "1" and "0" stand for the same as "yes" and "no".
    if (value.starts_with('1')) value = "yes";
    if (value.starts_with('0')) value = "no";
    for (const ModeValue& each : values) {
        if (each.word == value) field = each.value;
    }
}

void ToolModes::Take(std::string_view name, std::string_view value) {
    if (name == "subsystem") {
        if (!value.empty() && value[0] >= '0' && value[0] <= '5') {
            subsystem = value[0] - '0';
        } else if (!value.empty()) {
            SetMode(subsystem, Subsystems, value);
        }
    } else if (name == "savebefore") {
        SetMode(saveBefore, SavePolicies, value);
    } else if (name == "replaceselection") {
        SetMode(replaceSelection, ReplacePolicies, value);
    } else if (name == "quiet") {
        SetMode(quiet, Switches, value);
    } else if (name == "filter") {
        SetMode(filter, Switches, value);
    } else if (name == "groupundo") {
        SetMode(groupUndo, Switches, value);
    }
}

ToolModes ReadModes(std::string text) {
    ReplaceAllOccurrences(text, " ", "");
    ToolModes modes;
    for (std::string_view rest = text; !rest.empty();) {
        std::string_view option = rest.substr(0, rest.find(','));
        rest.remove_prefix(std::min(option.size() + 1, rest.size()));
        size_t colon = std::min(option.find(':'), option.size());
        modes.Take(option.substr(0, colon), option.substr(std::min(colon + 1, option.size())));
    }
    return modes;
}

}  // namespace

int32_t SubsystemFromChar(char character) {
    return character >= '1' && character <= '5' ? character - '0' : Subsystem::Console;
}

int32_t SubsystemFromProperty(const ZedOVOved& editor, const std::string& key, int32_t number) {
    std::string value = editor.ByFile(number < 0 ? key : NumberedKey(key, number));
    return SubsystemFromChar(value.empty() ? '\0' : value[0]);
}

ToolCommand ReadToolCommand(const ZedOVOved& editor, int32_t number) {
    std::string file = editor.FileNameForPatterns();
    ToolCommand tool;
    tool.command = editor.EditorProperties.LookupByFile(NumberedKey("command.", number), file);
    ToolModes modes = ReadModes(editor.ByFile(NumberedKey("command.mode.", number)));

    auto setting = [&](const char* key) -> std::optional<std::string> {
        std::string whole = NumberedKey(key, number);
        if (editor.EditorProperties.LookupByFile(whole, file).empty()) return std::nullopt;
        return editor.ByFile(whole);
    };
    auto numberOf = [](const std::string& value) { return ParseInteger(value.c_str()); };
    if (auto value = setting("command.save.before.")) modes.saveBefore = numberOf(*value);
    if (auto value = setting("command.is.filter.")) modes.filter = value->starts_with('1');
    if (auto value = setting("command.subsystem.")) {
        modes.subsystem = SubsystemFromChar(value->empty() ? '\0' : (*value)[0]);
    }
    if (auto value = setting("command.quiet.")) modes.quiet = numberOf(*value) == 1;
    if (auto value = setting("command.replace.selection.")) {
        modes.replaceSelection = numberOf(*value);
    }
    tool.input = editor.EditorProperties.LookupByFile(NumberedKey("command.input.", number), file);
    if (!tool.input.empty()) tool.flags |= JobFlag::HasInput;

    tool.subsystem = modes.subsystem;
    tool.rewritesFile = modes.filter;
    if (modes.saveBefore == 1) tool.saveBefore = SaveBefore::Always;
    if (modes.saveBefore == 2) tool.saveBefore = SaveBefore::Never;
    if (modes.quiet) tool.flags |= JobFlag::Quiet;
    if (modes.replaceSelection == 1) tool.flags |= JobFlag::ReplaceSelection;
    if (modes.replaceSelection == 2) tool.flags |= JobFlag::ReplaceSelectionIfOk;
    if (modes.groupUndo) tool.flags |= JobFlag::GroupUndo;
    return tool;
}

std::vector<ToolMenuItem> ToolMenuItems(const ZedOVOved& editor) {
    std::vector<ToolMenuItem> items;
    for (int32_t number = 0; number < MostToolCommands; ++number) {
        std::string name = editor.ByFile(NumberedKey("command.name.", number));
        if (name.empty()) continue;
        std::string shortcut = editor.ByFile(NumberedKey("command.shortcut.", number));
        if (shortcut.empty() && number < 10) shortcut = "Ctrl+" + std::to_string(number);
        items.push_back({number, name, shortcut});
    }
    return items;
}
