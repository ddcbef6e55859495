#include "corvak/forms/panel.h"

#include <algorithm>

#include "base/format.h"
#include "corvak/forms/form.h"

namespace corvak {

// ---- Names of settings ----

static constexpr std::string_view orientations[] = {"direct", "row", "col"};
// The first one stands for every unknown name.
static constexpr std::string_view alignments[2][4] = {{"left", "right", "center", "fill"},
                                                      {"top", "bottom", "center", "fill"}};

std::string EPanel::GetOrientation() const {
    return std::string(orientations[static_cast<int32_t>(arrangement_.orientation)]);
}

void EPanel::SetOrientation(const std::string& name) {
    for (int32_t number = 0; number < 3; ++number)
        if (IsOneOf(orientations[number], name))
            arrangement_.orientation = static_cast<Orientation>(number);
}

template <Axis axis>
std::string EPanel::GetAlignment() const {
    return std::string(alignments[axis][static_cast<int32_t>(arrangement_.Align(axis)) - 1]);
}

template <Axis axis>
void EPanel::SetAlignment(const std::string& name) {
    Alignment& align = axis == Across ? arrangement_.alignAcross : arrangement_.alignDown;
    align = Alignment::Near;
    for (int32_t number = 0; number < 4; ++number)
        if (IsOneOf(alignments[axis][number], name)) align = static_cast<Alignment>(number + 1);
}

void EPanel::SetAllMargins(int32_t value) {
    SetDistance<&Arrangement::leftMargin>(value);
    SetDistance<&Arrangement::topMargin>(value);
    SetDistance<&Arrangement::rightMargin>(value);
    SetDistance<&Arrangement::bottomMargin>(value);
}

void EPanel::SetHasBorder(bool hasBorder) {
    hasBorder_ = hasBorder;
    ReapplyStyle(true);
}

static int32_t CannotBeRead(ExtObject&, Result&) {
    return Status::UnknownProperty;
}

static const char* const shown[] = {
    "Orientation",        "HAlign",       "HorzAlignment", "VAlign",
    "VertAlignment",      "Spacing",      "LeftMargin",    "TopMargin",
    "RightMargin",        "BottomMargin", "AllMargins",    "SameWidths",
    "SameHeights",        "SpaceEvenly",  "HasBorder",     "FirstControlInPanel",
    "LastControlInPanel", nullptr};

const Property EPanel::properties[] = {
    {"Orientation", Reads<&EPanel::GetOrientation>, Writes<&EPanel::SetOrientation>},
    {"HAlign|HorzAlignment", Reads<&EPanel::GetAlignment<Across>>,
     Writes<&EPanel::SetAlignment<Across>>},
    {"VAlign|VertAlignment", Reads<&EPanel::GetAlignment<Down>>,
     Writes<&EPanel::SetAlignment<Down>>},
    {"Spacing", Reads<&EPanel::GetDistance<&Arrangement::spacing>>,
     Writes<&EPanel::SetDistance<&Arrangement::spacing>>},
    {"LeftMargin", Reads<&EPanel::GetDistance<&Arrangement::leftMargin>>,
     Writes<&EPanel::SetDistance<&Arrangement::leftMargin>>},
    {"TopMargin", Reads<&EPanel::GetDistance<&Arrangement::topMargin>>,
     Writes<&EPanel::SetDistance<&Arrangement::topMargin>>},
    {"RightMargin", Reads<&EPanel::GetDistance<&Arrangement::rightMargin>>,
     Writes<&EPanel::SetDistance<&Arrangement::rightMargin>>},
    {"BottomMargin", Reads<&EPanel::GetDistance<&Arrangement::bottomMargin>>,
     Writes<&EPanel::SetDistance<&Arrangement::bottomMargin>>},
    {"AllMargins", CannotBeRead, Writes<&EPanel::SetAllMargins>},
    {"SameWidths", Reads<&EPanel::GetSame<&Arrangement::sameWidths>>,
     Writes<&EPanel::SetSame<&Arrangement::sameWidths>>},
    {"SameHeights", Reads<&EPanel::GetSame<&Arrangement::sameHeights>>,
     Writes<&EPanel::SetSame<&Arrangement::sameHeights>>},
    {"HasBorder", Reads<&EPanel::hasBorder_>, Writes<&EPanel::SetHasBorder>},
    {"FirstControlInPanel", Reads<&EPanel::FirstChild>},
    {"LastControlInPanel", Reads<&EPanel::LastChild>},
    {"IsMainPanel", Reads<&EPanel::isMainPanel_>},
};
const Method EPanel::methods[] = {
    {"FindControl", Calls<&EPanel::FindControl>, "Name"},
    {"RecalcLayout", Calls<&EPanel::RecalcLayout>},
};
const Members EPanel::members{properties, methods, shown, &EControl::members};

// ---- What is in it ----

// When a control's window goes another one gets the focus, and its handler may delete more of them.
EPanel::~EPanel() {
    while (!children_.empty()) {
        EControl* child = children_.back();
        RemoveControl(*child);
        ExtObject::Destroy(child);
    }
}

void EPanel::MarkChildren() {
    EControl::MarkChildren();
    for (const EControl* child : children_) MarkHostObject(child->Handle());
}

void EPanel::SetMainPanelOf(EForm& form) {
    isMainPanel_ = true;
    JoinForm(form);
    Fit(form.Along(Across).size.actual, form.Along(Down).size.actual);
}

void EPanel::Fit(int32_t width, int32_t height) {
    const int32_t sizes[2] = {width, height};
    for (const Axis axis : {Across, Down}) {
        Extent& extent = Along(axis);
        extent.place.rule = extent.size.rule = Rule::Fixed;
        extent.place.actual = extent.place.fixed = 0;
        extent.size.actual = extent.size.fixed = sizes[axis];
    }
}

void EPanel::AddControl(EControl& control) {
    EForm* form = GetForm();
    if (!form) return;
    if (EPanel* former = control.GetPanel()) former->RemoveControl(control);
    children_.push_back(&control);
    control.JoinPanel(*this, form->NextControlNumber());
}

void EPanel::RemoveControl(EControl& control) {
    std::erase(children_, &control);
    control.LeavePanel();
}

EControl* EPanel::ChildBeside(const EControl& child, int32_t step) const {
    const auto at = std::find(children_.begin(), children_.end(), &child);
    if (at == children_.end()) return nullptr;
    const size_t place = at - children_.begin() + step;
    return place < children_.size() ? children_[place] : nullptr;
}

EControl* EPanel::FindControlByName(std::string_view name) {
    return Find([&](const EControl& control) { return control.Name() == name; });
}

EControl* EPanel::FindControlByNumber(int32_t number) {
    return Find([&](const EControl& control) { return control.Number() == number; });
}

EControl* EPanel::FindControlByWindow(HWND window) {
    if (!window) return nullptr;
    return Find([&](const EControl& control) { return control.GetWindow() == window; });
}

int32_t EPanel::FindControl(const std::string& name, Result& result) {
    if (name.empty()) return Status::MissingRequiredParameter;
    return result.Set(FindControlByName(name));
}

// ---- Layout ----

// A control that a script has deleted has no handle. It may stay until its own handler has
// returned, but takes no room.
std::vector<EControl*> EPanel::ArrangedChildren() const {
    std::vector<EControl*> children = children_;
    std::erase_if(children, [](const EControl* child) { return !child->Handle(); });
    return children;
}

int32_t EPanel::ContentWidth() const {
    return arrangement_.WantedSize(ArrangedChildren(), Across);
}

int32_t EPanel::ContentHeight() const {
    return arrangement_.WantedSize(ArrangedChildren(), Down);
}

void EPanel::LayoutChildren() {
    arrangement_.Arrange(ArrangedChildren(), Along(Across).size.actual, Along(Down).size.actual);
    ForEachChild([&](EControl& child) {
        // In a row or a column what is hidden has no place.
        if (!child.IsVisible() && arrangement_.orientation != Orientation::Direct) return;
        child.PlaceWindow();
        child.LayoutChildren();
    });
}

void EPanel::RecalcLayout(Result& result) {
    LayoutChildren();
    result.Set(1);
}

POINT EPanel::Origin() const {
    const EPanel* parent = GetPanel();
    if (!parent) return {};
    const POINT origin = parent->Origin();
    return {origin.x + Along(Across).place.actual, origin.y + Along(Down).place.actual};
}

RECT EPanel::CreationRectangle(const EControl& child) const {
    const POINT origin = Origin();
    const RECT wanted = child.ActualRectangle();
    RECT place = {origin.x + wanted.left, origin.y + wanted.top,
                  std::min<LONG>(origin.x + Along(Across).size.actual, origin.x + wanted.right),
                  std::min<LONG>(origin.y + Along(Down).size.actual, origin.y + wanted.bottom)};
    if (place.right <= place.left) place.right = place.left + 10;
    if (place.bottom <= place.top) place.bottom = place.top + 10;
    return place;
}

// ---- Windows ----

// The panel's own window draws its frame, and nothing over what stands in it.
DWORD EPanel::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | (hasBorder_ ? SS_ETCHEDFRAME : 0);
}

