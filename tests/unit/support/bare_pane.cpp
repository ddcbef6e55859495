#include "tests/unit/support/bare_pane.h"

#include <algorithm>

namespace {

constexpr wchar_t frameClass[] = L"PaneFrame";

int timerTicks;

void HandleWaitingMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        timerTicks += message.message == WM_TIMER;
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

LRESULT CALLBACK HandleFrameMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    auto* frame = reinterpret_cast<PaneFrame*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    if (!frame) return DefWindowProcW(window, message, first, second);
    if (message == WM_NOTIFY) {
        auto& notification = *reinterpret_cast<SCNotification*>(second);
        frame->heard.push_back(notification);
        if (frame->onNotification) frame->onNotification(notification);
        return 0;
    }
    if (message == WM_CONTEXTMENU) frame->commands.push_back(WM_CONTEXTMENU);
    if (message == WM_COMMAND) frame->commands.push_back(HIWORD(first));
    return DefWindowProcW(window, message, first, second);
}

HINSTANCE Component() {
    static HINSTANCE component = LoadLibraryW(L"Scintilla.dll");
    return component;
}

}  // namespace

bool Until(const std::function<bool()>& condition) {
    const ULONGLONG end = GetTickCount64() + 10000;
    for (;;) {
        HandleWaitingMessages();
        if (condition()) return true;
        if (GetTickCount64() > end) return false;
        MsgWaitForMultipleObjects(0, nullptr, FALSE, 20, QS_ALLINPUT);
    }
}

// Windows gives timers their turn when no other message waits.
void Settle() {
    const int end = timerTicks + 2;
    Until([end] { return timerTicks >= end; });
}

PaneFrame::PaneFrame() {
    Component();
    WNDCLASSW description{};
    description.lpfnWndProc = HandleFrameMessage;
    description.lpszClassName = frameClass;
    RegisterClassW(&description);  // fails harmlessly the second time
    window = CreateWindowExW(0, frameClass, L"", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, 40, 30,
                             1010, 620, nullptr, nullptr, nullptr, nullptr);
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    SetForegroundWindow(window);
}

PaneFrame::~PaneFrame() {
    SetWindowLongPtrW(window, GWLP_USERDATA, 0);
    DestroyWindow(window);
    HandleWaitingMessages();
}

HWND PaneFrame::AddPane(int left, int id) {
    HWND pane = CreateWindowExW(WS_EX_CLIENTEDGE, L"Scintilla", L"",
                                WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_HSCROLL | WS_TABSTOP, left,
                                0, 500, 600, window, reinterpret_cast<HMENU>(INT_PTR(id)),
                                GetModuleHandleW(nullptr), nullptr);
    SetFocus(pane);
    return pane;
}

int PaneFrame::Count(uint32_t notification) const {
    return int(std::count_if(heard.begin(), heard.end(), [&](const SCNotification& each) {
        return each.nmhdr.code == notification;
    }));
}

int PaneFrame::CountCommands(int code) const {
    return int(std::count(commands.begin(), commands.end(), code));
}

void PaneFrame::Forget() {
    heard.clear();
    commands.clear();
}

BarePane::BarePane(HWND itsWindow)
    : window(itsWindow),
      function_(reinterpret_cast<ScintillaDirectFunction>(
          SendMessageW(window, SCI_GETDIRECTFUNCTION, 0, 0))),
      pointer_(reinterpret_cast<void*>(SendMessageW(window, SCI_GETDIRECTPOINTER, 0, 0))) {
    (*this)(SCI_SETCODEPAGE, SC_CP_UTF8);
    (*this)(SCI_STYLESETFONT, STYLE_DEFAULT, "DejaVu Sans Mono");
    (*this)(SCI_STYLESETSIZE, STYLE_DEFAULT, 10);
    (*this)(SCI_STYLECLEARALL);
    (*this)(SCI_SETLEXER, SCLEX_CONTAINER);
}

intptr_t BarePane::operator()(uint32_t message, uintptr_t first, intptr_t second) const {
    return function_(pointer_, message, first, second);
}

intptr_t BarePane::operator()(uint32_t message, uintptr_t first, std::string_view text) const {
    return (*this)(message, first, reinterpret_cast<intptr_t>(std::string(text).c_str()));
}

std::string BarePane::Text() const {
    std::string text((*this)(SCI_GETLENGTH), 0);
    (*this)(SCI_GETTEXT, text.size() + 1, reinterpret_cast<intptr_t>(text.data()));
    return text;
}

std::string BarePane::MarkedText() const {
    std::string text = Text();
    const intptr_t anchor = (*this)(SCI_GETANCHOR), caret = (*this)(SCI_GETCURRENTPOS);
    if (anchor == caret) return text.insert(caret, "|");
    text.insert(std::max(anchor, caret), anchor > caret ? "[" : "]");
    return text.insert(std::min(anchor, caret), anchor > caret ? "]" : "[");
}

void BarePane::SetText(std::string_view marked) const {
    std::string text;
    intptr_t anchor = -1, caret = -1;
    for (char character : marked) {
        if (character == '[' || character == '|') anchor = intptr_t(text.size());
        if (character == ']' || character == '|') caret = intptr_t(text.size());
        if (character != '[' && character != ']' && character != '|') text += character;
    }
    (*this)(SCI_SETTEXT, 0, text);
    if (caret >= 0) (*this)(SCI_SETSEL, anchor, caret);
}

void PressKeys(std::initializer_list<int> heldAndLast) {
    auto press = [](int key, DWORD flags) {
        const bool isGrey = key >= VK_PRIOR && key <= VK_DELETE;
        keybd_event(BYTE(key), BYTE(MapVirtualKeyW(key, 0)),
                    flags | (isGrey ? KEYEVENTF_EXTENDEDKEY : 0), 0);
    };
    for (int key : heldAndLast) press(key, 0);
    for (int key : heldAndLast) press(key, KEYEVENTF_KEYUP);
    Settle();
}

void Type(std::u16string_view text) {
    for (char16_t unit : text) {
        INPUT input[2]{};
        for (INPUT& each : input) {
            each.type = INPUT_KEYBOARD;
            each.ki.wScan = WORD(unit);
            each.ki.dwFlags = KEYEVENTF_UNICODE;
        }
        input[1].ki.dwFlags |= KEYEVENTF_KEYUP;
        SendInput(2, input, sizeof *input);
    }
    Settle();
}

void PointAt(HWND window, int x, int y) {
    POINT at{x, y};
    ClientToScreen(window, &at);
    SetCursorPos(at.x, at.y);
    Settle();
}

void PressButton(DWORD action) {
    mouse_event(action, 0, 0, 0, 0);
    Settle();
}

void Click(HWND window, int x, int y) {
    PointAt(window, x, y);
    // Both first: a scroll bar waits for the end of the click in a loop of its own.
    mouse_event(MOUSEEVENTF_LEFTDOWN, 0, 0, 0, 0);
    PressButton(MOUSEEVENTF_LEFTUP);
}

void DoubleClick(HWND window, int x, int y) {
    PointAt(window, x, y);
    for (DWORD action : {MOUSEEVENTF_LEFTDOWN, MOUSEEVENTF_LEFTUP, MOUSEEVENTF_LEFTDOWN})
        mouse_event(action, 0, 0, 0, 0);
    PressButton(MOUSEEVENTF_LEFTUP);
}

HWND ShownPopup() {
    Settle();
    HWND window = FindWindowW(L"ScintillaPopup", nullptr);
    return window && IsWindowVisible(window) ? window : nullptr;
}
