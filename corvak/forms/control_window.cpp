// Controls and their windows.

#include <algorithm>

#include "base/guarded.h"
#include "base/screen_scale.h"
#include "corvak/forms/form.h"
#include "corvak/forms/form_window.h"
#include "corvak/forms/panel.h"

namespace corvak {

static FormWnd* WindowOf(const EForm* form) {
    return form ? form->Window() : nullptr;
}

// ---- Making it ----

DWORD EControl::FullStyle() const {
    const DWORD style = WindowStyle();
    return GetTabStop() ? style | WS_TABSTOP : style & ~static_cast<DWORD>(WS_TABSTOP);
}

// The size is converted by itself: it must not depend on the place.
void EControl::SetPlace(const RECT& place) {
    const LONG left = ToScreen(place.left), top = ToScreen(place.top);
    const int32_t height = std::max<int32_t>(place.bottom - place.top, LeastWindowHeight());
    place_ = {left, top, left + ToScreen(place.right - place.left), top + ToScreen(height)};
}

void EControl::AttachWindow() {
    if (window_ || !GetPanel() || !GetFormWindow()) return;
    if (!tabStop_) tabStop_ = (WindowStyle() & WS_TABSTOP) != 0;
    SetPlace(GetPanel()->CreationRectangle(*this));
    CreateControlWindow();
}

void EControl::TakeWindow(HWND window) {
    window_ = window;
    if (!window_) return;
    SetWindowSubclass(window_, WindowProcedure, 0, reinterpret_cast<DWORD_PTR>(this));
    OnWindowMade();
}

void EControl::CreateControlWindow() {
    TakeWindow(CreateWindowExW(
        ExtendedWindowStyle(), WindowClass(), TextToWide(WindowText()).c_str(), FullStyle(),
        place_.left, place_.top, place_.right - place_.left, place_.bottom - place_.top,
        GetFormWindow(), reinterpret_cast<HMENU>(static_cast<INT_PTR>(number_)),
        GetModuleHandleW(nullptr), nullptr));
    if (!window_) return;
    // The keyboard's way follows the windows' order. A rich edit would come first: its selection
    // bar has the bit that says "maximised" of other windows.
    SetWindowPos(window_, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    GetPanel()->MoveBehindControls();
    ApplyFont();
    ApplyVisible();
    ApplyEnabled();
    if (FormWnd* form = WindowOf(GetForm())) form->AddToolTip(*this);
}

void EControl::ReleaseWindow() {
    for (HWND window : {window_, innerWindow_})
        if (window) RemoveWindowSubclass(window, WindowProcedure, 0);
    window_ = innerWindow_ = nullptr;
    needsRenewal_ = false;
}

void EControl::ListenTo(HWND innerWindow) {
    innerWindow_ = innerWindow;
    if (innerWindow)
        SetWindowSubclass(innerWindow, WindowProcedure, 0, reinterpret_cast<DWORD_PTR>(this));
}

void EControl::DestroyControlWindow() {
    HWND window = window_;
    ReleaseWindow();
    if (!window) return;
    if (FormWnd* form = WindowOf(GetForm()))
        form->Discard(window);
    else
        DestroyWindow(window);
}

void EControl::PlaceWindow() {
    if (!window_) return;
    const POINT origin = GetPanel() ? GetPanel()->Origin() : POINT{};
    RECT place = ActualRectangle();
    OffsetRect(&place, origin.x, origin.y);
    SetPlace(place);
    MoveWindow(window_, place_.left, place_.top, place_.right - place_.left,
               place_.bottom - place_.top, true);
    OnWindowPlaced();
    ApplyVisible();
}

void EControl::ApplyVisible() {
    const bool isShowing = window_ && GetWindowLongW(window_, GWL_STYLE) & WS_VISIBLE;
    if (window_ && isShowing != IsShown())
        ChangeUse(IsShown(), [&] { ShowWindow(window_, IsShown() ? SW_SHOWNA : SW_HIDE); });
}

void EControl::ApplyEnabled() {
    if (window_) ChangeUse(IsEnabled(), [&] { EnableWindow(window_, IsEnabled()); });
}

// Windows would leave the focus where nobody sees what he types, or give it to nobody, and the
// keyboard would be dead.
template <class Change>
void EControl::ChangeUse(bool canBeUsed, Change change) {
    const bool passesFocusOn = !canBeUsed && HasFocus();
    if (passesFocusOn) WindowOf(GetForm())->PassFocusOn();
    change();
    if (passesFocusOn && (!GetFocus() || HasFocus())) SetFocus(GetFormWindow());
}

void EControl::FinishTyping() const {
    HWND focus = GetFocus();
    if (HasFocus() && focus != window_ && focus != innerWindow_) SetFocus(window_);
}

bool EControl::HasFocus() const {
    HWND focus = GetFocus();
    return window_ && focus && (focus == window_ || IsChild(window_, focus));
}

// What the window is at the moment, hidden or disabled, isn't part of what a property changes.
void EControl::ReapplyStyle(bool redraw) {
    if (!window_) return;
    constexpr DWORD state = WS_VISIBLE | WS_DISABLED;
    const DWORD current = GetWindowLongW(window_, GWL_STYLE);
    SetWindowLongW(window_, GWL_STYLE, (FullStyle() & ~state) | (current & state));
    if (!redraw) return;
    SetWindowPos(window_, nullptr, 0, 0, 0, 0,
                 SWP_FRAMECHANGED | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    InvalidateRect(window_, nullptr, true);
    UpdateWindow(window_);
}

int32_t EControl::ToggleStyleBit(const Value& value, bool& flag, DWORD bit) {
    bool wanted = false;
    if (value.Get(wanted)) return Status::InvalidDataType;
    if (wanted == flag) return 0;
    flag = wanted;
    if (!window_) return 0;
    const DWORD style = GetWindowLongW(window_, GWL_STYLE);
    SetWindowLongW(window_, GWL_STYLE, flag ? style | bit : style & ~bit);
    InvalidateRect(window_, nullptr, true);
    return 0;
}

// ---- Making it anew ----

int32_t EControl::RenewWindow() {
    if (!window_) return 0;
    if (!IsCalledWithinCall()) return ReplaceWindow();
    needsRenewal_ = true;
    WindowOf(GetForm())->RenewControlsLater();
    return 0;
}

int32_t EControl::FinishRenewal() {
    return needsRenewal_ ? ReplaceWindow() : 0;
}

int32_t EControl::SetFixedFlag(const Value& value, bool& flag) {
    bool wanted = false;
    if (value.Get(wanted)) return Status::InvalidDataType;
    if (wanted == flag) return 0;
    flag = wanted;
    const int32_t status = RenewWindow();
    if (status) flag = !wanted;
    return status;
}

// For scripts it is the same control: none of them hears of the focus, nor of what the former
// window still tells. That one stays when there is no memory for another.
int32_t EControl::ReplaceWindow() {
    HWND former = window_;
    const bool hadFocus = HasFocus();
    const int32_t status = GuardedStatus([&] {
        SaveWindowState();
        isReplaced_ = true;
        ReleaseWindow();
        SetWindowLongPtrW(former, GWLP_ID, 0);
        CreateControlWindow();
        if (!window_) return Status::MemoryFailure;
        // Windows gives a list whole lines only when its size changes.
        SetWindowPos(window_, nullptr, 0, 0, place_.right - place_.left, 0,
                     SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
        SetWindowPos(window_, former, place_.left, place_.top, place_.right - place_.left,
                     place_.bottom - place_.top, SWP_NOACTIVATE);
        if (hadFocus) SetFocus(window_);
        RestoreWindowState();
        return 0;
    });
    HWND useless = former;
    if (status && window_ != former) {
        useless = window_;
        ReleaseWindow();
        SetWindowLongPtrW(former, GWLP_ID, number_);
        TakeWindow(former);
        if (hadFocus) SetFocus(former);
    }
    isReplaced_ = false;
    if (useless && useless != window_)
        Guarded([&] {
            FormWnd* form = WindowOf(GetForm());
            form->Discard(useless);
            form->Draw();
        });
    return status;
}

// ---- Its text ----

void EControl::SetWindowText(const std::string& text) const {
    if (window_) SetWindowTextW(window_, TextToWide(text).c_str());
}

std::string EControl::GetWindowText() const {
    if (!window_) return "";
    std::wstring text(GetWindowTextLengthW(window_), 0);
    text.resize(GetWindowTextW(window_, text.data(), static_cast<int>(text.size()) + 1));
    return TextFromWide(text);
}

// ---- Events ----

void EControl::AddVariables(NamedVarArray& variables, const char* formName,
                            const char* controlName) const {
    if (const EForm* form = GetForm()) variables.Add(formName, form);
    variables.Add(controlName, this);
}

bool EControl::FireHandler(const EventHandler& handler) {
    if (!handler.IsSet()) return false;
    NamedVarArray variables;
    AddVariables(variables);
    return FireHandler(handler, variables);
}

bool EControl::FireHandler(const EventHandler& handler, NamedVarArray& variables) {
    if (!handler.IsSet()) return false;
    FireEvent(*this, handler, variables);
    return true;
}

bool EControl::OnRightClick(POINT mouse) {
    if (!OnlyShows()) return FireRightClick() || (GetForm() && GetForm()->FireRightClick());
    ClientToScreen(window_, &mouse);
    FormWnd* form = WindowOf(GetForm());
    return form && form->OnRightClick(mouse);
}

// It got the mouse for its tool tip. True when the click isn't its own.
bool EControl::OnClick(UINT message, POINT mouse) {
    if (TakesClicks()) return false;
    ClientToScreen(window_, &mouse);
    const auto takesIt = [](const EControl& control) {
        return control.OnlyShows() && control.IsEnabled() && control.TakesClicks();
    };
    FormWnd* form = WindowOf(GetForm());
    if (const EControl* clicked = form ? form->FindAt(mouse, takesIt) : nullptr)
        SendMessageW(clicked->GetWindow(), message, MK_LBUTTON, 0);
    return true;
}

// The other window is the one that had the focus, or the one that gets it.
void EControl::FireHandlerWithPeer(const EventHandler& handler, bool hasFocus, HWND other) {
    if (!handler.IsSet()) return;
    NamedVarArray variables;
    if (EForm* form = GetForm()) {
        AddVariables(variables);
        variables.Add(hasFocus ? "EOldControlVar" : "ENewControlVar",
                      form->FindControlByWindow(other));
    }
    FireHandler(handler, variables);
}

// ---- Messages ----

EControl::KeyUse EControl::LettersForControl(wchar_t character, bool ctrl) {
    const bool isLetterOrDigit = character < 0x80 && IsCharAlphaNumericW(character);
    return isLetterOrDigit && !ctrl ? KeyUse::Control : KeyUse::FormFirst;
}

bool EControl::OnCharacter(wchar_t character) {
    const bool ctrl = GetKeyState(VK_CONTROL) < 0;
    const KeyUse use = UseCharacter(character, ctrl);
    if (use == KeyUse::Control) return false;
    FormWnd* form = WindowOf(GetForm());
    const bool isDone = use == KeyUse::Done || (form && form->OnCharacter(character, ctrl));
    // A form that is about to close doesn't need the character any more.
    return isDone || (form && form->IsClosing());
}

// True when the window's own procedure shall not see the message.
bool EControl::OnMessage(UINT message, WPARAM first, LPARAM second) {
    // The control keeps the focus when it only moves inside.
    const auto other = reinterpret_cast<HWND>(first);
    const bool isFocus = message == WM_SETFOCUS || message == WM_KILLFOCUS;
    if (isFocus && (isReplaced_ || (other && (other == window_ || other == innerWindow_))))
        return false;
    switch (message) {
        case WM_KEYDOWN:
            return OnKeyDown(first);
        case WM_CHAR:
            return OnCharacter(static_cast<wchar_t>(first));
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            return OnClick(message, ToPoint(second));
        case WM_RBUTTONDOWN:
            return OnRightClick(ToPoint(second));
        case WM_TIMER:
            return OnTimer(first);
        case WM_SETFOCUS:
            OnFocusChange(true);
            FireHandlerWithPeer(onSetFocus_, true, other);
            break;
        case WM_KILLFOCUS:
            OnFocusChange(false);
            FireHandlerWithPeer(onKillFocus_, false, other);
            break;
    }
    return false;
}

LRESULT CALLBACK EControl::WindowProcedure(HWND window, UINT message, WPARAM first, LPARAM second,
                                           UINT_PTR, DWORD_PTR data) {
    auto& control = *reinterpret_cast<EControl*>(data);
    const WindowMessage handled;
    const ObjectCall call(control);
    switch (message) {
        case WM_NCHITTEST:
            if (FormWnd* form = control.OnlyShows() ? WindowOf(control.GetForm()) : nullptr)
                return form->GetsMouse(control, ToPoint(second)) ? HTCLIENT : HTTRANSPARENT;
            return DefSubclassProc(window, message, first, second);
        case WM_KEYDOWN:
        case WM_CHAR:
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
        case WM_RBUTTONDOWN:
        case WM_TIMER:
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            break;
        case WM_NCDESTROY:
            control.ReleaseWindow();
            [[fallthrough]];
        default:
            return DefSubclassProc(window, message, first, second);
    }
    const FormCall form(control.GetForm());
    const bool isDone = Guarded(false, [&] { return control.OnMessage(message, first, second); });
    return isDone ? 0 : DefSubclassProc(window, message, first, second);
}

}  // namespace corvak
