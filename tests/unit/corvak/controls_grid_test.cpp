#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

#include <algorithm>
#include <random>

#include "corvak/forms/controls/grid_cells.h"

using corvak::GridCells;
using corvak::GridRange;

namespace {
// A small grid that everybody believes.
struct PlainGrid {
    struct Cell {
        std::wstring text;
        bool selected = false;
    };
    std::vector<std::vector<Cell>> rows;
    int32_t columns = 0;
};

struct ControlsGridTest : ShownFormTest {
    Thing At(const char* method, int32_t row, int32_t column, NamedThings more = {}) const {
        more.insert(more.begin(), {{"FuncArg1", row}, {"FuncArg2", column}});
        return grid.Call(method, more);
    }
    // Into the middle of the cell, once everything is drawn and in place.
    void Click(int32_t row, int32_t column, WPARAM keys = 0) const {
        const HWND view = WindowOf(grid);
        UpdateWindow(view);
        const auto middle = [&](const char* method, int32_t number) {
            int32_t place = 0;
            for (int32_t each = 1; each <= number; ++each) {
                const int32_t size = grid.Call(method, {{"FuncArg1", each}}).As<int32_t>();
                place += each == number ? size / 2 : size;
            }
            return ToScreen(place);
        };
        const LPARAM point = MAKELPARAM(middle("GetColWidth", column), middle("GetRowHeight", row));
        SendMessageW(view, WM_LBUTTONDOWN, MK_LBUTTON | keys, point);
        SendMessageW(view, WM_LBUTTONUP, keys, point);
    }
    void Press(WPARAM key) const { SendMessageW(WindowOf(grid), WM_KEYDOWN, key, 0); }
    // The edit window of the cell that is being edited.
    HWND Editor() const { return FindWindowExW(WindowOf(grid), nullptr, L"EDIT", nullptr); }
    Numbers Selection() const {
        Numbers ends;
        for (const char* end : {"GetSelStartRow", "GetSelStartCol", "GetSelEndRow", "GetSelEndCol"})
            ends.push_back(grid.Call(end).As<int32_t>());
        return ends;
    }
    void Fill(int32_t rows, int32_t columns) const {
        grid.Set("RowCount", rows);
        grid.Set("ColCount", columns);
        grid.Set("FixedRowCount", 1);
        for (int32_t row = 1; row <= rows; ++row)
            for (int32_t column = 1; column <= columns; ++column)
                At("SetCellText", row, column,
                   {{"FuncArg3", std::to_string(row) + std::to_string(column)}});
    }

    Object grid = Control("EGridCtrl", {{"Width", 400}, {"Height", 300}});
};
}  // namespace

