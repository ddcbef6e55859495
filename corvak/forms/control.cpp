#include "corvak/forms/control.h"

#include "base/format.h"
#include "base/screen_scale.h"
#include "corvak/forms/form.h"
#include "corvak/forms/panel.h"

namespace corvak {

// ---- Members ----

static int32_t RefuseAsUnknown(ExtObject&, const Value&) {
    return Status::UnknownProperty;
}

static const char* const shown[] = {"Name",
                                    "Number",
                                    "Enabled",
                                    "Visible",
                                    "IsTabStop",
                                    "Form",
                                    "Parent",
                                    "OnRightClick",
                                    "NextControlInForm",
                                    "PrevControlInForm",
                                    "NextControlInPanel",
                                    "PrevControlInPanel",
                                    "ClientHeight",
                                    "ClientWidth",
                                    "NumChars",
                                    "NumLines",
                                    nullptr};

const Property EControl::properties[] = {
    {"Name", Reads<&EControl::name_>, Writes<&EControl::SetName>},
    {"Number", Reads<&EControl::number_>},
    {"Enabled", Reads<&EControl::enabled_>, Writes<&EControl::SetEnabled>},
    {"Visible", Reads<&EControl::visible_>, Writes<&EControl::SetVisible>},
    {"IsTabStop|TabStop", Reads<&EControl::GetTabStop>, Writes<&EControl::SetTabStop>},
    {"Form|Parent", Reads<&EControl::GetForm>},
    {"OnRightClick", Reads<&EControl::onRightClick_>, Writes<&EControl::onRightClick_>},
    {"OnSetFocus", Reads<&EControl::onSetFocus_>, Writes<&EControl::onSetFocus_>},
    {"OnKillFocus", Reads<&EControl::onKillFocus_>, Writes<&EControl::onKillFocus_>},
    {"OnMouseOver", Reads<&EControl::onMouseOver_>, Writes<&EControl::onMouseOver_>},
    {"NextControlInForm", Reads<&EControl::Sibling<1>>},
    {"PrevControlInForm", Reads<&EControl::Sibling<-1>>},
    {"NextControlInPanel", Reads<&EControl::Sibling<1>>, RefuseAsUnknown},
    {"PrevControlInPanel", Reads<&EControl::Sibling<-1>>, RefuseAsUnknown},
    {"ClientHeight", Reads<&EControl::GetClientSize<&RECT::bottom>>},
    {"ClientWidth", Reads<&EControl::GetClientSize<&RECT::right>>},
    {"NumChars", Reads<&EControl::numChars_>, Writes<&EControl::numChars_>},
    {"NumLines", Reads<&EControl::numLines_>, Writes<&EControl::numLines_>},
};
const Method EControl::methods[] = {
    {"DumpControl|DumpControls", Calls<&EControl::Dump>},
};
const Members EControl::members{properties, methods, shown, &EWindow::members};

// A class shows its own names and those of every control, but none of a control that it extends.
const char* const* EControl::PropertyNameList(int32_t kind) const {
    if (&GetMembers() != &members) {
        if (kind == 0) return GetMembers().shown;
        --kind;
    }
    const char* const* const lists[] = {members.shown, EWindow::members.shown, baseMembers.shown};
    return kind >= 0 && kind < 3 ? lists[kind] : nullptr;
}

std::string EControl::Text() const {
    return FormatText("%s{Name=%s}", ExtObject::Text(), name_);
}

// What isn't of the right type is ignored here, while the other properties refuse it.
int32_t EControl::SetName(const Value& value) {
    value.Get(name_);
    return 0;
}

// The engine would take every other text for 0, and "TRUE" would disable a control.
static bool ReadState(const Value& value, bool& state) {
    std::string text;
    if (value.Is(extension::ZymTypeString) && !value.Get(text) &&
        text.find_first_of("0123456789") == text.npos)
        return false;
    return value.Get(state) == 0;
}

int32_t EControl::SetEnabled(const Value& value) {
    if (ReadState(value, enabled_)) ApplyEnabled();
    return 0;
}

int32_t EControl::SetVisible(const Value& value) {
    bool visible = false;
    if (ReadState(value, visible)) SetVisibleState(visible);
    return 0;
}

void EControl::SetVisibleState(bool visible) {
    visible_ = visible;
    ApplyVisible();
}

int32_t EControl::SetTabStop(const Value& value) {
    bool tabStop = false;
    if (const int32_t status = value.Get(tabStop)) return status;
    tabStop_ = tabStop;
    ReapplyStyle();
    return 0;
}

// ---- Its place ----

EControl::~EControl() {
    // The form must not find a control that is half gone while its window goes.
    if (EPanel* panel = GetPanel()) panel->RemoveControl(*this);
    DestroyControlWindow();
}

int32_t EControl::Create(Arguments values) {
    const auto isParent = [](const extension::NamedArg& argument) {
        return IsOneOf("FORM|PANEL", argument.name ? argument.name : "");
    };
    const auto orderOf = [this](const extension::NamedArg& argument) {
        const Property* row = GetMembers().FindProperty(argument.name ? argument.name : "");
        return row ? row->order : SetFirst;
    };
    int32_t status = 0;
    for (const extension::NamedArg& argument : values)
        if (isParent(argument) && AttachToParent(Value(argument.value)))
            status = Status::InvalidParameter;
    for (const PropertyOrder order : {SetFirst, Chooses, SetLast})
        for (extension::NamedArg& argument : values)
            if (!isParent(argument) && orderOf(argument) == order) AssignInitial(argument);
    if (!GetPanel()) return Status::MissingRequiredParameter;
    if (GetFormWindow()) {
        AttachWindow();
        RestoreWindowState();
    }
    return status;
}

int32_t EControl::AttachToParent(const Value& value) {
    if (!value.Is(extension::ZymTypeZymObject)) return Status::InvalidParameter;
    auto* panel = value.Object<EPanel>();
    if (auto* form = value.Object<EForm>()) panel = form->MainPanel();
    if (panel && panel != static_cast<EControl*>(this)) panel->AddControl(*this);
    return 0;
}

void EControl::JoinPanel(EPanel& panel, int32_t number) {
    panel_ = &panel;
    form_ = panel.GetForm();
    number_ = number;
    InheritFont();
}

void EControl::JoinForm(EForm& form) {
    form_ = &form;
    InheritFont();
}

EForm* EControl::GetForm() const {
    return form_.Get();
}

HWND EControl::GetFormWindow() const {
    const EForm* form = GetForm();
    return form ? form->GetWindow() : nullptr;
}

template <int32_t step>
EControl* EControl::Sibling() const {
    const EPanel* panel = GetPanel();
    return panel ? panel->ChildBeside(*this, step) : nullptr;
}

bool EControl::IsShown() const {
    return visible_ && (!GetPanel() || GetPanel()->IsShown());
}

bool EControl::IsEnabled() const {
    return enabled_ && (!GetPanel() || GetPanel()->IsEnabled());
}

void EControl::MarkChildren() {
    for (const EventHandler* handler : {&onRightClick_, &onSetFocus_, &onKillFocus_, &onMouseOver_})
        handler->MarkData();
    if (const EForm* form = GetForm()) MarkHostObject(form->Handle());
}

// ---- Its size ----

int32_t EControl::AvailableWidth() const {
    if (const EPanel* panel = GetPanel()) return panel->Along(Across).size.actual;
    return GetForm() ? GetForm()->Along(Across).size.actual : 0;
}

int32_t EControl::AvailableHeight() const {
    if (const EPanel* panel = GetPanel()) return panel->Along(Down).size.actual;
    return GetForm() ? GetForm()->Along(Down).size.actual : 0;
}

int32_t EControl::ContentHeight() const {
    const EForm* form = GetForm();
    if (!form) return 25;
    const int32_t line = form->GetFontMetrics().height * 7 / 4;
    return numLines_ >= 2 ? line * numLines_ : line;
}

template <LONG RECT::*side>
int32_t EControl::GetClientSize() const {
    RECT client{};
    if (window_) GetClientRect(window_, &client);
    return ToScript(client.*side);
}

// ---- Its font ----

void EControl::InheritFont() {
    const EWindow* parent = GetPanel() ? static_cast<const EWindow*>(GetPanel()) : GetForm();
    if (!parent) return;
    const FontChoice& font = parent->Font();
    font_.name = font.name;
    font_.weight = font.weight;
    font_.angle = font.angle;
    font_.size = font.size;
    ApplyFont();
}

void EControl::ApplyFont() {
    const GdiObject<HFONT> former = std::move(fontObject_);  // the window uses it until it has ours
    if (window_ && GetFont()) Send(WM_SETFONT, reinterpret_cast<WPARAM>(GetFont()), true);
}

HFONT EControl::GetFont() const {
    if (!fontObject_) {
        const LOGFONTW font = font_.Describe();
        fontObject_.reset(CreateFontIndirectW(&font));
    }
    return fontObject_.get();
}

FontMetrics EControl::GetFontMetrics() const {
    return window_ ? MeasureFont(window_, GetFont()).InScript() : FontMetrics();
}

SIZE EControl::ScaleByFont(int32_t columns, int32_t rows) const {
    const FontMetrics metrics = GetFontMetrics();
    return {columns * metrics.width, rows * metrics.height};
}

SIZE EControl::MeasureText(const std::string& text) const {
    const SIZE size = MeasureTextIn(window_, GetFont(), TextToWide(text));
    return {ToScript(size.cx), ToScript(size.cy)};
}

// ---- Dumps ----

void EControl::DumpControl(int32_t indent) const {
    PrintLine(DescribeLayout(indent));
}

}  // namespace corvak
