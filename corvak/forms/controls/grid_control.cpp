#include "corvak/forms/controls/grid_control.h"

#include <algorithm>
#include <cstdlib>

#include "base/screen_scale.h"
#include "corvak/forms/choices.h"

namespace corvak {

EGridCtrl::EGridCtrl(int32_t typeId) : ECancellingControl(typeId) {
    background_.value = 0x00FFFFFF;
}

void EGridCtrl::MarkChildren() {
    EControl::MarkChildren();
    for (const EventHandler* handler : {&onSelChange_, &onSelChanging_, &onBeginEdit_, &onEndEdit_})
        handler->MarkData();
}

// ---- The window ----

DWORD EGridCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP;
}

int32_t EGridCtrl::ContentHeight() const {
    if (numLines_ >= 2) return (GetFontMetrics().height + 4) * numLines_;
    return MeasureText("M").cy + 8;
}

void EGridCtrl::SaveWindowState() {
    for (const Axis axis : {rows, columns}) StoredCounts(axis) = GetCounts(axis);
}

void EGridCtrl::RestoreWindowState() {
    ApplySettings();
    for (const Axis axis : {rows, columns}) ShowCounts(axis);
}

void EGridCtrl::ApplySettings() {
    if (const auto grid = Grid()) grid->SetSettings(settings_);
}

bool EGridCtrl::OnNotify(NMHDR& notification, LRESULT& answer) {
    const struct {
        GridNotice::Code code;
        const EventHandler& handler;
        bool canRefuse;
    } events[] = {
        {GridNotice::SelectionChanging, onSelChanging_, true},
        {GridNotice::SelectionChanged, onSelChange_, false},
        {GridNotice::BeginEdit, onBeginEdit_, false},
        {GridNotice::EndEdit, onEndEdit_, true},
    };
    for (const auto& event : events) {
        if (event.code != notification.code) continue;
        const GridPlace cell = reinterpret_cast<const GridNotice&>(notification).cell;
        NamedVarArray variables;
        AddVariables(variables, "EFormVar", "EControlVar");
        variables.Add("ERow", cell.row + 1);
        variables.Add("ECol", cell.column + 1);
        bool refused = false;
        const bool fired = AskHandler(event.handler, variables, refused);
        answer = event.canRefuse && refused;
        return fired;
    }
    return false;
}

// ---- Settings ----

static constexpr Choice sizings[] = {{"Default", 0}, {"Header", 1}, {"Data", 2}, {"Both", 3}};
static constexpr Choice lineStyles[] = {{"None", 0}, {"Horz", 1}, {"Vert", 2}, {"Both", 3}};

std::string EGridCtrl::GetSizing() const {
    return NameOfChoice(sizings, settings_.sizing, "Default");
}

int32_t EGridCtrl::SetSizing(const std::string& name) {
    if (!TakeChoice(sizings, name, settings_.sizing)) return Status::OutOfRange;
    ApplySettings();
    return 0;
}

std::string EGridCtrl::GetLines() const {
    return NameOfChoice(lineStyles, settings_.lines, "Both");
}

int32_t EGridCtrl::SetLines(const std::string& name) {
    if (!TakeChoice(lineStyles, name, settings_.lines)) return Status::OutOfRange;
    ApplySettings();
    return 0;
}

// ---- Rows and columns ----

EGridCtrl::Counts EGridCtrl::GetCounts(Axis axis) const {
    const auto grid = Grid();
    if (!grid) return axis == rows ? rowCounts_ : columnCounts_;
    const GridAxis& shown = grid->Cells().*axis;
    return {shown.Count(), shown.FixedCount(), shown.WantedSize()};
}

void EGridCtrl::ShowCounts(Axis axis) {
    const auto grid = Grid();
    if (!grid) return;
    const Counts& counts = StoredCounts(axis);
    GridCells& cells = grid->Rebuild();
    (cells.*axis).SetFixedCount(counts.fixed);
    (cells.*axis).SetWantedSize(counts.size);
    if ((cells.*axis).Count() == counts.all) return;
    if (axis == rows)
        cells.SetRowCount(counts.all);
    else
        cells.SetColumnCount(counts.all);
}

