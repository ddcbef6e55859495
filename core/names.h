// Names as numbers. Names in scripts are compared without regard to case, and very often; so each
// distinct name gets a small number when it is first met, and everybody compares numbers.
//
// The table only grows. Look up with `FindName` where a name must exist already: a name that nobody
// interned belongs to nothing. The user-interface thread alone uses it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

using NameId = uint32_t;
inline constexpr NameId NoName = 0;

NameId InternName(std::string_view name);
NameId FindName(std::string_view name);  // NoName when it was never interned
// The name in the case that all comparisons use; it stays where it is.
const std::string& FoldedName(NameId id);
