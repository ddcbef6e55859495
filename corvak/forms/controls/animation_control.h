// `EAnimateCtrl`: plays a small film from an AVI file.
#pragma once

#include <optional>
#include <string>

#include "corvak/forms/control.h"

namespace corvak {

class EAnimateCtrl : public EControl {
  public:
    using EControl::EControl;
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EAnimateCtrl"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"SysAnimate32"; }
    DWORD WindowStyle() const override;
    bool OnCommand(int32_t code) override;
    bool OnlyShows() const override { return true; }

  private:
    template <bool EAnimateCtrl::*flag>
    void SetFlag(bool value) {
        if (this->*flag == value) return;
        this->*flag = value;
        ReapplyStyle(true);
    }
    int32_t Open(const std::string& fileName, Result& result);
    int32_t Play(int32_t from, const std::optional<int32_t>& to,
                 const std::optional<int32_t>& times, Result& result);
    int32_t Seek(int32_t to, Result& result);
    int32_t Stop(Result& result);
    int32_t Close(Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    bool centered_ = false;
    bool transparent_ = false;
    bool autoPlay_ = false;
    EventHandler onStartPlay_;
    EventHandler onStopPlay_;
};

}  // namespace corvak
