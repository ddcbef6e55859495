// Assignments like `x = x + a` and `x = x + a + b`, carried out where x stands.
//
// A text grows in its place, so a script that puts a long one together piece by piece needn't copy
// it for each. What comes later in the expression may still change x, or ask for it. So the text
// that x had when `a` was added is held meanwhile, and the steps give what is to stand behind it.
#pragma once

#include "engine/run/prepared_expression.h"

// For a source that adds to the target. Its steps before `next` have combined whole numbers.
int32_t AddInPlace(THRSTR* run, const PreparedExpression& target, const PreparedExpression& source,
                   const PreparedStep* next);
