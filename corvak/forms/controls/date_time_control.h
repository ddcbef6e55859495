// `EDateTimeCtrl`: a field for a date or a time.
#pragma once

#include <optional>
#include <string>

#include "corvak/forms/control.h"

namespace corvak {

class EDateTimeCtrl : public EControl {
  public:
    explicit EDateTimeCtrl(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EDateTimeCtrl"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"SysDateTimePick32"; }
    DWORD WindowStyle() const override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override { return MeasureText("M").cy + 4; }
    void SaveWindowState() override;
    void RestoreWindowState() override;
    bool OnNotify(NMHDR& notification, LRESULT& answer) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override {
        return LettersForControl(character, ctrl);
    }

  private:
    std::string GetFormat() const;
    void SetFormat(const std::string& name);
    int32_t SetUpDown(const Value& value);
    int32_t GetDateTime(Result& result);
    int32_t SetDateTime(const Value& value);
    int32_t SetRange(const Value& start, const Value& end);
    void ShowRange();
    void ShowTime();

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    SYSTEMTIME time_{};
    std::optional<SYSTEMTIME> first_, last_;
    int32_t format_ = 0;
    bool upDown_ = false;
    EventHandler onDropDown_;
    EventHandler onCloseUp_;
    EventHandler onDateTimeChange_;
};

}  // namespace corvak
