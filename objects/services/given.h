// The arguments of a method that counts them and doesn't look at their names. One that is Null
// counts as not given.
#pragma once

#include <string>
#include <vector>

#include "base/status.h"
#include "base/strings.h"
#include "values/arguments.h"
#include "values/conversions.h"

class Given {
  public:
    Given(THRSTR* run, Arguments arguments) : run(run), arguments(arguments) {}

    size_t Count() const { return arguments.size(); }
    bool Has(size_t index) const { return index < Count() && !arguments[index].value.IsNull(); }
    // Converted; empty or `otherwise` when it isn't given or can't be converted.
    std::string Text(size_t index) { return Converted(index, TakeArgAsString, std::string()); }
    // The same as a value of type String, which shares the text: it may be long.
    Value SharedText(size_t index) {
        Result text = Has(index) ? ConvertValue(run, DataType::String, arguments[index].value)
                                 : Result(Value(""));
        KeepFirstFailure(status, text.Status());
        return text ? text.Take() : Value("");
    }
    int32_t Integer(size_t index, int32_t otherwise = 0) {
        return Converted(index, TakeArgAsInt, otherwise);
    }
    double Real(size_t index) { return Converted(index, TakeArgAsReal, 0.0); }
    Value Take(size_t index) {
        return index < Count() ? std::move(arguments[index].value) : Value();
    }
    // Is that argument the text, in any case?
    bool Is(size_t index, std::string_view text) const {
        const Value& value = arguments[index].value;
        return value.Is(DataType::String) && EqualNoCase(value.AsText(), text);
    }
    // The value, unless an argument couldn't be converted.
    Result Answer(Value value) const {
        return status ? Result(Failure{status}) : Result(std::move(value));
    }

    THRSTR* run;
    Arguments arguments;
    int32_t status = 0;  // of the first conversion that failed

  private:
    template <class Convert, class Content>
    Content Converted(size_t index, Convert convert, Content otherwise) {
        if (!Has(index)) return otherwise;
        int32_t error = 0;
        Content content = convert(run, arguments[index], &error);
        KeepFirstFailure(status, error);
        return content;
    }
};

// Lists as values.
inline Value StringsValue(const std::vector<std::string>& texts) {
    std::vector<char*> items;
    for (const std::string& text : texts) items.push_back(const_cast<char*>(text.c_str()));
    return Value::CopyOf<DataType::Strings>({static_cast<uint32_t>(items.size()), items.data()});
}
inline Value IntsValue(std::vector<int32_t> numbers) {
    return Value::CopyOf<DataType::Ints>({static_cast<uint32_t>(numbers.size()), numbers.data()});
}
