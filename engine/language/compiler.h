// Turns script text into procedures and statements.
//
// What a script's author must know holds here, too: line breaks have no meaning. A statement ends
// where the next keyword begins, at ";", or at a name that can't go on the expression. Expressions
// are collected as text, without blanks, and understood when they run.
#pragma once

#include "engine/language/script_source.h"

// Compiles the whole stream into the script; errors go to the list. 0, or the status of the
// statement that ended the compilation.
int32_t CompileScriptText(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                          IncludeFiles& includes);
