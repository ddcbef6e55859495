// The statements that work on FrameMaker, files, dialogs and variables. Each has a handler in this
// folder: a function that takes the run and its statement, and answers a status. Its row in
// engine/language/statement_rows.inc names it.
#pragma once

// Hands the handlers to the executor.
void RegisterHostStatements();
