#include "corvak/forms/form.h"

#include <algorithm>
#include <utility>

#include "base/screen_scale.h"
#include "corvak/forms/button.h"
#include "corvak/forms/form_window.h"
#include "corvak/forms/menu.h"

namespace corvak {

// ---- Members ----

static const char* const shown[] = {"EnableToolTips",
                                    "WindowState",
                                    "MinimizeBox",
                                    "MaximizeBox",
                                    "CanResize",
                                    "ControlCount",
                                    "FirstFocus",
                                    "CurrentFocus",
                                    "LastControl",
                                    "IsOnScreen",
                                    "OnClose",
                                    "OnInitForm",
                                    "OnRightClick",
                                    "OnSize",
                                    "OnMove",
                                    "MenuBar",
                                    "FirstControlInForm",
                                    "LastControlInForm",
                                    "ReturnValue",
                                    "CloseForm",
                                    "ClientHeight",
                                    "ClientWidth",
                                    nullptr};

const Property EForm::properties[] = {
    {"WindowState", Reads<&EForm::GetWindowState>, Writes<&EForm::SetWindowState>},
    {"EnableToolTips", Reads<&EForm::GetSetting<&Frame::toolTips>>,
     Writes<&EForm::SetSetting<&Frame::toolTips>>},
    {"MinimizeBox", Reads<&EForm::GetSetting<&Frame::minimizeBox>>,
     Writes<&EForm::SetSetting<&Frame::minimizeBox>>},
    {"MaximizeBox", Reads<&EForm::GetSetting<&Frame::maximizeBox>>,
     Writes<&EForm::SetSetting<&Frame::maximizeBox>>},
    {"CanResize", Reads<&EForm::GetSetting<&Frame::canResize>>,
     Writes<&EForm::SetSetting<&Frame::canResize>>},
    {"ControlCount", Reads<&EForm::controlCount_>},
    {"FirstFocus", Reads<&EForm::firstFocus_>, Writes<&EForm::firstFocus_>},
    {"CurrentFocus", Reads<&EForm::GetCurrentFocus>, Writes<&EForm::SetCurrentFocus>},
    {"LastControl", Reads<&EForm::GetLastControl>},
    {"IsOnScreen", Reads<&EForm::IsOnScreen>},
    {"OnClose", Reads<&EForm::onClose_>, Writes<&EForm::SetHandler<&EForm::onClose_>>},
    {"OnSize", Reads<&EForm::onSize_>, Writes<&EForm::SetHandler<&EForm::onSize_>>},
    {"OnMove", Reads<&EForm::onMove_>, Writes<&EForm::SetHandler<&EForm::onMove_>>},
    {"OnInitForm", Reads<&EForm::onInitForm_>, Writes<&EForm::SetHandler<&EForm::onInitForm_>>},
    {"OnRightClick", Reads<&EForm::onRightClick_>,
     Writes<&EForm::SetHandler<&EForm::onRightClick_>>},
    {"MenuBar", Reads<&EForm::MenuBar>, Writes<&EForm::SetMenuBar>},
    {"FirstControlInForm", Reads<&EForm::FirstControl>},
    {"LastControlInForm", Reads<&EForm::LastControl>},
    {"ReturnValue", Reads<&EForm::GetReturnValue>, Writes<&EForm::SetReturnValue>},
    {"CloseForm", Reads<&EForm::GetCloseForm>, Writes<&EForm::SetCloseForm>},
    {"ClientHeight", Reads<&EForm::GetClientSize<Down>>},
    {"ClientWidth", Reads<&EForm::GetClientSize<Across>>},
    {"NcHeight", Reads<&EForm::GetFrameSize<Down>>},
    {"NcWidth", Reads<&EForm::GetFrameSize<Across>>},
    {"MainPanel", Reads<&EForm::MainPanel>},
};
const Method EForm::methods[] = {
    {"ShowModal", Calls<&EForm::ShowForm<false>>},
    {"ShowModeless", Calls<&EForm::ShowForm<true>>},
    {"FindControl", Calls<&EForm::FindControl>, "Name"},
    {"RecalcLayout", Calls<&EForm::RecalcLayout>, "ResizeForm"},
    {"BringToTop", Calls<&EForm::BringToTop>},
    {"DumpFormControls", Calls<&EForm::DumpFormControls>},
};
const Members EForm::members{properties, methods, shown, &EWindow::members};

// ---- Life ----

EForm::EForm(int32_t typeId) : EWindow(typeId) {
    font_ = {"MS Sans Serif", "Normal", "Normal", "", 12, 0};
}

EForm::~EForm() {
    if (window_) window_->Retire();
    ExtObject::Destroy(mainPanel_.Get());
}

int32_t EForm::Create(Arguments values) {
    OwnedObject<EPanel> panel(new EPanel);
    mainPanel_ = panel.get();
    panel.release()->SetMainPanelOf(*this);
    return ExtObject::Create(values);
}

void EForm::MarkChildren() {
    for (const EventHandler* handler :
         {&onInitForm_, &onClose_, &onRightClick_, &onSize_, &onMove_})
        handler->MarkData();
    if (mainPanel_) MarkHostObject(mainPanel_->Handle());
    for (const ObjectLink<EMenu>* menu : {&menuBar_, &popupMenu_})
        if (*menu) MarkHostObject(menu->Get()->Handle());
}

bool EForm::FireHandler(const EventHandler& handler) {
    if (!handler.IsSet()) return false;
    NamedVarArray variables;
    variables.Add("EFORMVAR", this);
    FireEvent(*this, handler, variables);
    return true;
}

// ---- Its controls ----

EControl* EForm::FindControlByName(std::string_view name) const {
    return mainPanel_ ? mainPanel_->FindControlByName(name) : nullptr;
}

EControl* EForm::FindControlByNumber(int32_t number) const {
    return mainPanel_ ? mainPanel_->FindControlByNumber(number) : nullptr;
}

EControl* EForm::FindControlByWindow(HWND window) const {
    for (; window && window != GetWindow(); window = GetParent(window))
        if (EControl* control = mainPanel_ ? mainPanel_->FindControlByWindow(window) : nullptr)
            return control;
    return nullptr;
}

EControl* EForm::DefaultButton() const {
    if (!mainPanel_) return nullptr;
    return mainPanel_->Find([](const EControl& control) {
        const auto* button = dynamic_cast<const EButton*>(&control);
        return button && button->IsDefaultButton();
    });
}

EControl* EForm::FirstControl() const {
    return mainPanel_ && !mainPanel_->Children().empty() ? mainPanel_->Children().front() : nullptr;
}

EControl* EForm::LastControl() const {
    return mainPanel_ && !mainPanel_->Children().empty() ? mainPanel_->Children().back() : nullptr;
}

int32_t EForm::GetByIndex(const Value& index, Result& result) {
    const EControl* control = nullptr;
    int32_t number = 0;
    std::string name;
    if (index.Is(extension::ZymTypeInteger) && !index.Get(number) && number > 0)
        control = FindControlByNumber(number);
    else if (index.Is(extension::ZymTypeString) && !index.Get(name))
        control = FindControlByName(name);
    return result.Set(control);
}

int32_t EForm::FindControl(const std::string& name, Result& result) {
    if (!name.empty()) return result.Set(FindControlByName(name));
    result.Set(Status::MissingRequiredParameter);
    return Status::MissingRequiredParameter;
}

std::string EForm::GetLastControl() const {
    return lastControl_ ? lastControl_->Name() : "";
}

std::string EForm::GetCurrentFocus() const {
    const EControl* control = GetWindow() ? FindControlByWindow(GetFocus()) : nullptr;
    return control ? control->Name() : "";
}

void EForm::SetCurrentFocus(const std::string& name) {
    const EControl* control = GetWindow() ? FindControlByName(name) : nullptr;
    if (control && control->GetWindow()) SetFocus(control->GetWindow());
}

// ---- Its frame ----

// A text is true when it says so; everything else is a number.
static int32_t ReadSetting(const Value& value, bool& setting) {
    if (!value.Is(extension::ZymTypeString)) return value.Get(setting);
    std::string text;
    if (const int32_t status = value.Get(text)) return status;
    setting = IsOneOf("TRUE", text);
    return 0;
}

template <bool EForm::Frame::*setting>
int32_t EForm::SetSetting(const Value& value) {
    if (!value.Cell()) return Status::InternalError;
    if (const int32_t status = ReadSetting(value, frame_.*setting)) return status;
    if (GetWindow()) window_->ApplyFrame();
    return 0;
}

std::string EForm::GetWindowState() const {
    int32_t state = frame_.state;
    if (HWND window = GetWindow())
        state = IsIconic(window) ? SW_MINIMIZE : IsZoomed(window) ? SW_MAXIMIZE : SW_SHOWNORMAL;
    return state == SW_MINIMIZE ? "Minimized" : state == SW_MAXIMIZE ? "Maximized" : "Normal";
}

void EForm::SetWindowState(const std::string& name) {
    frame_.state = IsOneOf("MINIMIZE|MINIMIZED", name)   ? SW_MINIMIZE
                   : IsOneOf("MAXIMIZE|MAXIMIZED", name) ? SW_MAXIMIZE
                                                         : SW_SHOWNORMAL;
    if (HWND window = GetWindow()) ShowWindow(window, frame_.state);
}

// The controls take their fonts from the panel when they join it.
void EForm::ApplyFont() {
    if (mainPanel_) mainPanel_->InheritFont();
}

void EForm::ApplyCaption() {
    if (HWND window = GetWindow()) SetWindowTextW(window, TextToWide(Caption()).c_str());
}

EMenu* EForm::MenuBar() const {
    return menuBar_.Get();
}

EMenu* EForm::PopupMenu() const {
    return popupMenu_.Get();
}

void EForm::SetPopupMenu(EMenu& menu) {
    popupMenu_ = &menu;
}

void EForm::SetMenuBar(const Value& value) {
    auto* menu = value.Object<EMenu>();
    if (!menu || menu->TypeId() != ExtTypeId::MenuBar) return;
    menuBar_ = menu;
    if (GetWindow()) window_->InstallMenuBar();
}

// ---- Showing it ----

HWND EForm::GetWindow() const {
    return window_ ? window_->Shown() : nullptr;
}

int32_t EForm::Show(bool modeless) {
    const auto window = std::make_shared<FormWnd>(*this, modeless, IsCalledWithinCall());
    // When the former one goes, a handler may ask for yet another: that has the last word.
    if (const auto former = std::exchange(window_, window)) former->Retire();
    return window->Show();
}

template <bool modeless>
int32_t EForm::ShowForm(Result& result) {
    clickedValue_.reset();
    const int32_t status = Show(modeless);
    result.Set(GetReturnValue());
    return status;
}

void EForm::SetReturnValue(int32_t value) {
    returnValue_ = value;
    clickedValue_.reset();
}

int32_t EForm::GetCloseForm() const {
    return window_ && window_->IsClosing();
}

int32_t EForm::SetCloseForm(const Value& value) {
    if (!value.Cell()) return Status::MissingObject;
    bool close = false;
    if (const int32_t status = ReadSetting(value, close)) return status;
    if (!close) clickedValue_.reset();
    if (GetWindow()) {
        const FormCall call(this);
        window_->RequestClose(close);
    }
    return 0;
}

void EForm::RequestClose() {
    const FormCall call(this);
    if (GetWindow()) window_->RequestClose(true);
}

int32_t EForm::BringToTop(Result& result) {
    HWND window = GetWindow();
    return result.Set(window && BringWindowToTop(window));
}

// ---- Layout ----

FontMetrics EForm::GetFontMetrics() const {
    return GetWindow() ? window_->Metrics() : FontMetrics();
}

int32_t EForm::AvailableWidth() const {
    return ToScript(GetSystemMetrics(SM_CXSCREEN));
}

int32_t EForm::AvailableHeight() const {
    return ToScript(GetSystemMetrics(SM_CYFULLSCREEN));
}

// Before there is a window, its frame can only be guessed.
template <Axis axis>
int32_t EForm::GetFrameSize() const {
    if (axis == Across)
        return ToScript(2 * (GetSystemMetrics(SM_CXDLGFRAME) + GetSystemMetrics(SM_CXBORDER)));
    return ToScript(GetSystemMetrics(SM_CYCAPTION) +
                    2 * (GetSystemMetrics(SM_CYDLGFRAME) + GetSystemMetrics(SM_CYBORDER)));
}

template <Axis axis>
int32_t EForm::GetClientSize() const {
    HWND window = GetWindow();
    if (!window) return Along(axis).size.actual - GetFrameSize<axis>();
    RECT client{};
    GetClientRect(window, &client);
    return ToScript(axis == Across ? client.right : client.bottom);
}

int32_t EForm::ContentWidth() const {
    if (!mainPanel_) return AvailableWidth() / 2;
    return mainPanel_->ContentWidth() +
           (GetWindow() ? window_->FrameSize().cx : GetFrameSize<Across>());
}

int32_t EForm::ContentHeight() const {
    if (!mainPanel_) return AvailableHeight() / 2;
    return mainPanel_->ContentHeight() +
           (GetWindow() ? window_->FrameSize().cy : GetFrameSize<Down>());
}

void EForm::ComputePlacement() {
    for (const Axis axis : {Down, Across}) {
        Measure& place = Along(axis).place;
        if (place.rule == Rule::None) place.actual = Available(axis) / 4;
        ComputePlace(axis);
    }
    for (const Axis axis : {Across, Down}) {
        ComputeSize(axis);
        StayOnScreen(axis, 0);
    }
}

// A form that says nothing of its place keeps its buttons on the screen when it grows, as far as
// there is room. Where the user has moved it beyond the edge it stays.
void EForm::StayOnScreen(Axis axis, int32_t formerSize) {
    Extent& extent = Along(axis);
    int32_t& place = extent.place.actual;
    MONITORINFO monitor{sizeof monitor};
    const POINT corner = {ToScreen(Along(Across).place.actual), ToScreen(Along(Down).place.actual)};
    if (extent.place.rule != Rule::None ||
        !GetMonitorInfoW(MonitorFromPoint(corner, MONITOR_DEFAULTTONEAREST), &monitor))
        return;
    const RECT& area = monitor.rcWork;
    const int32_t begin = ToScript(axis == Across ? area.left : area.top);
    const int32_t end = ToScript(axis == Across ? area.right : area.bottom);
    if (place >= begin && place + formerSize <= end)
        place = std::clamp(end - extent.size.actual, begin, place);
}

void EForm::FitMainPanel() {
    if (!GetWindow()) return;
    if (mainPanel_) mainPanel_->Fit(GetClientSize<Across>(), GetClientSize<Down>());
    for (const Axis axis : {Across, Down}) {
        int32_t& size = Along(axis).size.actual;
        size = Along(axis).Limit(size);
    }
}

void EForm::Layout() {
    if (mainPanel_) {
        mainPanel_->PlaceWindow();
        mainPanel_->LayoutChildren();
    }
    if (HWND window = GetWindow()) InvalidateRect(window, nullptr, true);
}

int32_t EForm::RecalcLayout(int32_t resizeForm, Result& result) {
    if (!GetWindow() || !window_->IsInitialised()) return result.Set(0);
    const FormCall call(this);
    if (resizeForm) {
        RECT former{};
        GetWindowRect(GetWindow(), &former);
        const int32_t sizes[2] = {ToScript(former.right - former.left),
                                  ToScript(former.bottom - former.top)};
        for (const Axis axis : {Across, Down}) {
            ComputeSize(axis);
            StayOnScreen(axis, sizes[axis]);
        }
        window_->MoveToPlace();
        FitMainPanel();
    }
    Layout();
    return result.Set(1);
}

void EForm::DumpFormControls() {
    PrintLine(DescribeLayout(0));
    if (mainPanel_) mainPanel_->DumpControl(3);
}

}  // namespace corvak
