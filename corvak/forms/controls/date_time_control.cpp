#include "corvak/forms/controls/date_time_control.h"

#include <commctrl.h>

#include <algorithm>

#include "base/screen_scale.h"
#include "corvak/data/date_time.h"
#include "corvak/forms/choices.h"

namespace corvak {

EDateTimeCtrl::EDateTimeCtrl(int32_t typeId) : EControl(typeId) {
    GetLocalTime(&time_);
}

void EDateTimeCtrl::MarkChildren() {
    EControl::MarkChildren();
    for (const EventHandler* handler : {&onDropDown_, &onCloseUp_, &onDateTimeChange_})
        handler->MarkData();
}

static const char* const shown[] = {"Format",    "UpDown",           "ShowNone",    "AppCanParse",
                                    "DateTime",  "StartDateTime",    "EndDateTime", "OnDropDown",
                                    "OnCloseUp", "OnDateTimeChange", nullptr};

const Property EDateTimeCtrl::properties[] = {
    {"DisplayFormat", Reads<&EDateTimeCtrl::GetFormat>, Writes<&EDateTimeCtrl::SetFormat>},
    {"UpDown", Reads<&EDateTimeCtrl::upDown_>, Writes<&EDateTimeCtrl::SetUpDown>},
    {"DateTime", Reads<&EDateTimeCtrl::GetDateTime>, Writes<&EDateTimeCtrl::SetDateTime>},
    {"OnDropDown", Reads<&EDateTimeCtrl::onDropDown_>, Writes<&EDateTimeCtrl::onDropDown_>},
    {"OnCloseUp", Reads<&EDateTimeCtrl::onCloseUp_>, Writes<&EDateTimeCtrl::onCloseUp_>},
    {"OnDateTimeChange", Reads<&EDateTimeCtrl::onDateTimeChange_>,
     Writes<&EDateTimeCtrl::onDateTimeChange_>},
};
const Method EDateTimeCtrl::methods[] = {
    {"SetRange", Calls<&EDateTimeCtrl::SetRange>, "StartDate, EndDate"},
};
const Members EDateTimeCtrl::members{properties, methods, shown, &EControl::members};

// ---- The window ----

DWORD EDateTimeCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_TABSTOP | format_ | (upDown_ ? DTS_UPDOWN : 0);
}

// Room for any date. Without a window, or when it doesn't know, as others.
int32_t EDateTimeCtrl::ContentWidth() const {
    SIZE ideal{};
    Send(DTM_GETIDEALSIZE, 0, reinterpret_cast<LPARAM>(&ideal));
    return std::max(EControl::ContentWidth(), ToScript(ideal.cx));
}

void EDateTimeCtrl::SaveWindowState() {
    Send(DTM_GETSYSTEMTIME, 0, reinterpret_cast<LPARAM>(&time_));
}

void EDateTimeCtrl::RestoreWindowState() {
    ShowRange();
    ShowTime();
}

bool EDateTimeCtrl::OnNotify(NMHDR& notification, LRESULT&) {
    switch (notification.code) {
        case DTN_DATETIMECHANGE:
            return FireHandler(onDateTimeChange_);
        case DTN_DROPDOWN:
            return FireHandler(onDropDown_);
        case DTN_CLOSEUP:
            return FireHandler(onCloseUp_);
    }
    return false;
}

// ---- What it shows ----

static constexpr Choice formats[] = {
    {"SHORTDATEFORMAT", DTS_SHORTDATEFORMAT},
    {"LONGDATEFORMAT", DTS_LONGDATEFORMAT},
    {"TIMEFORMAT", DTS_TIMEFORMAT},
};

std::string EDateTimeCtrl::GetFormat() const {
    return NameOfChoice(formats, format_, "");
}

void EDateTimeCtrl::SetFormat(const std::string& name) {
    const int32_t former = format_;
    if (TakeChoice(formats, name, format_) && format_ != former) RenewWindow();
}

int32_t EDateTimeCtrl::SetUpDown(const Value& value) {
    return SetFixedFlag(value, upDown_);
}

// ---- Dates ----

static int32_t ReadDate(const Value& value, std::optional<SYSTEMTIME>& time) {
    const OwnedObject<EDateTime> date(new EDateTime);
    if (const int32_t status = date->SetProperty("VALUE", value)) return status;
    time = date->GetDate().SystemTime();
    return time ? 0 : Status::InvalidDataType;
}

int32_t EDateTimeCtrl::GetDateTime(Result& result) {
    if (GetWindow()) SaveWindowState();
    return result.Set(new EDateTime(Date::FromParts(
        {time_.wYear, time_.wMonth, time_.wDay, time_.wHour, time_.wMinute, time_.wSecond})));
}

int32_t EDateTimeCtrl::SetDateTime(const Value& value) {
    std::optional<SYSTEMTIME> time;
    if (const int32_t status = ReadDate(value, time)) return status;
    time_ = *time;
    ShowTime();
    return 0;
}

// An end that isn't given has no limit.
int32_t EDateTimeCtrl::SetRange(const Value& start, const Value& end) {
    std::optional<SYSTEMTIME> first, last;
    if (start.IsGiven())
        if (const int32_t status = ReadDate(start, first)) return status;
    if (end.IsGiven())
        if (const int32_t status = ReadDate(end, last)) return status;
    first_ = first;
    last_ = last;
    SaveWindowState();
    ShowRange();
    ShowTime();
    return 0;
}

// The last day is allowed as a whole.
static SYSTEMTIME EndOf(SYSTEMTIME time) {
    if (!time.wHour && !time.wMinute && !time.wSecond) {
        time.wHour = 23;
        time.wMinute = time.wSecond = 59;
    }
    return time;
}

static bool IsBefore(const SYSTEMTIME& a, const SYSTEMTIME& b) {
    FILETIME first{}, second{};
    SystemTimeToFileTime(&a, &first);
    SystemTimeToFileTime(&b, &second);
    return CompareFileTime(&first, &second) < 0;
}

// The nearest time that is allowed: the window would go on showing its former one.
void EDateTimeCtrl::ShowTime() {
    if (first_ && IsBefore(time_, *first_)) time_ = *first_;
    if (last_ && IsBefore(EndOf(*last_), time_)) time_ = *last_;
    Send(DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&time_));
}

void EDateTimeCtrl::ShowRange() {
    const SYSTEMTIME range[2] = {first_.value_or(SYSTEMTIME()),
                                 last_ ? EndOf(*last_) : SYSTEMTIME()};
    Send(DTM_SETRANGE, (first_ ? GDTR_MIN : 0) | (last_ ? GDTR_MAX : 0),
         reinterpret_cast<LPARAM>(range));
}

}  // namespace corvak