template <EGridCtrl::Axis axis, int32_t EGridCtrl::Counts::*count>
int32_t EGridCtrl::SetCount(int32_t value) {
    if (value < 0) return Status::OutOfRange;
    Counts counts = GetCounts(axis);
    counts.*count = value;
    StoredCounts(axis) = counts;
    ShowCounts(axis);
    return 0;
}

template <EGridCtrl::Axis axis>
int32_t EGridCtrl::GetDefaultSize() const {
    const auto grid = Grid();
    return grid ? ToScript((grid->Cells().*axis).DefaultSize()) : 0;
}

template <EGridCtrl::Axis axis>
void EGridCtrl::SetDefaultSize(int32_t size) {
    if (const auto grid = Grid()) (grid->Change().*axis).SetWantedSize(ToScreen(size));
}

// ---- Where the user is ----

static int32_t Limit(int32_t number, int32_t count) {
    return std::max(1, std::min(number, count));
}

template <int32_t GridPlace::*part>
int32_t EGridCtrl::GetFocus() const {
    const auto grid = Grid();
    return grid ? grid->Focus().*part + 1 : 0;
}

static void MoveFocus(GridWindow& grid, int32_t row, int32_t column) {
    const GridCells& cells = grid.Cells();
    const GridPlace cell{Limit(row, cells.rows.Count()) - 1,
                         Limit(column, cells.columns.Count()) - 1};
    if (cells.IsValid(cell)) grid.SetFocusCell(cell);
}

template <int32_t GridPlace::*part>
void EGridCtrl::SetFocus(int32_t number) {
    const auto grid = Grid();
    if (!grid) return;
    GridPlace cell = grid->Focus();
    cell.*part = number - 1;
    MoveFocus(*grid, cell.row + 1, cell.column + 1);
}

int32_t EGridCtrl::SetCurrentCell(const std::optional<int32_t>& row,
                                  const std::optional<int32_t>& column) {
    if (const auto grid = Grid()) MoveFocus(*grid, row.value_or(1), column.value_or(1));
    return 0;
}

int32_t EGridCtrl::GetSelectedCount() const {
    const auto grid = Grid();
    return grid ? grid->Cells().SelectedCount() : 0;
}

template <EGridCtrl::Axis axis, int32_t GridSpan::*end>
int32_t EGridCtrl::AnswerSelectionEnd(Result& result) {
    const auto grid = Grid();
    if (!grid) return result.Set(1);
    if (!grid->Cells().SelectedCount()) return result.Set(0);
    const GridRange selection = grid->Cells().Selection();
    return result.Set((axis == rows ? selection.rows : selection.columns).*end + 1);
}

// From numbers as scripts give them. An end that is missing or wrong is the start.
static GridSpan SpanOf(int32_t first, int32_t last, int32_t count) {
    first = Limit(first, count);
    last = std::max(first, std::min(last, count));
    return {first - 1, last - 1};
}

int32_t EGridCtrl::SetSelection(int32_t firstRow, int32_t firstColumn, int32_t lastRow,
                                int32_t lastColumn, Result& result) {
    const auto grid = Grid();
    if (grid && grid->Cells().IsValid({0, 0}))
        grid->Select({SpanOf(firstRow, lastRow, grid->Cells().rows.Count()),
                      SpanOf(firstColumn, lastColumn, grid->Cells().columns.Count())});
    return result.Set(0);
}

// ---- Methods ----

template <class Function>
static int32_t Answer(Result& result, Function function) {
    if constexpr (std::is_void_v<decltype(function())>) {
        function();
        return result.Set(0);
    } else {
        return result.Set(function());
    }
}

template <auto function, class... Extra>
int32_t EGridCtrl::CallOnGrid(Extra... extra, Result& result) {
    const auto grid = Grid();
    return grid ? Answer(result, [&] { return function(*grid, extra...); }) : 0;
}

template <auto function, class... Extra>
int32_t EGridCtrl::CallOnCell(int32_t row, int32_t column, Extra... extra, Result& result) {
    const auto grid = Grid();
    if (!grid) return 0;
    const GridPlace cell{row - 1, column - 1};
    if (!grid->Cells().IsValid(cell)) return Status::OutOfRange;
    return Answer(result, [&] { return function(*grid, cell, extra...); });
}

