// The methods of the value classes, for the class rows.
#pragma once

#include "vm/binding/native_call.h"

namespace KyxFm {

extern const std::span<const MethodRow> FmMetricMethods;
extern const std::span<const MethodRow> FmTextLocMethods;
extern const std::span<const MethodRow> FmTextRangeMethods;
extern const std::span<const MethodRow> FmElementLocMethods;
extern const std::span<const MethodRow> FmElementRangeMethods;
extern const std::span<const MethodRow> FmAttributeMethods;
extern const std::span<const MethodRow> FmAttributeExMethods;
extern const std::span<const MethodRow> FmAttributeDefMethods;
extern const std::span<const MethodRow> FmPointMethods;
extern const std::span<const MethodRow> FmTabMethods;
extern const std::span<const MethodRow> FmTextItemMethods;
extern const std::span<const MethodRow> FmEltCatEntryMethods;
extern const std::span<const MethodRow> FmPropValsMethods;

}  // namespace KyxFm
