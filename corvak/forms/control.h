// `EControl`: the base of panels and of everything that stands in them.
//
// A kind of control derives from it and says
//  - which properties and methods it has: `GetMembers`, with `EControl::members` as their base;
//  - which window shows it: `WindowClass`, `WindowStyle`, `WindowText`;
//  - what it keeps while there is no window: `SaveWindowState` takes that from the window before
//    the window goes, `RestoreWindowState` puts it into a new one;
//  - what it does with what its window tells: `OnCommand`, `OnNotify`, `OnScroll`.
//
// The window exists while the form is shown. Events run scripts, which may close the form or delete
// the control: after `FireHandler` ask `GetWindow` again. Whoever calls one of the functions above
// keeps the object itself until it has returned.
#pragma once

#include "corvak/forms/window.h"
#include "corvak/iface/events.h"

namespace corvak {

class EForm;
class EPanel;

class EControl : public EWindow {
  public:
    explicit EControl(int32_t typeId) : EWindow(typeId) {}
    ~EControl() override;

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override;
    void MarkChildren() override;
    const char* const* PropertyNameList(int32_t kind) const override;

    HWND GetWindow() const override { return window_; }
    int32_t AvailableWidth() const override;
    int32_t AvailableHeight() const override;
    int32_t ContentWidth() const override { return 50; }
    int32_t ContentHeight() const override;
    void ApplyFont() override;

    // ---- What a kind of control defines ----

    virtual const wchar_t* WindowClass() const = 0;
    // All of it: WS_CHILD, WS_VISIBLE, and WS_TABSTOP for what the keyboard can use.
    virtual DWORD WindowStyle() const = 0;
    virtual DWORD ExtendedWindowStyle() const { return 0; }
    virtual std::string WindowText() const { return ""; }
    // The window is there, its font, visibility and stored state aren't yet.
    virtual void OnWindowMade() {}
    virtual void SaveWindowState() {}
    virtual void RestoreWindowState() {}

    // What the form's window got from this control's. True when the control made use of it.
    virtual bool OnCommand(int32_t /*code*/) { return false; }
    virtual bool OnNotify(NMHDR& /*notification*/, LRESULT& /*answer*/) { return false; }
    virtual void OnScroll(int32_t /*action*/) {}
    virtual void OnFocusChange(bool /*hasFocus*/) {}
    virtual bool OnKeyDown(WPARAM /*key*/) { return false; }
    virtual bool OnTimer(WPARAM /*id*/) { return false; }

    // Labels, frames and pictures show something. What can be used and stands in them, or under
    // them, gets the mouse, and without that the smallest of them that has a use for it.
    virtual bool OnlyShows() const { return false; }
    virtual bool TakesClicks() const { return !OnlyShows(); }
    // Tabs can be used, but lie under all that stands on their pages, pictures and labels, too.
    virtual bool LiesOnTop() const { return !OnlyShows(); }
    bool TakesRightClicks() const { return onRightClick_.IsSet(); }
    bool FireRightClick() { return FireHandler(onRightClick_); }

    // Who gets a character that is typed into the control.
    enum class KeyUse {
        FormFirst,  // the control gets what the form doesn't use
        Control,
        Done,  // the control has dealt with it
    };
    virtual KeyUse UseCharacter(wchar_t /*character*/, bool /*ctrl*/) { return KeyUse::FormFirst; }
    // For lists: letters and digits find an entry.
    static KeyUse LettersForControl(wchar_t character, bool ctrl);

    virtual void LayoutChildren() {}
    virtual void DumpControl(int32_t indent) const;

    // ---- Its place ----

    EForm* GetForm() const;
    EPanel* GetPanel() const { return panel_; }
    HWND GetFormWindow() const;  // null while the form isn't shown
    int32_t Number() const { return number_; }
    bool IsVisible() const { return visible_; }
    // Is it visible, or enabled, and every panel around it?
    bool IsShown() const;
    bool IsEnabled() const;
    void SetVisibleState(bool visible);
    void JoinPanel(EPanel& panel, int32_t number);
    void JoinForm(EForm& form);
    void LeavePanel() { panel_ = nullptr; }

    // ---- Its window ----

