// `EForm`: a dialog that a script builds out of controls, and shows.
//
// The object keeps what scripts set. Its window (form_window.h) exists from one showing to its end;
// `GetWindow` answers null without it. A form's controls stand in its main panel.
#pragma once

#include <memory>
#include <optional>

#include "corvak/forms/panel.h"

namespace corvak {

class EMenu;
class FormWnd;

class EForm : public EWindow {
  public:
    explicit EForm(int32_t typeId = ExtTypeId::Form);
    ~EForm() override;

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override { return "EForm{" + Caption() + "}"; }
    void MarkChildren() override;
    int32_t GetByIndex(const Value& index, Result& result) override;

    const char* ClassName() const override { return "EForm"; }
    HWND GetWindow() const override;
    int32_t AvailableWidth() const override;
    int32_t AvailableHeight() const override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    void ApplyFont() override;
    void ApplyCaption() override;

    EPanel* MainPanel() const { return mainPanel_.Get(); }
    int32_t NextControlNumber() { return firstControlNumber + ++controlCount_; }
    EControl* FindControlByName(std::string_view name) const;
    EControl* FindControlByNumber(int32_t number) const;
    // Also for a window inside of a control's.
    EControl* FindControlByWindow(HWND window) const;
    EControl* DefaultButton() const;

    // ---- Showing it ----

    int32_t Show(bool modeless);
    FormWnd* Window() const { return window_.get(); }
    // Its place and size on the screen, from the rules and from what is in it.
    void ComputePlacement();
    void FitMainPanel();
    void Layout();
    // Now, or when nothing of the form is running any more.
    void RequestClose();
    FontMetrics GetFontMetrics() const;

    struct Frame {
        bool minimizeBox = false;
        bool maximizeBox = false;
        bool canResize = false;
        bool toolTips = false;
        int32_t state = SW_SHOWNORMAL;  // or SW_MAXIMIZE, SW_MINIMIZE
    };
    const Frame& GetFrame() const { return frame_; }
    void ForgetState() { frame_.state = SW_SHOWNORMAL; }
    const std::string& FirstFocus() const { return firstFocus_; }
    void SetClickedValue(int32_t value) { clickedValue_ = value; }
    void SetLastControl(EControl* control) { lastControl_ = control; }
    EMenu* MenuBar() const;
    EMenu* PopupMenu() const;
    void SetPopupMenu(EMenu& menu);

    // ---- Events: false when there is no handler ----

    bool FireInitForm() { return FireHandler(onInitForm_); }
    bool FireClose() { return FireHandler(onClose_); }
    bool FireRightClick() { return FireHandler(onRightClick_); }
    bool FireSize() { return FireHandler(onSize_); }
    bool FireMove() { return FireHandler(onMove_); }

    static const Members members;

  private:
    bool FireHandler(const EventHandler& handler);

    template <EventHandler EForm::*handler>
    void SetHandler(const Value& value) {
        (this->*handler).SetData(value);
    }
    template <bool Frame::*setting>
    int32_t GetSetting() const {
        return frame_.*setting;
    }
    template <bool Frame::*setting>
    int32_t SetSetting(const Value& value);
    std::string GetWindowState() const;
    void SetWindowState(const std::string& name);
    std::string GetCurrentFocus() const;
    void SetCurrentFocus(const std::string& name);
    std::string GetLastControl() const;
    int32_t IsOnScreen() const { return GetWindow() != nullptr; }
    void SetMenuBar(const Value& value);
    EControl* FirstControl() const;
    EControl* LastControl() const;
    int32_t GetReturnValue() const { return clickedValue_.value_or(returnValue_); }
    void SetReturnValue(int32_t value);
    int32_t GetCloseForm() const;
    int32_t SetCloseForm(const Value& value);
    template <Axis axis>
    int32_t GetClientSize() const;
    template <Axis axis>
    int32_t GetFrameSize() const;
    void StayOnScreen(Axis axis, int32_t formerSize);
    template <bool modeless>
    int32_t ShowForm(Result& result);
    int32_t FindControl(const std::string& name, Result& result);
    int32_t RecalcLayout(int32_t resizeForm, Result& result);
    int32_t BringToTop(Result& result);
    void DumpFormControls();

    static const Property properties[];
    static const Method methods[];
    static constexpr int32_t firstControlNumber = 100;

    Frame frame_;
    std::string firstFocus_;
    EventHandler onInitForm_;
    EventHandler onClose_;
    EventHandler onRightClick_;
    EventHandler onSize_;
    EventHandler onMove_;
    ObjectLink<EControl> lastControl_;
    ObjectLink<EMenu> menuBar_;
    ObjectLink<EMenu> popupMenu_;
    ObjectLink<EPanel> mainPanel_;
    int32_t returnValue_ = 0;
    // That of the button that closed it, until the form stays open after all or is shown again: who
    // then leaves it without a button must not seem to have pressed one.
    std::optional<int32_t> clickedValue_;
    int32_t controlCount_ = 0;
    std::shared_ptr<FormWnd> window_;
};

}  // namespace corvak
