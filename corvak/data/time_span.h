// `ETIMESPAN`: a length of time.
#pragma once

#include "corvak/data/calendar.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class ETimeSpan : public ExtObject {
  public:
    explicit ETimeSpan(const TimeSpan& span = {});

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override;
    int32_t SetProperty(std::string_view name, const Value& value) override;
    int32_t Run(std::string_view method, Arguments arguments, Result& result) override;
    int32_t CopyFrom(Result& result) override { return result.Set(new ETimeSpan(span_)); }
    int32_t CompareTo(const ExtObject& other) const override;

    const TimeSpan& GetSpan() const { return span_; }
    // Reads a value as a span: a span, a date's time, a text, a number of days. -2511 for others.
    static int32_t Read(const Value& value, TimeSpan& span);
    // The span of all arguments named VALUE: the last one counts, and whether it could be read.
    static int32_t ReadArguments(Arguments arguments, TimeSpan& span);

  private:
    // What the span is put together from; read, they are whole.
    struct Parts {
        double days, hours, minutes, seconds;
    };
    Parts GetParts() const;
    void SetParts(const Parts& parts);

    template <double Parts::*part>
    int32_t GetPart() const {
        return static_cast<int32_t>(GetParts().*part);
    }
    template <double Parts::*part>
    void SetPart(double number) {
        Parts parts = GetParts();
        parts.*part = number;
        SetParts(parts);
    }
    template <int32_t unitsADay>
    int32_t GetTotal(Result& result) const {
        return SetNumber(result, static_cast<double>(span_.Total(unitsADay)));
    }
    int32_t SetValue(const Value& value) { return Read(value, span_); }
    int32_t GetStatus() const { return StatusNumber(span_.status); }
    void SetStatus(int32_t number) { span_.status = StatusOfNumber(number); }
    int32_t GetTimeString(Result& result);

    int32_t Format(const std::optional<std::string>& format, Result& result);
    template <int sign>
    int32_t Add(Arguments arguments, Result& result);
    int32_t ClearSpan(Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    TimeSpan span_;
};

}  // namespace corvak
