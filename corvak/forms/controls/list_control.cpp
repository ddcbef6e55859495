#include "corvak/forms/controls/list_control.h"

#include <algorithm>

#include "corvak/forms/controls/answers.h"
#include "corvak/forms/controls/drawing_pause.h"

namespace corvak {

EListControl::EListControl(int32_t typeId, const ListMessages& messages)
    : EControl(typeId), messages_(messages) {
    background_.value = 0x00FFFFFF;
}

void EListControl::MarkChildren() {
    EControl::MarkChildren();
    onSelChange_.MarkData();
    onDblClick_.MarkData();
}

const Property EListControl::properties[] = {
    {"Strings", Reads<&EListControl::GetStrings>, Writes<&EListControl::SetStrings>},
    {"LineCount", Reads<&EListControl::Count>},
    {"TopIndex", Reads<&EListControl::GetTop>, Writes<&EListControl::SetTop>, Chooses},
    {"OnSelChange", Reads<&EListControl::onSelChange_>, Writes<&EListControl::onSelChange_>},
    {"OnDblClick", Reads<&EListControl::onDblClick_>, Writes<&EListControl::onDblClick_>},
};
const Method EListControl::methods[] = {
    {"Clear", Calls<&EListControl::Clear>},
    {"AddString", AnswersStatus<&EListControl::AddString>, "Value, Before"},
    {"DeleteString", AnswersStatus<&EListControl::DeleteString>, "Number"},
    {"GetString", Calls<&EListControl::GetString>, "Number"},
    {"FindString", Calls<&EListControl::FindString>, "Value"},
    {"SelectString", AnswersStatus<&EListControl::SelectString>, "Number, Value"},
};
const Members EListControl::members{properties, methods, nullptr, &EControl::members};

// ---- The window ----

int32_t EListControl::ContentWidth() const {
    return ScaleByFont(numChars_ > 0 ? numChars_ : 12, 1).cx;
}

bool EListControl::OnCommand(int32_t code) {
    static_assert(LBN_SELCHANGE == CBN_SELCHANGE && LBN_DBLCLK == CBN_DBLCLK);
    if (code == LBN_SELCHANGE) return FireHandler(onSelChange_);
    return code == LBN_DBLCLK && FireHandler(onDblClick_);
}

void EListControl::ApplyVisible() {
    ResumeDrawing(GetWindow());
    EControl::ApplyVisible();
}

void EListControl::SaveWindowState() {
    ResumeDrawing(GetWindow());
    top_ = GetTop();
    strings_ = GetStrings();
    current_ = Current();
}

void EListControl::RestoreWindowState() {
    if (sorted_) ReorderSelection(SortStrings());
    ShowStrings();
    if (!Has(top_)) top_ = 0;
    if (top_) Ask(&ListMessages::scrollTo, top_ - 1);
}

// ---- Entries ----

int32_t EListControl::Count() const {
    return static_cast<int32_t>(GetWindow() ? Ask(&ListMessages::count) : strings_.size());
}

std::string EListControl::TextOf(int32_t number) const {
    if (!Has(number)) return "";
    if (!GetWindow()) return strings_[number - 1];
    std::wstring text(std::max<LRESULT>(0, Ask(&ListMessages::textLength, number - 1)), 0);
    const LRESULT length =
        Ask(&ListMessages::text, number - 1, reinterpret_cast<LPARAM>(text.data()));
    text.resize(std::max<LRESULT>(0, length));
    return TextFromWide(text);
}

std::vector<std::string> EListControl::GetStrings() const {
    if (!GetWindow()) return strings_;
    std::vector<std::string> strings;
    for (int32_t number = 1, count = Count(); number <= count; ++number)
        strings.push_back(TextOf(number));
    return strings;
}

void EListControl::SetStrings(const std::vector<std::string>& strings) {
    strings_ = strings;
    if (sorted_) SortStrings();
    if (GetWindow()) ShowStrings();
}

int32_t EListControl::SetSorted(const Value& value) {
    const int32_t status = SetFixedFlag(value, sorted_);
    if (sorted_) SortStrings();
    return status;
}

static bool IsBefore(const std::wstring& a, const std::wstring& b) {
    return lstrcmpiW(a.c_str(), b.c_str()) < 0;
}

// An entry has the same number before the form is shown and while it is. Gives the former numbers
// in the new order.
std::vector<int32_t> EListControl::SortStrings() {
    std::vector<std::pair<std::wstring, int32_t>> entries;
    for (const std::string& text : strings_)
        entries.emplace_back(TextToWide(text), static_cast<int32_t>(entries.size()) + 1);
    std::stable_sort(entries.begin(), entries.end(),
                     [](const auto& a, const auto& b) { return IsBefore(a.first, b.first); });
    std::vector<int32_t> order;
    std::vector<std::string> strings;
    for (const auto& [text, number] : entries) {
        order.push_back(number);
        strings.push_back(strings_[number - 1]);
    }
    strings_ = std::move(strings);
    return order;
}

// The window keeps their order, also of those that only differ in capitals.
void EListControl::ShowStrings() {
    PauseDrawing(GetWindow());
    Ask(&ListMessages::clear);
    for (const std::string& text : strings_) {
        const std::wstring wide = TextToWide(text);
        const auto place = static_cast<WPARAM>(-1);  // the end
        if (Ask(&ListMessages::insert, place, reinterpret_cast<LPARAM>(wide.c_str())) < 0)
            return;  // no memory
        OnEntryShown(wide);
    }
}

int32_t EListControl::GetTop() const {
    return GetWindow() ? static_cast<int32_t>(Ask(&ListMessages::top)) + 1 : top_;
}

void EListControl::SetTop(int32_t number) {
    if (!Has(number)) return;
    top_ = number;
    Ask(&ListMessages::scrollTo, number - 1);
}

void EListControl::Clear(Result& result) {
    Ask(&ListMessages::clear);
    strings_.clear();
    ClearSelection();
    result.Set(0);
}

// In a sorted list each text finds its own place.
void EListControl::AddString(const std::optional<std::string>& text, int32_t before) {
    if (!text) return;
    const std::wstring wide = TextToWide(*text);
    const bool atEnd = !Has(before);
    if (GetWindow()) {
        PauseDrawing(GetWindow());
        const auto place = reinterpret_cast<LPARAM>(wide.c_str());
        if (sorted_ || atEnd)
            Ask(&ListMessages::add, 0, place);
        else
            Ask(&ListMessages::insert, before - 1, place);
        OnEntryShown(wide);
        return;
    }
    auto place = atEnd ? strings_.end() : strings_.begin() + before - 1;
    if (sorted_)
        place = std::lower_bound(strings_.begin(), strings_.end(), wide,
                                 [](const std::string& entry, const std::wstring& text) {
                                     return IsBefore(TextToWide(entry), text);
                                 });
    if (!sorted_ || !isPlaceOnly_)
        KeepSelection(static_cast<int32_t>(place - strings_.begin()) + 1, 1);
    strings_.insert(place, *text);
}

void EListControl::DeleteString(int32_t number) {
    if (!Has(number)) return;
    if (GetWindow()) {
        Ask(&ListMessages::remove, number - 1);
        return;
    }
    KeepSelection(number, -1);
    strings_.erase(strings_.begin() + number - 1);
}

int32_t EListControl::GetString(int32_t number, Result& result) {
    if (Has(number)) return result.Set(TextOf(number));
    return GetWindow() ? Status::OutOfRange : 0;
}

int32_t EListControl::FindString(const std::string& text, Result& result) {
    if (GetWindow()) {
        const std::wstring wide = TextToWide(text);
        const LRESULT place = Ask(&ListMessages::find, static_cast<WPARAM>(-1),
                                  reinterpret_cast<LPARAM>(wide.c_str()));
        return result.Set(static_cast<int32_t>(place) + 1);
    }
    const auto place = std::find(strings_.begin(), strings_.end(), text);
    return result.Set(place == strings_.end() ? 0
                                              : static_cast<int32_t>(place - strings_.begin()) + 1);
}

// ---- The selection ----

int32_t EListControl::Current() const {
    return GetWindow() ? static_cast<int32_t>(Ask(&ListMessages::current)) + 1 : current_;
}

void EListControl::Choose(int32_t number) {
    current_ = number;
    isPlaceOnly_ = !Has(number);
    if (number >= 0 && number <= Count()) Ask(&ListMessages::choose, number - 1);
}

// The number of an entry after another one came or went. 0 when it is the one that went. One that
// isn't there yet doesn't move.
int32_t EListControl::Moved(int32_t entry, int32_t number, int32_t distance) const {
    if (distance < 0 && entry == number) return 0;
    return entry >= number && Has(entry) ? entry + distance : entry;
}

void EListControl::KeepSelection(int32_t number, int32_t distance) {
    if (current_ > 0) current_ = Moved(current_, number, distance);
}

// The place of an entry in a new order.
static int32_t PlaceIn(const std::vector<int32_t>& order, int32_t entry) {
    const auto place = std::find(order.begin(), order.end(), entry);
    return place == order.end() ? 0 : static_cast<int32_t>(place - order.begin()) + 1;
}

void EListControl::ReorderSelection(const std::vector<int32_t>& order) {
    current_ = PlaceIn(order, current_);
}

int32_t EListControl::SelectString(int32_t number, const std::optional<int32_t>& select) {
    if (number < 0 || number > Count()) return Status::OutOfRange;
    return Select(number, select.value_or(1) != 0);
}

int32_t EListControl::Select(int32_t number, bool select) {
    if (select)
        Choose(number);
    else if (!number || number == Current())
        Choose(0);
    return 0;
}

// ---- The list box ----

static constexpr ListMessages listBoxMessages = {
    LB_ADDSTRING, LB_INSERTSTRING, LB_DELETESTRING, LB_RESETCONTENT,
    LB_GETCOUNT,  LB_GETTEXT,      LB_GETTEXTLEN,   LB_FINDSTRINGEXACT,
    LB_GETCURSEL, LB_SETCURSEL,    LB_GETTOPINDEX,  LB_SETTOPINDEX};

EListbox::EListbox(int32_t typeId) : EListControl(typeId, listBoxMessages) {}

static const char* const shownOfListBox[] = {
    "MultiSelect", "ExtendedSelect", "NoSelect",   "VertScroll",      "HorzScroll", "Sorted",
    "Strings",     "LineCount",      "SelStrings", "SelIndexes",      "SelCount",   "SelIndex",
    "TopIndex",    "OnSelChange",    "OnDblClick", "OnKeyboardEvent", nullptr};

const Property EListbox::properties[] = {
    {"MultiSelect", Reads<&EListbox::multiSelect_>,
     Writes<&EListbox::SetFlag<&EListbox::multiSelect_>>},
    {"ExtendedSelect", Reads<&EListbox::extendedSelect_>,
     Writes<&EListbox::SetFlag<&EListbox::extendedSelect_>>},
    {"NoSelect", Reads<&EListbox::noSelect_>, Writes<&EListbox::SetFlag<&EListbox::noSelect_>>},
    {"VertScroll", Reads<&EListbox::verticalScroll_>,
     Writes<&EListbox::SetFlag<&EListbox::verticalScroll_>>},
    {"HorzScroll", Reads<&EListbox::horizontalScroll_>,
     Writes<&EListbox::SetFlag<&EListbox::horizontalScroll_>>},
    {"Sorted", Reads<&EListbox::sorted_>, Writes<&EListbox::SetSorted>},
    {"SelStrings", Reads<&EListbox::GetSelStrings>},
    {"SelCount", Reads<&EListbox::GetSelCount>},
    {"SelIndex", Reads<&EListbox::GetSelIndex>, Writes<&EListbox::SetSelIndex>, Chooses},
};
const Members EListbox::members{properties, {}, shownOfListBox, &EListControl::members};

DWORD EListbox::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | LBS_NOTIFY | (horizontalScroll_ ? WS_HSCROLL : 0) |
           (verticalScroll_ ? WS_VSCROLL : 0) | (multiSelect_ ? LBS_MULTIPLESEL : 0) |
           (sorted_ ? LBS_SORT : 0) | (extendedSelect_ ? LBS_EXTENDEDSEL : 0) |
           (noSelect_ ? LBS_NOSEL : 0);
}

