// The commands by which other programs, the command line and property files drive the editor.
#include <cstdlib>

#include "base/escapes.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/export/export_commands.h"
#include "editor/extensions/extension.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/files/saving.h"
#include "editor/files/sessions.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/macros.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"
#include "editor/shell/command_line.h"
#include "editor/shell/extension_services.h"
#include "editor/shell/tools_menu.h"

namespace {

using Editor = ZedOVOved;
using Argument = const std::string&;

// The text replaces the selection, or goes in at the caret if nothing is selected. It is passed as
// a C string and so ends at a NUL.
void ReplaceSelection(const Pane& pane, Argument text) {
    pane.Send(SCI_REPLACESEL, 0, text.c_str());
}

// Cancelling the question about unsaved changes leaves the buffer open and the focus where it was.
void CloseAsked(Editor& editor, Argument) {
    if (AskSaveIfDirty(editor, false) == IDCANCEL) return;
    CloseBuffer(editor);
    editor.panes.editor.Send(SCI_GRABFOCUS);
}

void ChangeDirectory(Editor& editor, Argument directory) {
    if (FilePath(directory).ChangeWorkingDirectory()) return;
    editor.ShowMessageBox(
        FormatTranslatedMessage(editor, "Invalid directory '^0'.", directory.c_str()),
        MB_OK | MB_ICONWARNING);
}

// "12", or "12,5" for the word at the fifth character of the line.
void GoTo(Editor& editor, Argument place) {
    const Pane& pane = editor.panes.editor;
    GoToLineRevealed(editor, atoi(place.c_str()) - 1);
    const size_t comma = place.find(',');
    const int column = comma == place.npos ? 0 : atoi(place.c_str() + comma + 1);
    // No comma, no number behind it or a number below 1 all end here, with the jump to the line
    // alone.
    if (column <= 0) return;
    const intptr_t position = pane.Send(SCI_GETCURRENTPOS) + column;
    // Both ends are looked up from the same position and take in word characters only, so the
    // selection covers the word around it.
    pane.Send(SCI_SETSEL, pane.Send(SCI_WORDSTARTPOSITION, position, intptr_t{true}),
              pane.Send(SCI_WORDENDPOSITION, position, intptr_t{true}));
}

// A NUL separates the two texts: "a", NUL, "b" replaces a with b, and without a NUL nothing
// happens. ReplaceAll takes no texts itself, so they go through the editor's find state and remain
// there afterwards.
void ReplaceEverywhere(Editor& editor, Argument texts) {
    const size_t end = texts.find('\0');
    if (end == texts.npos) return;
    editor.find->what = texts.substr(0, end);
    editor.find->replacement = texts.substr(end + 1);
    ReplaceAll(editor, false);
}

// A number other than 0 switches macros on; "0", an empty text or a word switches them off. The
// tools menu is rebuilt either way.
void EnableMacros(Editor& editor, Argument on) {
    editor.macros->enabled = atoi(on.c_str());
    RebuildToolsMenu(editor, editor.macros->enabled);
}

// "key=value", or a key alone; the rest behind a line end doesn't count.
void SetPropertyFromDirector(Editor& editor, Argument text) {
    // Without a line end, find gives npos and the whole text is taken. From "a=1\nb=2" only a is
    // defined.
    const std::string_view line = std::string_view(text).substr(0, text.find('\n'));
    if (!line.empty()) editor.EditorProperties.DefineLine(line);
}

// One function for each format, with the plain signature that the table of verbs stores.
template <ExportFormat Format>
void Export(Editor& editor, Argument path) {
    ExportDocument(editor, Format, path);
}

// The handler is a plain function pointer, so a lambda in the table can't capture anything.
struct Verb {
    std::string_view name;
    void (*perform)(Editor& editor, Argument argument);
    bool needsWindow = false;
};
// The first name that the text begins with wins. Each name has its only colon at the end, so none
// can be the beginning of another and their order doesn't matter. An entry without "true" may run
// before the panes exist, so its handler must not touch them.
constexpr Verb Verbs[] = {
    {"askfilename:",
     [](Editor& e, Argument) { e.Tell(&Extension::MacroEvent, "filename", e.currentPath.Text()); }},
    {"askproperty:", SendPropertyToDirector, true},
    {"close:", CloseAsked, true},
    {"currentmacro:", [](Editor& e, Argument a) { e.macros->current = a; }},
    {"cwd:", ChangeDirectory},
    {"enumproperties:", EnumerateProperties, true},
    {"exportashtml:", Export<ExportFormat::Html>, true},
    {"exportasrtf:", Export<ExportFormat::Rtf>, true},
    {"exportaspdf:", Export<ExportFormat::Pdf>, true},
    {"exportaslatex:", Export<ExportFormat::Tex>, true},
    {"exportasxml:", Export<ExportFormat::Xml>, true},
    {"extender:", [](Editor& e, Argument a) { e.Tell(&Extension::CommandRun, a); }},
    {"find:",
     [](Editor& e, Argument a) {
         // The text is put into the shared find state first, since FindNext takes none.
         e.find->what = a;
         FindNext(e, false, false);
     },
     true},
    {"goto:", GoTo, true},
    {"insert:", [](Editor& e, Argument a) { ReplaceSelection(e.panes.editor, a); }, true},
    {"loadsession:",
     [](Editor& e, Argument a) {
         // The start of the editor passes an empty path to this function on purpose; an empty one
         // from a director does nothing.
         if (!a.empty()) ReadSessionFile(e, a);
     },
     true},
    {"macrocommand:", [](Editor& e, Argument a) { PerformMacroStep(e, a); }, true},
    {"macroenable:", EnableMacros, true},
    {"macrolist:", ShowMacroList, true},
    {"menucommand:", [](Editor& e, Argument a) { e.DispatchMenuCommand(atoi(a.c_str())); }, true},
    {"open:", [](Editor& e, Argument a) { e.OpenDocument(a); }, true},
    {"output:", [](Editor& e, Argument a) { ReplaceSelection(e.panes.output, a); }, true},
    {"property:", SetPropertyFromDirector},
    {"quit:", [](Editor& e, Argument) { e.CloseEditorWindow(); }, true},
    {"reloadproperties:", [](Editor& e, Argument) { ReloadAllProperties(e); }, true},
    {"replaceall:", ReplaceEverywhere, true},
    {"saveas:",
     [](Editor& e, Argument a) {
         // Without a path the user is asked for one.
         if (a.empty())
             e.ShowSaveAsDialog();
         else
             SaveCurrentAs(e, a);
     },
     true},
    {"savesession:",
     [](Editor& e, Argument a) {
         if (!a.empty()) WriteSessionFile(e, a);
     },
     true},
};

}  // namespace

// The text is a copy because it is unescaped in place, and as a whole, before the verb is looked
// for. "goto:12" then matches "goto:" and hands "12" to GoTo. An unknown verb, or one that needs a
// window while there is no editor pane, is passed over silently.
void PerformDirectorCommand(ZedOVOved& editor, std::string text) {
    UnescapeText(text);
    for (const Verb& verb : Verbs)
        if (text.starts_with(verb.name) && (editor.panes.editor.Exists() || !verb.needsWindow))
            return verb.perform(editor, text.substr(verb.name.size()));
}
