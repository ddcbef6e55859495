// `ELABEL`, `ERectCtrl`, `EImageBox` and `EGROUPBOX`: what only shows something.
#pragma once

#include "corvak/forms/control.h"
#include "corvak/forms/picture.h"

namespace corvak {

class ELabel : public EControl {
  public:
    using EControl::EControl;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ELabel"; }
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    void ApplyCaption() override { SetWindowText(Caption()); }
    const wchar_t* WindowClass() const override { return L"STATIC"; }
    DWORD WindowStyle() const override;
    std::string WindowText() const override { return Caption(); }
    bool OnlyShows() const override { return true; }

    static const Members members;

  private:
    std::string GetAlign() const;
    void SetAlign(const std::string& name);
    std::string GetEllipsisStyle() const;
    void SetEllipsisStyle(const std::string& name);
    int32_t SetSunken(const Value& value) { return SetFixedFlag(value, sunken_); }
    int32_t SetNoPrefix(const Value& value) {
        return ToggleStyleBit(value, noPrefix_, SS_NOPREFIX);
    }

    static const Property properties[];

    int32_t align_ = 0;
    int32_t ellipsisStyle_ = 0;
    bool sunken_ = false;
    bool noPrefix_ = false;
};

// What only shows something, but can be clicked.
class ClickableControl : public EControl {
  public:
    using EControl::EControl;

    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"STATIC"; }
    bool OnCommand(int32_t code) override;
    bool OnlyShows() const override { return true; }
    bool TakesClicks() const override { return onClick_.IsSet() || onDoubleClick_.IsSet(); }

  protected:
    template <EventHandler ClickableControl::*handler>
    int32_t SetHandler(const Value& value) {
        const int32_t status = (this->*handler).SetData(value);
        ReapplyStyle();
        return status;
    }
    // Without a handler clicks go through to the form.
    DWORD NotifyStyle() const { return TakesClicks() ? SS_NOTIFY : 0; }

    EventHandler onClick_;
    EventHandler onDoubleClick_;
};

class ERectCtrl : public ClickableControl {
  public:
    using ClickableControl::ClickableControl;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ERectCtrl"; }
    void ApplyCaption() override { SetWindowText(Caption()); }
    DWORD WindowStyle() const override;
    std::string WindowText() const override { return Caption(); }

    static const Members members;

  private:
    std::string GetStyle() const;
    void SetStyle(const std::string& name);

    static const Property properties[];

    int32_t style_ = SS_ETCHEDFRAME;
};

class EImageBox : public ClickableControl {
  public:
    using ClickableControl::ClickableControl;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EImageBox"; }
    void ApplyCaption() override { SetWindowText(Caption()); }
    DWORD WindowStyle() const override;
    void OnWindowMade() override { ShowPicture(); }

    static const Members members;

  private:
    void ShowPicture() const;
    void SetCentered(bool centered);
    template <void (Picture::*set)(const std::string&)>
    void SetPicture(const std::string& name);
    template <const std::string& (Picture::*get)() const>
    std::string GetPicture() const {
        return (picture_.*get)();
    }

    static const Property properties[];

    bool centered_ = false;
    Picture picture_;
};

class EGroupbox : public EControl {
  public:
    using EControl::EControl;

    const char* ClassName() const override { return "EGroupbox"; }
    void ApplyCaption() override;
    const wchar_t* WindowClass() const override {
        return Caption().empty() ? L"STATIC" : L"BUTTON";
    }
    DWORD WindowStyle() const override {
        return WS_CHILD | WS_VISIBLE | (Caption().empty() ? SS_ETCHEDFRAME : BS_GROUPBOX);
    }
    std::string WindowText() const override { return Caption(); }
    bool OnlyShows() const override { return true; }
};

}  // namespace corvak