int32_t EListbox::ContentHeight() const {
    const int32_t line = MeasureText("M").cy;
    return numLines_ < 2 ? 3 * line + 6 : numLines_ * (line + 2);
}

// Windows shows the scroll bar only when it is told how wide the entries are.
void EListbox::OnEntryShown(const std::wstring& text) {
    if (!horizontalScroll_) return;
    constexpr int32_t margin = 4;
    const int32_t width = MeasureTextIn(GetWindow(), GetFont(), text).cx + margin;
    if (width > Send(LB_GETHORIZONTALEXTENT)) Send(LB_SETHORIZONTALEXTENT, width);
}

// What is selected stays so when one entry can be instead of many, or many instead of one.
template <bool EListbox::*flag>
int32_t EListbox::SetFlag(const Value& value) {
    const bool hadMany = HasMany();
    const int32_t status = SetFixedFlag(value, this->*flag);
    if (GetWindow() || hadMany == HasMany()) return status;
    if (hadMany)
        current_ = selected_.empty() ? 0 : selected_.front();
    else
        selected_.assign(current_ > 0, current_);
    return status;
}

void EListbox::SaveWindowState() {
    selected_ = Selected();
    EListControl::SaveWindowState();
    current_ = HasMany() ? -1 : selected_.empty() ? 0 : selected_.front();
}

