// The engine's printf: the same text on every machine, whatever the C library and the locale.
//
// The format language is C's: flags `-+0 #`, width and precision as digits or `*`, the prefixes
// `h`, `l` and `I64`, the conversions c s d i u o x X p e E f F g G and %%. Each value brings its
// own type, so a prefix says nothing new: `%ld` takes an int32_t as well as a 64-bit number. A null
// text prints as (null).
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

class FormatArgument {
  public:
    enum class Kind { Signed, Unsigned, Real, Text, Address };

    template <class Number>
    requires(std::integral<Number> || std::is_enum_v<Number>) FormatArgument(Number value)
        : kind(std::is_signed_v<Number> || std::is_enum_v<Number> ? Kind::Signed : Kind::Unsigned),
          size(sizeof value),
          integer(static_cast<int64_t>(value)) {}
    FormatArgument(double value) : kind(Kind::Real), size(sizeof value), real(value) {}
    FormatArgument(const char* value)
        : kind(Kind::Text), size(0), text(value ? value : std::string_view("(null)")) {}
    FormatArgument(const std::string& value) : kind(Kind::Text), size(0), text(value) {}
    FormatArgument(std::string_view value) : kind(Kind::Text), size(0), text(value) {}
    FormatArgument(const void* value)
        : kind(Kind::Address), size(sizeof value), integer(reinterpret_cast<int64_t>(value)) {}

    Kind kind;
    uint32_t size;
    int64_t integer = 0;
    double real = 0;
    std::string_view text;
};

void AppendFormatted(std::string& out, std::string_view format,
                     std::initializer_list<FormatArgument> values);

template <class... Values>
std::string FormatText(std::string_view format, const Values&... values) {
    std::string out;
    AppendFormatted(out, format, {FormatArgument(values)...});
    return out;
}
