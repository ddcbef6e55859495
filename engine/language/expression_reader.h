// Collects expressions and options from a script's tokens.
//
// An expression is kept as text: its tokens without the blanks between them. It ends before a
// keyword, before ";" and before a word or string that can't go on it; so no mark is needed between
// two options, or two statements.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/language/script_source.h"

// Ends before each of the `stopAt` delimiters, too, unless brackets are open. A ")" that closes
// nothing ends the expression and is taken. Nothing after an error, which is then reported.
std::optional<std::string> ScanExpression(ScriptSource& source, std::string_view stopAt = {});

// The options up to the end of the statement: `Name(expression)`, or an expression by itself, which
// the given signs end. False after an error.
bool ReadOptions(ScriptSource& source, ZymOptionList& options, std::string_view stopAt = {});
// The same for the parameters of a procedure, which may have defaults: `name=expression`.
bool ReadParameters(ScriptSource& source, ZymOptionList& parameters, bool isFunction);