// A row or a column that there isn't answers 0.
template <EGridCtrl::Axis axis, auto function, class... Extra>
int32_t EGridCtrl::CallOnLine(int32_t number, Extra... extra, Result& result) {
    const auto grid = Grid();
    if (!grid) return 0;
    if (number < 1 || number > (grid->Cells().*axis).Count()) return result.Set(0);
    return Answer(result, [&] { return function(*grid, number - 1, extra...); });
}

// The new one gets that number, or the last one's if there aren't so many. 0 appends.
template <EGridCtrl::Axis axis>
int32_t EGridCtrl::Insert(int32_t position, const std::string& text, Result& result) {
    const auto grid = Grid();
    if (!grid) return 0;
    const int32_t count = (grid->Cells().*axis).Count();
    const int32_t at = position > 0 && count ? std::min(position, count) - 1 : count;
    if (axis == rows)
        grid->InsertRow(at, TextToWide(text));
    else
        grid->InsertColumn(at, TextToWide(text));
    return result.Set(at + 1);
}

// ---- Formats ----

static const struct {
    const char* name;
    uint32_t flag;
} formats[] = {
    {"Top", 0},
    {"Left", 0},
    {"Center", DT_CENTER},
    {"Right", DT_RIGHT},
    {"VCenter", DT_VCENTER},
    {"Bottom", DT_BOTTOM},
    {"WordBreak", DT_WORDBREAK},
    {"SingleLine", DT_SINGLELINE},
    {"ExpandTabs", DT_EXPANDTABS},
    {"TabStop", DT_TABSTOP},
    {"NoClip", DT_NOCLIP},
    {"ExternalLeading", DT_EXTERNALLEADING},
    {"CalcRect", DT_CALCRECT},
    {"NoPrefix", DT_NOPREFIX},
    {"Internal", DT_INTERNAL},
    {"EditControl", DT_EDITCONTROL},
    {"PathEllipsis", DT_PATH_ELLIPSIS},
    {"EndEllipsis", DT_END_ELLIPSIS},
    {"ModifyString", DT_MODIFYSTRING},
    {"RtlReading", DT_RTLREADING},
    {"WordEllipsis", DT_WORD_ELLIPSIS},
};

static std::vector<std::string> FormatNames(GridWindow& grid, GridPlace cell) {
    std::vector<std::string> names;
    for (const auto& format : formats)
        if (grid.Cells().At(cell).format & format.flag) names.push_back(format.name);
    return names;
}

// Each argument is a name, or a list of names.
static uint32_t ReadFormat(Arguments arguments) {
    uint32_t flags = 0;
    for (const extension::NamedArg& argument : arguments) {
        const Value value(argument.value);
        std::vector<std::string> names(1);
        if (value.Is(extension::ZymTypeString) ? value.Get(names[0]) : value.Get(names)) continue;
        for (const std::string& name : names)
            for (const auto& format : formats)
                if (IsOneOf(format.name, name)) flags |= format.flag;
    }
    return flags;
}

static Arguments From(Arguments arguments, size_t first) {
    return arguments.subspan(std::min(first, arguments.size()));
}

int32_t EGridCtrl::SetCellFormat(int32_t row, int32_t column, Arguments arguments, Result& result) {
    constexpr auto set = [](GridWindow& grid, GridPlace cell, uint32_t format) {
        grid.Change(cell).format = format;
        return true;
    };
    return CallOnCell<set, uint32_t>(row, column, ReadFormat(From(arguments, 2)), result);
}

int32_t EGridCtrl::SetCellText(int32_t row, int32_t column, const std::optional<std::string>& text,
                               Arguments arguments, Result& result) {
    constexpr auto set = [](GridWindow& grid, GridPlace cell, std::wstring text,
                            std::optional<uint32_t> format) {
        GridCell& changed = grid.Change(cell);
        changed.text = std::move(text);
        if (format) changed.format = *format;
        return true;
    };
    std::optional<uint32_t> format;
    if (text) format = ReadFormat(From(arguments, 3));
    return CallOnCell<set, std::wstring, std::optional<uint32_t>>(
        row, column, TextToWide(text.value_or("")), format, result);
}

