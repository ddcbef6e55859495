#include "editor/catalogue/caret_command_window.h"

#include "base/encodings.h"
#include "base/windows_api.h"
#include "dialogs/ids.h"
#include "editor/catalogue/caret_command.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"

CaretCommandWindow::CaretCommandWindow(ZedOVOved& editor)
    : ToolWindow(editor, IDD_CARET_COMMAND, "QwCatalogWin") {}

void CaretCommandWindow::Resize(int32_t width, int32_t height) {
    const int32_t button = ItemHeight(IDC_CARET_COMMAND_REFRESH);
    MoveItem(IDC_CARET_COMMAND_LIST, 5, 0, width - 10, height - button);
    MoveItem(IDC_CARET_COMMAND_REFRESH, 5, height - button, width - 10, button);
}

void CaretCommandWindow::Command(int32_t id) {
    if (id == IDC_CARET_COMMAND_REFRESH) Refresh();
}

void CaretCommandWindow::Refresh() {
    const Pane& pane = editor_.panes.editor;
    const std::string text = GetPaneRange(pane, 0, DocumentLength(pane));
    const CaretPlace place = FindCaretStatement(text, CaretLine(pane), CaretOffsetInLine(pane));
    const TokenSpan& statement = place.statement;
    if (statement.startLine >= 0)
        SetSelectionRange(pane, LineStart(pane, statement.startLine) + statement.startColumn,
                          LineStart(pane, statement.endLine) + statement.endColumn);

    const HWND list = Item(IDC_CARET_COMMAND_LIST);
    SendMessageW(list, LB_RESETCONTENT, 0, 0);
    for (const std::string& line : DescribeCaret(text, place)) {
        const std::wstring wide = TextToWide(line.c_str());
        SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(wide.c_str()));
    }
}
