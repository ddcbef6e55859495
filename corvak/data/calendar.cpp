#include "corvak/data/calendar.h"

#include <oleauto.h>

#include <algorithm>
#include <clocale>
#include <cmath>
#include <ctime>
#include <string_view>

#include "base/format.h"
#include "corvak/iface/callbacks.h"

namespace corvak {

int32_t StatusNumber(TimeStatus status) {
    return status == TimeStatus::Null ? -1 : static_cast<int32_t>(status);
}

TimeStatus StatusOfNumber(int32_t number) {
    if (number == -1) return TimeStatus::Null;
    return number == 0 ? TimeStatus::Valid : TimeStatus::Invalid;
}

// Of two operands, null counts before invalid.
static TimeStatus Worse(TimeStatus a, TimeStatus b) {
    return std::max(a, b);
}

// ---- Spans ----

static constexpr double mostDays = 3615897;

TimeSpan TimeSpan::FromDays(double days) {
    return {days, std::abs(days) <= mostDays ? TimeStatus::Valid : TimeStatus::Invalid};
}

TimeSpan TimeSpan::FromParts(double days, double hours, double minutes, double seconds) {
    return FromDays(days + hours / 24 + minutes / 1440 + seconds / 86400);
}

TimeSpan TimeSpan::operator+(const TimeSpan& other) const {
    const TimeStatus worse = Worse(status, other.status);
    return worse == TimeStatus::Valid ? FromDays(days + other.days) : TimeSpan{0, worse};
}

int64_t TimeSpan::Total(int32_t unitsADay) const {
    constexpr double halfASecond = 0.5 / 86400;
    return static_cast<int64_t>((days + std::copysign(halfASecond, days)) * unitsADay);
}

int32_t TimeSpan::CompareTo(const TimeSpan& other) const {
    if (Worse(status, other.status) != TimeStatus::Valid) return -2;
    const int64_t own = Total(86400), others = other.Total(86400);
    return (own > others) - (own < others);
}

// ---- Dates ----

static constexpr double firstDay = -657434;  // 1 January 100
static constexpr double lastDay = 2958465;   // 31 December 9999

// Before 1900 the time of day counts upwards though the days count downwards. In between, time runs
// evenly.
static double Even(double date) {
    const double day = std::trunc(date);
    return date < 0 ? day - (date - day) : date;
}
static double FromEven(double time) {
    const double day = std::floor(time);
    return time < 0 ? day - (time - day) : time;
}

static Date FromSystemTime(const SYSTEMTIME& time) {
    return Date::FromParts(
        {time.wYear, time.wMonth, time.wDay, time.wHour, time.wMinute, time.wSecond});
}

Date Date::Now() {
    SYSTEMTIME time;
    GetLocalTime(&time);
    return FromSystemTime(time);
}

Date Date::FromParts(const DateParts& parts) {
    SYSTEMTIME time{};
    time.wYear = static_cast<WORD>(parts.year);
    time.wMonth = static_cast<WORD>(parts.month);
    time.wDay = static_cast<WORD>(parts.day);
    time.wHour = static_cast<WORD>(parts.hour);
    time.wMinute = static_cast<WORD>(parts.minute);
    time.wSecond = static_cast<WORD>(parts.second);
    Date date{.refused = parts};
    if (!SystemTimeToVariantTime(&time, &date.days)) return date;
    date.status = TimeStatus::Valid;
    if (date.Parts() != parts) date.status = TimeStatus::Invalid;
    return date;
}

Date Date::With(int32_t DateParts::*part, int32_t number) const {
    DateParts parts = status == TimeStatus::Valid ? Parts() : refused;
    parts.*part = number;
    return FromParts(parts);
}

Date Date::FromFileTime(const FILETIME& time) {
    SYSTEMTIME parts;
    return FileTimeToSystemTime(&time, &parts) ? FromSystemTime(parts) : Date();
}

// With the summer time of that day, not of today.
Date Date::FromLocalTimeOf(const FILETIME& time) {
    SYSTEMTIME parts, local;
    return FileTimeToSystemTime(&time, &parts) &&
                   SystemTimeToTzSpecificLocalTime(nullptr, &parts, &local)
               ? FromSystemTime(local)
               : Date();
}

Date Date::FromText(const std::string& text, uint32_t flags) {
    std::wstring wide = SystemTextToWide(text);
    Date date;
    if (SUCCEEDED(VarDateFromStr(wide.data(), LOCALE_USER_DEFAULT, flags, &date.days)))
        date.status = TimeStatus::Valid;
    return date;
}

Date Date::operator+(const TimeSpan& span) const {
    const TimeStatus worse = Worse(status, span.status);
    if (worse != TimeStatus::Valid) return {0, worse};
    const double sum = FromEven(Even(days) + span.days);
    return {sum, sum > firstDay - 1 && sum < lastDay + 1 ? TimeStatus::Valid : TimeStatus::Invalid};
}

TimeSpan Date::operator-(const Date& other) const {
    const TimeStatus worse = Worse(status, other.status);
    return worse == TimeStatus::Valid ? TimeSpan::FromDays(Even(days) - Even(other.days))
                                      : TimeSpan{0, worse};
}

int32_t Date::CompareTo(const Date& other) const {
    return TimeSpan{Even(days), status}.CompareTo({Even(other.days), other.status});
}

std::optional<SYSTEMTIME> Date::SystemTime() const {
    SYSTEMTIME time;
    if (status != TimeStatus::Valid || !VariantTimeToSystemTime(days, &time)) return {};
    return time;
}

DateParts Date::Parts() const {
    const std::optional<SYSTEMTIME> time = SystemTime();
    if (!time) return {};
    return {time->wYear, time->wMonth, time->wDay, time->wHour, time->wMinute, time->wSecond};
}

int32_t Date::DayOfYear() const {
    const DateParts parts = Parts();
    if (parts.year < 0) return -1;
    const Date newYear = FromParts({parts.year, 1, 1, 0, 0, 0});
    const Date day = FromParts({parts.year, parts.month, parts.day, 0, 0, 0});
    return 1 + (day - newYear).Days();
}

// ---- Formats ----

// What newer C libraries know, in terms of what every one knows.
static const char* Expansion(char directive) {
    switch (directive) {
        case 'D':
            return "%m/%d/%y";
        case 'F':
            return "%Y-%m-%d";
        case 'R':
            return "%H:%M";
        case 'T':
            return "%H:%M:%S";
        case 'h':
            return "%b";
        case 'n':
            return "\n";
        case 't':
            return "\t";
        default:
            return nullptr;
    }
}

// The library reads its names of days and months by the code page of LC_CTYPE, though they are in
// that of LC_TIME.
class CharactersOfTime {
  public:
    CharactersOfTime() : before_(std::setlocale(LC_CTYPE, nullptr)) {
        const std::string names = std::setlocale(LC_TIME, nullptr);
        std::setlocale(LC_CTYPE, names.c_str());
    }
    CharactersOfTime(const CharactersOfTime&) = delete;
    ~CharactersOfTime() { std::setlocale(LC_CTYPE, before_.c_str()); }

