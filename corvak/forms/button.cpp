#include "corvak/forms/button.h"

#include <algorithm>

#include "corvak/forms/choices.h"
#include "corvak/forms/form.h"

namespace corvak {

// ---- Buttons ----

static const Choice horizontalAligns[] = {
    {"Left", BS_LEFT}, {"Right", BS_RIGHT}, {"Center", BS_CENTER}};
static const Choice verticalAligns[] = {
    {"Top", BS_TOP}, {"Bottom", BS_BOTTOM}, {"Center", BS_VCENTER}};

static const char* const buttonShown[] = {"CloseFormWithValue",
                                          "DefaultButton",
                                          "MultiLine",
                                          "Bitmap",
                                          "Icon",
                                          "Align",
                                          "VAlign",
                                          "OnClick",
                                          nullptr};

const Property EButton::properties[] = {
    {"CloseFormWithValue", Reads<&EButton::GetCloseFormWithValue>,
     Writes<&EButton::SetCloseFormWithValue>},
    {"DefaultButton", Reads<&EButton::isDefault_>, Writes<&EButton::SetDefaultButton>},
    {"OnClick", Reads<&EButton::onClick_>, Writes<&EButton::SetOnClick>},
    {"Bitmap", Reads<&EButton::GetPicture<&Picture::BitmapName>>,
     Writes<&EButton::SetPicture<&Picture::SetBitmap>>},
    {"Icon", Reads<&EButton::GetPicture<&Picture::IconName>>,
     Writes<&EButton::SetPicture<&Picture::SetIcon>>},
    {"SystemIcon", Reads<&EButton::GetPicture<&Picture::IconName>>,
     Writes<&EButton::SetPicture<&Picture::SetSystemIcon>>},
    {"MultiLine", Reads<&EButton::multiLine_>, Writes<&EButton::SetMultiLine>},
    {"HorzAlign", Reads<&EButton::GetAlign<&EButton::horizontalAlign_>>,
     Writes<&EButton::SetAlign<&EButton::horizontalAlign_>>},
    {"VertAlign", Reads<&EButton::GetAlign<&EButton::verticalAlign_>>,
     Writes<&EButton::SetAlign<&EButton::verticalAlign_>>},
};
const Members EButton::members{properties, {}, buttonShown, &EControl::members};

template <int32_t EButton::*align>
std::string EButton::GetAlign() const {
    constexpr bool isHorizontal = align == &EButton::horizontalAlign_;
    return NameOfChoice(isHorizontal ? horizontalAligns : verticalAligns, this->*align, "Center");
}

template <int32_t EButton::*align>
void EButton::SetAlign(const std::string& name) {
    constexpr bool isHorizontal = align == &EButton::horizontalAlign_;
    if (TakeChoice(isHorizontal ? horizontalAligns : verticalAligns, name, this->*align))
        ReapplyStyle(true);
}

void EButton::SetDefaultButton(const Value& value) {
    if (!value.Get(isDefault_)) ReapplyStyle(true);
}

void EButton::SetMultiLine(bool multiLine) {
    multiLine_ = multiLine;
    ReapplyStyle(true);
}

template <void (Picture::*set)(const std::string&)>
void EButton::SetPicture(const std::string& name) {
    const Picture former = picture_;  // the window shows it until it has the new one
    (picture_.*set)(name);
    ReapplyStyle(true);
    if (!picture_.Bitmap() && !picture_.Icon()) Send(BM_SETIMAGE, IMAGE_BITMAP);
    ShowPicture();
}

void EButton::ShowPicture() const {
    if (HBITMAP bitmap = picture_.Bitmap())
        Send(BM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap));
    else if (HICON icon = picture_.Icon())
        Send(BM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(icon));
}

void EButton::MarkChildren() {
    EControl::MarkChildren();
    onClick_.MarkData();
}

DWORD EButton::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | (isDefault_ ? BS_DEFPUSHBUTTON : 0) | LineStyle() |
           (picture_.Bitmap() ? BS_BITMAP
            : picture_.Icon() ? BS_ICON
                              : 0) |
           horizontalAlign_ | verticalAlign_;
}

// Beside a box with room for one line, several would show the middle of the text.
DWORD EButton::LineStyle() const {
    const bool hasRoom = !BoxWidth() || Along(Down).size.actual >= 2 * MeasureText("M").cy;
    return multiLine_ && hasRoom ? BS_MULTILINE : 0;
}

int32_t EButton::ContentWidth() const {
    return MeasureText(Caption() + "MM").cx + BoxWidth();
}

int32_t EButton::ContentHeight() const {
    return MeasureText(Caption() + "MM").cy + 6;
}

bool EButton::OnCommand(int32_t code) {
    if (code != BN_CLICKED) return false;
    EForm* form = closeFormWithValue_ ? GetForm() : nullptr;
    if (form) {
        form->SetClickedValue(*closeFormWithValue_);
        form->RequestClose();
    }
    return FireHandler(onClick_) || form;
}

EControl::KeyUse EButton::UseCharacter(wchar_t character, bool) {
    if (character != VK_RETURN || !OnCommand(BN_CLICKED)) return KeyUse::FormFirst;
    if (EForm* form = GetForm()) form->SetLastControl(this);
    return KeyUse::Done;
}

// ---- Check boxes ----

static const char* const checkboxShown[] = {"State", "TextPos", "TriState", nullptr};