void EListbox::RestoreWindowState() {
    EListControl::RestoreWindowState();
    if (HasMany())
        SelectOnly(selected_);
    else
        Choose(Has(current_) ? current_ : 0);
}

std::vector<int32_t> EListbox::Selected() const {
    if (!GetWindow()) return selected_;
    // It may still be the former window, which is about to go.
    const DWORD style = GetWindowLongW(GetWindow(), GWL_STYLE);
    if (!(style & (LBS_MULTIPLESEL | LBS_EXTENDEDSEL)))
        return std::vector<int32_t>(Current() > 0, Current());
    std::vector<int32_t> numbers(std::max<LRESULT>(0, Send(LB_GETSELCOUNT)));
    const LRESULT count =
        Send(LB_GETSELITEMS, numbers.size(), reinterpret_cast<LPARAM>(numbers.data()));
    numbers.resize(std::max<LRESULT>(0, count));
    for (int32_t& number : numbers) ++number;
    return numbers;
}

void EListbox::SelectOnly(const std::vector<int32_t>& numbers) {
    selected_ = numbers;
    isPlaceOnly_ = !std::ranges::all_of(numbers, [this](int32_t number) { return Has(number); });
    if (!GetWindow()) return;
    Send(LB_SETSEL, false, -1);
    for (const int32_t number : numbers)
        if (Has(number)) Send(LB_SETSEL, true, number - 1);
}

