// Expressions, evaluated in a script's run: `vText.Size` gives "5", an error gives its code.
#pragma once

#include "core/strings.h"
#include "engine/run/arguments.h"
#include "tests/unit/statements/script_run.h"

inline std::string TextOfExpression(ScriptRun& script, const char* expression) {
    int32_t error = 0;
    const SpentPacket value(EvalExprValue(&script.run, expression, &error));
    if (error) return "error " + std::to_string(error);
    if (!value.Get() || value.Get()->IsNull()) return "Null";
    const HeapText text(value.Get()->GetTextCopy(&script.run));
    return OnOneLine(std::string(View(text.get())));
}

using Members = StatementsWithObjects;
