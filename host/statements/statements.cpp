#include "host/statements/statements.h"

void RegisterHostStatements() {
    static constexpr StatementRow rows[] = {
#define STATEMENT(code, name, handler) {code, handler},
#include "engine/language/statement_rows.inc"
    };
    RegisterStatements(rows);
}
