// Runs the statements of compiled procedures.
//
// The executor has the control statements itself; every other one has a handler, which takes the
// run and the statement and answers a status: 0, a negative code, which is then reported, or a
// positive value of its own, which steers nothing.
#pragma once

#include <span>

#include "engine/language/script.h"
#include "engine/state/run_state.h"

using StatementHandler = int32_t (*)(THRSTR* run, ZymCommand* statement);

struct StatementRow {
    int32_t code;
    StatementHandler handler;
};
// Each folder of statements hands in its rows when the system starts.
void RegisterStatements(std::span<const StatementRow> rows);

// Runs the statements of a procedure to its end, or until something ends it earlier, and answers
// the last status.
int32_t ExecuteCommandList(THRSTR* run, ZymProc* procedure);
