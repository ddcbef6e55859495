// A compiled script as text, for people: its procedures, statements and options.
#pragma once

#include "engine/language/script.h"

class OutputTextStream;

int32_t WriteScriptListing(const ZymScript& script, const char* productName,
                           OutputTextStream& file);