TEST(GridCellsTest, AgreeWithAPlainGrid) {
    std::mt19937 random(7);
    const auto below = [&](int32_t limit) { return static_cast<int32_t>(random() % limit); };
    for (int32_t round = 0; round < 60; ++round) {
        GridCells cells;
        PlainGrid plain;
        for (int32_t step = 0; step < 40; ++step) {
            const int32_t rows = cells.rows.Count(), columns = cells.columns.Count();
            const int32_t row = below(rows + 1), column = below(columns + 1);
            switch (below(9)) {
                case 0:
                case 1:
                    cells.InsertRow(row);
                    plain.rows.emplace(plain.rows.begin() + row, columns);
                    break;
                case 2:
                case 3:
                    cells.InsertColumn(column);
                    for (auto& each : plain.rows) each.emplace(each.begin() + column);
                    break;
                case 4:
                    if (row == rows) break;
                    cells.DeleteRow(row);
                    plain.rows.erase(plain.rows.begin() + row);
                    break;
                case 5:
                    if (column == columns) break;
                    cells.DeleteColumn(column);
                    for (auto& each : plain.rows) each.erase(each.begin() + column);
                    break;
                case 6: {
                    const GridRange range{{row, row + below(3)}, {column, column + below(3)}};
                    const bool select = below(4);
                    if (below(2)) {
                        cells.DeselectAll();
                        for (auto& each : plain.rows)
                            for (auto& cell : each) cell.selected = false;
                    }
                    cells.Select(range, select);
                    for (int32_t r = 0; r < rows; ++r)
                        for (int32_t c = 0; c < columns; ++c)
                            if (range.rows.Has(r) && range.columns.Has(c))
                                plain.rows[r][c].selected = select;
                    break;
                }
                case 7:
                    if (row == rows || column == columns) break;
                    plain.rows[row][column].text = cells.At({row, column}).text =
                        std::to_wstring(below(5));
                    break;
                case 8:
                    if (column == columns) break;
                    cells.Sort(column, true);
                    std::stable_sort(plain.rows.begin(), plain.rows.end(),
                                     [&](const auto& a, const auto& b) {
                                         return a[column].text < b[column].text;
                                     });
                    break;
            }
            int32_t selected = 0;
            GridRange selection;
            ASSERT_EQ(cells.rows.Count(), static_cast<int32_t>(plain.rows.size()));
            for (int32_t r = 0; r < cells.rows.Count(); ++r) {
                ASSERT_EQ(cells.columns.Count(), static_cast<int32_t>(plain.rows[r].size()));
                for (int32_t c = 0; c < cells.columns.Count(); ++c) {
                    ASSERT_EQ(cells.At({r, c}).text, plain.rows[r][c].text);
                    ASSERT_EQ(cells.At({r, c}).selected, plain.rows[r][c].selected);
                    if (!plain.rows[r][c].selected) continue;
                    ++selected;
                    selection.rows.Include(r);
                    selection.columns.Include(c);
                }
            }
            ASSERT_EQ(cells.SelectedCount(), selected);
            ASSERT_EQ(cells.Selection().rows.last, selection.rows.last);
            ASSERT_EQ(cells.Selection().columns.first, selection.columns.first);
        }
    }
}

TEST_F(ControlsGridTest, HoldsCellsInTheWindow) {
    EXPECT_EQ(At("GetCellText", 0, 1), Nothing());
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(grid.Call("SetCellFontInfo", {{"Row", 1}, {"Col", 1}}), -1);
    Show();
    Fill(4, 3);
    EXPECT_EQ(At("GetCellText", 2, 3), "23");
    for (const auto& [row, column] : {std::pair(0, 1), std::pair(5, 1), std::pair(1, 4)}) {
        At("GetCellText", row, column);
        EXPECT_EQ(lastStatus, -2528);
    }
    EXPECT_EQ(grid.Set("RowCount", -1), -2528);
    At("SetCellFormat", 1, 1, {{"FuncArg3", "center"}, {"FuncArg4", Texts{"vcenter", "loud"}}});
    EXPECT_EQ(At("GetCellFormat", 1, 1), (Texts{"Center", "VCenter"}));
    At("SetCellBackColor", 2, 2, {{"FuncArg3", 255}});
    EXPECT_EQ(At("GetCellBackColor", 2, 2), 255);
    EXPECT_EQ(At("IsCellFixed", 1, 2), 1);
    EXPECT_EQ(At("IsCellEditable", 1, 2), 0);

    // Rows are numbered after the one before which they come; 0 appends.
    EXPECT_EQ(grid.Call("InsertRow", {{"FuncArg1", 0}, {"FuncArg2", "last"}}), 5);
    EXPECT_EQ(grid.Call("InsertRow", {{"FuncArg1", 2}, {"FuncArg2", "second"}}), 2);
    EXPECT_EQ(grid.Call("InsertCol", {{"FuncArg1", 1}, {"FuncArg2", "heading"}}), 1);
    EXPECT_EQ(At("GetCellText", 1, 1), "heading");
    EXPECT_EQ(At("GetCellText", 2, 2), "second");
    grid.Call("SortColumn", {{"FuncArg1", 2}, {"FuncArg2", 0}});
    EXPECT_EQ(At("GetCellText", 1, 2), "11");
    EXPECT_EQ(At("GetCellText", 2, 2), "second");
    EXPECT_EQ(At("GetCellText", 6, 2), "21");
    EXPECT_EQ(grid.Call("DeleteRow", {{"FuncArg1", 2}}), 1);
    EXPECT_EQ(grid.Call("DeleteRow", {{"FuncArg1", 9}}), 0);
    EXPECT_EQ(grid["RowCount"], 5);
    grid.Call("ClearNonFixedRows");
    EXPECT_EQ(grid["RowCount"], 1);
    grid.Call("Clear");
    EXPECT_EQ(grid.Call("InsertCol", {{"FuncArg1", 0}, {"FuncArg2", "first"}}), 1);
    EXPECT_EQ(At("GetCellText", 1, 1), "first");
}

