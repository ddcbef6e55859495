// `ETabCtrl`: a strip of tabs. Tabs count from 1.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "corvak/forms/controls/cancelling_control.h"

namespace corvak {

class ETabCtrl : public ECancellingControl {
  public:
    explicit ETabCtrl(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ETabCtrl"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"SysTabControl32"; }
    DWORD WindowStyle() const override;
    int32_t ContentHeight() const override { return MeasureText("M").cy + 8; }
    void SaveWindowState() override;
    void RestoreWindowState() override;
    bool LiesOnTop() const override { return false; }
    bool OnNotify(NMHDR& notification, LRESULT& answer) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override {
        return LettersForControl(character, ctrl);
    }

  private:
    template <bool ETabCtrl::*flag>
    int32_t SetFlag(const Value& value) {
        return SetFixedFlag(value, this->*flag);
    }
    int32_t Count() const;
    bool Has(int32_t number) const { return number >= 1 && number <= Count(); }
    std::string TextOf(int32_t number) const;
    std::vector<std::string> GetStrings() const;
    void SetStrings(const std::vector<std::string>& strings);
    int32_t GetSelTab() const;
    void SetSelTab(int32_t number);
    void Show(int32_t number, const std::string& text);

    void RemoveAll();
    void AddTab(const std::string& text, int32_t before);
    void DeleteTab(int32_t number);
    int32_t GetTabText(int32_t number, Result& result);
    int32_t SetTabText(int32_t number, const std::optional<std::string>& text, Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    std::vector<std::string> texts_;
    int32_t selected_ = -1;
    bool multiLine_ = false;
    bool buttons_ = false;
    bool flatButtons_ = false;
    bool rightJustify_ = false;  // kept for scripts; there is no such strip
    EventHandler onSelChange_;
    EventHandler onSelChanging_;
};

}  // namespace corvak
