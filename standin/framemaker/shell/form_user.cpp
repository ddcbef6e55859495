/*
 * A thread timer keeps looking for a dialog of this thread that waits for its user, then clicks
 * the button whose caption was queued in the session's answers. Where nobody watches, it posts No,
 * a close or a cancel instead. A timer procedure gets no pointer to its owner, so the constructor
 * leaves the encoding and the display flag in file-level variables, which a second FormUser would
 * overwrite. Deleting the object stops the timer.
 */
#include "standin/framemaker/shell/form_user.h"

#include <algorithm>
#include <cstdio>

#include "base/windows_api.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

uint32_t answerEncoding;
bool isWatched;  // somebody can see the forms, and answer them

std::wstring TextOf(HWND window) {
    std::wstring text(GetWindowTextLengthW(window), 0);
    // The count passed includes the terminator, for which the string has room behind its last
    // character. The reported length may exceed the real one, so the string is cut to what was
    // copied.
    text.resize(GetWindowTextW(window, text.data(), static_cast<int>(text.size()) + 1));
    return text;
}

bool IsDialog(HWND window) {
    wchar_t type[20] = L"";
    GetClassNameW(window, type, 20);
    return !wcscmp(type, L"#32770");
}

// Whoever waits for an answer has disabled the main window, and opened the last dialog. Questions
// of Windows itself, such as whether a file should be deleted, belong to no window.
HWND FindWaitingDialog() {
    struct Search {
        HWND main = nullptr, dialog = nullptr;
    } search;
    EnumThreadWindows(
        GetCurrentThreadId(),
        [](HWND window, LPARAM data) -> BOOL {
            auto& search = *reinterpret_cast<Search*>(data);
            HWND owner = GetWindow(window, GW_OWNER);
            // An owned window waits when its owner is disabled; a palette over an enabled window
            // does not count.
            const bool isWaiting = owner ? !IsWindowEnabled(owner) : IsDialog(window);
            if (isWaiting && IsWindowEnabled(window) && IsWindowVisible(window))
                search.dialog = window;
            return !search.dialog;
        },
        reinterpret_cast<LPARAM>(&search));
    return search.dialog;
}

HWND FindButton(HWND dialog, const std::wstring& caption) {
    for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        wchar_t type[20] = L"";
        GetClassNameW(child, type, 20);
        std::wstring text = TextOf(child);
        // The mark of the access key is dropped, so that "&Yes" matches a queued "yes".
        std::erase(text, L'&');
        if (!_wcsicmp(type, L"Button") && !_wcsicmp(text.c_str(), caption.c_str())) return child;
    }
    return nullptr;
}

// Timers only reach somebody who waits for messages.
void CALLBACK AnswerDialog(HWND, UINT, UINT_PTR, DWORD) {
    GUITHREADINFO thread{.cbSize = sizeof thread};
    // An open menu runs its own message loop; dialogs are left to a later tick.
    if (GetGUIThreadInfo(GetCurrentThreadId(), &thread) && thread.flags & GUI_INMENUMODE) {
        if (!isWatched) EndMenu();
        return;
    }
    HWND dialog = FindWaitingDialog();
    if (!dialog) return;
    const std::string title = HostTextFromWide(TextOf(dialog), HostEncoding::Utf8);
    if (const auto answer = TheSession().answers.Take(Dialog::Form)) {
        const std::wstring caption = HostTextToWide(answer->text, answerEncoding);
        if (HWND button = FindButton(dialog, caption)) {
            // Posted, since a click that opens another dialog would otherwise hold this procedure
            // until that one closes.
            PostMessageW(button, BM_CLICK, 0, 0);
            return;
        }
        std::fprintf(stderr, "framemaker: the form '%s' has no button '%s'\n", title.c_str(),
                     HostTextFromWide(caption, HostEncoding::Utf8).c_str());
    }
    if (isWatched) return;
    if (!GetWindow(dialog, GW_OWNER) && GetDlgItem(dialog, IDNO)) {
        std::fprintf(stderr, "framemaker: nobody can answer '%s' here, so the answer was No\n",
                     title.c_str());
        PostMessageW(dialog, WM_COMMAND, IDNO, 0);
        return;
    }
    // A form may refuse to close, but not for ever.
    static HWND closed;
    // A dialog still there at a later tick has survived WM_CLOSE and gets Cancel.
    if (dialog == closed) {
        PostMessageW(dialog, WM_COMMAND, IDCANCEL, 0);
        return;
    }
    closed = dialog;
    std::fprintf(stderr, "framemaker: nobody can answer the form '%s' here, so it was closed\n",
                 title.c_str());
    PostMessageW(dialog, WM_CLOSE, 0, 0);
}

}  // namespace

FormUser::FormUser(uint32_t encoding, bool hasDisplay)
    : timer_(SetTimer(nullptr, 0, USER_TIMER_MINIMUM, AnswerDialog)) {
    // The timer already exists, but its procedure runs only when this thread dispatches messages,
    // so it finds both values set.
    answerEncoding = encoding;
    isWatched = hasDisplay;
}

FormUser::~FormUser() {
    KillTimer(nullptr, timer_);
}

}  // namespace framemaker