// A form with a grid that is too large for the memory is a form without that grid's cells.
TEST_F(ControlsGridTest, CanBeTooLarge) {
    grid.Set("ColCount", 3);
    grid.Set("RowCount", INT32_MAX);
    bool begun = false;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) { return begun = true, 0; };
    form.Set("OnInitForm", Routine{"Begin"});
    Show();
    EXPECT_TRUE(begun);
    EXPECT_EQ(grid["RowCount"], 0);
    EXPECT_LT(grid.Set("RowCount", INT32_MAX), 0);
    EXPECT_EQ(grid.Set("RowCount", 2), 0);
}

TEST_F(ControlsGridTest, ChangesFonts) {
    Show();
    Fill(3, 3);
    const Thing size = At("GetCellFontSize", 1, 1);
    EXPECT_EQ(grid.Call("SetCellFontInfo", {{"Row", 1},
                                            {"Col", 1},
                                            {"Row", 2},
                                            {"Col", 2},
                                            {"Weight", "bold"},
                                            {"Charset", "greek"}}),
              Nothing());
    EXPECT_EQ(At("GetCellFontWeight", 2, 2), "Bold");
    EXPECT_EQ(At("GetCellFontCharSet", 2, 2), "GREEK");
    EXPECT_EQ(At("GetCellFontSize", 2, 2), size);
    EXPECT_EQ(At("GetCellFontWeight", 3, 2), "Normal");
    grid.Call("SetCellFontInfo", {{"Row", 2}, {"Col", 2}, {"DefaultCellFont", 1}, {"Size", 40}});
    EXPECT_EQ(At("GetCellFontWeight", 2, 2), "Normal");
    EXPECT_EQ(At("GetCellFontSize", 2, 2), 40);
    EXPECT_GT(At("GetCellTextHeight", 2, 2).As<int32_t>(), 40);
    const int32_t width = At("GetCellTextWidth", 2, 2, {{"FuncArg3", "wide text"}}).As<int32_t>();
    At("SetCellText", 2, 2, {{"FuncArg3", "wide text"}});
    grid.Call("AutoSizeColumn", {{"FuncArg1", 2}, {"FuncArg2", "Header"}});
    EXPECT_LT(grid.Call("GetColWidth", {{"FuncArg1", 2}}).As<int32_t>(), width);
    grid.Call("AutoSizeAll");
    EXPECT_GT(grid.Call("GetColWidth", {{"FuncArg1", 2}}).As<int32_t>(), width);
    EXPECT_GT(grid.Call("GetRowHeight", {{"FuncArg1", 2}}).As<int32_t>(), 40);
}

TEST_F(ControlsGridTest, DrawsTextsWhereTheyAreWanted) {
    Show();
    Fill(2, 2);
    grid.Call("SetColWidth", {{"FuncArg1", 2}, {"FuncArg2", 100}});
    const auto size = [&](const char* of) {
        return ToScreen(grid.Call(of, {{"FuncArg1", 1}}).As<int32_t>());
    };
    const int32_t left = size("GetColWidth"), top = size("GetRowHeight");
    const HDC target = CreateCompatibleDC(nullptr);
    const HBITMAP picture = CreateBitmap(600, 450, 1, 32, nullptr);
    SelectObject(target, picture);
    const auto beginOfText = [&](const char* format) {
        At("SetCellFormat", 2, 2, {{"FuncArg3", format}});
        SendMessageW(WindowOf(grid), WM_PRINTCLIENT, reinterpret_cast<WPARAM>(target), 0);
        for (int32_t x = 3; x < ToScreen(97); ++x)
            for (int32_t y = 3; y < top - 3; ++y)
                if (GetGValue(GetPixel(target, left + x, top + y)) < 100) return x;
        return 0;
    };
    EXPECT_LT(beginOfText("Left"), ToScreen(20));
    EXPECT_GT(beginOfText("Center"), ToScreen(30));
    EXPECT_GT(beginOfText("Right"), ToScreen(60));
    DeleteDC(target);
    DeleteObject(picture);
}

