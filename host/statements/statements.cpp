#include "host/statements/statements.h"

void RegisterHostStatements() {
    static constexpr StatementRow rows[] = {
        {StatementCode::Set, ExecSetCommand},
        {StatementCode::Local, ExecLocalVarCommand},
        {StatementCode::GlobalVar, ExecGlobalVarCommand},
        {StatementCode::Return, ExecReturnCommand},
    };
    RegisterStatements(rows);
}
