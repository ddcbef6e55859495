#include "corvak/forms/form_window.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/guarded.h"
#include "base/screen_scale.h"
#include "corvak/forms/host_window.h"
#include "corvak/forms/menu.h"

namespace corvak {

// ---- Calls that may run scripts ----

FormCall::FormCall(EForm* form) {
    if (!form) return;
    form_.emplace(*form);
    if (!form->Window()) return;
    window_ = form->Window()->shared_from_this();
    ++window_->callsInProgress_;
}

FormCall::~FormCall() {
    if (!window_ || --window_->callsInProgress_ > 0 || !window_->form_) return;
    // A form that a script deleted has no handle any more.
    if (window_->closeRequested_ || !window_->form_->Handle()) window_->CloseNow();
}

// ---- Windows that go ----

static constexpr UINT finishWork = WM_APP;

// Each stays until Windows has destroyed its window.
static std::vector<std::shared_ptr<FormWnd>> openWindows;

WindowMessage::~WindowMessage() {
    latest_ = outer_;
    for (const std::shared_ptr<FormWnd>& form : openWindows)
        if (form->HasWorkLeft() && !form->IsInUse()) PostMessageW(form->window_, finishWork, 0, 0);
}

void FormWnd::Discard(HWND window) {
    if (toolTips_ && window != window_) {
        TTTOOLINFOW tool = ToolOf(window);
        SendMessageW(toolTips_, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
    if (!IsInUse()) {
        DestroyWindow(window);
        return;
    }
    ShowWindow(window, SW_HIDE);
    discarded_.push_back(window);
}

void FormWnd::DestroyDiscarded() {
    for (HWND window : std::exchange(discarded_, {})) DestroyWindow(window);
}

// ---- Showing ----

// What one control has no memory for must not stop the others.
template <class Function>
static void ForEachControl(EForm& form, Function function) {
    if (!form.MainPanel()) return;
    form.MainPanel()->ForEachControl(
        [&](EControl& control) { Guarded([&] { function(control); }); });
}

// The dialog's frame and font. The rest is replaced before anybody sees it.
static const struct {
    DWORD style = 0x90CC00C4;
    DWORD extendedStyle = 0;
    WORD items = 0;
    WORD place[2] = {0, 0};
    WORD size[2] = {300, 200};
    WORD menu = 0;
    WORD windowClass = 0;
    wchar_t title[11] = L"Form Title";
    WORD pointSize = 12;
    wchar_t typeface[14] = L"MS SANS SERIF";
    BYTE rest[22] = {};
} dialogTemplate;
static_assert(sizeof dialogTemplate == 96);

static HHOOK shortcutHook;

static void Forget(const FormWnd* form) {
    std::erase_if(openWindows, [form](const auto& open) { return open.get() == form; });
    if (openWindows.empty() && shortcutHook)
        UnhookWindowsHookEx(std::exchange(shortcutHook, nullptr));
}

FormWnd::~FormWnd() {
    if (popupMenu_) DestroyMenu(popupMenu_);
}

int32_t FormWnd::Show() {
    // While the former window went, a handler showed the form again or deleted it.
    if (!form_ || !form_->Handle()) return 0;
    if (modeless_) {
        if (!CreateFromTemplate()) return Status::InternalError;
        Draw();
        return 0;
    }
    HWND formerFocus = GetFocus();
    if (!CreateFromTemplate()) return Status::InternalError;
    // What the user cancels in a form ends alone, and the form stays. But a handler may show its
    // own form again for ever: without the flag it ends, too.
    THRSTR* run = form_ ? form_->Context().run : nullptr;
    const int32_t former = isFromOwnEvent_ ? 0 : SwapRunStateFlag(run, 1);
    RunModalLoop();
    if (!isFromOwnEvent_) SwapRunStateFlag(run, former);
    if (IsWindow(formerFocus)) SetFocus(formerFocus);
    return 0;
}

bool FormWnd::CreateFromTemplate() {
    static const INITCOMMONCONTROLSEX classes = {
        sizeof classes, ICC_WIN95_CLASSES | ICC_DATE_CLASSES | ICC_STANDARD_CLASSES};
    InitCommonControlsEx(&classes);
    openWindows.push_back(shared_from_this());
    if (!shortcutHook)
        shortcutHook =
            SetWindowsHookExW(WH_GETMESSAGE, LookForShortcuts, nullptr, GetCurrentThreadId());

    const FormCall call(form_);
    CreateDialogIndirectParamW(
        GetModuleHandleW(nullptr), reinterpret_cast<const DLGTEMPLATE*>(&dialogTemplate),
        FindHostMainWindow(), DialogProcedure, reinterpret_cast<LPARAM>(this));
    if (!window_) {
        Forget(this);
        return false;
    }
    if (!form_)
        Retire();  // Windows shows it, whatever happened in the meantime
    else if (form_->GetFrame().state != SW_SHOWNORMAL)
        ShowWindow(window_, form_->GetFrame().state);
    return true;
}

void FormWnd::Draw() {
    if (!Shown()) return;
    // Lists wait for the last of their entries, unless they are shown.
    ForEachControl(*form_, [](EControl& control) { control.ApplyVisible(); });
    RedrawWindow(window_, nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
}

void FormWnd::RunModalLoop() {
    HWND owner = GetWindow(window_, GW_OWNER);
    const bool wasEnabled = owner && !EnableWindow(owner, false);
    // Forms whose handlers wait for this one. Their user would open it again and again, and close
    // those first that have to wait.
    std::vector<HWND> waiting;
    for (const std::shared_ptr<FormWnd>& form : openWindows)
        if (form.get() != this && form->callsInProgress_ && !EnableWindow(form->window_, false))
            waiting.push_back(form->window_);
    while (form_ && !ended_) {
        MSG message;
        const BOOL answer = GetMessageW(&message, nullptr, 0, 0);
        if (answer == 0) PostQuitMessage(static_cast<int>(message.wParam));
        if (answer <= 0) break;
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    const bool wasActive = GetActiveWindow() == window_;
    if (wasEnabled) EnableWindow(owner, true);
    for (HWND form : waiting) EnableWindow(form, true);
    if (wasEnabled && wasActive) SetActiveWindow(owner);
    Retire();
}

void FormWnd::CloseNow() {
    closeRequested_ = false;
    if (modeless_) {
        Retire();
    } else {
        LeaveForm();
        ended_ = true;
        PostMessageW(window_, WM_NULL, 0, 0);  // for a loop that waits
    }
}

void FormWnd::LeaveForm() {
    renewsControls_ = false;
    EForm* form = std::exchange(form_, nullptr);
    if (!form || !form->MainPanel()) return;
    // No script runs meanwhile, and a shortage of memory must not stop this.
    form->MainPanel()->Find([](EControl& control) {
        if (control.GetWindow()) Guarded([&] { control.SaveWindowState(); });
        control.ReleaseWindow();
        return false;
    });
}

void FormWnd::CloseAll() {
    for (const std::shared_ptr<FormWnd>& form : std::vector(openWindows))
        DestroyWindow(form->window_);
}

void FormWnd::Retire() {
    LeaveForm();
    if (window_) Discard(window_);
}

// Whoever destroys the window: the controls save what is in theirs while they are there.
void FormWnd::OnDestroy() {
    SetWindowLongPtrW(window_, DWLP_USER, 0);
    ended_ = true;
    LeaveForm();
    window_ = toolTips_ = nullptr;
    discarded_.clear();
    Forget(this);
}

// ---- Beginning ----

bool FormWnd::Initialise() {
    EForm& form = *form_;
    metrics_ =
        MeasureFont(window_, reinterpret_cast<HFONT>(SendMessageW(window_, WM_GETFONT, 0, 0)))
            .InScript();
    if (HICON icon = LoadFormIcon())
        SendMessageW(window_, WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(icon));
    form.ApplyCaption();
    // Frame and menu come first: what they take must not be missing inside.
    ApplyFrame();
    InstallMenuBar();
    ForEachControl(form, [](EControl& control) { control.AttachWindow(); });
    form.ComputePlacement();
    MoveToPlace();
    form.FitMainPanel();
    form.Layout();
    ForEachControl(form, [](EControl& control) { control.RestoreWindowState(); });
    initialised_ = true;

    const EControl* first =
        form.FirstFocus().empty() ? nullptr : form.FindControlByName(form.FirstFocus());
    if (first && first->GetWindow()) SetFocus(first->GetWindow());
    if (form_) form.FireInitForm();
    return !form_ || !form.FindControlByWindow(GetFocus());
}

void FormWnd::RenewControls() {
    if (std::exchange(renewsControls_, false))
        ForEachControl(*form_, [](EControl& control) { control.FinishRenewal(); });
}

void FormWnd::ApplyFrame() {
    const EForm::Frame& frame = form_->GetFrame();
    DWORD style = GetWindowLongW(window_, GWL_STYLE);
    const auto set = [&](bool wanted, DWORD bit) { style = wanted ? style | bit : style & ~bit; };
    set(frame.canResize, WS_THICKFRAME);
    set(frame.minimizeBox, WS_MINIMIZEBOX);
    set(frame.maximizeBox, WS_MAXIMIZEBOX);
    SetWindowLongW(window_, GWL_STYLE, style);
    SetWindowPos(window_, nullptr, 0, 0, 0, 0,
                 SWP_FRAMECHANGED | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    ShowToolTips(frame.toolTips);
}

SIZE FormWnd::FrameSize() const {
    RECT outer{}, inner{};
    GetWindowRect(window_, &outer);
    GetClientRect(window_, &inner);
    return {ToScript(outer.right - outer.left - inner.right),
            ToScript(outer.bottom - outer.top - inner.bottom)};
}

void FormWnd::MoveToPlace() {
    const RECT place = form_->ActualRectangle();
    MoveWindow(window_, ToScreen(place.left), ToScreen(place.top),
               ToScreen(place.right - place.left), ToScreen(place.bottom - place.top), true);
}

// ---- Tool tips ----

void FormWnd::ShowToolTips(bool show) {
    if (show == (toolTips_ != nullptr)) return;
    if (!show) {
        DestroyWindow(std::exchange(toolTips_, nullptr));
        return;
    }
    toolTips_ = CreateWindowExW(WS_EX_TOPMOST, TOOLTIPS_CLASSW, nullptr,
                                WS_POPUP | TTS_ALWAYSTIP | TTS_NOPREFIX, CW_USEDEFAULT,
                                CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, window_, nullptr,
                                GetModuleHandleW(nullptr), nullptr);
    if (EPanel* panel = form_->MainPanel())
        panel->ForEachControl([&](EControl& control) { AddToolTip(control); });
}

// The tip asks for its text when it is shown.
TTTOOLINFOW FormWnd::ToolOf(HWND window) const {
    TTTOOLINFOW tool{};
    tool.cbSize = TTTOOLINFOW_V2_SIZE;  // what every version of the common controls takes
    tool.uFlags = TTF_IDISHWND | TTF_SUBCLASS;
    tool.hwnd = window_;
    tool.uId = reinterpret_cast<UINT_PTR>(window);
    tool.lpszText = LPSTR_TEXTCALLBACKW;
    return tool;
}

void FormWnd::AddToolTip(const EControl& control) {
    if (!toolTips_ || !control.GetWindow()) return;
    TTTOOLINFOW tool = ToolOf(control.GetWindow());
    SendMessageW(toolTips_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
}

// ---- The mouse ----

bool FormWnd::GetsMouse(const EControl& control, POINT mouse) const {
    if (FindAt(mouse, [](const EControl& other) { return other.LiesOnTop(); })) return false;
    return &control == FindAt(mouse, [this](const EControl& other) {
        const bool hasToolTip = toolTips_ && !other.ToolTipText().empty();
        return other.IsEnabled() && (hasToolTip || other.TakesClicks());
    });
}

// Where nothing can be used.
bool FormWnd::OnRightClick(POINT mouse) {
    EControl* control = FindAt(mouse, [](const EControl& other) {
        return other.OnlyShows() && other.IsEnabled() && other.TakesRightClicks();
    });
    if (!control) return form_ && form_->FireRightClick();
    const ObjectCall call(*control);
    return control->FireRightClick();
}

// ---- Keys ----

bool FormWnd::OnCharacter(wchar_t character, bool ctrl) {
    if (!form_) return false;
    if (ctrl) {
        EMenu* menus = form_->MenuBar();
        if (!menus || character < 1 || character > 26) return false;
        EMenuItem* item = menus->FindShortcut(
            [&](int32_t key, int32_t flags) { return key == character + 64 && flags & FCONTROL; });
        return item && item->FireClick();
    }
    switch (character) {
        case VK_ESCAPE:
            closeRequested_ = true;
            return true;
        case VK_TAB:
            MoveFocus(GetKeyState(VK_SHIFT) < 0);
            return true;
        case VK_RETURN:
            if (!form_->DefaultButton()) return false;
            ClickDefaultButton(BN_CLICKED);
            return true;
    }
    return false;
}

static bool CanHaveFocus(const EControl* control) {
    return !control || (control->IsShown() && control->IsEnabled());
}

void FormWnd::MoveFocus(bool back) {
    HWND next = GetNextDlgTabItem(window_, GetFocus(), back);
    // Of a panel that is being hidden or disabled, some controls are still there.
    for (HWND first = next; next && form_ && !CanHaveFocus(form_->FindControlByWindow(next));) {
        next = GetNextDlgTabItem(window_, next, back);
        if (next == first) return;
    }
    if (!next) return;
    SetFocus(next);
    // As everywhere, what is typed replaces what was in the field.
    if (SendMessageW(next, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL)
        SendMessageW(next, EM_SETSEL, 0, -1);
}

// Enter does there what it did before.
void FormWnd::PassFocusOn() {
    const EControl* button = form_ ? form_->DefaultButton() : nullptr;
    if (button && button->IsEnabled() && button->IsShown())
        SetFocus(button->GetWindow());
    else
        MoveFocus(false);
}

bool FormWnd::ClickDefaultButton(int32_t code) {
    EControl* button = form_->DefaultButton();
    if (!button) return false;
    if (!button->IsEnabled()) return true;  // a hidden one can be pressed
    const ObjectCall call(*button);
    const bool isDone = button->OnCommand(code);
    if (form_) form_->SetLastControl(button);
    return isDone;
}

// Modeless forms live in FrameMaker's own message loop, which knows nothing of their shortcuts. So
// a hook looks at the keys that any loop takes, and sends the menu's command in their place.
LRESULT CALLBACK FormWnd::LookForShortcuts(int code, WPARAM removed, LPARAM data) {
    auto& message = *reinterpret_cast<MSG*>(data);
    const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
    if (code == HC_ACTION && removed == PM_REMOVE && isKey) {
        HWND window = GetAncestor(message.hwnd, GA_ROOT);
        for (const std::shared_ptr<FormWnd>& form : openWindows) {
            if (!form->Shown() || form->window_ != window) continue;
            const int32_t flags = (GetKeyState(VK_SHIFT) < 0 ? FSHIFT : 0) |
                                  (GetKeyState(VK_CONTROL) < 0 ? FCONTROL : 0) |
                                  (GetKeyState(VK_MENU) < 0 ? FALT : 0);
            const EMenuItem* item = form->FindShortcut(static_cast<int32_t>(message.wParam), flags);
            if (!item) break;
            if (item->IsEnabled())
                PostMessageW(window, WM_COMMAND, MAKEWPARAM(item->Command(), 1), 0);
            message.message = WM_NULL;
            break;
        }
    }
    return CallNextHookEx(shortcutHook, code, removed, data);
}

EMenuItem* FormWnd::FindShortcut(int32_t key, int32_t flags) const {
    const auto isIt = [&](int32_t itemKey, int32_t itemFlags) {
        return itemKey == key && (itemFlags & ~FVIRTKEY) == flags;
    };
    for (EMenu* menu : {form_->MenuBar(), form_->PopupMenu()})
        if (EMenuItem* item = menu ? menu->FindShortcut(isIt) : nullptr) return item;
    return nullptr;
}

// ---- Menus ----

void FormWnd::InstallMenuBar() {
    EMenu* bar = form_->MenuBar();
    HMENU former = GetMenu(window_);
    if (!bar && !former) return;
    SetMenu(window_, bar ? bar->BuildMenu(*form_, firstMenuBarCommand) : nullptr);
    if (former) DestroyMenu(former);
}

int32_t FormWnd::ShowPopupMenu(EMenu& menu) {
    if (popupMenu_) DestroyMenu(popupMenu_);
    popupMenu_ = menu.BuildMenu(*form_, firstPopupCommand);
    form_->SetPopupMenu(menu);
    POINT mouse{};
    GetCursorPos(&mouse);
    TrackPopupMenu(popupMenu_, TPM_RIGHTBUTTON, mouse.x, mouse.y, 0, window_, nullptr);
    return 0;
}

// ---- Messages ----

INT_PTR CALLBACK FormWnd::DialogProcedure(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(window, DWLP_USER, second);
        reinterpret_cast<FormWnd*>(second)->window_ = window;
    }
    auto* form = reinterpret_cast<FormWnd*>(GetWindowLongPtrW(window, DWLP_USER));
    if (!form) return false;
    const std::shared_ptr<FormWnd> held = form->shared_from_this();
    if (message == finishWork) {
        // A loop inside of a message, such as that of a modal form, may get this too early. Another
        // one comes when the outer message ends.
        if (form->IsInUse()) return true;
        form->DestroyDiscarded();
    }
    if (message == WM_DESTROY) form->OnDestroy();
    if (!form->form_) return false;
    const WindowMessage handled;
    const FormCall call(form->form_);
    LRESULT answer = 0;
    const bool isDone =
        Guarded(false, [&] { return form->OnMessage(message, first, second, answer); });
    // Two kinds of messages are answered directly.
    if (message == WM_INITDIALOG) return isDone;
    if (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC) return answer;
    if (isDone && answer) SetWindowLongPtrW(window, DWLP_MSGRESULT, answer);
    return isDone;
}

bool FormWnd::OnMessage(UINT message, WPARAM first, LPARAM second, LRESULT& answer) {
    switch (message) {
        case WM_INITDIALOG:
            return Initialise();
        case finishWork:
            RenewControls();
            return true;
        case WM_COMMAND:
            return OnCommand(LOWORD(first), HIWORD(first));
        case WM_NOTIFY:
            return OnNotify(*reinterpret_cast<NMHDR*>(second), answer);
        case WM_CHAR: {
            const auto character = static_cast<wchar_t>(first);
            return OnCharacter(character, GetKeyState(VK_CONTROL) < 0 && character != VK_ESCAPE);
        }
        case WM_CLOSE:
            OnClose();
            return true;
        case WM_SIZE:
            OnSize(first);
            break;
        case WM_MOVE:
            OnMove();
            break;
        case WM_GETMINMAXINFO:
            LimitSize(*reinterpret_cast<MINMAXINFO*>(second));
            break;
        case WM_HSCROLL:
        case WM_VSCROLL:
            OnScroll(reinterpret_cast<HWND>(second), LOWORD(first));
            break;
        case WM_RBUTTONDOWN: {
            POINT mouse = ToPoint(second);
            ClientToScreen(window_, &mouse);
            return OnRightClick(mouse);
        }
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLORSCROLLBAR:
        case WM_CTLCOLORSTATIC:
            answer = reinterpret_cast<LRESULT>(ChooseColours(message, reinterpret_cast<HDC>(first),
                                                             reinterpret_cast<HWND>(second)));
            break;
    }
    return false;
}

bool FormWnd::OnCommand(int32_t id, int32_t code) {
    if (!initialised_) return false;  // controls tell of what the form itself puts into them
    if (id == IDCANCEL) {
        closeRequested_ = true;
        return true;
    }
    if (id == IDOK) {
        if (!ClickDefaultButton(code) && !modeless_) closeRequested_ = true;
        return true;
    }
    if (EControl* control = form_->FindControlByNumber(id)) {
        const ObjectCall call(*control);
        const bool isDone = control->OnCommand(code);
        if (form_) form_->SetLastControl(control);
        return isDone;
    }
    if (id < firstPopupCommand) return false;
    FinishTyping();
    if (!form_) return true;
    for (EMenu* menu : {form_->MenuBar(), form_->PopupMenu()})
        if (EMenuItem* item = menu ? menu->FindCommand(id) : nullptr)
            if (item->FireClick()) return true;
    return false;
}

// A button takes the focus when it is clicked, and a cell or a node then has its new text. The
// handler of a menu's command, or of the form's end, needs it as well.
void FormWnd::FinishTyping() {
    if (const EControl* control = form_->FindControlByWindow(GetFocus())) control->FinishTyping();
}

bool FormWnd::OnNotify(NMHDR& notification, LRESULT& answer) {
    if (notification.code == TTN_GETDISPINFOW) {
        const EControl* control =
            form_->FindControlByWindow(reinterpret_cast<HWND>(notification.idFrom));
        if (!control || control->ToolTipText().empty()) return false;
        toolTipText_ = TextToWide(control->ToolTipText());
        reinterpret_cast<NMTTDISPINFOW&>(notification).lpszText = toolTipText_.data();
        return true;
    }
    EControl* control = initialised_
                            ? form_->FindControlByNumber(static_cast<int32_t>(notification.idFrom))
                            : nullptr;
    if (!control) return false;
    const ObjectCall call(*control);
    const bool isDone = control->OnNotify(notification, answer);
    if (form_) form_->SetLastControl(control);
    return isDone;
}

// The user closes the window. The handler may refuse.
void FormWnd::OnClose() {
    FinishTyping();
    if (!form_) return;
    closeRequested_ = true;
    form_->FireClose();
    if (form_ && closeRequested_) form_->ForgetState();
}

// The handler still finds the former size in the form.
void FormWnd::OnSize(WPARAM kind) {
    if (!initialised_ || !Shown()) return;
    form_->FireSize();
    if (!Shown() || kind == SIZE_MINIMIZED) return;
    RECT place{};
    GetWindowRect(window_, &place);
    form_->Along(Across).size.actual = ToScript(place.right - place.left);
    form_->Along(Down).size.actual = ToScript(place.bottom - place.top);
    form_->FitMainPanel();
    form_->Layout();
}

void FormWnd::OnMove() {
    if (!Shown() || IsIconic(window_)) return;
    RECT place{};
    GetWindowRect(window_, &place);
    form_->Along(Across).place.actual = ToScript(place.left);
    form_->Along(Down).place.actual = ToScript(place.top);
    if (initialised_) form_->FireMove();
}

void FormWnd::LimitSize(MINMAXINFO& limits) const {
    const Extent &across = form_->Along(Across), &down = form_->Along(Down);
    if (across.maximum > 0) limits.ptMaxTrackSize.x = ToScreen(across.maximum);
    if (down.maximum > 0) limits.ptMaxTrackSize.y = ToScreen(down.maximum);
    if (across.minimum > 0) limits.ptMinTrackSize.x = ToScreen(across.minimum);
    if (down.minimum > 0) limits.ptMinTrackSize.y = ToScreen(down.minimum);
}

void FormWnd::OnScroll(HWND scrollBar, int32_t action) {
    EControl* control = form_->FindControlByWindow(scrollBar);
    if (!control) return;
    const ObjectCall call(*control);
    control->OnScroll(action);
    if (HWND window = Shown()) InvalidateRect(window, nullptr, true);
}

// Null leaves everything to Windows.
HBRUSH FormWnd::ChooseColours(UINT message, HDC context, HWND window) const {
    const EControl* control = form_->FindControlByWindow(window);
    if (!control || (control->Foreground().isDefault && control->Background().isDefault))
        return nullptr;
    const LRESULT brush = DefWindowProcW(window_, message, reinterpret_cast<WPARAM>(context),
                                         reinterpret_cast<LPARAM>(window));
    if (!control->Foreground().isDefault) SetTextColor(context, control->Foreground().value);
    if (!control->Background().isDefault) SetBkColor(context, control->Background().value);
    return reinterpret_cast<HBRUSH>(brush);
}

}  // namespace corvak