TEST_F(ControlsGridTest, SelectsForItsUser) {
    Show();
    Fill(5, 3);
    const auto select = [&](const Numbers& n) {
        grid.Call("SetSel",
                  {{"FuncArg1", n[0]}, {"FuncArg2", n[1]}, {"FuncArg3", n[2]}, {"FuncArg4", n[3]}});
        return Selection();
    };
    EXPECT_EQ(select({3, 3, 1, 1}), (Numbers{3, 3, 3, 3}));
    EXPECT_EQ(select({2, 1, 99, 99}), (Numbers{2, 1, 5, 3}));
    EXPECT_EQ(grid["SelectedCount"], 12);
    grid.Call("SelectRow", {{"Row", 4}});
    EXPECT_EQ(Selection(), (Numbers{4, 1, 4, 3}));

    Click(2, 1);
    EXPECT_EQ(Selection(), (Numbers{2, 1, 2, 1}));
    Click(3, 2, MK_SHIFT);
    EXPECT_EQ(Selection(), (Numbers{2, 1, 3, 2}));
    Click(5, 3, MK_CONTROL);
    EXPECT_EQ(grid["SelectedCount"], 5);
    Press(VK_UP);
    EXPECT_EQ(Selection(), (Numbers{4, 3, 4, 3}));
    Press(VK_HOME);
    EXPECT_EQ(grid["CurrCol"], 1);
    grid.Set("ListMode", 1);
    Press(VK_DOWN);
    EXPECT_EQ(Selection(), (Numbers{5, 1, 5, 3}));
    Press(VK_DOWN);
    EXPECT_EQ(grid["CurrRow"], 5);
    grid.Set("CurrRow", 99);
    EXPECT_EQ(grid["CurrRow"], 5);

    // A header sorts: up, then down.
    Click(1, 1);
    EXPECT_EQ(At("GetCellText", 2, 1), "21");
    Click(1, 1);
    EXPECT_EQ(At("GetCellText", 2, 1), "51");
}

// A menu's command doesn't take the focus away, nor does the end of the form.
TEST_F(ControlsGridTest, HasWhatIsTypedWhenHandlersRun) {
    const Object bar = New("EMENUBAR"), menu = New("EMENU", {{"AppendTo", bar}});
    New("EMENUITEM", {{"AppendTo", menu}, {"OnClick", Routine{"Save"}}});
    form.Set("MenuBar", bar);
    form.Set("OnClose", Routine{"Close"});
    const Object tree = Control("ETreeCtrl", {{"EditLabels", 1}});
    Show();
    Fill(3, 3);
    const Thing node = tree.Call("InsertNode", {{"Text", "node"}});
    Texts found;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        found.push_back(At("GetCellText", 2, 2).As<std::string>());
        found.push_back(tree.Call("GetNodeText", {{"Node", node}}).As<std::string>());
        return 0;
    };
    SetActiveWindow(window);
    Click(2, 2);
    Press(VK_F2);
    SetWindowTextW(Editor(), L"cell");
    const HMENU commands = GetSubMenu(GetMenu(window), 0);
    SendMessageW(window, WM_COMMAND, GetMenuItemID(commands, 0), 0);
    EXPECT_EQ(found, (Texts{"cell", "node"}));

    found.clear();
    SetFocus(WindowOf(tree));
    SendMessageW(WindowOf(tree), TVM_EDITLABELW, 0, static_cast<LPARAM>(node.As<uint64_t>()));
    SendMessageW(GetFocus(), WM_CHAR, 'x', 0);
    SendMessageW(window, WM_CLOSE, 0, 0);
    EXPECT_EQ(found, (Texts{"cell", "x"}));
}