    void AttachWindow();
    // Does what `RenewWindow` left for later: when no event runs any more, or for a script that
    // wants to do already what only the new window can.
    int32_t FinishRenewal();
    // The window stays until the form's own goes.
    void ReleaseWindow();
    void PlaceWindow();
    virtual void OnWindowPlaced() {}
    // What it covers in its panel.
    virtual int32_t CoveredSize(Axis axis) const { return Along(axis).size.actual; }
    // The window's height, where it can't do with less than that.
    virtual int32_t LeastWindowHeight() const { return 0; }
    virtual void ApplyVisible();
    virtual void ApplyEnabled();
    // Takes the focus back from a field that is there for a while, as that of a cell is.
    void FinishTyping() const;
    void InheritFont();

    HFONT GetFont() const;
    FontMetrics GetFontMetrics() const;
    SIZE ScaleByFont(int32_t columns, int32_t rows) const;
    SIZE MeasureText(const std::string& text) const;

    static const Members members;

  protected:
    // ---- Events ----

    // False when there is no handler.
    bool FireHandler(const EventHandler& handler);
    // With variables beside the form and the control.
    bool FireHandler(const EventHandler& handler, NamedVarArray& variables);
    void AddVariables(NamedVarArray& variables, const char* formName = "EFORMVAR",
                      const char* controlName = "ECONTROLVAR") const;

    // ---- Styles that change while the window is there ----

    int32_t GetTabStop() const { return tabStop_.value_or(false); }

    // The window gets what `WindowStyle` says now. The whole of it is drawn again with `redraw`.
    void ReapplyStyle(bool redraw = false);
    // For a property that is one bit of the style: 0 or 1, from any number.
    int32_t ToggleStyleBit(const Value& value, bool& flag, DWORD bit);

    // ---- Settings that Windows fixes when a window is made ----

    // Makes the window anew, with all that it has. Windows goes on with a window when its event has
    // run, perhaps with the click that chooses an entry; so this waits for the control's own.
    int32_t RenewWindow();
    // For a property that is a flag: 0 or 1, from any number.
    int32_t SetFixedFlag(const Value& value, bool& flag);

    // For a window inside of the control's that has the focus and gets the keys in its place. Null
    // is fine.
    void ListenTo(HWND innerWindow);

    // To the window's class: the way through those who listen to the window costs more than most
    // messages do themselves, and scripts fill lists with thousands of them.
    LRESULT Send(UINT message, WPARAM first = 0, LPARAM second = 0) const {
        if (!window_) return 0;
        const auto procedure = reinterpret_cast<WNDPROC>(GetClassLongPtrW(window_, GCLP_WNDPROC));
        return CallWindowProcW(procedure, window_, message, first, second);
    }
    // For texts in both directions.
    void SetWindowText(const std::string& text) const;
    std::string GetWindowText() const;

    int32_t numChars_ = 0;
    int32_t numLines_ = 1;

  private:
    static LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM first, LPARAM second,
                                            UINT_PTR, DWORD_PTR control);
    bool OnMessage(UINT message, WPARAM first, LPARAM second);
    bool OnCharacter(wchar_t character);
    bool OnRightClick(POINT mouse);
    bool OnClick(UINT message, POINT mouse);
    void FireHandlerWithPeer(const EventHandler& handler, bool hasFocus, HWND other);
    bool HasFocus() const;
    template <class Change>
    void ChangeUse(bool canBeUsed, Change change);
    void SetPlace(const RECT& place);
    void TakeWindow(HWND window);
    void CreateControlWindow();
    int32_t ReplaceWindow();
    void DestroyControlWindow();
    DWORD FullStyle() const;

    int32_t AttachToParent(const Value& value);
    int32_t SetName(const Value& value);
    int32_t SetEnabled(const Value& value);
    int32_t SetVisible(const Value& value);
    int32_t SetTabStop(const Value& value);
    template <int32_t step>
    EControl* Sibling() const;
    template <LONG RECT::*side>
    int32_t GetClientSize() const;
    void Dump() { DumpControl(0); }

    static const Property properties[];
    static const Method methods[];

    int32_t number_ = -1;  // the window's id
    bool enabled_ = true;
    bool visible_ = true;
    std::optional<bool> tabStop_;  // what the script wants; until then the kind of control decides
    EventHandler onRightClick_;
    EventHandler onSetFocus_;
    EventHandler onKillFocus_;
    EventHandler onMouseOver_;
    EPanel* panel_ = nullptr;  // which tells when it goes
    ObjectLink<EForm> form_;
    mutable GdiObject<HFONT> fontObject_;
    HWND window_ = nullptr;
    HWND innerWindow_ = nullptr;
    RECT place_{};  // the window's in the form's, in dots of the screen
    bool needsRenewal_ = false;
    bool isReplaced_ = false;  // at this moment, and keeps the focus
};

}  // namespace corvak
