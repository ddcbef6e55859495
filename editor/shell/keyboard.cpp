// Keys reach the editor's shortcuts and dialogs through a hook on the thread, since the loops that
// deliver the messages belong to others.
#include "base/guarded.h"
#include "base/windows_api.h"

#include "editor/settings/command_names.h"
#include "editor/shell/keyboard_hook.h"
#include "editor/shell/zaroz_win.h"

namespace {

// GetKeyState is negative while a key is down, and it follows the messages taken from the queue,
// so it fits the key being handled.
uint32_t HeldModifiers() {
    return (GetKeyState(VK_SHIFT) < 0 ? KeyModifier::Shift : 0) |
           (GetKeyState(VK_CONTROL) < 0 ? KeyModifier::Control : 0) |
           (GetKeyState(VK_MENU) < 0 ? KeyModifier::Alt : 0);
}

bool IsFunctionKey(uint32_t key) {
    return key >= VK_F1 && key <= VK_F24;
}

}  // namespace

// Tools come before the user's shortcuts, and among those the first that matches and has a known
// command wins. True means that the key is used up.
bool ZarOZWin::HandleKey(uint32_t virtualKey) {
    const uint32_t modifiers = HeldModifiers();
    if (const int32_t tool = menuBar.FindTool(virtualKey, modifiers)) {
        DispatchMenuCommand(tool);
        return true;
    }
    for (const UserShortcut& shortcut : userShortcuts) {
        if (!ShortcutMatches(ParseShortcutKey(shortcut.key), virtualKey, modifiers)) continue;
        const int32_t command = CommandIdFromName(shortcut.command);
        // An unknown command name doesn't use up the key; a later shortcut may still match it.
        if (command == -1) continue;
        constexpr int32_t FirstPaneMessage = 2000, OldGoToLine = 92024;
        // Tested first, because 92024 also lies above 2000 and would otherwise be sent to the pane
        // as a message. Numbers from 2000 go to the focused pane, smaller ones to the menu.
        if (command == OldGoToLine)
            panes.Focused().Send(SCI_GOTOLINE);
        else if (command >= FirstPaneMessage)
            panes.Focused().Send(command);
        else
            DispatchMenuCommand(command);
        return true;
    }
    return false;
}

bool ZarOZWin::RouteModelessMessage(MSG* message) {
    // A command may close the editor while its key is being handled; this keeps the object, whose
    // members are still read below.
    const auto holds = shared_from_this();
    // A message box or another question comes first.
    if (!window || !IsWindowEnabled(window)) return false;
    if (dialogs.Route(message) || catalogue.Route(message) || caretCommand.Route(message))
        return true;
    // A dialog has a root of its own but is owned by the main window. Messages for windows that
    // the editor doesn't own are refused on the next line.
    const bool inDialog = GetAncestor(message->hwnd, GA_ROOT) != window;
    if (GetAncestor(message->hwnd, GA_ROOTOWNER) != window) return false;
    // Letting go of Ctrl settles the order in which buffers were used. The message isn't taken, so
    // the pane sees it too.
    if (message->message == WM_KEYUP && message->wParam == VK_CONTROL) {
        buffers.CommitUseOrder();
        return false;
    }
    // Keys pressed together with Alt arrive as WM_SYSKEYDOWN.
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) return false;
    const uint32_t key = static_cast<uint32_t>(message->wParam);
    if (HandleKey(key)) return true;
    // A field of the dialog needs Ctrl+C and the like itself.
    return window && (!inDialog || IsFunctionKey(key)) && menuBar.TranslateKey(message);
}

// ---- The hook ----

namespace {

HHOOK hook;
bool (*route)(MSG* message);

LRESULT CALLBACK LookAtMessage(int code, WPARAM removed, LPARAM parameter) {
    MSG* message = reinterpret_cast<MSG*>(parameter);
    const bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
    // Only messages being removed from the queue count, as one that is merely peeked at would come
    // by again and act twice. A failure in the router counts as not taken. A taken key becomes
    // WM_NULL, by which EditorPreTranslateMessage recognises it.
    if (code == HC_ACTION && removed == PM_REMOVE && isKey &&
        Guarded(false, [&] { return route(message); }))
        message->message = WM_NULL;
    return CallNextHookEx(hook, code, removed, parameter);
}

}  // namespace

// Must be called on the thread whose keys are wanted. A second call only changes the router.
void InstallKeyboardHook(bool (*router)(MSG* message)) {
    route = router;
    if (!hook)
        hook = SetWindowsHookExW(WH_GETMESSAGE, LookAtMessage, nullptr, GetCurrentThreadId());
}
// Does nothing without a hook; clearing the handle lets a later install set a new one.
void RemoveKeyboardHook() {
    if (hook) UnhookWindowsHookEx(hook);
    hook = nullptr;
}
