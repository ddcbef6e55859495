#include "editor/dialogs/dialog_windows.h"

#include "base/windows_api.h"

namespace {

// These go on to the editor's shortcuts, so that a script can be run while its parameters are
// typed.
bool IsCommandKey(const MSG& message) {
    if (message.message != WM_KEYDOWN) return false;
    if (message.wParam == VK_TAB || message.wParam == VK_RETURN || message.wParam == VK_ESCAPE)
        return false;
    return GetKeyState(VK_CONTROL) < 0 || GetKeyState(VK_MENU) >= 0;
}

}  // namespace

bool DialogWindows::Route(MSG* message) const {
    for (HWND dialog : {findReplace, searchStrip, findInFiles})
        if (dialog && IsDialogMessageW(dialog, message)) return true;
    return parameters && !IsCommandKey(*message) && IsDialogMessageW(parameters, message);
}

void DialogWindows::DestroyAll() {
    for (HWND* dialog : {&findReplace, &searchStrip, &findInFiles, &parameters}) {
        if (*dialog) DestroyWindow(*dialog);
        *dialog = nullptr;
    }
}
