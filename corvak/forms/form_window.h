// `FormWnd`: the window that shows a form, from one showing to its end.
//
// It is a plain dialog made from a template in memory; the controls put their windows into it. The
// form does its own keyboard navigation.
//
// Scripts run while the window handles a message, and may close, show again or delete the form. So
// every message that may run one is handled inside of a `FormCall`, which keeps the form and its
// window; what was asked for meanwhile happens when the outermost call ends.
//
// Windows itself goes on with a window when the message has been handled, for instance while it
// moves the focus; and then it may come to another form's window, whose handlers run scripts, too.
// So a window that has to go is hidden at once, and destroyed by a posted message (`Discard`) when
// all messages have ended that began after it was made, whichever form they went to. What began
// earlier doesn't know it. A `WindowMessage` tells that there is one. The same message makes those
// controls' windows anew that had to wait for an event.
#pragma once

#include "base/windows_api.h"

#include <commctrl.h>

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "corvak/forms/form.h"

namespace corvak {

class EMenuItem;

// A message to a form's window or to one in it, from its arrival until Windows has it back.
class WindowMessage {
  public:
    WindowMessage() : outer_(std::exchange(latest_, NextNumber())) {}
    WindowMessage(const WindowMessage&) = delete;
    WindowMessage& operator=(const WindowMessage&) = delete;
    ~WindowMessage();

    // Messages and forms' windows are numbered together, as they come.
    static uint64_t NextNumber() { return ++lastNumber_; }
    // The one in progress that came last; 0 without one.
    static uint64_t Latest() { return latest_; }

  private:
    static inline uint64_t lastNumber_ = 0;
    static inline uint64_t latest_ = 0;
    const uint64_t outer_;
};

// The mouse's place, as messages tell it.
inline POINT ToPoint(LPARAM place) {
    return {static_cast<int16_t>(LOWORD(place)), static_cast<int16_t>(HIWORD(place))};
}

class FormWnd : public std::enable_shared_from_this<FormWnd> {
  public:
    FormWnd(EForm& form, bool modeless, bool isFromOwnEvent)
        : form_(&form),
          modeless_(modeless),
          isFromOwnEvent_(isFromOwnEvent),
          made_(WindowMessage::NextNumber()) {}
    FormWnd(const FormWnd&) = delete;
    FormWnd& operator=(const FormWnd&) = delete;
    ~FormWnd();

    // For a modal form this returns when it has closed.
    int32_t Show();
    // The form is done with this window. The controls keep what their windows held.
    void Retire();
    // Before the library goes, and with it what its windows call.
    static void CloseAll();

    // The form's own window, or one in it that nobody listens to any more.
    void Discard(HWND window);
    // When the events have ended that run now.
    void RenewControlsLater() { renewsControls_ = true; }

    HWND Shown() const { return form_ && !ended_ ? window_ : nullptr; }
    bool IsInitialised() const { return initialised_; }
    bool IsClosing() const { return closeRequested_; }
    void RequestClose(bool close) { closeRequested_ = close; }

    // A character typed into the form or into one of its controls. False when the form has no use
    // for it.
    bool OnCharacter(wchar_t character, bool ctrl);
    void MoveFocus(bool back);
    void PassFocusOn();  // from a control that can't be used any more
    const FontMetrics& Metrics() const { return metrics_; }
    // At once, for a script that works and leaves the messages waiting that would do it.
    void Draw();
    SIZE FrameSize() const;  // the window's size around its inside
    void ApplyFrame();
    void MoveToPlace();
    void AddToolTip(const EControl& control);
    // The smallest control at the place on the screen that fits: it stands in the others.
    template <class Condition>
    EControl* FindAt(POINT mouse, Condition condition) const;
    bool GetsMouse(const EControl& control, POINT mouse) const;  // of those that only show
    bool OnRightClick(POINT mouse);
    void InstallMenuBar();
    int32_t ShowPopupMenu(EMenu& menu);

  private:
    friend class FormCall;
    friend class WindowMessage;
    static INT_PTR CALLBACK DialogProcedure(HWND window, UINT message, WPARAM first, LPARAM second);
    static LRESULT CALLBACK LookForShortcuts(int code, WPARAM removed, LPARAM message);

    bool IsInUse() const { return WindowMessage::Latest() > made_; }
    bool CreateFromTemplate();
    void RunModalLoop();
    void CloseNow();
    void LeaveForm();
    bool HasWorkLeft() const { return renewsControls_ || !discarded_.empty(); }
    void RenewControls();
    void DestroyDiscarded();
    void OnDestroy();
    bool Initialise();  // false when the form has given the focus to one of its controls
    void ShowToolTips(bool show);
    TTTOOLINFOW ToolOf(HWND window) const;
    // True when the message is dealt with; `answer` is for those that have one.
    bool OnMessage(UINT message, WPARAM first, LPARAM second, LRESULT& answer);
    bool OnCommand(int32_t id, int32_t code);
    bool OnNotify(NMHDR& notification, LRESULT& answer);
    void FinishTyping();
    void OnClose();
    void OnSize(WPARAM kind);
    void OnMove();
    void OnScroll(HWND scrollBar, int32_t action);
    void LimitSize(MINMAXINFO& limits) const;
    HBRUSH ChooseColours(UINT message, HDC context, HWND control) const;
    bool ClickDefaultButton(int32_t code);
    EMenuItem* FindShortcut(int32_t key, int32_t flags) const;

    EForm* form_;  // null when the form is done with this window
    const bool modeless_;
    const bool isFromOwnEvent_;
    const uint64_t made_;
    HWND window_ = nullptr;
    HWND toolTips_ = nullptr;
    std::wstring toolTipText_;
    FontMetrics metrics_;
    int32_t callsInProgress_ = 0;
    std::vector<HWND> discarded_;
    bool renewsControls_ = false;
    bool initialised_ = false;
    bool closeRequested_ = false;
    bool ended_ = false;  // the modal loop has to return
    HMENU popupMenu_ = nullptr;
};

template <class Condition>
EControl* FormWnd::FindAt(POINT mouse, Condition condition) const {
    EControl* found = nullptr;
    int64_t smallest = INT64_MAX;
    const auto look = [&](EControl& control) {
        RECT area{};
        GetWindowRect(control.GetWindow(), &area);
        const int64_t size = int64_t{area.right - area.left} * (area.bottom - area.top);
        if (size < smallest && PtInRect(&area, mouse) && IsWindowVisible(control.GetWindow()) &&
            condition(control)) {
            found = &control;
            smallest = size;
        }
        return false;
    };
    if (form_ && form_->MainPanel()) form_->MainPanel()->Find(look);
    return found;
}

// Keeps a form and its window while a message is handled or a script changes them. Null is fine.
class FormCall {
  public:
    explicit FormCall(EForm* form);
    FormCall(const FormCall&) = delete;
    FormCall& operator=(const FormCall&) = delete;
    ~FormCall();

  private:
    std::shared_ptr<FormWnd> window_;
    std::optional<ObjectCall> form_;  // goes first, and may take the form along
};

}  // namespace corvak