void EListbox::KeepSelection(int32_t number, int32_t distance) {
    EListControl::KeepSelection(number, distance);
    for (int32_t& entry : selected_) entry = Moved(entry, number, distance);
    std::erase(selected_, 0);
}

void EListbox::ReorderSelection(const std::vector<int32_t>& order) {
    EListControl::ReorderSelection(order);
    for (int32_t& entry : selected_) entry = PlaceIn(order, entry);
}

void EListbox::ClearSelection() {
    EListControl::ClearSelection();
    selected_.clear();
}

int32_t EListbox::Select(int32_t number, bool select) {
    FinishRenewal();
    if (!HasMany()) return EListControl::Select(number, select);
    if (GetWindow()) {
        Send(LB_SETSEL, select, number - 1);  // -1 for all
        return 0;
    }
    if (!number) selected_.clear();
    std::erase(selected_, number);
    for (int32_t entry = number ? number : 1; select && entry <= (number ? number : Count());
         ++entry)
        selected_.insert(std::upper_bound(selected_.begin(), selected_.end(), entry), entry);
    return 0;
}

int32_t EListbox::GetSelStrings(Result& result) const {
    if (!HasMany()) return result.Set(TextOf(Current()));
    std::vector<std::string> strings;
    for (const int32_t number : Selected()) strings.push_back(TextOf(number));
    return result.Set(strings);
}

int32_t EListbox::GetSelCount() const {
    return HasMany() ? static_cast<int32_t>(Selected().size()) : Has(Current());
}

int32_t EListbox::GetSelIndex(Result& result) const {
    return HasMany() ? result.Set(Selected()) : result.Set(Current());
}

// What can't be converted changes nothing.
int32_t EListbox::SetSelIndex(const Value& value) {
    FinishRenewal();
    std::vector<int32_t> numbers;
    int32_t number = 0;
    if (HasMany() && !value.Get(numbers)) {
        SelectOnly(numbers);
    } else if (!value.Get(number)) {
        if (!HasMany())
            Choose(number);
        else if (number)
            SelectOnly({number});
        else
            SelectOnly({});
    }
    return 0;
}

// ---- The drop-down box ----

static constexpr ListMessages dropDownMessages = {
    CB_ADDSTRING, CB_INSERTSTRING, CB_DELETESTRING, CB_RESETCONTENT,
    CB_GETCOUNT,  CB_GETLBTEXT,    CB_GETLBTEXTLEN, CB_FINDSTRINGEXACT,
    CB_GETCURSEL, CB_SETCURSEL,    CB_GETTOPINDEX,  CB_SETTOPINDEX};

EDropdownbox::EDropdownbox(int32_t typeId) : EListControl(typeId, dropDownMessages) {}

static const char* const shownOfDropDownBox[] = {
    "Text",     "SelectedText", "EditBox",     "Sorted",     "Strings", "LineCount",
    "SelIndex", "TopIndex",     "OnSelChange", "OnDblClick", nullptr};

