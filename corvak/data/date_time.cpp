#include "corvak/data/date_time.h"

#include <oleauto.h>

#include <algorithm>
#include <charconv>
#include <clocale>
#include <cstdio>

#include "base/format.h"
#include "base/platform.h"
#include "corvak/data/time_span.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

EDateTime::EDateTime(const Date& date) : ExtObject(ExtTypeId::DateTime), date_(date) {}

// ---- Members ----

static const char* const shown[] = {"VALUE",     "YEAR",   "MONTH",      "DAY",
                                    "HOUR",      "MINUTE", "SECOND",     "DAYOFWEEK",
                                    "DAYOFYEAR", "STATUS", "DATESTRING", nullptr};

const Property EDateTime::properties[] = {
    {"Value", Reads<&EDateTime::Text>, Writes<&EDateTime::SetValue>},
    {"Year", Reads<&EDateTime::GetPart<&DateParts::year>>,
     Writes<&EDateTime::SetPart<&DateParts::year>>},
    {"Month", Reads<&EDateTime::GetPart<&DateParts::month>>,
     Writes<&EDateTime::SetPart<&DateParts::month>>},
    {"Day", Reads<&EDateTime::GetPart<&DateParts::day>>,
     Writes<&EDateTime::SetPart<&DateParts::day>>},
    {"Hour", Reads<&EDateTime::GetPart<&DateParts::hour>>,
     Writes<&EDateTime::SetPart<&DateParts::hour>>},
    {"Minute", Reads<&EDateTime::GetPart<&DateParts::minute>>,
     Writes<&EDateTime::SetPart<&DateParts::minute>>},
    {"Second", Reads<&EDateTime::GetPart<&DateParts::second>>,
     Writes<&EDateTime::SetPart<&DateParts::second>>},
    {"DayOfWeek", Reads<&EDateTime::GetDayOfWeek>},
    {"DayOfYear", Reads<&EDateTime::GetDayOfYear>},
    {"Status", Reads<&EDateTime::GetStatus>, Writes<&EDateTime::SetStatus>},
    {"DateString", Reads<&EDateTime::GetDateString>},
};
const Method EDateTime::methods[] = {
    {"SetCurrTime", Calls<&EDateTime::SetCurrentTime>},
    {"Format", Calls<&EDateTime::Format>, "FormatStr, Lang|LANGUAGE", FirstCounts},
    {"Add", Calls<&EDateTime::Add>},
    {"Subtract", Calls<&EDateTime::Subtract>},
    {"SetFromFileName", Calls<&EDateTime::SetFromFileName>},
};
const Members EDateTime::members{properties, methods, shown};

int32_t EDateTime::Create(Arguments values) {
    Value value;
    TakeOptions(values, "Value", value);
    // Without a value it is now.
    return value.IsNull() ? 0 : SetValue(value);
}

int32_t EDateTime::SetProperty(std::string_view name, const Value& value) {
    const int32_t status = ExtObject::SetProperty(name, value);
    return status == Status::UnknownProperty ? Status::InvalidProperty : status;
}

int32_t EDateTime::Run(std::string_view method, Arguments arguments, Result& result) {
    const int32_t status = ExtObject::Run(method, arguments, result);
    return status == Status::MissingSubroutine ? 0 : status;
}

int32_t EDateTime::CompareTo(const ExtObject& other) const {
    const auto* date = dynamic_cast<const EDateTime*>(&other);
    return date ? date_.CompareTo(date->date_) : ExtObject::CompareTo(other);
}

std::string EDateTime::Text() const {
    const DateParts parts = date_.Parts();
    return ::FormatText("%04d%02d%02d%02d%02d%02d", parts.year, parts.month, parts.day, parts.hour,
                        parts.minute, parts.second);
}

int32_t EDateTime::GetDayOfWeek() const {
    const std::optional<SYSTEMTIME> time = date_.SystemTime();
    return time ? time->wDayOfWeek + 1 : -1;
}

// ---- Dates from values ----

