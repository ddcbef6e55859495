// Expressions that decide which text shows: "Print" or not ("Draft" and "Web"), and for the
// attributes of elements audience="expert" and (os="win" or os="mac").
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace framemaker {

struct BooleanTerm {
    std::string name;
    std::optional<std::string> value;  // of an attribute
};

// Nothing when the expression is wrong.
std::optional<bool> Evaluate(std::string_view expression,
                             const std::function<bool(const BooleanTerm&)>& isTrue);

}  // namespace framemaker
