// What the operators of expressions do with values.
#pragma once

#include "values/value.h"

struct THRSTR;

Result ApplyPrefixOperator(THRSTR* run, int32_t code, Value operand);
// The left value is used up: a text that nobody else has grows where it stands.
Result ApplyInfixOperator(THRSTR* run, int32_t code, Value left, const Value& right);

bool IsComparison(int32_t code);
// Does the comparison hold for values in that order?
bool Holds(int32_t code, int32_t order);
