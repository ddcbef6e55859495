#include "host/statements/statements.h"

#include "core/status.h"

// A script hears of it when the system lacks a statement, instead of going on as if it had run.
static int32_t ExecLackingCommand(THRSTR* run, ZymCommand* command) {
    return ReportRunError(run, command, "Not available", Status::CommandError);
}

static void RegisterLackingStatements() {
    using namespace StatementCode;
    for (const int32_t code :
         {MsgBox,  Delete,   Install,    Uninstall,  Add,          DialogBox,    Clear,
          Copy,    Cut,      Paste,      Print,      Update,       Find,         Import,
          Get,     Generate, Apply,      Execute,    Select,       Straddle,     Remove,
          Replace, Demote,   Split,      Merge,      Wrap,         Unwrap,       Promote,
          Sort,    Export,   CallClient, DocCompare, PopClipboard, PushClipboard}) {
        const StatementRow row{code, ExecLackingCommand};
        RegisterStatements({&row, 1});
    }
}

void RegisterHostStatements() {
    RegisterLackingStatements();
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
        {StatementCode::Find, ExecFindCommand},
        {StatementCode::Get, ExecGetCommand},
        {StatementCode::Import, ExecImportCommand},
        {StatementCode::Export, ExecExportCommand},
    };
    RegisterStatements(rows);
}
