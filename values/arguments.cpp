/*
 * Names the arguments that a call gives by position, and converts arguments to the types that
 * native code wants. The three functions at the end share ReadArgument, which converts, reports
 * the status and falls back on an empty result.
 */
#include "values/arguments.h"

#include <array>

#include "base/strings.h"
#include "values/conversions.h"

std::string_view NameOfArgument(size_t position) {
    constexpr size_t usual = 16;
    // Made once, at the first call, and kept until the program ends, so the views stay valid.
    // Position 1 takes names[0]; 17 is the first that has to be interned.
    static const auto names = [] {
        std::array<std::string, usual> texts;
        for (size_t i = 0; i < usual; ++i) texts[i] = "FuncArg" + std::to_string(i + 1);
        return texts;
    }();
    if (position <= usual) return names[position - 1];
    return FoldedName(InternName("FuncArg" + std::to_string(position)));
}

bool IsNamed(const NamedArgument& argument, std::initializer_list<const char*> names) {
    for (const char* name : names)
        if (EqualNoCase(argument.name, name)) return true;
    return false;
}

template <class Read>
static auto ReadArgument(THRSTR* run, const NamedArgument& argument, uint32_t type, int32_t* error,
                         Read read) {
    const Result value = ConvertValue(run, type, argument.value);
    // Written on success too, so it replaces an earlier status.
    if (error) *error = value.Status();
    return value ? read(*value) : decltype(read(*value))();
}
int32_t TakeArgAsInt(THRSTR* run, const NamedArgument& argument, int32_t* error) {
    return ReadArgument(run, argument, DataType::Integer, error,
                        [](const Value& value) { return value.AsInteger(); });
}
double TakeArgAsReal(THRSTR* run, const NamedArgument& argument, int32_t* error) {
    return ReadArgument(run, argument, DataType::Real, error,
                        [](const Value& value) { return value.AsReal(); });
}
std::string TakeArgAsString(THRSTR* run, const NamedArgument& argument, int32_t* error) {
    // Copied, because the converted value dies when ReadArgument returns.
    return ReadArgument(run, argument, DataType::String, error,
                        [](const Value& value) { return std::string(value.AsText()); });
}
