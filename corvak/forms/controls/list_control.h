// `EListbox` and `EDropdownbox`: lists to choose from.
//
// The two windows take different messages for the same things, so there is one class with a table
// of messages. Scripts count entries from 1, and so does this file; 0 is no entry.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "corvak/forms/control.h"

namespace corvak {

struct ListMessages {
    UINT add, insert, remove, clear, count, text, textLength, find, current, choose, top, scrollTo;
};

class EListControl : public EControl {
  public:
    EListControl(int32_t typeId, const ListMessages& messages);

    void MarkChildren() override;
    int32_t ContentWidth() const override;
    void SaveWindowState() override;
    void RestoreWindowState() override;
    void ApplyVisible() override;
    bool OnCommand(int32_t code) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override {
        return LettersForControl(character, ctrl);
    }

  protected:
    int32_t Count() const;
    std::string TextOf(int32_t number) const;  // empty for a number that there isn't
    std::vector<std::string> GetStrings() const;
    int32_t SetSorted(const Value& value);
    int32_t Current() const;  // 0 in a window without one
    virtual void Choose(int32_t number);
    bool Has(int32_t number) const { return number >= 1 && number <= Count(); }

    // Entries from `number` on are about to move by one.
    virtual void KeepSelection(int32_t number, int32_t distance);
    int32_t Moved(int32_t entry, int32_t number, int32_t distance) const;
    // What is chosen stays so when a shown list becomes a sorted one: the former numbers in order.
    virtual void ReorderSelection(const std::vector<int32_t>& order);
    virtual void ClearSelection() { current_ = -1; }
    virtual void OnEntryShown(const std::wstring& /*text*/) {}
    virtual int32_t Select(int32_t number, bool select);

    LRESULT Ask(UINT ListMessages::*message, WPARAM first = 0, LPARAM second = 0) const {
        return Send(messages_.*message, first, second);
    }

    static const Members members;

    int32_t current_ = -1;  // while there is no window; what was asked for, even if it isn't there
    bool sorted_ = false;
    // Chosen before there was such an entry. A sorted list finds its entries' places later, and the
    // number stays.
    bool isPlaceOnly_ = false;

  private:
    void SetStrings(const std::vector<std::string>& strings);
    std::vector<int32_t> SortStrings();
    void ShowStrings();
    int32_t GetTop() const;
    void SetTop(int32_t number);

    void Clear(Result& result);
    void AddString(const std::optional<std::string>& text, int32_t before);
    void DeleteString(int32_t number);
    int32_t GetString(int32_t number, Result& result);
    int32_t FindString(const std::string& text, Result& result);
    int32_t SelectString(int32_t number, const std::optional<int32_t>& select);

    static const Property properties[];
    static const Method methods[];

    const ListMessages& messages_;
    std::vector<std::string> strings_;
    int32_t top_ = -1;
    EventHandler onSelChange_;
    EventHandler onDblClick_;
};

class EListbox : public EListControl {
  public:
    explicit EListbox(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EListbox"; }
    const wchar_t* WindowClass() const override { return L"LISTBOX"; }
    DWORD WindowStyle() const override;
    int32_t ContentHeight() const override;
    void SaveWindowState() override;
    void RestoreWindowState() override;

  protected:
    void KeepSelection(int32_t number, int32_t distance) override;
    void ReorderSelection(const std::vector<int32_t>& order) override;
    void ClearSelection() override;
    void OnEntryShown(const std::wstring& text) override;
    int32_t Select(int32_t number, bool select) override;

  private:
    template <bool EListbox::*flag>
    int32_t SetFlag(const Value& value);
    bool HasMany() const { return multiSelect_ || extendedSelect_; }
    std::vector<int32_t> Selected() const;
    void SelectOnly(const std::vector<int32_t>& numbers);
    int32_t GetSelStrings(Result& result) const;
    int32_t GetSelCount() const;
    int32_t GetSelIndex(Result& result) const;
    int32_t SetSelIndex(const Value& value);

    static const Property properties[];
    static const Members members;

    bool multiSelect_ = false;
    bool extendedSelect_ = false;
    bool noSelect_ = false;
    bool horizontalScroll_ = false;
    bool verticalScroll_ = false;
    std::vector<int32_t> selected_;  // as `current_`, where many can be
};

class EDropdownbox : public EListControl {
  public:
    explicit EDropdownbox(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EDropdownbox"; }
    const wchar_t* WindowClass() const override { return L"COMBOBOX"; }
    DWORD WindowStyle() const override;
    int32_t ContentHeight() const override;
    void ComputeSize(Axis axis) override;
    int32_t CoveredSize(Axis axis) const override;
    int32_t LeastWindowHeight() const override { return 5 * (MeasureText("M").cy + 4); }
    void OnWindowMade() override;
    void SaveWindowState() override;
    void RestoreWindowState() override;
    bool OnCommand(int32_t code) override;
    bool OnTimer(WPARAM id) override;
    bool OnKeyDown(WPARAM key) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override;

  private:
    int32_t SetEditBox(const Value& value);
    std::string GetText() const;
    void SetText(const std::string& text);
    int32_t GetSelIndex() const { return Current(); }
    void Choose(int32_t number) override;

    static const Property properties[];
    static const Members members;

    bool editBox_ = false;
    bool keyIsForList_ = false;        // it closes the open list
    bool isChoosing_ = false;          // the field doesn't show it yet
    std::optional<std::string> text_;  // until it is set, that of the choice
    bool isTextOfScript_ = false;      // the choice 0 leaves it
    DWORD textSelection_ = 0;          // the end in the upper half
};

}  // namespace corvak
