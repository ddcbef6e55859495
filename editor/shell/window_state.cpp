// What the user sees around the text: title, status bar, tabs, menus and the panes' context menu.
#include "base/windows_api.h"

#include <commctrl.h>

#include "base/encodings.h"
#include "base/format.h"
#include "base/strings.h"
#include "dialogs/ids.h"
#include "editor/files/file_properties.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"
#include "editor/shell/zaroz_win.h"

// ---- The title ----

namespace {

std::string NameInTitle(const ZarOZWin& editor) {
    const FilePath& path = editor.currentPath;
    if (path.IsUntitled()) return "(" + Translate(editor, "Untitled") + ")";
    switch (editor.EditorProperties.LookupNumber("title.full.path")) {
        case 1:
            return path.Text();
        case 2:
            return path.NamePart().Text() + " in " + path.DirectoryPart().Text();
        default:
            return path.NamePart().Text();
    }
}

const char* RunInTitle(const PausedRun* paused) {
    if (!paused) return "**Running**";
    switch (paused->DisplayState()) {
        case DebugDisplayState::AtEndOfProcedure:
            return "**Break at End Of Sub/Func**";
        case DebugDisplayState::AtEndOfScript:
            return "**Break at End of Script**";
        default:
            return "**Break**";
    }
}

}  // namespace

void ZarOZWin::UpdateWindowTitle() {
    if (!window) return;
    std::string title = NameInTitle(*this) + (buffers.ShownBuffer().dirty ? " * " : " - ");
    if (running || pausedRun) {
        title += RunInTitle(pausedRun);
    } else {
        title += "NorvStudio";
        if (buffers.Length() > 1 && EditorProperties.LookupNumber("title.show.buffers"))
            title += FormatText(" [%d of %d]", buffers.CurrentIndex() + 1, buffers.Length());
    }
    SetWindowTextW(window, TextToWide(title.c_str()).c_str());
}

// ---- The status bar ----

namespace {

constexpr UINT_PTR StatusTimer = 1;
constexpr UINT StatusDelay = 20;  // milliseconds

int32_t SelectedLength(const Pane& pane) {
    const TextRange range = GetSelectionRange(pane);
    if (pane.Send(SCI_GETSELECTIONMODE) != SC_SEL_RECTANGLE) return range.end - range.start;
    intptr_t length = 0;
    const int32_t last = LineOfPosition(pane, range.end);
    for (int32_t line = LineOfPosition(pane, range.start); line <= last; ++line)
        length += pane.Send(SCI_GETLINESELENDPOSITION, line) -
                  pane.Send(SCI_GETLINESELSTARTPOSITION, line);
    return static_cast<int32_t>(length);
}

// A selection that ends at the start of a line doesn't count that line.
int32_t SelectedLines(const Pane& pane) {
    const TextRange range = GetSelectionRange(pane);
    if (range.IsEmpty()) return 0;
    const int32_t first = LineOfPosition(pane, range.start);
    const int32_t last = LineOfPosition(pane, range.end);
    if (first == last) return 1;
    return last - first + (LineStart(pane, last) == range.end ? 0 : 1);
}

void SetTextStatusProperties(const ZarOZWin& editor, EditorPropertyFile& properties) {
    const Pane& pane = editor.panes.editor;
    const intptr_t mode = pane.Send(SCI_GETEOLMODE);
    properties.Define("ReadOnly", editor.readOnly ? Translate(editor, "READ") : "");
    properties.Define("EOLMode", mode == SC_EOL_CRLF ? "CR+LF" : mode == SC_EOL_LF ? "LF" : "CR");
    properties.DefineNumber("BufferLength", DocumentLength(pane));
    properties.DefineNumber("NbOfLines", static_cast<int32_t>(pane.Send(SCI_GETLINECOUNT)));
    properties.DefineNumber("SelLength", SelectedLength(pane));
    properties.DefineNumber("SelHeight", SelectedLines(pane));
    const intptr_t caret = pane.Send(SCI_GETCURRENTPOS);
    properties.DefineNumber("LineNumber", CaretLine(pane) + 1);
    properties.DefineNumber("ColumnNumber",
                            static_cast<int32_t>(pane.Send(SCI_GETCOLUMN, caret)) + 1);
    properties.Define("OverType", pane.Send(SCI_GETOVERTYPE) ? "OVR" : "INS");
}

}  // namespace

void ZarOZWin::UpdateStatusBar(bool refreshFileData) {
    if (!options.statusbarVisible || !statusBar) {
        statusText_.clear();
        return;
    }
    if (refreshFileData) FillFileProperties(currentPath, StatusProperties);
    SetTextStatusProperties(*this, StatusProperties);
    const std::string text =
        StatusProperties.LookupExpanded(FormatText("statusbar.text.%d", statusTextNumber));
    if (text.empty() || text == statusText_) return;
    statusText_ = text;
    SetTimer(window, StatusTimer, StatusDelay, nullptr);
}

// The bar paints itself at once, which would slow a held key down.
void ZarOZWin::ShowStatusText() {
    KillTimer(window, StatusTimer);
    SendMessageW(statusBar, SB_SETTEXTW, 0,
                 reinterpret_cast<LPARAM>(TextToWide(statusText_.c_str()).c_str()));
}