// ---- Fonts ----

static constexpr const char* charsetNames[] = {
    "DEFAULT", "SYMBOL",     "BALTIC",      "MAC",    "RUSSIAN", "EASTEUROPE",
    "THAI",    "VIETNAMESE", "TURKISH",     "GREEK",  "ARABIC",  "HEBREW",
    "JOHAB",   "OEM",        "CHINESEBIG5", "GB2312", "HANGUL",  "SHIFTJIS"};

static BYTE CharsetOf(const std::string& name) {
    FontChoice choice;
    choice.charset = name;
    return choice.Describe().lfCharSet;
}

static std::string CharsetName(BYTE charset) {
    if (charset == ANSI_CHARSET) return "Ansi";
    for (const char* name : charsetNames)
        if (CharsetOf(name) == charset) return name;
    return "";
}

namespace {
// What `SetCellFontInfo` shall change.
struct FontChange {
    int32_t place[4] = {};  // row, column, last row, last column
    std::optional<std::string> name, weight, angle, charset;
    std::optional<int32_t> size;
    bool useDefault = false;

    int32_t Read(Arguments arguments);
    bool ChangesFont() const { return name || weight || angle || charset || size; }
    LOGFONTW ApplyTo(LOGFONTW font) const;
};
}  // namespace

// The end of the range has the names of its start.
int32_t FontChange::Read(Arguments arguments) {
    constexpr std::string_view names =
        "ROW, COL, LASTROW, LASTCOL, NAME|FONTNAME, SIZE|FONTSIZE, WEIGHT|FONTWEIGHT, "
        "ANGLE|FONTANGLE, CHARSET|FONTCHARSET, DEFAULTCELLFONT";
    bool given[4] = {};
    for (const extension::NamedArg& argument : arguments) {
        int32_t at = ArgumentPlace(names, argument.name ? argument.name : "");
        const Value value(argument.value);
        if (at >= 0 && at < 2 && given[at]) at += 2;
        int32_t status = 0;
        const auto read = [&](auto& target) { status = value.Get(target.emplace()); };
        switch (at) {
            case 0:
            case 1:
            case 2:
            case 3:
                given[at] = true;
                status = value.Get(place[at]);
                break;
            case 4:
                read(name);
                break;
            case 5:
                read(size);
                break;
            case 6:
                read(weight);
                break;
            case 7:
                read(angle);
                break;
            case 8:
                read(charset);
                break;
            case 9:
                useDefault = true;
                break;
        }
        if (status) return status;
    }
    return 0;
}

LOGFONTW FontChange::ApplyTo(LOGFONTW font) const {
    if (name) {
        std::fill(std::begin(font.lfFaceName), std::end(font.lfFaceName), L'\0');
        TextToWide(*name).copy(font.lfFaceName, LF_FACESIZE - 1);
    }
    if (size) font.lfHeight = -ToScreen(std::abs(*size));
    if (weight && IsOneOf("BOLD", *weight)) font.lfWeight = FW_BOLD;
    if (weight && IsOneOf("NORMAL", *weight)) font.lfWeight = FW_NORMAL;
    if (angle && IsOneOf("ITALIC", *angle)) font.lfItalic = true;
    if (angle && IsOneOf("NORMAL", *angle)) font.lfItalic = false;
    if (charset) font.lfCharSet = CharsetOf(*charset);
    return font;
}

int32_t EGridCtrl::SetCellFontInfo(Arguments arguments, Result& result) {
    FontChange change;
    if (const int32_t status = change.Read(arguments)) return status;
    const auto grid = Grid();
    if (!grid) return result.Set(-1);
    if (change.place[0] <= 0 || change.place[1] <= 0 || !grid->Cells().IsValid({0, 0})) return 0;
    const GridSpan rowSpan = SpanOf(change.place[0], change.place[2], grid->Cells().rows.Count());
    const GridSpan columnSpan =
        SpanOf(change.place[1], change.place[3], grid->Cells().columns.Count());
    for (int32_t row = rowSpan.first; row <= rowSpan.last; ++row) {
        for (int32_t column = columnSpan.first; column <= columnSpan.last; ++column) {
            const GridPlace cell{row, column};
            if (change.useDefault) grid->Change(cell).font = nullptr;
            if (change.ChangesFont())
                grid->Change(cell).font = grid->FindFont(change.ApplyTo(grid->FontOf(cell)));
        }
    }
    return 0;
}

