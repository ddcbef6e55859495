/*
 * Runs a dialog template as an object. The window's procedure finds the object through DWLP_USER,
 * which is filled from the creation parameter at WM_INITDIALOG, and passes commands and hotkeys to
 * the derived class. A modal dialog leaves the object to its caller; a modeless one owns itself
 * and is marked by handle_. Such an object is deleted when its window goes or, if a command is
 * still under way then, by the last CarryOut.
 */
#include "editor/dialogs/editor_dialog.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/guarded.h"
#include "base/windows_api.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/settings/localisation.h"

namespace {

std::wstring WindowText(HWND window) {
    // One place more for the closing null that GetWindowTextW writes. The resize then cuts the
    // text to what was copied: "abc" gets 4 places and ends with 3.
    std::wstring text(GetWindowTextLengthW(window) + 1, L'\0');
    text.resize(GetWindowTextW(window, text.data(), static_cast<int>(text.size())));
    return text;
}

}  // namespace

std::string DialogItemText(HWND dialog, int32_t id) {
    return WideToText(WindowText(GetDlgItem(dialog, id)));
}

// ---- Life ----

intptr_t EditorDialog::Procedure(HWND window, uint32_t message, uintptr_t first, intptr_t second) {
    return Guarded<intptr_t>(false, [=] { return Handle(window, message, first, second); });
}

intptr_t EditorDialog::Handle(HWND window, uint32_t message, uintptr_t first, intptr_t second) {
    if (message == WM_INITDIALOG) {
        const auto dialog = reinterpret_cast<EditorDialog*>(second);
        SetWindowLongPtrW(window, DWLP_USER, second);
        dialog->window_ = window;
        // Filled before Initialise, so that code called from there can already reach the window
        // through the owner's handle.
        if (dialog->handle_) *dialog->handle_ = window;
        dialog->TranslateTexts();
        // A true answer lets the system set the focus to the default control; false keeps the one
        // that Initialise has set.
        const HWND before = GetFocus();
        dialog->Initialise();
        return GetFocus() == before;
    }
    const auto dialog = reinterpret_cast<EditorDialog*>(GetWindowLongPtrW(window, DWLP_USER));
    // Some messages, such as WM_SETFONT, arrive before WM_INITDIALOG and find no object yet.
    if (!dialog) return false;
    switch (message) {
        case WM_COMMAND:
            dialog->CarryOut(LOWORD(first), HIWORD(first));
            return true;
        case WM_HOTKEY:
            dialog->HotKey(static_cast<int32_t>(first));
            return true;
        // The last message that a window gets, so no later one can ask for the object.
        case WM_NCDESTROY:
            SetWindowLongPtrW(window, DWLP_USER, 0);
            dialog->window_ = nullptr;
            if (!dialog->handle_) return false;
            *dialog->handle_ = nullptr;
            // With a command still on the stack the object must outlive its window; CarryOut
            // deletes it then.
            if (!dialog->commands_) delete dialog;
            return true;
    }
    return false;
}

// A command may show a message, and the user close the editor before the answer.
void EditorDialog::CarryOut(int32_t command, int32_t notification) {
    const auto editor = editor_.Hold();
    // Commands can nest: while one waits in a message box, a second raises the count to 2, and the
    // object has to last until the outer one is back at 0.
    ++commands_;
    Guarded([&] { Command(command, notification); });
    // handle_ keeps out modal dialogs, whose objects belong to their callers. No member may be
    // touched after this line.
    if (--commands_ == 0 && !window_ && handle_) delete this;
}

int32_t EditorDialog::RunModal(const wchar_t* name) {
    const HWND owner = editor_.window;
    const INT_PTR result =
        DialogBoxParamW(editor_.resources, name, owner, reinterpret_cast<DLGPROC>(Procedure),
                        reinterpret_cast<LPARAM>(this));
    if (result == -1) {
        // Read first, as later calls may change the last error.
        const std::string error = std::to_string(GetLastError());
        editor_.ShowMessageBox(
            FormatTranslatedMessage(editor_, "Failed to create dialog box: ^0.", error.c_str()),
            MB_OK);
    }
    return static_cast<int32_t>(result);
}

