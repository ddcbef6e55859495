#include "editor/shell/tools_menu.h"

#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/saving.h"
#include "editor/files/selected_text.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"
#include "editor/tools/command_queue.h"
#include "editor/tools/tool_command.h"

namespace {

constexpr int32_t ToolsSubmenu = 4, FirstToolPosition = 3;

struct MacroItem {
    int32_t command;
    const char *text, *shortcut;
};
constexpr MacroItem MacroItems[] = {
    {IDM_MACRO_SEP, "", ""},
    {IDM_MACROLIST, "&List Macros...", "Shift+F9"},
    {IDM_MACROPLAY, "Run Current &Macro", "F9"},
    {IDM_MACRORECORD, "&Record Macro", "Ctrl+F9"},
    {IDM_MACROSTOPRECORD, "S&top Recording Macro", "Ctrl+Shift+F9"},
};

// False when the user would rather not run it.
bool SaveBeforeTool(ZedOVOved& editor, SaveBefore policy) {
    if (policy == SaveBefore::Never) return true;
    const bool isSaved = !editor.buffers.ShownBuffer().dirty;
    if (policy == SaveBefore::Always && (isSaved || SaveCurrent(editor))) return true;
    return AskSaveIfDirty(editor, false) != IDCANCEL;
}

}  // namespace

void RebuildToolsMenu(ZedOVOved& editor, bool hasMacros) {
    for (int32_t number = 0; number < MostToolCommands; ++number)
        editor.DeleteMenuEntry(ToolsSubmenu, IDM_TOOLS + number);
    int32_t position = FirstToolPosition;
    for (const ToolMenuItem& item : ToolMenuItems(editor))
        editor.SetMenuEntry(ToolsSubmenu, position++, IDM_TOOLS + item.number, item.name,
                            item.shortcut);

    for (const MacroItem& item : MacroItems) editor.DeleteMenuEntry(ToolsSubmenu, item.command);
    if (!hasMacros) return;
    for (const MacroItem& item : MacroItems)
        editor.SetMenuEntry(ToolsSubmenu, ++position, item.command,
                            *item.text ? Translate(editor, item.text) : "", item.shortcut);
}

void RunToolCommand(ZedOVOved& editor, int32_t number) {
    PublishSelectionProperties(editor);
    const ToolCommand tool = ReadToolCommand(editor, number);
    if (tool.command.empty() || !SaveBeforeTool(editor, tool.saveBefore)) return;
    // The file will have changed, and is read again when the editor looks at it next.
    if (tool.rewritesFile) --editor.buffers.ShownBuffer().fileTime;
    editor.commands->QueueCommand(
        {.command = tool.command,
         .subsystem = tool.subsystem,
         .input = tool.input,
         .flags = tool.flags,
         .replaceSelection = [&editor, selected = SelectedText(editor)](const std::string& output) {
             return selected.Replace(editor, output);
         }});
    editor.commands->PrepareExecution();
}
