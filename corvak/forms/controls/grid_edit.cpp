// A cell's text in editing: a small edit window that covers the cell.
#include <utility>

#include "base/guarded.h"
#include "corvak/forms/controls/grid_window.h"
#include "corvak/forms/controls/window_text.h"

namespace corvak {

// With a character that was typed, that takes the text's place.
void GridWindow::BeginEdit(GridPlace cell, wchar_t typed) {
    if (!settings_.editable || edit_ || !cells_.IsValid(cell) || cells_.IsFixed(cell)) return;
    Notify(GridNotice::BeginEdit, cell);
    if (!window_ || edit_ || !cells_.IsValid(cell)) return;
    ScrollIntoView(cell);
    const int32_t left = cells_.columns.Start(cell.column), top = cells_.rows.Start(cell.row);
    edit_ = CreateWindowExW(0, L"EDIT", typed ? L"" : cells_.At(cell).text.c_str(),
                            WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, left, top,
                            cells_.columns.Size(cell.column) - 1, cells_.rows.Size(cell.row) - 1,
                            window_, nullptr, nullptr, nullptr);
    if (!edit_) return;
    editing_ = cell;
    editProcedure_ = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(edit_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(EditProcedure)));
    const GridFont* font = cells_.At(cell).font;
    SendMessageW(edit_, WM_SETFONT, reinterpret_cast<WPARAM>(font ? font->handle.get() : font_), 0);
    SendMessageW(edit_, EM_SETSEL, 0, -1);
    const HWND edit = edit_;
    SetFocus(edit);
    if (typed) SendMessageW(edit, WM_CHAR, typed, 0);
}

std::wstring GridWindow::CloseEdit() {
    const HWND edit = std::exchange(edit_, nullptr);
    const std::wstring text = WindowText(edit);
    if (GetFocus() == edit) SetFocus(window_);
    DestroyWindow(edit);
    return text;
}

void GridWindow::EndEdit(bool keep) {
    if (!edit_) return;
    const GridPlace cell = editing_;
    std::wstring text = CloseEdit();
    if (!window_ || !cells_.IsValid(cell)) return;
    if (!keep) text = cells_.At(cell).text;
    std::swap(Change(cell).text, text);
    const bool accepted = Notify(GridNotice::EndEdit, cell);
    if (!window_ || !cells_.IsValid(cell)) return;
    if (!accepted)
        Change(cell).text = text;
    else if (cells_.At(cell).text != text)
        Change(cell).modified = true;
}

// True for the keys that leave the cell.
bool GridWindow::PressEditKey(WPARAM key) {
    switch (key) {
        case VK_ESCAPE:
            EndEdit(false);
            return true;
        case VK_RETURN:
            EndEdit(true);
            return true;
        case VK_TAB:
        case VK_UP:
        case VK_DOWN:
            EndEdit(true);
            if (window_) PressKey(key);
            return true;
    }
    return false;
}

LRESULT CALLBACK GridWindow::EditProcedure(HWND edit, UINT message, WPARAM word, LPARAM value) {
    const std::shared_ptr<GridWindow> grid = Of(GetParent(edit));
    if (!grid) return DefWindowProcW(edit, message, word, value);
    if (message == WM_GETDLGCODE) return DLGC_WANTALLKEYS;
    if (message == WM_CHAR && (word == VK_RETURN || word == VK_ESCAPE || word == VK_TAB)) return 0;
    bool used = false;
    if (message == WM_KEYDOWN && edit == grid->edit_)
        used = Guarded(false, [&] { return grid->PressEditKey(word); });
    if (used) return 0;
    const LRESULT answer = CallWindowProcW(grid->editProcedure_, edit, message, word, value);
    if (message == WM_KILLFOCUS && edit == grid->edit_) Guarded([&] { grid->EndEdit(true); });
    return answer;
}

}  // namespace corvak
