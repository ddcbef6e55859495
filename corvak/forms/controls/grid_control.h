// `EGridCtrl`: a table of cells.
//
// The cells live in the window (grid_window.h). The object keeps the settings, and passes them to
// each new window. Scripts count rows and columns from 1.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "corvak/forms/controls/cancelling_control.h"
#include "corvak/forms/controls/grid_window.h"

namespace corvak {

class EGridCtrl : public ECancellingControl {
  public:
    explicit EGridCtrl(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EGridCtrl"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return GridWindow::ClassName(); }
    DWORD WindowStyle() const override;
    int32_t ContentHeight() const override;
    void SaveWindowState() override;
    void RestoreWindowState() override;
    bool OnNotify(NMHDR& notification, LRESULT& answer) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override {
        // The key itself has gone to the next cell, or to the form's next control.
        if (character == L'\t' && !ctrl && settings_.tabKey) return KeyUse::Done;
        return LettersForControl(character, ctrl);
    }

  private:
    // Null without a window.
    std::shared_ptr<GridWindow> Grid() const { return GridWindow::Of(GetWindow()); }

    // ---- Settings ----

    void ApplySettings();
    template <int32_t GridSettings::*setting>
    int32_t GetSetting() const {
        return settings_.*setting;
    }
    template <int32_t GridSettings::*setting>
    void SetSetting(int32_t value) {
        settings_.*setting = value;
        ApplySettings();
    }
    template <int32_t GridSettings::*setting>
    static constexpr Property SettingRow(const char* name) {
        return {name, Reads<&EGridCtrl::GetSetting<setting>>,
                Writes<&EGridCtrl::SetSetting<setting>>};
    }
    int32_t GetSingleRowSelection() const {
        return settings_.listMode ? settings_.singleRowSelection : 0;
    }
    std::string GetSizing() const;
    int32_t SetSizing(const std::string& name);
    std::string GetLines() const;
    int32_t SetLines(const std::string& name);

    // Of the rows, or of the columns.
    struct Counts {
        int32_t all = 0;
        int32_t fixed = 0;
        int32_t size = 0;  // the default one; 0 for none of a script's
    };
    using Axis = GridAxis GridCells::*;
    static constexpr Axis rows = &GridCells::rows, columns = &GridCells::columns;

    Counts& StoredCounts(Axis axis) { return axis == rows ? rowCounts_ : columnCounts_; }
    Counts GetCounts(Axis axis) const;
    void ShowCounts(Axis axis);
    template <Axis axis, int32_t Counts::*count>
    int32_t GetCount() const {
        return GetCounts(axis).*count;
    }
    template <Axis axis, int32_t Counts::*count>
    int32_t SetCount(int32_t value);
    template <Axis axis>
    int32_t GetDefaultSize() const;
    template <Axis axis>
    void SetDefaultSize(int32_t size);
    template <int32_t GridPlace::*part>
    int32_t GetFocus() const;
    template <int32_t GridPlace::*part>
    void SetFocus(int32_t number);
    int32_t GetSelectedCount() const;

    // ---- Methods: a function gets the grid, and what it returns is the result ----

    template <auto function, class... Extra>
    int32_t CallOnGrid(Extra... extra, Result& result);
    template <auto function, class... Extra>
    int32_t CallOnCell(int32_t row, int32_t column, Extra... extra, Result& result);
    template <Axis axis, auto function, class... Extra>
    int32_t CallOnLine(int32_t number, Extra... extra, Result& result);

    // The member functions above, for the arguments that the function takes.
    template <class... Parameters>
    using MemberFunction = int32_t (EGridCtrl::*)(Parameters...);
    template <auto function, class Answer, class... Extra>
    static constexpr auto ForGrid(Answer (*)(GridWindow&, Extra...)) {
        return MemberFunction<Extra..., Result&>(&EGridCtrl::CallOnGrid<function, Extra...>);
    }
    template <auto function, class Answer, class... Extra>
    static constexpr auto ForCell(Answer (*)(GridWindow&, GridPlace, Extra...)) {
        return MemberFunction<int32_t, int32_t, Extra..., Result&>(
            &EGridCtrl::CallOnCell<function, Extra...>);
    }
    template <Axis axis, auto function, class Answer, class... Extra>
    static constexpr auto ForLine(Answer (*)(GridWindow&, int32_t, Extra...)) {
        return MemberFunction<int32_t, Extra..., Result&>(
            &EGridCtrl::CallOnLine<axis, function, Extra...>);
    }
    template <auto function>
    static constexpr auto onGrid = ForGrid<function>(function);
    template <auto function>
    static constexpr auto onCell = ForCell<function>(function);
    template <auto function>
    static constexpr auto onRow = ForLine<rows, function>(function);
    template <auto function>
    static constexpr auto onColumn = ForLine<columns, function>(function);

    template <Axis axis, int32_t GridSpan::*end>
    int32_t AnswerSelectionEnd(Result& result);

    template <Axis axis>
    int32_t Insert(int32_t position, const std::string& text, Result& result);
    int32_t SetCurrentCell(const std::optional<int32_t>& row, const std::optional<int32_t>& column);
    int32_t SetSelection(int32_t firstRow, int32_t firstColumn, int32_t lastRow, int32_t lastColumn,
                         Result& result);
    int32_t SetCellText(int32_t row, int32_t column, const std::optional<std::string>& text,
                        Arguments arguments, Result& result);
    int32_t SetCellFormat(int32_t row, int32_t column, Arguments arguments, Result& result);
    int32_t SetCellFontInfo(Arguments arguments, Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    GridSettings settings_;
    Counts rowCounts_, columnCounts_;
    EventHandler onSelChange_;
    EventHandler onSelChanging_;
    EventHandler onBeginEdit_;
    EventHandler onEndEdit_;
};

}  // namespace corvak
