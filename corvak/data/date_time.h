// `EDATETIME`: a point in time.
#pragma once

#include "corvak/data/calendar.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class EDateTime : public ExtObject {
  public:
    explicit EDateTime(const Date& date = Date::Now());

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override;
    int32_t SetProperty(std::string_view name, const Value& value) override;
    int32_t Run(std::string_view method, Arguments arguments, Result& result) override;
    int32_t CopyFrom(Result& result) override { return result.Set(new EDateTime(date_)); }
    int32_t CompareTo(const ExtObject& other) const override;

    const Date& GetDate() const { return date_; }

  private:
    template <int32_t DateParts::*part>
    int32_t GetPart() const {
        return date_.Parts().*part;
    }
    template <int32_t DateParts::*part>
    void SetPart(int32_t number) {
        date_ = date_.With(part, number);
    }
    int32_t SetValue(const Value& value);
    int32_t GetDayOfWeek() const;
    int32_t GetDayOfYear() const { return date_.DayOfYear(); }
    int32_t GetStatus() const { return StatusNumber(date_.status); }
    void SetStatus(int32_t number) { date_.status = StatusOfNumber(number); }
    std::string GetDateString() const { return FormatText({}); }
    std::string FormatText(const std::optional<std::string>& format) const;

    int32_t SetCurrentTime(Result& result);
    int32_t Format(const std::optional<std::string>& format,
                   const std::optional<std::string>& language, Result& result);
    int32_t Add(Arguments arguments, Result& result);
    int32_t Subtract(Arguments arguments, Result& result);
    int32_t SetFromFileName(Arguments arguments);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    Date date_;
};

}  // namespace corvak
