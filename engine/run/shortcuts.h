// What scripts do most, done without the evaluator: counting, and adding to a text.
//
// Both give what the long way gives. Where an expression turns out to be something else than it
// looked like, the long way is taken.
#pragma once

#include <span>

#include "engine/run/prepared_expression.h"

// Looks what the expression is a simple case of, once.
void FindShortcuts(PreparedExpression& expression);

// Steps with whole numbers, variables that hold some, and operators between them. False when a
// variable holds anything else; nothing has happened then.
bool CountWholeNumbers(THRSTR* run, const PreparedExpression& expression,
                       std::span<const PreparedStep> steps, int32_t* result);

// `variable = expression`, the short way; false when there is none. What remains to be assigned, if
// anything, is the value.
bool AssignShortcut(THRSTR* run, const PreparedExpression& target,
                    const PreparedExpression& expression, DPKTSTR** value, int32_t* error);