  private:
    const std::string before_;
};

// One directive at a time, since a single one that the library refuses can end the process.
static std::string FormatDirective(std::string_view directive, const std::tm& time) {
    // The library has no such year before 1900.
    if (directive == "%y") return FormatText("%02d", (time.tm_year + 1900) % 100);
    const std::wstring format(directive.begin(), directive.end());
    const CharactersOfTime characters;
    wchar_t text[256];
    const size_t length = std::wcsftime(text, std::size(text), format.c_str(), &time);
    return SystemTextFromWide({text, length});
}

std::string FormatTime(const std::string& format, const Date& date) {
    const std::optional<SYSTEMTIME> parts = date.SystemTime();
    if (!parts) return "";
    std::tm time{};
    time.tm_year = parts->wYear - 1900;
    time.tm_mon = parts->wMonth - 1;
    time.tm_mday = parts->wDay;
    time.tm_hour = parts->wHour;
    time.tm_min = parts->wMinute;
    time.tm_sec = parts->wSecond;
    time.tm_wday = parts->wDayOfWeek;
    time.tm_yday = date.DayOfYear() - 1;
    time.tm_isdst = -1;

    std::string text;
    for (size_t i = 0; i < format.size(); ++i) {
        if (format[i] != '%') {
            text += format[i];
            continue;
        }
        // "#" leaves leading zeros out.
        const size_t end = std::min(format.find_first_not_of('#', i + 1), format.size() - 1);
        const std::string_view directive = std::string_view(format).substr(i, end + 1 - i);
        if (const char* expansion = Expansion(format[end]))
            text += FormatTime(expansion, date);
        else if (std::string_view("aAbBcdHIjmMpSUwWxXyYZ%").find(format[end]) !=
                     std::string_view::npos &&
                 directive.size() > 1 && directive.size() <= 3)
            text += FormatDirective(directive, time);
        else
            text += directive;
        i = end;
    }
    return text;
}

}  // namespace corvak
