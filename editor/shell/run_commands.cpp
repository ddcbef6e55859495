/*
 * Runs the script of the current buffer in the engine, plainly or under the debugger. Both
 * commands collect the path and the stored arguments first and then call engineAccess inside
 * RunInTitle, which keeps the running flag and the title right and afterwards reloads a file that
 * the script has changed. While a debug run is paused, RunScript resumes it and RunScriptWithDebug
 * does nothing.
 */
#include "editor/shell/run_commands.h"

#include <utility>

#include "base/encodings.h"
#include "base/guarded.h"
#include "base/text_settings.h"
#include "base/windows_api.h"
#include "editor/files/documents.h"
#include "editor/files/saving.h"
#include "editor/pane/pane_text.h"
#include "editor/shell/engine_access.h"
#include "editor/shell/zaroz_win.h"

namespace {

// What the parameters dialog has stored; empty fields leave no gap.
class ScriptArguments {
  public:
    explicit ScriptArguments(const ZarOZWin& editor) {
        for (const char* key : {"1", "2", "3", "4"})
            if (std::string text = editor.EditorProperties.Lookup(key); !text.empty())
                texts_.push_back(std::move(text));
        // Taken once texts_ is complete: a growing vector moves its strings, and the characters of
        // short ones move with them. The pointers hold as long as this object does.
        for (const std::string& text : texts_) pointers_.push_back(text.c_str());
    }
    const std::vector<const char*>& Pointers() const { return pointers_; }

  private:
    std::vector<std::string> texts_;
    std::vector<const char*> pointers_;
};

// A buffer may have another encoding than the engine.
std::string TextForEngine(const ZarOZWin& editor) {
    const Pane& pane = editor.panes.editor;
    const std::string text = GetPaneRange(pane, 0, DocumentLength(pane));
    const bool isUtf8 = editor.options.codePage == SC_CP_UTF8;
    // True when both sides use UTF-8 or neither does; the text then goes over as it stands.
    if (isUtf8 == (textSettings.EncodingMode == EncodingModes::Utf8)) return text;
    return WideToText(Utf8ToWide(editor.DecodeDialogText(text)));
}

// The title tells that a script is running, and a run may start another one.
template <class Run>
void RunInTitle(ZarOZWin& editor, const Run& run) {
    // A nested run finds true here and puts true back, so the outermost one clears the flag and
    // reloads.
    const bool before = std::exchange(editor.running, true);
    editor.UpdateWindowTitle();
    Guarded(run);
    editor.running = before;
    editor.UpdateWindowTitle();
    // The script may have written the file that is shown.
    if (!before && editor.window) ReloadIfChanged(editor);
}

}  // namespace

void RunScript(ZarOZWin& editor) {
    if (editor.pausedRun) return editor.pausedRun->Go();
    const std::string text = TextForEngine(editor);
    if (text.empty()) return;
    const ScriptArguments arguments(editor);
    // A copy, as editor.currentPath may change while the script runs.
    const FilePath path = editor.currentPath;
    const bool fromText = path.IsUntitled() || editor.buffers.ShownBuffer().dirty;
    const bool isKyx = FilePath(editor.FileNameForPatterns()).ExtensionPart().Text() == "ulx";
    RunInTitle(editor, [&] {
        if (fromText)
            engineAccess.runText(text.c_str(), arguments.Pointers(), isKyx);
        else
            engineAccess.runFile(path.AsText(), arguments.Pointers(), false);
    });
}

void RunScriptWithDebug(ZarOZWin& editor) {
    if (editor.pausedRun || SaveBeforeBuild(editor) == IDCANCEL) return;
    PublishSelectionProperties(editor);
    const FilePath path = editor.currentPath;
    // The buffer may still have no file after the question about saving, and the debugger's run
    // needs one.
    if (path.IsUntitled()) return;
    const ScriptArguments arguments(editor);
    RunInTitle(editor, [&] { engineAccess.runFile(path.AsText(), arguments.Pointers(), true); });
}
