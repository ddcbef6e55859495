#include "corvak/forms/controls/tab_control.h"

#include <commctrl.h>

namespace corvak {

ETabCtrl::ETabCtrl(int32_t typeId) : ECancellingControl(typeId) {
    background_.value = 0x00FFFFFF;
}

void ETabCtrl::MarkChildren() {
    EControl::MarkChildren();
    onSelChange_.MarkData();
    onSelChanging_.MarkData();
}

static const char* const shown[] = {"MultiLine",     "Buttons",  "FlatButtons", "RightJustify",
                                    "Strings",       "TabCount", "SelTab",      "OnSelChange",
                                    "OnSelChanging", nullptr};

const Property ETabCtrl::properties[] = {
    {"Strings", Reads<&ETabCtrl::GetStrings>, Writes<&ETabCtrl::SetStrings>},
    {"TabCount", Reads<&ETabCtrl::Count>},
    {"SelTab", Reads<&ETabCtrl::GetSelTab>, Writes<&ETabCtrl::SetSelTab>, Chooses},
    {"MultiLine", Reads<&ETabCtrl::multiLine_>, Writes<&ETabCtrl::SetFlag<&ETabCtrl::multiLine_>>},
    {"Buttons", Reads<&ETabCtrl::buttons_>, Writes<&ETabCtrl::SetFlag<&ETabCtrl::buttons_>>},
    {"FlatButtons", Reads<&ETabCtrl::flatButtons_>,
     Writes<&ETabCtrl::SetFlag<&ETabCtrl::flatButtons_>>},
    {"RightJustify", Reads<&ETabCtrl::rightJustify_>,
     Writes<&ETabCtrl::SetFlag<&ETabCtrl::rightJustify_>>},
    {"OnSelChange", Reads<&ETabCtrl::onSelChange_>, Writes<&ETabCtrl::onSelChange_>},
    {"OnSelChanging", Reads<&ETabCtrl::onSelChanging_>, Writes<&ETabCtrl::onSelChanging_>},
};
const Method ETabCtrl::methods[] = {
    {"Clear", Calls<&ETabCtrl::RemoveAll>},
    {"AddTab", Calls<&ETabCtrl::AddTab>, "Value, Before"},
    {"DeleteTab", Calls<&ETabCtrl::DeleteTab>, "Number"},
    {"GetTabText", Calls<&ETabCtrl::GetTabText>, "Number"},
    {"SetTabText", Calls<&ETabCtrl::SetTabText>, "Number, Value"},
};
const Members ETabCtrl::members{properties, methods, shown, &ECancellingControl::members};

// ---- The window ----

DWORD ETabCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | (buttons_ ? TCS_BUTTONS : 0) |
           (buttons_ && flatButtons_ ? TCS_FLATBUTTONS : 0) | (multiLine_ ? TCS_MULTILINE : 0);
}

void ETabCtrl::SaveWindowState() {
    texts_ = GetStrings();
    selected_ = GetSelTab();
}

void ETabCtrl::RestoreWindowState() {
    const int32_t selected = selected_;
    SetStrings(texts_);
    selected_ = Has(selected) ? selected : 0;
    if (selected_) SetSelTab(selected_);
}

bool ETabCtrl::OnNotify(NMHDR& notification, LRESULT& answer) {
    if (notification.code == TCN_SELCHANGE) return FireHandler(onSelChange_);
    if (notification.code != TCN_SELCHANGING) return false;
    NamedVarArray variables;
    AddVariables(variables);
    bool refused = false;
    const bool asked = AskHandler(onSelChanging_, variables, refused);
    // After an arrow key the strip may change its tab all the same, and tells nobody.
    if (refused && GetWindow()) PostMessageW(GetWindow(), TCM_SETCURSEL, GetSelTab() - 1, 0);
    answer = refused;
    return asked;
}

// ---- Tabs ----

int32_t ETabCtrl::Count() const {
    return static_cast<int32_t>(GetWindow() ? Send(TCM_GETITEMCOUNT) : texts_.size());
}

std::string ETabCtrl::TextOf(int32_t number) const {
    if (!Has(number)) return "";
    if (!GetWindow()) return texts_[number - 1];
    // The strip doesn't tell how long a text is.
    std::wstring text(100, 0);
    TCITEMW item{TCIF_TEXT};
    do {
        text.assign(text.size() * 2, 0);
        item.pszText = text.data();
        item.cchTextMax = static_cast<int>(text.size());
        if (!Send(TCM_GETITEMW, number - 1, reinterpret_cast<LPARAM>(&item))) return "";
    } while (wcslen(item.pszText) + 1 >= text.size());
    return TextFromWide(item.pszText);
}

std::vector<std::string> ETabCtrl::GetStrings() const {
    std::vector<std::string> texts;
    for (int32_t number = 1, count = Count(); number <= count; ++number)
        texts.push_back(TextOf(number));
    return texts;
}

void ETabCtrl::SetStrings(const std::vector<std::string>& strings) {
    texts_ = strings;
    if (!GetWindow()) return;
    Send(TCM_DELETEALLITEMS);
    for (int32_t number = 1; const std::string& text : strings) Show(number++, text);
}

void ETabCtrl::Show(int32_t number, const std::string& text) {
    std::wstring wide = TextToWide(text);
    TCITEMW item{TCIF_TEXT};
    item.pszText = wide.data();
    Send(TCM_INSERTITEMW, number - 1, reinterpret_cast<LPARAM>(&item));
}

int32_t ETabCtrl::GetSelTab() const {
    return GetWindow() ? static_cast<int32_t>(Send(TCM_GETCURSEL)) + 1 : selected_;
}

void ETabCtrl::SetSelTab(int32_t number) {
    selected_ = number;
    if (Has(number)) Send(TCM_SETCURSEL, number - 1);
}

void ETabCtrl::RemoveAll() {
    Send(TCM_DELETEALLITEMS);
    texts_.clear();
    selected_ = -1;
}

void ETabCtrl::AddTab(const std::string& text, int32_t before) {
    const int32_t number = Has(before) ? before : Count() + 1;
    if (GetWindow()) return Show(number, text);
    if (Has(selected_) && selected_ >= number) ++selected_;
    texts_.insert(texts_.begin() + number - 1, text);
}

void ETabCtrl::DeleteTab(int32_t number) {
    if (!Has(number)) return;
    if (GetWindow()) {
        Send(TCM_DELETEITEM, number - 1);
        return;
    }
    if (selected_ == number)
        selected_ = 0;
    else if (Has(selected_) && selected_ > number)
        --selected_;
    texts_.erase(texts_.begin() + number - 1);
}

int32_t ETabCtrl::GetTabText(int32_t number, Result& result) {
    if (Has(number)) return result.Set(TextOf(number));
    return GetWindow() ? Status::OutOfRange : 0;
}

int32_t ETabCtrl::SetTabText(int32_t number, const std::optional<std::string>& text,
                             Result& result) {
    if (!text || !Has(number)) return GetWindow() ? Status::OutOfRange : 0;
    if (!GetWindow()) {
        texts_[number - 1] = *text;
        return 0;
    }
    std::wstring wide = TextToWide(*text);
    TCITEMW item{TCIF_TEXT};
    item.pszText = wide.data();
    return result.Set(
        static_cast<int32_t>(Send(TCM_SETITEMW, number - 1, reinterpret_cast<LPARAM>(&item))));
}

}  // namespace corvak
