#include "editor/shell/tools_menu.h"

#include <functional>
#include <string>

#include "base/encodings.h"
#include "base/whole_files.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffer_encoding.h"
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

// Properties have the encoding of the engine, which may lack letters of the selection.
std::string ExpandInput(ZedOVOved& editor, const std::string& input) {
    constexpr char Selection = 1, Word = 2;
    EditorPropertyFile marked(&editor.EditorProperties);
    marked.DefineText("CurrentSelection", {Selection});
    marked.DefineText("CurrentWord", {Word});
    marked.Define("input.*", input);  // what it refers to may depend on the file
    const std::string expanded =
        marked.LookupByFileExpanded("input.", editor.FileNameForPatterns());
    std::string text;
    for (const char character : WideToUtf8(TextToWide(expanded.c_str()))) {
        if (character == Selection)
            text += GrabSelectionExtended(editor, nullptr, false);
        else if (character == Word)
            text += GrabSelectionOrWord(editor, true);
        else
            text += character;
    }
    return TextForTool(editor, text);
}

// For the end of a tool that may rewrite the current file. The file's time alone doesn't tell: on
// some disks it goes on in steps of two seconds.
std::function<void()> NoticeNewText(ZedOVOved& editor) {
    const OpenBuffer& buffer = editor.buffers.ShownBuffer();
    std::string before;
    ReadWholeFile(buffer.path, before);
    return [&editor, before, path = buffer.path, time = buffer.fileTime] {
        const int32_t index = editor.buffers.FindBufferByPath(path);
        std::string now;
        if (index < 0 || !ReadWholeFile(path, now) || now == before) return;
        OpenBuffer& buffer = editor.buffers[index];
        const bool looksUnchanged = buffer.fileTime == time && !buffer.TimeOfForeignChange();
        if (looksUnchanged) buffer.askedTime = --buffer.fileTime;
    };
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
    editor.commands->QueueCommand(
        {.command = tool.command,
         .subsystem = tool.subsystem,
         .input = ExpandInput(editor, tool.input),
         .flags = tool.flags,
         .replaceSelection =
             [&editor, selected = SelectedText(editor)](const std::string& output) {
                 return selected.Replace(editor, output);
             },
         .finished = tool.rewritesFile ? NoticeNewText(editor) : nullptr});
    editor.commands->PrepareExecution();
}