static bool AreDigits(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

// YYYYMMDDHHMMSS; what is missing at the end is 0.
static Date DateFromDigits(std::string digits) {
    digits.resize(14, '0');
    const auto number = [&](size_t from, size_t count) {
        return std::stoi(digits.substr(from, count));
    };
    return Date::FromParts(
        {number(0, 4), number(4, 2), number(6, 2), number(8, 2), number(10, 2), number(12, 2)});
}

// What `Value` gives. The texts of spans are shorter.
static Date DateOfValueText(const Value& value) {
    std::string text;
    if (value.Is(extension::ZymTypeString)) value.Get(text);
    return text.size() == 14 && AreDigits(text) ? DateFromDigits(text) : Date();
}

// Windows' own count: the time since 1601 in units of 100 nanoseconds.
static Date DateFromSystemTime(std::string_view digits) {
    uint64_t time = 0;
    const char* end = digits.data() + digits.size();
    if (!AreDigits(digits) || std::from_chars(digits.data(), end, time).ec != std::errc())
        return {};
    return Date::FromFileTime({static_cast<DWORD>(time), static_cast<DWORD>(time >> 32)});
}

// "2024-02-29" or "2024-02-29 13:14", whatever the user's language. Windows would take the 13 of
// "2024-13-01" for the day.
static std::optional<Date> DateFromYearOn(const std::string& text) {
    int year = 0, month = 0, day = 0, length = 0;
    std::sscanf(text.c_str(), "%d%*1[-/.]%d%*1[-/.]%d%n", &year, &month, &day, &length);
    if (!length || year < 100) return {};
    const Date date = Date::FromParts({year, month, day, 0, 0, 0});
    const std::string rest = text.substr(length);
    if (rest.find_first_not_of(' ') == rest.npos) return date;
    const Date time = Date::FromText(rest, VAR_TIMEVALUEONLY);
    return date + TimeSpan{time.days, time.status};
}

static Date DateFromText(const std::string& text) {
    constexpr std::string_view systemTime = "SYSTEMTIME:";
    if (IsOneOf("CURRTIME", text)) return Date::Now();
    if (IsOneOf(systemTime, text.substr(0, systemTime.size())))
        return DateFromSystemTime(std::string_view(text).substr(systemTime.size()));
    if (text.size() > 4 && AreDigits(text)) return DateFromDigits(text);
    const std::optional<Date> date = DateFromYearOn(text);
    return date ? *date : Date::FromText(text);
}

int32_t EDateTime::SetValue(const Value& value) {
    std::string text;
    switch (value.Type()) {
        case extension::ZymTypeString:
            value.Get(text);
            date_ = DateFromText(text);
            return 0;
        case extension::ZymTypeZymObject:
            if (const auto* other = value.Object<EDateTime>()) date_ = other->date_;
            return 0;
        case extension::ZymTypeInteger:  // a number is no date
            date_ = {};
            return 0;
        default:
            return Status::InvalidDataType;
    }
}

// ---- Methods ----

int32_t EDateTime::SetCurrentTime(Result& result) {
    date_ = Date::Now();
    return result.Set(0);
}

std::string EDateTime::FormatText(const std::optional<std::string>& format) const {
    if (date_.status == TimeStatus::Null) return "";
    std::string text;
    BSTR wide = nullptr;
    if (format && date_.SystemTime()) return FormatTime(*format, date_);
    if (!format && date_.status == TimeStatus::Valid &&
        SUCCEEDED(VarBstrFromDate(date_.days, LOCALE_USER_DEFAULT, 0, &wide)))
        text = SystemTextFromWide({wide, SysStringLen(wide)});
    else
        text = "Invalid DateTime";
    SysFreeString(wide);
    return text;
}

// The language stays: it is the process's from now on.
int32_t EDateTime::Format(const std::optional<std::string>& format,
                          const std::optional<std::string>& language, Result& result) {
    if (language && !SetLocaleByName(LC_TIME, *language)) {
        SetError(Status::InvalidParameter, "Unknown language: " + *language);
        HostPrintText("Unknown language: " + *language + "\n");
    }
    return result.Set(FormatText(format));
}

int32_t EDateTime::Add(Arguments arguments, Result& result) {
    TimeSpan span;
    if (const int32_t status = ETimeSpan::ReadArguments(arguments, span)) return status;
    date_ = date_ + span;
    return result.Set(Text());
}

int32_t EDateTime::Subtract(Arguments arguments, Result& result) {
    Value value;
    TakeArguments(arguments, "Value", SkipUnknown, value);
    if (!value.Cell()) return 0;
    if (const auto* other = value.Object<EDateTime>())
        return result.Set(new ETimeSpan(date_ - other->date_));
    if (const Date other = DateOfValueText(value); other.status == TimeStatus::Valid)
        return result.Set(new ETimeSpan(date_ - other));
    TimeSpan span;
    if (const int32_t status = ETimeSpan::ReadArguments(arguments, span)) return status;
    date_ = date_ + -span;
    return result.Set(Text());
}

// A pattern stands for the first file that matches. Without a file there is no date.
int32_t EDateTime::SetFromFileName(Arguments arguments) {
    date_ = {};
    std::vector<extension::NamedArg> given;
    for (const extension::NamedArg& argument : arguments)
        if (!Value(argument.value).IsNull()) given.push_back(argument);
    std::string name, kind;
    const int32_t status = TakeArguments(given, "FileName, DateType", FirstCounts, name, kind);
    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW(SystemTextToWide(name).c_str(), &found);
    if (status || search == INVALID_HANDLE_VALUE) return status;
    FindClose(search);
    date_ = Date::FromLocalTimeOf(IsOneOf("CREATE", kind)   ? found.ftCreationTime
                                  : IsOneOf("ACCESS", kind) ? found.ftLastAccessTime
                                                            : found.ftLastWriteTime);
    return 0;
}

}  // namespace corvak