bool EditorDialog::Open(std::unique_ptr<EditorDialog> dialog, const wchar_t* name, HWND& handle) {
    // The window is to own the object, so the unique_ptr has to let go of it before the window is
    // made.
    EditorDialog* own = dialog.release();
    own->handle_ = &handle;
    const HWND window =
        CreateDialogParamW(own->editor_.resources, name, own->editor_.window,
                           reinterpret_cast<DLGPROC>(Procedure), reinterpret_cast<LPARAM>(own));
    if (!window) {
        delete own;
        return false;
    }
    ShowWindow(window, SW_SHOW);
    return true;
}

// A modeless dialog drops the result. DestroyWindow sends WM_NCDESTROY before it returns, so
// outside a command the object is gone after this call.
void EditorDialog::Close(int32_t result) {
    if (handle_)
        DestroyWindow(window_);  // and with it this object
    else
        EndDialog(window_, result);
}

// Runs before Initialise, so that the template's own texts are translated but not what the derived
// class fills in. It reaches the title and the direct children.
void EditorDialog::TranslateTexts() const {
    const auto translate = [this](HWND window) {
        const std::wstring text = WindowText(window);
        if (!text.empty())
            SetWindowTextW(window,
                           TextToWide(Translate(editor_, WideToText(text)).c_str()).c_str());
    };
    translate(window_);
    for (HWND child = GetWindow(window_, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        translate(child);
}

// ---- Controls ----

HWND EditorDialog::Item(int32_t id) const {
    return GetDlgItem(window_, id);
}
std::string EditorDialog::ReadItemTextUtf8(int32_t id) const {
    return WideToUtf8(WindowText(Item(id)));
}
void EditorDialog::WriteItemTextUtf8(int32_t id, const std::string& text) const {
    SetWindowTextW(Item(id), Utf8ToWide(text).c_str());
}
std::string EditorDialog::ReadItemText(int32_t id) const {
    return DialogItemText(window_, id);
}
void EditorDialog::WriteItemText(int32_t id, const std::string& text) const {
    SetWindowTextW(Item(id), TextToWide(text.c_str()).c_str());
}

// Read as unsigned: "-5" gives nothing, like an empty field, and 3000000000 becomes 2147483647.
std::optional<int32_t> EditorDialog::ReadNumber(int32_t id) const {
    BOOL isNumber = false;
    const UINT number = GetDlgItemInt(window_, id, &isNumber, false);
    if (!isNumber) return {};
    return static_cast<int32_t>(std::min<UINT>(number, INT32_MAX));
}
void EditorDialog::WriteNumber(int32_t id, int32_t number) const {
    SetDlgItemInt(window_, id, number, true);
}
// Combo boxes and edit fields take different messages for the limit, so the window class decides.
void EditorDialog::LimitText(int32_t id, int32_t characters) const {
    wchar_t type[32] = L"";
    GetClassNameW(Item(id), type, 32);
    const bool isCombo = !lstrcmpiW(type, L"ComboBox");
    SendMessageW(Item(id), isCombo ? CB_LIMITTEXT : EM_LIMITTEXT, characters, 0);
}
// A box in the third, undetermined state counts as not checked.
bool EditorDialog::IsChecked(int32_t id) const {
    return IsDlgButtonChecked(window_, id) == BST_CHECKED;
}
void EditorDialog::Check(int32_t id, bool on) const {
    CheckDlgButton(window_, id, on ? BST_CHECKED : BST_UNCHECKED);
}
void EditorDialog::Enable(int32_t id, bool enabled) const {
    EnableWindow(Item(id), enabled);
}

// The reset empties the edit field too, so a text for it must be written after this call.
void EditorDialog::FillCombo(int32_t id, const std::vector<std::string>& texts,
                             bool selectFirst) const {
    const HWND combo = Item(id);
    SendMessageW(combo, CB_RESETCONTENT, 0, 0);
    for (const std::string& text : texts)
        SendMessageW(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(Utf8ToWide(text).c_str()));
    if (selectFirst) SendMessageW(combo, CB_SETCURSEL, 0, 0);
}