const Property EDropdownbox::properties[] = {
    {"Text", Reads<&EDropdownbox::GetText>, Writes<&EDropdownbox::SetText>, SetLast},
    {"EditBox", Reads<&EDropdownbox::editBox_>, Writes<&EDropdownbox::SetEditBox>},
    {"Sorted", Reads<&EDropdownbox::sorted_>, Writes<&EDropdownbox::SetSorted>},
    {"SelIndex", Reads<&EDropdownbox::GetSelIndex>, Writes<&EDropdownbox::Choose>, Chooses},
};
const Members EDropdownbox::members{properties, {}, shownOfDropDownBox, &EListControl::members};

DWORD EDropdownbox::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_TABSTOP | (sorted_ ? CBS_SORT : 0) |
           (editBox_ ? CBS_DROPDOWN | CBS_AUTOHSCROLL : CBS_DROPDOWNLIST);
}

int32_t EDropdownbox::ContentHeight() const {
    return MeasureText("M").cy + 9;
}

// The window is as high as it is with its list dropped down. What stands below is covered only
// then. Scripts often give it the height of the field alone, which would leave the list none.
int32_t EDropdownbox::CoveredSize(Axis axis) const {
    const Extent& extent = Along(axis);
    return axis == Down && extent.size.rule == Rule::None ? extent.WantedSize(ContentHeight())
                                                          : extent.size.actual;
}

void EDropdownbox::ComputeSize(Axis axis) {
    EListControl::ComputeSize(axis);
    Measure& size = Along(axis).size;
    if (axis == Down && size.rule == Rule::None)
        size.actual = LeastWindowHeight() * std::max(1, numLines_);
}

void EDropdownbox::OnWindowMade() {
    ListenTo(FindWindowExW(GetWindow(), nullptr, L"EDIT", nullptr));
}

// Enter and Escape close an open list, and not the form with it.
bool EDropdownbox::OnKeyDown(WPARAM key) {
    keyIsForList_ = (key == VK_RETURN || key == VK_ESCAPE) && Send(CB_GETDROPPEDSTATE);
    return false;
}

EControl::KeyUse EDropdownbox::UseCharacter(wchar_t character, bool ctrl) {
    return keyIsForList_ ? KeyUse::Control : EListControl::UseCharacter(character, ctrl);
}

void EDropdownbox::SaveWindowState() {
    EListControl::SaveWindowState();
    if (editBox_) {
        text_ = GetText();
        isTextOfScript_ = false;
        textSelection_ = static_cast<DWORD>(Send(CB_GETEDITSEL));
    }
    isChoosing_ = false;
}

void EDropdownbox::RestoreWindowState() {
    EListControl::RestoreWindowState();
    const std::optional<std::string> text = text_;
    Choose(Has(current_) ? current_ : 0);
    if (!editBox_ || !text) return;
    SetWindowText(*text);
    Send(CB_SETEDITSEL, 0, textSelection_);
}

int32_t EDropdownbox::SetEditBox(const Value& value) {
    return SetFixedFlag(value, editBox_);
}

// The field gets the choice only when its event is over, and the form may close before that. What
// the event's handler put there instead has to come after it.
static constexpr WPARAM textTimer = 0xF113;

bool EDropdownbox::OnCommand(int32_t code) {
    if (code != CBN_SELCHANGE) return EListControl::OnCommand(code);
    isChoosing_ = true;
    text_.reset();
    const bool fired = EListControl::OnCommand(code);
    isChoosing_ = GetWindow() != nullptr;
    if (isChoosing_) PostMessageW(GetWindow(), WM_TIMER, textTimer, 0);
    return fired;
}

bool EDropdownbox::OnTimer(WPARAM id) {
    if (id != textTimer) return false;
    isChoosing_ = false;
    if (text_) SetWindowText(*text_);
    return true;
}

std::string EDropdownbox::GetText() const {
    if (!editBox_) return "";
    return GetWindow() && !isChoosing_ ? GetWindowText() : text_.value_or(TextOf(Current()));
}

void EDropdownbox::SetText(const std::string& text) {
    if (!editBox_) return;
    FinishRenewal();
    text_ = text;
    isTextOfScript_ = true;
    SetWindowText(text);
}

void EDropdownbox::Choose(int32_t number) {
    EListControl::Choose(number);
    if (Has(number) || (!number && (GetWindow() || !isTextOfScript_))) text_.reset();
}

}  // namespace corvak