// ---- What the table below calls ----

namespace {

template <uint32_t GridCell::*color>
int32_t GetColor(GridWindow& grid, GridPlace cell) {
    return static_cast<int32_t>(grid.Cells().At(cell).*color);
}
template <uint32_t GridCell::*color>
bool SetColor(GridWindow& grid, GridPlace cell, std::optional<int32_t> value) {
    grid.Change(cell).*color = value ? static_cast<uint32_t>(*value) : GridDefaultColor;
    return true;
}

std::string GetText(GridWindow& grid, GridPlace cell) {
    return TextFromWide(grid.Cells().At(cell).text);
}
int32_t GetData(GridWindow& grid, GridPlace cell) {
    return grid.Cells().At(cell).data;
}
bool SetData(GridWindow& grid, GridPlace cell, int32_t data) {
    grid.Change(cell).data = data;
    return true;
}
template <LONG SIZE::*side>
int32_t MeasureCell(GridWindow& grid, GridPlace cell, std::optional<std::string> text) {
    return ToScript(grid.Measure(cell, text ? TextToWide(*text) : grid.Cells().At(cell).text).*
                    side);
}

bool Redraw(GridWindow& grid, GridPlace) {
    grid.Change();
    return true;
}
bool RedrawLine(GridWindow& grid, int32_t) {
    grid.Change();
    return true;
}
bool IsModified(GridWindow& grid, GridPlace cell) {
    return grid.Cells().At(cell).modified;
}
bool IsFixed(GridWindow& grid, GridPlace cell) {
    return grid.Cells().IsFixed(cell);
}
bool IsEditing(GridWindow& grid, GridPlace cell) {
    return grid.IsEditing(cell);
}
bool IsValid(GridWindow&, GridPlace) {
    return true;  // others are refused before
}
bool IsCellVisible(GridWindow& grid, GridPlace cell) {
    return grid.IsVisible(cell);
}
bool IsEditable(GridWindow& grid, GridPlace cell) {
    return grid.Settings().editable && !grid.Cells().IsFixed(cell);
}
bool IsSelected(GridWindow& grid, GridPlace cell) {
    return grid.Cells().At(cell).selected;
}
void EnsureVisible(GridWindow& grid, GridPlace cell) {
    grid.ScrollIntoView(cell);
}

std::string FontName(GridWindow& grid, GridPlace cell) {
    return TextFromWide(grid.FontOf(cell).lfFaceName);
}
int32_t FontSize(GridWindow& grid, GridPlace cell) {
    return ToScript(-grid.FontOf(cell).lfHeight);
}
std::string FontWeight(GridWindow& grid, GridPlace cell) {
    return grid.FontOf(cell).lfWeight == FW_BOLD ? "Bold" : "Normal";
}
std::string FontAngle(GridWindow& grid, GridPlace cell) {
    return grid.FontOf(cell).lfItalic ? "Italic" : "Normal";
}
std::string FontCharset(GridWindow& grid, GridPlace cell) {
    return CharsetName(grid.FontOf(cell).lfCharSet);
}

bool DeleteRow(GridWindow& grid, int32_t row) {
    grid.DeleteRow(row);
    return true;
}
bool DeleteColumn(GridWindow& grid, int32_t column) {
    grid.DeleteColumn(column);
    return true;
}
template <GridAxis GridCells::*axis>
int32_t GetSize(GridWindow& grid, int32_t index) {
    return ToScript((grid.Cells().*axis).Size(index));
}
template <GridAxis GridCells::*axis>
bool SetSize(GridWindow& grid, int32_t index, std::optional<int32_t> size) {
    if (!size || *size < 0) return false;
    (grid.Change().*axis).SetSize(index, ToScreen(*size));
    return true;
}
void SelectRow(GridWindow& grid, int32_t row) {
    grid.Select({{row, row}, {0, INT32_MAX}});
}
void SelectColumn(GridWindow& grid, int32_t column) {
    grid.Select({{0, INT32_MAX}, {column, column}});
}
bool Sort(GridWindow& grid, int32_t column, std::optional<int32_t> ascending) {
    grid.Sort(column, ascending.value_or(1));
    return true;
}

GridSizing SizingOf(const std::string& name) {
    int32_t sizing = 0;
    TakeChoice(sizings, name, sizing);
    return static_cast<GridSizing>(sizing);
}
bool FitRow(GridWindow& grid, int32_t row) {
    grid.FitRow(row);
    return true;
}
bool FitColumn(GridWindow& grid, int32_t column, std::string sizing) {
    grid.FitColumn(column, SizingOf(sizing));
    return true;
}
void FitColumns(GridWindow& grid, std::string sizing) {
    grid.FitColumns(SizingOf(sizing));
}
void FitAll(GridWindow& grid, std::string sizing) {
    grid.FitColumns(SizingOf(sizing));
    grid.FitRows();
}
void FitRows(GridWindow& grid) {
    grid.FitRows();
}
void ExpandRows(GridWindow& grid, std::optional<int32_t> fixedToo) {
    grid.ExpandRows(fixedToo.value_or(1));
}
void ExpandColumns(GridWindow& grid, std::optional<int32_t> fixedToo) {
    grid.ExpandColumns(fixedToo.value_or(1));
}
void ExpandAll(GridWindow& grid, std::optional<int32_t> fixedToo) {
    ExpandColumns(grid, fixedToo);
    ExpandRows(grid, fixedToo);
}
void ExpandLastColumn(GridWindow& grid) {
    grid.ExpandLastColumn();
}
void ClearAll(GridWindow& grid) {
    grid.Clear();
}
void ClearMovingRows(GridWindow& grid) {
    grid.ClearMovingRows();
}
void Refresh(GridWindow& grid) {
    grid.Change();
}

}  // namespace

