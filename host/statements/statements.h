// The handlers of the statements that work on FrameMaker, files, dialogs and variables. Each takes
// the run and its statement and answers a status.
#pragma once

#include "engine/run/executor.h"

// Hands them to the executor.
void RegisterHostStatements();

#define STATEMENT(code, name, handler) int32_t handler(THRSTR* run, ZymCommand* command);
#include "engine/language/statement_rows.inc"

// Texts of more than 250 bytes go to the host's console in pieces.
void PrintLongConsoleText(const char* text);
