#include "statements/statements.h"

#include "engine/run/executor.h"

#define STATEMENT(code, name, handler) int32_t handler(THRSTR* run, ZymCommand* command);
#include "engine/language/statement_rows.inc"

void RegisterHostStatements() {
    static constexpr StatementRow rows[] = {
#define STATEMENT(code, name, handler) {code, handler},
#include "engine/language/statement_rows.inc"
    };
    RegisterStatements(rows);
}
