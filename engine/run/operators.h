// What operators do with values.
#pragma once

#include "engine/run/prepared_expression.h"
#include "engine/run/spent.h"

int32_t ConvertOperand(THRSTR* run, Spent& value, uint32_t type);

// The result, which may stand in an operand's cell; null with a negative code. Values of types that
// the operator doesn't know leave a text for the run's report.
DPKTSTR* ApplyPrefixOperator(THRSTR* run, int32_t code, Spent& operand, int32_t* error);
DPKTSTR* ApplyInfixOperator(THRSTR* run, int32_t code, Spent& left, Spent& right, int32_t* error);
