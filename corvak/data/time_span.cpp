#include "corvak/data/time_span.h"

#include <oleauto.h>

#include <algorithm>

#include "base/format.h"
#include "corvak/data/date_time.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

ETimeSpan::ETimeSpan(const TimeSpan& span) : ExtObject(ExtTypeId::TimeSpan), span_(span) {}

// ---- Members ----

static const char* const shown[] = {"Value",        "Days",      "Hours",      "Minutes",
                                    "Seconds",      "TotalDays", "TotalHours", "TotalMinutes",
                                    "TotalSeconds", "Status",    "TimeString", nullptr};

const Property ETimeSpan::properties[] = {
    {"Value", Reads<&ETimeSpan::Text>, Writes<&ETimeSpan::SetValue>},
    {"Day|Days", Reads<&ETimeSpan::GetPart<&Parts::days>>,
     Writes<&ETimeSpan::SetPart<&Parts::days>>},
    {"Hour|Hours", Reads<&ETimeSpan::GetPart<&Parts::hours>>,
     Writes<&ETimeSpan::SetPart<&Parts::hours>>},
    {"Minute|Minutes", Reads<&ETimeSpan::GetPart<&Parts::minutes>>,
     Writes<&ETimeSpan::SetPart<&Parts::minutes>>},
    {"Second|Seconds", Reads<&ETimeSpan::GetPart<&Parts::seconds>>,
     Writes<&ETimeSpan::SetPart<&Parts::seconds>>},
    {"TotalDays", Reads<&ETimeSpan::GetTotal<1>>},
    {"TotalHours", Reads<&ETimeSpan::GetTotal<24>>},
    {"TotalMinutes", Reads<&ETimeSpan::GetTotal<24 * 60>>},
    {"TotalSeconds", Reads<&ETimeSpan::GetTotal<24 * 60 * 60>>},
    {"Status", Reads<&ETimeSpan::GetStatus>, Writes<&ETimeSpan::SetStatus>},
    {"TimeString", Reads<&ETimeSpan::GetTimeString>},
};
const Method ETimeSpan::methods[] = {
    {"Format", Calls<&ETimeSpan::Format>, "FormatStr", FirstCounts},
    {"Add", Calls<&ETimeSpan::Add<1>>},
    {"Subtract", Calls<&ETimeSpan::Add<-1>>},
    {"Clear", Calls<&ETimeSpan::ClearSpan>},
};
const Members ETimeSpan::members{properties, methods, shown};

int32_t ETimeSpan::Create(Arguments values) {
    Value value;
    std::optional<int32_t> days, hours, minutes, seconds;
    const int32_t status =
        TakeOptions(values, "Value, Day|Days, Hour|Hours, Minute|Minutes, Second|Seconds", value,
                    days, hours, minutes, seconds);
    if (!value.IsNull())
        if (const int32_t unread = SetValue(value)) return unread;
    const Parts parts = GetParts();
    if (days || hours || minutes || seconds)
        SetParts({days.value_or(parts.days), hours.value_or(parts.hours),
                  minutes.value_or(parts.minutes), seconds.value_or(parts.seconds)});
    return status;
}

int32_t ETimeSpan::SetProperty(std::string_view name, const Value& value) {
    const int32_t status = ExtObject::SetProperty(name, value);
    return status == Status::UnknownProperty ? Status::InvalidProperty : status;
}

int32_t ETimeSpan::Run(std::string_view method, Arguments arguments, Result& result) {
    ExtObject::Run(method, arguments, result);
    return 0;
}

ETimeSpan::Parts ETimeSpan::GetParts() const {
    return {span_.Days(), span_.Hours(), span_.Minutes(), span_.Seconds()};
}

void ETimeSpan::SetParts(const Parts& parts) {
    span_ = TimeSpan::FromParts(parts.days, parts.hours, parts.minutes, parts.seconds);
}

