#include "host/statements/statements.h"

void RegisterHostStatements() {
    static constexpr StatementRow rows[] = {
        {StatementCode::Set, ExecSetCommand},
        {StatementCode::Local, ExecLocalVarCommand},
        {StatementCode::GlobalVar, ExecGlobalVarCommand},
        {StatementCode::New, ExecNewCommand},
        {StatementCode::Return, ExecReturnCommand},
        {StatementCode::Write, ExecWriteCommand},
        {StatementCode::Display, ExecDisplayCommand},
        {StatementCode::Read, ExecReadCommand},
        {StatementCode::Open, ExecOpenCommand},
        {StatementCode::Close, ExecCloseCommand},
        {StatementCode::Save, ExecSaveCommand},
        {StatementCode::Quit, ExecQuitCommand},
    };
    RegisterStatements(rows);
}
