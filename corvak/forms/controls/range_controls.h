// `EScrollbar` and `EProgressbar`: a position between a minimum and a maximum.
#pragma once

#include <string>

#include "corvak/forms/control.h"

namespace corvak {

class ERangeControl : public EControl {
  public:
    using EControl::EControl;
    void SaveWindowState() override { position_ = ShownPosition(); }
    void RestoreWindowState() override;

  protected:
    virtual int32_t ShownPosition() const = 0;
    virtual void ShowPosition(int32_t position) = 0;
    virtual void ShowRange(int32_t minimum, int32_t maximum) = 0;

    int32_t Maximum() const { return maximum_; }
    // Never above the maximum.
    int32_t Minimum() const { return minimum_ < maximum_ ? minimum_ : maximum_; }
    int32_t Limit(int64_t position) const;

    static const Members members;

  private:
    int32_t GetPosition() const { return GetWindow() ? ShownPosition() : position_; }
    void SetPosition(int32_t position);
    template <int32_t ERangeControl::*end>
    void SetEnd(int32_t value) {
        this->*end = value;
        if (GetWindow()) ShowRange(Minimum(), Maximum());
    }

    static const Property properties[];

    int32_t position_ = -1;
    int32_t minimum_ = 0;
    int32_t maximum_ = 100;
};

class EScrollbar : public ERangeControl {
  public:
    explicit EScrollbar(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EScrollbar"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"SCROLLBAR"; }
    DWORD WindowStyle() const override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    void OnScroll(int32_t action) override;

  protected:
    int32_t ShownPosition() const override;
    void ShowPosition(int32_t position) override;
    void ShowRange(int32_t minimum, int32_t maximum) override;

  private:
    std::string GetOrientation() const { return horizontal_ ? "H" : "V"; }
    int32_t SetOrientation(const Value& value);
    int64_t PlaceAfter(int32_t action) const;

    static const Property properties[];
    static const Members members;

    bool horizontal_ = true;
    int32_t pageStep_ = 10;
    int32_t lineStep_ = 1;
    int32_t pending_ = -1;  // the action that ends with the next message
    int32_t dragged_ = 0;   // where the thumb was let go
    EventHandler onChange_;
};

class EProgressbar : public ERangeControl {
  public:
    using ERangeControl::ERangeControl;
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EProgressbar"; }
    const wchar_t* WindowClass() const override { return L"msctls_progress32"; }
    DWORD WindowStyle() const override { return WS_CHILD | WS_VISIBLE | WS_BORDER; }

  protected:
    int32_t ShownPosition() const override;
    void ShowPosition(int32_t position) override;
    void ShowRange(int32_t minimum, int32_t maximum) override;

  private:
    static const Members members;
};

}  // namespace corvak
