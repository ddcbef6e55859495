/*
 * Holds a length of time that can be set, split into parts, added to, compared and printed. Values
 * come in through Read, shared by object creation, the Value property and, by way of
 * ReadArguments, Add and Subtract. Changing a single part takes the span apart and puts it
 * together anew. The state is span_, whose status must be valid before Format, Add and Subtract do
 * their work.
 */
#include "corvak/data/time_span.h"

#include <oleauto.h>

#include <algorithm>

#include "base/format.h"
#include "base/numbers.h"
#include "corvak/data/date_time.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

ETimeSpan::ETimeSpan(const TimeSpan& span) : ExtObject(ExtTypeId::TimeSpan), span_(span) {}

// ---- Members ----

static const char* const shown[] = {"Value",        "Days",      "Hours",      "Minutes",
                                    "Seconds",      "TotalDays", "TotalHours", "TotalMinutes",
                                    "TotalSeconds", "Status",    "TimeString", nullptr};

// A part is what the larger units leave over, a total is the whole length in one unit: 1 day and 2
// hours has 2 as its Hours and 26 as its TotalHours.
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

// Value is applied first and single parts then replace its own, so 0001020304 with Hours 5 becomes
// 1 day, 05:03:04. An unreadable Value ends this early with its own code, while the status of
// TakeOptions is returned only after the rest is applied.
int32_t ETimeSpan::Create(Arguments values) {
    Value value;
    std::optional<double> days, hours, minutes, seconds;
    const int32_t status =
        TakeOptions(values, "Value, Day|Days, Hour|Hours, Minute|Minutes, Second|Seconds", value,
                    days, hours, minutes, seconds);
    if (!value.IsNull())
        if (const int32_t unread = SetValue(value)) return unread;
    const Parts parts = GetParts();
    // With no part given the span is left alone, as SetParts would cut it to whole seconds.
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
    const int32_t status = ExtObject::Run(method, arguments, result);
    return status == Status::MissingSubroutine ? 0 : status;
}

int32_t ETimeSpan::CompareTo(const ExtObject& other) const {
    const auto* span = dynamic_cast<const ETimeSpan*>(&other);
    return span ? span_.CompareTo(span->span_) : ExtObject::CompareTo(other);
}

ETimeSpan::Parts ETimeSpan::GetParts() const {
    const double days = span_.Days(), hours = span_.Hours();
    const double minutes = span_.Minutes(), seconds = span_.Seconds();
    return {days, hours, minutes, seconds};
}

void ETimeSpan::SetParts(const Parts& parts) {
    span_ = TimeSpan::FromParts(parts.days, parts.hours, parts.minutes, parts.seconds);
}

// The widths are minimums, so 12345 days take five digits. SpanFromText accepts signed texts by
// comparing them with this exact form.
static std::string TextOf(const TimeSpan& span) {
    return FormatText("%04d%02d%02d%02d", span.Days(), span.Hours(), span.Minutes(),
                      span.Seconds());
}
std::string ETimeSpan::Text() const {
    return TextOf(span_);
}

// ---- Spans from values ----

// DDDDHHMMSS. Missing digits in front are 0, more of them are more days, and a part below 0 has its
// sign.
static TimeSpan SpanFromDigits(std::string_view text) {
    // Cuts a part off the end of the text, with a minus sign right before it. In 0000-120000 the
    // third call takes -12 and leaves 0000 for the days.
    const auto takeLast = [&](size_t count) {
        size_t start = text.size() - std::min(count, text.size());
        if (start > 0 && text[start - 1] == '-') --start;
        const std::string part(text.substr(start));
        text = text.substr(0, start);
        return ParseInteger(part.c_str());
    };
    // Each call shortens the text, so their order matters. Initializers in one declaration run
    // from left to right; arguments of one call need not.
    const int32_t seconds = takeLast(2), minutes = takeLast(2), hours = takeLast(2);
    return TimeSpan::FromParts(takeLast(text.size()), hours, minutes, seconds);
}