// ---- Menus and tabs ----

void ZarOZWin::SetMenuEntry(int32_t submenu, int32_t position, int32_t command,
                            const std::string& text, const std::string& shortcut) {
    menuBar.SetEntry(submenu, position, command, text, shortcut);
}
void ZarOZWin::DeleteMenuEntry(int32_t submenu, int32_t command) {
    menuBar.DeleteEntry(submenu, command);
}
void ZarOZWin::CheckMenuEntry(int32_t command, bool on) {
    menuBar.Check(command, on);
}
void ZarOZWin::EnableMenuEntry(int32_t command, bool enabled) {
    menuBar.Enable(command, enabled);
    toolbar.Enable(command, enabled);
}

void ZarOZWin::ShowTabs(const std::vector<std::string>& labels) {
    if (!tabBar) return;
    TabCtrl_DeleteAllItems(tabBar);
    int index = 0;
    for (const std::string& label : labels) {
        std::wstring text = TextToWide(label.c_str());
        TCITEMW item{.mask = TCIF_TEXT | TCIF_IMAGE, .pszText = text.data(), .iImage = -1};
        SendMessageW(tabBar, TCM_INSERTITEMW, index++, reinterpret_cast<LPARAM>(&item));
    }
    SelectTab(buffers.CurrentIndex());
}
void ZarOZWin::SelectTab(int32_t index) {
    if (tabBar && TabCtrl_GetCurSel(tabBar) != index) TabCtrl_SetCurSel(tabBar, index);
}

// ---- The context menu of a pane ----

namespace {

class PopupMenu {
  public:
    explicit PopupMenu(const ZarOZWin& editor) : editor_(editor), menu_(CreatePopupMenu()) {}
    PopupMenu(const PopupMenu&) = delete;
    PopupMenu& operator=(const PopupMenu&) = delete;
    ~PopupMenu() { DestroyMenu(menu_); }

    void Append(const std::string& text, int32_t command = 0, bool enabled = true) {
        const std::string shown = text.empty() ? text : Translate(editor_, text);
        const UINT flags = (shown.empty() ? MF_SEPARATOR : MF_STRING) | (enabled ? 0 : MF_GRAYED);
        AppendMenuW(menu_, flags, command, TextToWide(shown.c_str()).c_str());
    }
    // "caption|command|caption|command"
    void AppendUserItems(const std::string& text) {
        const std::vector<std::string> parts = SplitText(text, "|");
        for (size_t i = 0; i + 1 < parts.size(); i += 2)
            Append(parts[i], CommandIdFromName(parts[i + 1]));
    }
    void Show(int32_t x, int32_t y) {
        TrackPopupMenu(menu_, TPM_RIGHTBUTTON, x, y, 0, editor_.window, nullptr);
    }

  private:
    const ZarOZWin& editor_;
    HMENU menu_;
};

}  // namespace

bool ZarOZWin::ShowContextMenu(int32_t x, int32_t y) {
    const bool fromKeyboard = x == -1 && y == -1;
    const HWND target = fromKeyboard ? panes.Focused().Window() : WindowFromPoint({x, y});
    if (target != panes.editor.Window() && target != panes.output.Window()) return false;
    const bool isOutput = target == panes.output.Window();
    const Pane& pane = panes.OfWindow(target);
    if (fromKeyboard) {
        const intptr_t caret = pane.Send(SCI_GETCURRENTPOS);
        POINT point{static_cast<LONG>(pane.Send(SCI_POINTXFROMPOSITION, 0, caret)),
                    static_cast<LONG>(pane.Send(SCI_POINTYFROMPOSITION, 0, caret))};
        ClientToScreen(target, &point);
        x = point.x;
        y = point.y;
    }
    commandSource = isOutput ? IDM_RUNWIN : IDM_SRCWIN;
    const bool writable = !pane.Send(SCI_GETREADONLY);
    const bool selected = !GetSelectionRange(pane).IsEmpty();
    PopupMenu menu(*this);
    menu.Append("Undo", IDM_UNDO, writable && pane.Send(SCI_CANUNDO));
    menu.Append("Redo", IDM_REDO, writable && pane.Send(SCI_CANREDO));
    menu.Append("");
    menu.Append("Cut", IDM_CUT, writable && selected);
    menu.Append("Copy", IDM_COPY, selected);
    menu.Append("Paste", IDM_PASTE, writable && pane.Send(SCI_CANPASTE));
    menu.Append("Delete", IDM_CLEAR, writable && selected);
    menu.Append("");
    menu.Append("Select All", IDM_SELECTALL);
    menu.Append("");
    if (isOutput)
        menu.Append("Hide", IDM_TOGGLEOUTPUT);
    else
        menu.Append("Close", IDM_CLOSE);
    menu.Append("");
    menu.Append("Toggle Breakpoint", IDM_TOGGLE_BREAKPOINT);
    menu.Append("Run To Cursor", IDM_DEBUG_RUN_TO_CURSOR);
    menu.AppendUserItems(EditorProperties.LookupByFileExpanded("user.context.menu", ""));
    menu.Show(x, y);
    return true;
}
