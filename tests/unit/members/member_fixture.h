// Expressions, evaluated in a script's run: `vText.Size` gives "5", an error gives its code.
#pragma once

#include "engine/run/arguments.h"
#include "tests/unit/statements/script_run.h"
#include "values/conversions.h"

inline std::string TextOfExpression(ScriptRun& script, const char* expression) {
    const Result value = EvalExprValue(&script.run, expression);
    if (!value) return "error " + std::to_string(value.Status());
    return value->IsNull() ? "Null" : OnOneLine(TextOfValue(&script.run, *value));
}

using Members = StatementsWithObjects;
