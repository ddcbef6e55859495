// Evaluates expressions: carries out the steps of a prepared one, and takes what they leave as a
// value, or as the place that the expression names, for an assignment.
//
// Operands are read where they stand: whole numbers and texts, in variables, in the caller's
// variables and in the engine's own containers, are combined there, without a copy. Anything else
// is read as a value of its own, which may run scripts.
#pragma once

#include "engine/run/prepared_expression.h"
#include "values/value.h"

// With `followObjects` the value that an object stands for.
Result Evaluate(THRSTR* run, const PreparedExpression& expression, bool followObjects = true);
// The value as a truth or as a whole number; false or 0 with an error.
bool EvaluateTruth(THRSTR* run, const PreparedExpression& expression, int32_t* status);
int32_t EvaluateInteger(THRSTR* run, const PreparedExpression& expression, int32_t* status);
// A reference to what the expression names; a value that has no place is itself.
Result EvaluatePlace(THRSTR* run, const PreparedExpression& expression);

// Gives a value, or that of another expression, to what the target names.
int32_t Assign(THRSTR* run, const PreparedExpression& target, Value value);
int32_t Assign(THRSTR* run, const PreparedExpression& target, const PreparedExpression& source);