TEST_F(ControlsGridTest, AsksHandlers) {
    Show();
    Fill(3, 3);
    std::string calls;
    bool refuse = false;
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings& variables) {
        calls += routine.name + std::to_string(variables.at(2).second.As<int32_t>()) +
                 std::to_string(variables.at(3).second.As<int32_t>()) + " ";
        if (refuse) grid.Set("CancelOp", 1);
        return 0;
    };
    grid.Set("OnSelChanging", Routine{"?"});
    grid.Set("OnSelChange", Routine{"!"});
    grid.Set("OnBeginEdit", Routine{"begin"});
    grid.Set("OnEndEdit", Routine{"end"});
    Click(2, 2);
    EXPECT_EQ(calls, "?22 !22 ");
    refuse = true;
    Click(3, 3);
    EXPECT_EQ(grid["CurrRow"], 2);
    calls.clear();

    const auto type = [&](const wchar_t* text, WPARAM key) {
        Press(VK_F2);
        EXPECT_EQ(At("IsItemEditing", 2, 2), 1);
        SetWindowTextW(Editor(), text);
        SendMessageW(Editor(), WM_KEYDOWN, key, 0);
        EXPECT_FALSE(Editor());
        return At("GetCellText", 2, 2);
    };
    EXPECT_EQ(type(L"refused", VK_RETURN), "22");
    EXPECT_EQ(calls, "begin22 end22 ");
    refuse = false;
    EXPECT_EQ(type(L"given up", VK_ESCAPE), "22");
    EXPECT_EQ(At("GetModifiedFlag", 2, 2), 0);
    EXPECT_EQ(type(L"typed", VK_RETURN), "typed");
    EXPECT_EQ(At("GetModifiedFlag", 2, 2), 1);
    // Typing begins, too, also with AltGr, and the next cell's choice ends it.
    BYTE keys[256] = {};
    keys[VK_CONTROL] = keys[VK_MENU] = 0x80;
    SetKeyboardState(keys);
    SendMessageW(WindowOf(grid), WM_CHAR, '@', 0);
    keys[VK_CONTROL] = keys[VK_MENU] = 0;
    SetKeyboardState(keys);
    SendMessageW(Editor(), WM_CHAR, 'x', 0);
    Click(3, 1);
    EXPECT_EQ(At("GetCellText", 2, 2), "@x");
}

// Tab goes through the cells, and behind the last one to the next control.
TEST_F(ControlsGridTest, IsLeftBehindItsLastCell) {
    grid.Set("Name", "grid");
    Control("EBUTTON", {{"Name", "next"}, {"Top", 310}});
    Show();
    Fill(2, 2);
    Click(2, 1);
    for (const char* focus : {"grid", "next"}) {
        PostMessageW(WindowOf(grid), WM_KEYDOWN, VK_TAB, 0);
        PostMessageW(WindowOf(grid), WM_CHAR, VK_TAB, 0);
        HandleMessages();
        EXPECT_EQ(form["CurrentFocus"], focus);
        EXPECT_EQ(grid["CurrCol"], 2);
    }
}

// A handler may take away what it was called for.
TEST_F(ControlsGridTest, SurvivesItsHandlers) {
    for (const char* event : {"OnSelChanging", "OnSelChange", "OnBeginEdit", "OnEndEdit"}) {
        for (const bool close : {false, true}) {
            SCOPED_TRACE(event);
            grid = Control("EGridCtrl", {{"Width", 400}, {"Height", 300}});
            Show();
            Fill(3, 3);
            fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
                if (close)
                    form.Set("CloseForm", 1);
                else
                    grid.Call("Clear");
                return 0;
            };
            grid.Set(event, Routine{"Handler"});
            Click(2, 2);
            Press(VK_F2);
            if (Editor()) SendMessageW(Editor(), WM_KEYDOWN, VK_RETURN, 0);
            HandleMessages();  // the window goes when no message needs it any more
            EXPECT_EQ(IsWindow(window) != 0, !close);
            if (!close) Close();
        }
    }
}

TEST_F(ControlsGridTest, FillsFast) {
    Show();
    grid.Set("ColCount", 3);
    ExpectSteadyPace([&](int32_t row) {
        grid.Call("InsertRow", {{"FuncArg1", 0}, {"FuncArg2", "row"}});
        At("SetCellText", row, 2, {{"FuncArg3", "second"}});
    });
    At("EnsureVisible", 10000, 1);
    EXPECT_EQ(At("IsCellVisible", 10000, 1), 1);
    EXPECT_EQ(At("IsCellVisible", 1, 1), 0);
}
