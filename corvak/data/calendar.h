// Points in time and lengths of time, in the form that Windows' automation has for them: days since
// 30 December 1899, with the time of day as the fraction.
#pragma once

#include "base/windows_api.h"

#include <cstdint>
#include <optional>
#include <string>

namespace corvak {

enum class TimeStatus { Valid, Invalid, Null };

// What scripts read and write: -1 for null.
int32_t StatusNumber(TimeStatus status);
TimeStatus StatusOfNumber(int32_t number);

struct DateParts {
    int32_t year = -1;
    int32_t month = -1;
    int32_t day = -1;
    int32_t hour = -1;
    int32_t minute = -1;
    int32_t second = -1;
    bool operator==(const DateParts&) const = default;
};

struct TimeSpan {
    double days = 0;
    TimeStatus status = TimeStatus::Valid;

    static TimeSpan FromDays(double days);  // invalid beyond 3615897 days
    static TimeSpan FromParts(double days, double hours, double minutes, double seconds);

    TimeSpan operator-() const { return {-days, status}; }
    TimeSpan operator+(const TimeSpan& other) const;
    // Whole units of the span rounded to seconds, towards 0.
    int64_t Total(int32_t unitsADay) const;
    // To the second: -1, 0, 1, or -2 when one of them isn't valid.
    int32_t CompareTo(const TimeSpan& other) const;
    int32_t Days() const { return static_cast<int32_t>(Total(1)); }
    int32_t Hours() const { return static_cast<int32_t>(Total(24) % 24); }
    int32_t Minutes() const { return static_cast<int32_t>(Total(24 * 60) % 60); }
    int32_t Seconds() const { return static_cast<int32_t>(Total(24 * 60 * 60) % 60); }
};

struct Date {
    double days = 0;
    TimeStatus status = TimeStatus::Invalid;
    DateParts refused{};  // what an invalid one was made of: with another part it may be a date

    static Date Now();  // local time
    // Invalid when there is no such day or time.
    static Date FromParts(const DateParts& parts);
    static Date FromFileTime(const FILETIME& time);
    static Date FromLocalTimeOf(const FILETIME& time);
    // As people write dates, in the user's language.
    static Date FromText(const std::string& text, uint32_t flags = 0);

    Date operator+(const TimeSpan& span) const;
    TimeSpan operator-(const Date& other) const;
    int32_t CompareTo(const Date& other) const;  // as spans do
    Date With(int32_t DateParts::*part, int32_t number) const;
    std::optional<SYSTEMTIME> SystemTime() const;  // nothing for a date that isn't valid
    DateParts Parts() const;                       // all -1 then
    int32_t DayOfYear() const;
};

// The C library's `strftime`, for a format of any length. Directives that the library lacks and
// that are not made up of others stand in the text as they are.
std::string FormatTime(const std::string& format, const Date& date);

}  // namespace corvak
