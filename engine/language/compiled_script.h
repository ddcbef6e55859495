// Compiled scripts as files (extension dvp): a script without its source.
//
// A header of 68 bytes, then procedures, each a tree of statements, with every text but without
// positions. Numbers are 32-bit and little-endian. What follows the header is scrambled with one
// byte, which keeps texts from being read at a glance, no more.
#pragma once

#include "engine/language/script.h"

class InputTextStream;
class OutputTextStream;

// Does a stream hold a compiled script? It is back at its start afterwards.
bool IsCompiledScript(InputTextStream& stream);

// 0, or -2402. The caller closes the file, and looks at the status of that, too.
int32_t WriteCompiledScript(const ZymScript& script, OutputTextStream& file);

// Fills an empty script. 0, or -2205 for a file that is damaged or cut short; the script is then
// empty again.
int32_t ReadCompiledScript(ZymScript& script, InputTextStream& file);