// ---- Members ----

static const char* const shown[] = {"GridBackColor",     "GridLineColor", "TitleTipBackColor",
                                    "TitleTipTextColor", "SelectedCount", "RowCount",
                                    "ColCount",          "SelCell",       "OnSelChange",
                                    "OnSelChanging",     nullptr};

const Property EGridCtrl::properties[] = {
    {"RowCount", Reads<&EGridCtrl::GetCount<rows, &Counts::all>>,
     Writes<&EGridCtrl::SetCount<rows, &Counts::all>>},
    {"ColCount", Reads<&EGridCtrl::GetCount<columns, &Counts::all>>,
     Writes<&EGridCtrl::SetCount<columns, &Counts::all>>},
    {"FixedRowCount", Reads<&EGridCtrl::GetCount<rows, &Counts::fixed>>,
     Writes<&EGridCtrl::SetCount<rows, &Counts::fixed>>},
    {"FixedColCount", Reads<&EGridCtrl::GetCount<columns, &Counts::fixed>>,
     Writes<&EGridCtrl::SetCount<columns, &Counts::fixed>>},
    {"AutoSizeStyle", Reads<&EGridCtrl::GetSizing>, Writes<&EGridCtrl::SetSizing>},
    {"GridLinesStyle", Reads<&EGridCtrl::GetLines>, Writes<&EGridCtrl::SetLines>},
    SettingRow<&GridSettings::editable>("EDITABLEMODE"),
    SettingRow<&GridSettings::listMode>("LISTMODE"),
    {"SingleRowSelMode", Reads<&EGridCtrl::GetSingleRowSelection>,
     Writes<&EGridCtrl::SetSetting<&GridSettings::singleRowSelection>>},
    SettingRow<&GridSettings::singleColumnSelection>("SINGLECOLSELMODE"),
    SettingRow<&GridSettings::cellSelection>("CELLSELMODE"),
    SettingRow<&GridSettings::fixedRowSelection>("FIXEDROWSELMODE"),
    SettingRow<&GridSettings::fixedColumnSelection>("FIXEDCOLSELMODE"),
    SettingRow<&GridSettings::rowResize>("ROWRESIZEMODE"),
    SettingRow<&GridSettings::columnResize>("COLRESIZEMODE"),
    SettingRow<&GridSettings::tabKey>("TABKEYMODE"),
    SettingRow<&GridSettings::titleTips>("TITLETIPSMODE"),
    SettingRow<&GridSettings::trackFocus>("TRACKFOCUSCELLMODE"),
    SettingRow<&GridSettings::frameFocus>("FRAMEFOCUSCELLMODE"),
    SettingRow<&GridSettings::unhideRows>("HIDDENROWUNHIDEMODE"),
    SettingRow<&GridSettings::unhideColumns>("HIDDENCOLUNHIDEMODE"),
    SettingRow<&GridSettings::hideRows>("ROWHIDEMODE"),
    SettingRow<&GridSettings::hideColumns>("COLHIDEMODE"),
    SettingRow<&GridSettings::headerSort>("HEADERSORTMODE"),
    SettingRow<&GridSettings::backColor>("GRIDBACKCOLOR"),
    SettingRow<&GridSettings::lineColor>("GRIDLINECOLOR"),
    SettingRow<&GridSettings::tipBackColor>("TITLETIPBACKCOLOR"),
    SettingRow<&GridSettings::tipTextColor>("TITLETIPTEXTCOLOR"),
    {"SelectedCount", Reads<&EGridCtrl::GetSelectedCount>},
    {"DefCellHeight", Reads<&EGridCtrl::GetDefaultSize<rows>>,
     Writes<&EGridCtrl::SetDefaultSize<rows>>},
    {"DefCellWidth", Reads<&EGridCtrl::GetDefaultSize<columns>>,
     Writes<&EGridCtrl::SetDefaultSize<columns>>},
    {"OnSelChange", Reads<&EGridCtrl::onSelChange_>, Writes<&EGridCtrl::onSelChange_>},
    {"OnSelChanging", Reads<&EGridCtrl::onSelChanging_>, Writes<&EGridCtrl::onSelChanging_>},
    {"OnBeginEdit", Reads<&EGridCtrl::onBeginEdit_>, Writes<&EGridCtrl::onBeginEdit_>},
    {"OnEndEdit", Reads<&EGridCtrl::onEndEdit_>, Writes<&EGridCtrl::onEndEdit_>},
    {"CurrRow", Reads<&EGridCtrl::GetFocus<&GridPlace::row>>,
     Writes<&EGridCtrl::SetFocus<&GridPlace::row>>},
    {"CurrCol", Reads<&EGridCtrl::GetFocus<&GridPlace::column>>,
     Writes<&EGridCtrl::SetFocus<&GridPlace::column>>},
};

