// A compiled script as text: its procedures, statements and options. For those who work on the
// compiler, whose tests read it.
#pragma once

#include "engine/language/script.h"

class OutputTextStream;

int32_t WriteScriptListing(const ZymScript& script, const char* productName,
                           OutputTextStream& file);