const Property ECheckbox::properties[] = {
    {"IsChecked|State", Reads<&ECheckbox::GetCheckState>, Writes<&ECheckbox::SetCheckValue>},
    {"TextPos", Reads<&ECheckbox::GetTextPosition>, Writes<&ECheckbox::SetTextPosition>},
    {"TriState", Reads<&ECheckbox::triState_>, Writes<&ECheckbox::SetTriState>},
};
const Members ECheckbox::members{properties, {}, checkboxShown, &EButton::members};

DWORD ECheckbox::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | (triState_ ? BS_AUTO3STATE : BS_AUTOCHECKBOX) |
           LineStyle() | (textIsLeft_ ? BS_LEFTTEXT : 0);
}

void ECheckbox::SaveWindowState() {
    if (GetWindow()) state_ = static_cast<int32_t>(Send(BM_GETCHECK));
}

void ECheckbox::RestoreWindowState() {
    Send(BM_SETCHECK, state_);
}

int32_t ECheckbox::GetCheckState() {
    SaveWindowState();
    return state_;
}

void ECheckbox::SetCheckState(int32_t state) {
    state_ = state == 0 ? 0 : triState_ && state != 1 ? 2 : 1;
    RestoreWindowState();
}

int32_t ECheckbox::SetCheckValue(int32_t state) {
    SetCheckState(state);
    return 0;
}

void ECheckbox::SetTextPosition(const std::string& name) {
    textIsLeft_ = IsOneOf("LEFT", name);
    ReapplyStyle(true);
}

void ECheckbox::SetTriState(bool triState) {
    triState_ = triState;
    ReapplyStyle(true);
}

// A frame shows where the keyboard is.
void ECheckbox::OnFocusChange(bool hasFocus) {
    const DWORD style = GetWindowLongW(GetWindow(), GWL_STYLE);
    SetWindowLongW(GetWindow(), GWL_STYLE,
                   hasFocus ? style | WS_BORDER : style & ~static_cast<DWORD>(WS_BORDER));
    SetWindowPos(GetWindow(), nullptr, 0, 0, 0, 0,
                 SWP_FRAMECHANGED | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// ---- Radio buttons ----

static const char* const radioButtonShown[] = {"Group", nullptr};

const Property ERadioButton::properties[] = {
    {"Group", Reads<&ERadioButton::group_>, Writes<&ERadioButton::group_>},
};
const Members ERadioButton::members{properties, {}, radioButtonShown, &ECheckbox::members};

DWORD ERadioButton::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_RADIOBUTTON | LineStyle() |
           (textIsLeft_ ? BS_LEFTTEXT : 0);
}

std::vector<ERadioButton*> ERadioButton::Others() const {
    std::vector<ERadioButton*> others;
    if (!GetPanel()) return others;
    for (EControl* child : GetPanel()->Children()) {
        auto* button = dynamic_cast<ERadioButton*>(child);
        if (button && button != this && button->group_ == group_) others.push_back(button);
    }
    return others;
}

// One button of a group is checked: this one, or else the first other one.
void ERadioButton::UpdateGroup() {
    for (ERadioButton* other : Others()) {
        other->SetCheckState(!IsChecked());
        if (!IsChecked()) break;
    }
}

int32_t ERadioButton::SetCheckValue(int32_t state) {
    SetCheckState(state);
    UpdateGroup();
    return 0;
}

void ERadioButton::OnWindowMade() {
    bool othersChecked = false;
    for (const ERadioButton* other : Others()) othersChecked |= other->IsChecked();
    if (!IsChecked() && !othersChecked) SetCheckState(1);
    if (IsChecked() && othersChecked) UpdateGroup();
}

// Windows gives the checked button a tab stop, whatever the script says, and takes it from the
// others.
void ERadioButton::RestoreWindowState() {
    ECheckbox::RestoreWindowState();
    if (GetWindow() && !GetTabStop())
        SetWindowLongW(GetWindow(), GWL_STYLE,
                       GetWindowLongW(GetWindow(), GWL_STYLE) & ~static_cast<DWORD>(WS_TABSTOP));
}

// So the arrow keys choose in the group.
bool ERadioButton::OnKeyDown(WPARAM key) {
    const bool back = key == VK_UP || key == VK_LEFT;
    if (!back && key != VK_DOWN && key != VK_RIGHT) return false;
    std::vector<ERadioButton*> others = Others();
    std::erase_if(others, [](const ERadioButton* other) {
        return !other->GetWindow() || !other->IsShown() || !other->IsEnabled();
    });
    if (others.empty()) return true;
    // The next one, and the first one after the last.
    const auto next = std::find_if(others.begin(), others.end(), [&](const ERadioButton* other) {
        return other->Number() > Number();
    });
    const ERadioButton* chosen = back ? (next == others.begin() ? others.back() : next[-1])
                                      : (next == others.end() ? others.front() : *next);
    const HWND window = chosen->GetWindow();
    SetFocus(window);  // which may run scripts
    if (IsWindow(window) && !SendMessageW(window, BM_GETCHECK, 0, 0))
        SendMessageW(window, BM_CLICK, 0, 0);
    return true;
}

bool ERadioButton::OnCommand(int32_t code) {
    if (code == BN_CLICKED) SetCheckValue(1);
    return ECheckbox::OnCommand(code);
}

}  // namespace corvak