const Method EGridCtrl::methods[] = {
    {"Clear", Calls<onGrid<ClearAll>>},
    {"ClearNonFixedRows", Calls<onGrid<ClearMovingRows>>},
    {"Refresh", Calls<onGrid<Refresh>>},

    {"InsertRow", Calls<&EGridCtrl::Insert<rows>>, "Position, Text"},
    {"DeleteRow", Calls<onRow<DeleteRow>>, "Row"},
    {"RedrawRow", Calls<onRow<RedrawLine>>, "Row"},
    {"SelectRow", Calls<onRow<SelectRow>>, "Row"},
    {"GetRowHeight", Calls<onRow<GetSize<rows>>>, "Row"},
    {"SetRowHeight", Calls<onRow<SetSize<rows>>>, "Row, Height"},
    {"AutoSizeRow", Calls<onRow<FitRow>>, "Row"},

    {"InsertCol", Calls<&EGridCtrl::Insert<columns>>, "Position, Text"},
    {"DeleteCol", Calls<onColumn<DeleteColumn>>, "Col"},
    {"RedrawCol", Calls<onColumn<RedrawLine>>, "Col"},
    {"SelectCol", Calls<onColumn<SelectColumn>>, "Col"},
    {"GetColWidth", Calls<onColumn<GetSize<columns>>>, "Col"},
    {"SetColWidth", Calls<onColumn<SetSize<columns>>>, "Col, Width"},
    {"AutoSizeColumn", Calls<onColumn<FitColumn>>, "Col, Style"},
    {"SortColumn", Calls<onColumn<Sort>>, "Col, Ascending"},

    {"GetCellText", Calls<onCell<GetText>>, "Row, Col"},
    {"SetCellText", Calls<&EGridCtrl::SetCellText>, "Row, Col, Text"},
    {"GetCellFormat", Calls<onCell<FormatNames>>, "Row, Col"},
    {"SetCellFormat", Calls<&EGridCtrl::SetCellFormat>, "Row, Col"},
    {"GetCellData", Calls<onCell<GetData>>, "Row, Col"},
    {"SetCellData", Calls<onCell<SetData>>, "Row, Col, Data"},
    {"GetCellTextWidth", Calls<onCell<MeasureCell<&SIZE::cx>>>, "Row, Col, Text"},
    {"GetCellTextHeight", Calls<onCell<MeasureCell<&SIZE::cy>>>, "Row, Col, Text"},
    {"RedrawCell", Calls<onCell<Redraw>>, "Row, Col"},
    {"GetModifiedFlag", Calls<onCell<IsModified>>, "Row, Col"},
    {"EnsureVisible", Calls<onCell<EnsureVisible>>, "Row, Col"},
    {"IsCellFixed", Calls<onCell<IsFixed>>, "Row, Col"},
    {"IsItemEditing", Calls<onCell<IsEditing>>, "Row, Col"},
    {"IsCellValid", Calls<onCell<IsValid>>, "Row, Col"},
    {"IsCellVisible", Calls<onCell<IsCellVisible>>, "Row, Col"},
    {"IsCellEditable", Calls<onCell<IsEditable>>, "Row, Col"},
    {"IsCellSelected", Calls<onCell<IsSelected>>, "Row, Col"},
    {"GetCellBackColor", Calls<onCell<GetColor<&GridCell::backColor>>>, "Row, Col"},
    {"SetCellBackColor", Calls<onCell<SetColor<&GridCell::backColor>>>, "Row, Col, Color"},
    {"GetCellTextColor", Calls<onCell<GetColor<&GridCell::textColor>>>, "Row, Col"},
    {"SetCellTextColor", Calls<onCell<SetColor<&GridCell::textColor>>>, "Row, Col, Color"},
    {"GetCellFontName", Calls<onCell<FontName>>, "Row, Col"},
    {"GetCellFontSize", Calls<onCell<FontSize>>, "Row, Col"},
    {"GetCellFontWeight", Calls<onCell<FontWeight>>, "Row, Col"},
    {"GetCellFontAngle", Calls<onCell<FontAngle>>, "Row, Col"},
    {"GetCellFontCharSet", Calls<onCell<FontCharset>>, "Row, Col"},
    {"SetCellFontInfo", Calls<&EGridCtrl::SetCellFontInfo>},

    {"GetSelStartRow", Calls<&EGridCtrl::AnswerSelectionEnd<rows, &GridSpan::first>>},
    {"GetSelStartCol", Calls<&EGridCtrl::AnswerSelectionEnd<columns, &GridSpan::first>>},
    {"GetSelEndRow", Calls<&EGridCtrl::AnswerSelectionEnd<rows, &GridSpan::last>>},
    {"GetSelEndCol", Calls<&EGridCtrl::AnswerSelectionEnd<columns, &GridSpan::last>>},
    {"SetSel", Calls<&EGridCtrl::SetSelection>, "Row, Col, LastRow, LastCol"},
    {"SetCurrCell", Calls<&EGridCtrl::SetCurrentCell>, "Row, Col"},

    {"AutoSizeAll", Calls<onGrid<FitAll>>, "Style"},
    {"AutoSizeRows", Calls<onGrid<FitRows>>},
    {"AutoSizeColumns", Calls<onGrid<FitColumns>>, "Style"},
    {"ExpandAllToFit", Calls<onGrid<ExpandAll>>, "Fixed"},
    {"ExpandRowsToFit", Calls<onGrid<ExpandRows>>, "Fixed"},
    {"ExpandColumnsToFit", Calls<onGrid<ExpandColumns>>, "Fixed"},
    {"ExpandLastColToFit", Calls<onGrid<ExpandLastColumn>>},
};
const Members EGridCtrl::members{properties, methods, shown, &ECancellingControl::members};

}  // namespace corvak
