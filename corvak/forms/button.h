// `EBUTTON`, `ECHECKBOX` and `ERADIOBUTTON`.
#pragma once

#include "corvak/forms/control.h"
#include "corvak/forms/picture.h"

namespace corvak {

class EButton : public EControl {
  public:
    using EControl::EControl;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EButton"; }
    void MarkChildren() override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    void ApplyCaption() override { SetWindowText(Caption()); }
    const wchar_t* WindowClass() const override { return L"BUTTON"; }
    DWORD WindowStyle() const override;
    std::string WindowText() const override { return Caption(); }
    void OnWindowMade() override { ShowPicture(); }
    void OnWindowPlaced() override {
        if (multiLine_) ReapplyStyle();
    }
    bool OnCommand(int32_t code) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override;

    bool IsDefaultButton() const { return isDefault_; }

    static const Members members;

  protected:
    virtual int32_t BoxWidth() const { return 0; }  // what stands beside the text
    DWORD LineStyle() const;

  private:
    void ShowPicture() const;
    template <void (Picture::*set)(const std::string&)>
    void SetPicture(const std::string& name);
    template <const std::string& (Picture::*get)() const>
    std::string GetPicture() const {
        return (picture_.*get)();
    }
    void SetDefaultButton(const Value& value);
    void SetCloseFormWithValue(int32_t value) { closeFormWithValue_ = value; }
    int32_t GetCloseFormWithValue() const { return closeFormWithValue_.value_or(0); }
    void SetOnClick(const Value& value) { onClick_.SetData(value); }
    void SetMultiLine(bool multiLine);
    template <int32_t EButton::*align>
    std::string GetAlign() const;
    template <int32_t EButton::*align>
    void SetAlign(const std::string& name);

    static const Property properties[];

    int32_t horizontalAlign_ = 0;
    int32_t verticalAlign_ = 0;
    bool isDefault_ = false;
    bool multiLine_ = false;
    std::optional<int32_t> closeFormWithValue_;
    Picture picture_;
    EventHandler onClick_;
};

class ECheckbox : public EButton {
  public:
    using EButton::EButton;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ECheckbox"; }
    DWORD WindowStyle() const override;
    void OnWindowMade() override {}
    void SaveWindowState() override;
    void RestoreWindowState() override;
    void OnFocusChange(bool hasFocus) override;

    bool IsChecked() const { return state_ != 0; }
    virtual int32_t SetCheckValue(int32_t state);

    static const Members members;

  protected:
    int32_t BoxWidth() const override { return 20; }
    // 0, 1, or 2 for a third state.
    void SetCheckState(int32_t state);
    bool textIsLeft_ = false;

  private:
    int32_t GetCheckState();
    std::string GetTextPosition() const { return textIsLeft_ ? "LEFT" : "RIGHT"; }
    void SetTextPosition(const std::string& name);
    void SetTriState(bool triState);

    static const Property properties[];

    int32_t state_ = 0;
    bool triState_ = false;
};

class ERadioButton : public ECheckbox {
  public:
    using ECheckbox::ECheckbox;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ERadioButton"; }
    DWORD WindowStyle() const override;
    void OnWindowMade() override;
    void RestoreWindowState() override;
    bool OnCommand(int32_t code) override;
    bool OnKeyDown(WPARAM key) override;
    int32_t SetCheckValue(int32_t state) override;

    static const Members members;

  private:
    // The other buttons of the panel that have the same group number.
    std::vector<ERadioButton*> Others() const;
    void UpdateGroup();

    static const Property properties[];

    int32_t group_ = 0;
};

}  // namespace corvak