void EPanel::MoveBehindControls() {
    for (EPanel* panel = this; panel; panel = panel->GetPanel())
        if (HWND window = panel->GetWindow())
            SetWindowPos(window, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

// What is in a hidden panel is hidden with it, and disabled in a disabled one.
void EPanel::ApplyVisible() {
    EControl::ApplyVisible();
    ForEachChild([](EControl& child) { child.ApplyVisible(); });
}
void EPanel::ApplyEnabled() {
    EControl::ApplyEnabled();
    ForEachChild([](EControl& child) { child.ApplyEnabled(); });
}

// ---- Dumps ----

void EPanel::DumpControl(int32_t indent) const {
    EControl::DumpControl(indent);
    static const char* const orientationTexts[] = {"Direct ", "Row ", "Col "};
    static const char* const alignTexts[2][4] = {{"Left ", "Right ", "Center ", "Fill "},
                                                 {"Top ", "Bottom ", "Center ", "Fill "}};
    const auto align = [&](Axis axis) {
        return alignTexts[axis][static_cast<int32_t>(arrangement_.Align(axis)) - 1];
    };
    const Arrangement& panel = arrangement_;
    PrintLine(std::string(indent + 6, ' ') +
              "Orient=" + orientationTexts[static_cast<int32_t>(panel.orientation)] +
              "(Horz=" + align(Across) + "Vert=" + align(Down) +
              (panel.sameWidths ? "SameWidths " : "") + (panel.sameHeights ? "SameHeights " : "") +
              FormatText("Spacing{%d} Margins(%d,%d,%d,%d)) ", panel.spacing, panel.leftMargin,
                         panel.topMargin, panel.rightMargin, panel.bottomMargin));
    for (const EControl* child : children_) child->DumpControl(indent + 3);
}

}  // namespace corvak