std::string ETimeSpan::Text() const {
    const Parts parts = GetParts();
    return FormatText("%04d%02d%02d%02d", parts.days, parts.hours, parts.minutes, parts.seconds);
}

// ---- Spans from values ----

// DDDDHHMMSS, missing digits in front being 0. Longer texts have room for two digits of days.
static TimeSpan SpanFromDigits(std::string_view text) {
    text = text.substr(0, 14);
    std::string digits(10, '0');
    const size_t count = std::min(text.size(), digits.size());
    std::copy(text.end() - count, text.end(), digits.end() - count);
    if (text.size() > digits.size()) digits[0] = digits[1] = '0';
    const auto number = [&](size_t from, size_t count) {
        return std::stoi(digits.substr(from, count));
    };
    return TimeSpan::FromParts(number(0, 4), number(4, 2), number(6, 2), number(8, 2));
}

static int32_t SpanFromText(const std::string& text, TimeSpan& span) {
    const bool areDigits =
        std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
    if (text.empty() || IsOneOf("CLEAR", text)) {
        span = {};
    } else if (text.size() > 4 && areDigits) {
        span = SpanFromDigits(text);
    } else {
        const DateParts time = Date::FromText(text, VAR_TIMEVALUEONLY).Parts();
        if (time.hour < 0) return Status::InvalidDataType;
        span = TimeSpan::FromParts(0, time.hour, time.minute, time.second);
    }
    return 0;
}

int32_t ETimeSpan::Read(const Value& value, TimeSpan& span) {
    std::string text;
    int32_t days = 0;
    switch (value.Type()) {
        case extension::ZymTypeString:
            value.Get(text);
            return SpanFromText(text, span);
        case extension::ZymTypeInteger:
            value.Get(days);
            span = TimeSpan::FromDays(days);
            return 0;
        case extension::ZymTypeZymObject:
            if (const auto* other = value.Object<ETimeSpan>()) {
                span = other->span_;
            } else if (const auto* date = value.Object<EDateTime>()) {
                const DateParts parts = date->GetDate().Parts();
                span = TimeSpan::FromParts(parts.day, parts.hour, parts.minute, parts.second);
            }
            return 0;
        default:
            return Status::InvalidDataType;
    }
}

int32_t ETimeSpan::ReadArguments(Arguments arguments, TimeSpan& span) {
    int32_t status = 0;
    for (const extension::NamedArg& argument : arguments)
        if (argument.name && ArgumentPlace("VALUE", argument.name) == 0)
            status = Read(Value(argument.value), span);
    return status;
}

// ---- Methods ----

// The days are no part of a date's format. The time of day is the same before the first day and
// after it, so that a negative span shows its hours; one of more than 9999 years shows nothing.
int32_t ETimeSpan::Format(const std::optional<std::string>& format, Result& result) {
    if (span_.status != TimeStatus::Valid) return result.Set(Status::InvalidObject);
    std::string text = format.value_or(span_.Days() ? "%D(%H:%M:%S)" : "%H:%M:%S");
    for (size_t at = 0; (at = text.find("%D", at)) != text.npos;)
        text.replace(at, 2, std::to_string(span_.Days()));
    return result.Set(FormatTime(text, Date{span_.days, TimeStatus::Valid}));
}

int32_t ETimeSpan::GetTimeString(Result& result) {
    return span_.status == TimeStatus::Valid ? Format({}, result) : 0;
}

template <int sign>
int32_t ETimeSpan::Add(Arguments arguments, Result& result) {
    if (span_.status != TimeStatus::Valid) return result.Set(Status::InvalidObject);
    TimeSpan other;
    if (ReadArguments(arguments, other)) return 0;
    span_ = span_ + (sign < 0 ? -other : other);
    return result.Set(Text());
}

int32_t ETimeSpan::ClearSpan(Result& result) {
    span_ = {};
    return result.Set(0);
}

}  // namespace corvak
