#include "corvak/forms/controls/range_controls.h"

#include <commctrl.h>

#include <algorithm>

#include "base/screen_scale.h"

namespace corvak {

const Property ERangeControl::properties[] = {
    {"CurrentValue", Reads<&ERangeControl::GetPosition>, Writes<&ERangeControl::SetPosition>},
    {"MinValue", Reads<&ERangeControl::minimum_>,
     Writes<&ERangeControl::SetEnd<&ERangeControl::minimum_>>},
    {"MaxValue", Reads<&ERangeControl::maximum_>,
     Writes<&ERangeControl::SetEnd<&ERangeControl::maximum_>>},
};
const Members ERangeControl::members{properties, {}, nullptr, &EControl::members};

int32_t ERangeControl::Limit(int64_t position) const {
    return static_cast<int32_t>(std::clamp<int64_t>(position, Minimum(), Maximum()));
}

void ERangeControl::RestoreWindowState() {
    minimum_ = Minimum();
    position_ = Limit(position_);
    ShowRange(minimum_, maximum_);
    ShowPosition(position_);
}

void ERangeControl::SetPosition(int32_t position) {
    position_ = position;
    if (GetWindow()) ShowPosition(position);
}

// ---- The scroll bar ----

EScrollbar::EScrollbar(int32_t typeId) : ERangeControl(typeId) {
    background_.value = 0x00FFFFFF;
}

void EScrollbar::MarkChildren() {
    EControl::MarkChildren();
    onChange_.MarkData();
}

static const char* const shownOfScrollBar[] = {"CurrentValue", "MinValue", "MaxValue", "Position",
                                               "PageIncr",     "LineIncr", "OnChange", nullptr};

const Property EScrollbar::properties[] = {
    {"Position", Reads<&EScrollbar::GetOrientation>, Writes<&EScrollbar::SetOrientation>},
    {"PageIncr", Reads<&EScrollbar::pageStep_>, Writes<&EScrollbar::pageStep_>},
    {"LineIncr", Reads<&EScrollbar::lineStep_>, Writes<&EScrollbar::lineStep_>},
    {"OnChange", Reads<&EScrollbar::onChange_>, Writes<&EScrollbar::onChange_>},
};
const Members EScrollbar::members{properties, {}, shownOfScrollBar, &ERangeControl::members};

DWORD EScrollbar::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | (horizontal_ ? SBS_HORZ : SBS_VERT);
}

int32_t EScrollbar::ContentWidth() const {
    return horizontal_ ? 50 : ToScript(GetSystemMetrics(SM_CXVSCROLL));
}

int32_t EScrollbar::ContentHeight() const {
    return horizontal_ ? ToScript(GetSystemMetrics(SM_CYHSCROLL)) : 50;
}

int32_t EScrollbar::SetOrientation(const Value& value) {
    const bool former = horizontal_;
    std::string text;
    if (value.Is(extension::ZymTypeInteger)) {
        value.Get(horizontal_);
    } else if (const int32_t status = value.Get(text)) {
        return status;
    } else {
        horizontal_ = text.starts_with('H') || text.starts_with('h');
    }
    return horizontal_ == former ? 0 : RenewWindow();
}

int32_t EScrollbar::ShownPosition() const {
    return GetScrollPos(GetWindow(), SB_CTL);
}

void EScrollbar::ShowPosition(int32_t position) {
    SetScrollPos(GetWindow(), SB_CTL, position, true);
}

void EScrollbar::ShowRange(int32_t minimum, int32_t maximum) {
    SetScrollRange(GetWindow(), SB_CTL, minimum, maximum, true);
}

int64_t EScrollbar::PlaceAfter(int32_t action) const {
    const int64_t position = ShownPosition();
    switch (action) {
        case SB_LINEUP:
            return position - lineStep_;
        case SB_LINEDOWN:
            return position + lineStep_;
        case SB_PAGEUP:
            return position - pageStep_;
        case SB_PAGEDOWN:
            return position + pageStep_;
        case SB_THUMBPOSITION:
            return dragged_;
        case SB_TOP:
            return Minimum();
        case SB_BOTTOM:
            return Maximum();
    }
    return position;
}

// The bar moves when the action has ended.
void EScrollbar::OnScroll(int32_t action) {
    if (action == SB_THUMBTRACK) return;
    if (action != SB_ENDSCROLL) {
        SCROLLINFO info{sizeof(info), SIF_TRACKPOS};
        GetScrollInfo(GetWindow(), SB_CTL, &info);
        dragged_ = info.nTrackPos;
        pending_ = action;
        return;
    }
    const int32_t position = Limit(PlaceAfter(pending_));
    pending_ = -1;
    if (position != ShownPosition()) ShowPosition(position);
    FireHandler(onChange_);
}

// ---- The progress bar ----

static const char* const shownOfProgressBar[] = {"CurrentValue", "MinValue", "MaxValue", nullptr};

const Members EProgressbar::members{{}, {}, shownOfProgressBar, &ERangeControl::members};

int32_t EProgressbar::ShownPosition() const {
    return static_cast<int32_t>(Send(PBM_GETPOS));
}

void EProgressbar::ShowPosition(int32_t position) {
    Send(PBM_SETPOS, position);
}

void EProgressbar::ShowRange(int32_t minimum, int32_t maximum) {
    Send(PBM_SETRANGE32, minimum, maximum);
}

}  // namespace corvak