static std::optional<TimeSpan> SpanFromText(const std::string& text) {
    if (text.empty() || IsOneOf("CLEAR", text)) return TimeSpan();
    if (text.size() > 4 && std::all_of(text.begin(), text.end(), IsDigit))
        // A date counts from its day on.
        return SpanFromDigits(text.size() < 14 ? text : text.substr(6, 8));
    // Only the form that TextOf writes is taken here: 0000-120000 is minus 12 hours, while 12:30
    // comes back different and is read as a time below.
    if (const TimeSpan span = SpanFromDigits(text); TextOf(span) == text) return span;
    const Date time = Date::FromText(text, VAR_TIMEVALUEONLY);
    // Read as a time only, a bare date gives 0 just as midnight does. The second reading tells
    // them apart: 00:00 is a span of 0, a bare date is refused.
    const bool isDay = time.days == 0 && Date::FromText(text).days != 0;
    if (time.status != TimeStatus::Valid || isDay) return {};
    const DateParts parts = time.Parts();
    return TimeSpan::FromParts(0, parts.hour, parts.minute, parts.second);
}

int32_t ETimeSpan::Read(const Value& value, TimeSpan& span) {
    std::string text;
    double days = 0;
    switch (value.Type()) {
        case extension::ZymTypeString:
            value.Get(text);
            if (const std::optional<TimeSpan> read = SpanFromText(text)) {
                span = *read;
                return 0;
            }
            return Status::InvalidDataType;
        case extension::ZymTypeInteger:
        case extension::ZymTypeReal:
            value.Get(days);
            span = TimeSpan::FromDays(days);
            return 0;
        case extension::ZymTypeZymObject:
            if (const auto* other = value.Object<ETimeSpan>()) {
                span = other->span_;
            } else if (const auto* date = value.Object<EDateTime>()) {
                // The day of the month becomes the number of days: the 15th at 12:30 gives 15
                // days, 12:30:00. The status is copied last because assigning the span would
                // overwrite it.
                const DateParts parts = date->GetDate().Parts();
                span = TimeSpan::FromParts(parts.day, parts.hour, parts.minute, parts.second);
                span.status = date->GetDate().status;
            }
            return 0;
        default:
            return Status::InvalidDataType;
    }
}

int32_t ETimeSpan::ReadArguments(Arguments arguments, TimeSpan& span) {
    int32_t status = 0;
    IgnoreUnknown("VALUE", arguments);
    for (const extension::NamedArg& argument : arguments)
        if (argument.name) status = Read(Value(argument.value), span);
    return status;
}

// ---- Methods ----

// The days are no part of a date's format. The time of day is the same before the first day and
// after it, so that a negative span shows its hours; one of more than 9999 years shows nothing.
int32_t ETimeSpan::Format(const std::optional<std::string>& format, Result& result) {
    if (span_.status != TimeStatus::Valid) return result.Set(Status::InvalidObject);
    // Below one day Days() is 0 and shows no sign, so the total seconds decide about the minus:
    // minus 2 hours takes the second form, minus 3 days the first.
    const char* const usual = span_.Days()             ? "%D(%H:%M:%S)"
                              : span_.Total(86400) < 0 ? "-%H:%M:%S"
                                                       : "%H:%M:%S";
    std::string text = format.value_or(usual);
    for (size_t at = 0; (at = text.find("%D", at)) != text.npos;)
        text.replace(at, 2, std::to_string(span_.Days()));
    return result.Set(FormatTime(text, Date{span_.days, TimeStatus::Valid}));
}

int32_t ETimeSpan::GetTimeString(Result& result) {
    // An invalid span leaves the result untouched, where Format would put a code into it.
    return span_.status == TimeStatus::Valid ? Format({}, result) : 0;
}

// Subtract is this code with a sign of -1. The argument is read into a span of its own, so an
// unreadable one leaves span_ as it was and its code is returned as the status.
template <int sign>
int32_t ETimeSpan::Add(Arguments arguments, Result& result) {
    if (span_.status != TimeStatus::Valid) return result.Set(Status::InvalidObject);
    TimeSpan other;
    if (const int32_t status = ReadArguments(arguments, other)) return status;
    span_ = span_ + (sign < 0 ? -other : other);
    return result.Set(Text());
}

int32_t ETimeSpan::ClearSpan(Result& result) {
    span_ = {};
    return result.Set(0);
}

}  // namespace corvak
