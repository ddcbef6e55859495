#include "corvak/forms/static_controls.h"

#include <algorithm>

#include "corvak/forms/choices.h"

namespace corvak {

// ---- Labels ----

static const Choice aligns[] = {{"Left", SS_LEFT},
                                {"Center", SS_CENTER},
                                {"Right", SS_RIGHT},
                                {"LeftNoWordWrap", SS_LEFTNOWORDWRAP}};
static const Choice ellipsisStyles[] = {
    {"None", 0}, {"End", SS_ENDELLIPSIS}, {"Path", SS_PATHELLIPSIS}, {"Word", SS_WORDELLIPSIS}};

static const char* const labelShown[] = {"Align", "Sunken", "EllipsisStyle", "NoPrefix", nullptr};

const Property ELabel::properties[] = {
    {"Align", Reads<&ELabel::GetAlign>, Writes<&ELabel::SetAlign>},
    {"Sunken", Reads<&ELabel::sunken_>, Writes<&ELabel::SetSunken>},
    {"EllipsisStyle", Reads<&ELabel::GetEllipsisStyle>, Writes<&ELabel::SetEllipsisStyle>},
    {"NoPrefix", Reads<&ELabel::noPrefix_>, Writes<&ELabel::SetNoPrefix>},
};
const Members ELabel::members{properties, {}, labelShown, &EControl::members};

std::string ELabel::GetAlign() const {
    return NameOfChoice(aligns, align_, "Left");
}

void ELabel::SetAlign(const std::string& name) {
    if (TakeChoice(aligns, name, align_)) ReapplyStyle(true);
}

std::string ELabel::GetEllipsisStyle() const {
    return NameOfChoice(ellipsisStyles, ellipsisStyle_, "None");
}

void ELabel::SetEllipsisStyle(const std::string& name) {
    if (TakeChoice(ellipsisStyles, name, ellipsisStyle_)) ReapplyStyle(true);
}

DWORD ELabel::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | (sunken_ ? SS_SUNKEN : 0) | (noPrefix_ ? SS_NOPREFIX : 0) |
           align_ | ellipsisStyle_;
}

int32_t ELabel::ContentWidth() const {
    const std::string& text = Caption();
    if (text.find('\n') == text.npos) return MeasureText(text + "MM").cx;
    LONG widest = 0;
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        widest = std::max(widest, MeasureText(text.substr(at, end - at) + "M").cx);
        at = end + 1;
    }
    return widest;
}

int32_t ELabel::ContentHeight() const {
    const auto lines = std::count(Caption().begin(), Caption().end(), '\n') + 1;
    return static_cast<int32_t>(lines) * MeasureText("M").cy + 4;
}

// ---- Clicks ----

void ClickableControl::MarkChildren() {
    EControl::MarkChildren();
    onClick_.MarkData();
    onDoubleClick_.MarkData();
}

bool ClickableControl::OnCommand(int32_t code) {
    return (code == STN_CLICKED && FireHandler(onClick_)) ||
           (code == STN_DBLCLK && FireHandler(onDoubleClick_));
}

// ---- Rectangles ----

static const Choice rectangleStyles[] = {
    {"BlackRect", SS_BLACKRECT},     {"GrayRect", SS_GRAYRECT},     {"WhiteRect", SS_WHITERECT},
    {"BlackFrame", SS_BLACKFRAME},   {"GrayFrame", SS_GRAYFRAME},   {"WhiteFrame", SS_WHITEFRAME},
    {"EtchedFrame", SS_ETCHEDFRAME}, {"EtchedHorz", SS_ETCHEDHORZ}, {"EtchedVert", SS_ETCHEDVERT}};

static const char* const rectangleShown[] = {"Style", "OnClick", "OnDblClick", nullptr};

const Property ERectCtrl::properties[] = {
    {"Style", Reads<&ERectCtrl::GetStyle>, Writes<&ERectCtrl::SetStyle>},
    {"OnClick", Reads<&ERectCtrl::onClick_>, Writes<&ERectCtrl::SetHandler<&ERectCtrl::onClick_>>},
    {"OnDblClick", Reads<&ERectCtrl::onDoubleClick_>,
     Writes<&ERectCtrl::SetHandler<&ERectCtrl::onDoubleClick_>>},
};
const Members ERectCtrl::members{properties, {}, rectangleShown, &EControl::members};

std::string ERectCtrl::GetStyle() const {
    return NameOfChoice(rectangleStyles, style_, "EtchedFrame");
}

void ERectCtrl::SetStyle(const std::string& name) {
    if (TakeChoice(rectangleStyles, name, style_)) ReapplyStyle(true);
}

DWORD ERectCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | style_ | NotifyStyle();
}

// ---- Images ----

static const char* const imageShown[] = {"Centered", "OnClick",    "OnDblClick", "Bitmap",
                                         "Icon",     "SystemIcon", nullptr};

const Property EImageBox::properties[] = {
    {"Centered", Reads<&EImageBox::centered_>, Writes<&EImageBox::SetCentered>},
    {"OnClick", Reads<&EImageBox::onClick_>, Writes<&EImageBox::SetHandler<&EImageBox::onClick_>>},
    {"OnDblClick", Reads<&EImageBox::onDoubleClick_>,
     Writes<&EImageBox::SetHandler<&EImageBox::onDoubleClick_>>},
    {"Bitmap", Reads<&EImageBox::GetPicture<&Picture::BitmapName>>,
     Writes<&EImageBox::SetPicture<&Picture::SetBitmap>>},
    {"Icon", Reads<&EImageBox::GetPicture<&Picture::IconName>>,
     Writes<&EImageBox::SetPicture<&Picture::SetIcon>>},
    {"SystemIcon", Reads<&EImageBox::GetPicture<&Picture::IconName>>,
     Writes<&EImageBox::SetPicture<&Picture::SetSystemIcon>>},
};
const Members EImageBox::members{properties, {}, imageShown, &EControl::members};

DWORD EImageBox::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | (picture_.Icon() && !picture_.Bitmap() ? SS_ICON : SS_BITMAP) |
           (centered_ ? SS_CENTERIMAGE : 0) | NotifyStyle();
}

void EImageBox::SetCentered(bool centered) {
    centered_ = centered;
    ReapplyStyle(true);
}

template <void (Picture::*set)(const std::string&)>
void EImageBox::SetPicture(const std::string& name) {
    const Picture former = picture_;  // the window shows it until it has the new one
    (picture_.*set)(name);
    ReapplyStyle(true);
    if (!picture_.Bitmap() && !picture_.Icon()) Send(STM_SETIMAGE, IMAGE_BITMAP);
    ShowPicture();
}

void EImageBox::ShowPicture() const {
    if (HBITMAP bitmap = picture_.Bitmap())
        Send(STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap));
    else if (HICON icon = picture_.Icon())
        Send(STM_SETICON, reinterpret_cast<WPARAM>(icon));
}

// ---- Group boxes ----

// With a title it is another kind of window.
void EGroupbox::ApplyCaption() {
    if (GetWindowText().empty() == Caption().empty())
        SetWindowText(Caption());
    else
        RenewWindow();
}

}  // namespace corvak
