#include "engine/language/keywords.h"

#include "core/strings.h"
#include "engine/language/script.h"

namespace {

constexpr struct {
    int32_t code;
    const char* name;
} StatementKeywordTable[] = {
    {StatementCode::Open, "Open"},
    {StatementCode::Close, "Close"},
    {StatementCode::MsgBox, "MsgBox"},
    {StatementCode::Set, "Set"},
    {StatementCode::Display, "Display"},
    {StatementCode::Quit, "Quit"},
    {StatementCode::Save, "Save"},
    {StatementCode::Event, "Event"},
    {StatementCode::Sub, "Sub"},
    {StatementCode::End, "End"},
    {StatementCode::New, "New"},
    {StatementCode::Delete, "Delete"},
    {StatementCode::Install, "Install"},
    {StatementCode::Uninstall, "Uninstall"},
    {StatementCode::If, "If"},
    {StatementCode::EndIf, "EndIf"},
    {StatementCode::EndIf, "IfEnd"},
    {StatementCode::Else, "Else"},
    {StatementCode::Loop, "Loop"},
    {StatementCode::EndLoop, "EndLoop"},
    {StatementCode::EndLoop, "LoopEnd"},
    {StatementCode::Add, "Add"},
    {StatementCode::DialogBox, "DialogBox"},
    {StatementCode::Clear, "Clear"},
    {StatementCode::Copy, "Copy"},
    {StatementCode::Cut, "Cut"},
    {StatementCode::Paste, "Paste"},
    {StatementCode::Print, "Print"},
    {StatementCode::Update, "Update"},
    {StatementCode::Find, "Find"},
    {StatementCode::Import, "Import"},
    {StatementCode::Get, "Get"},
    {StatementCode::Generate, "Generate"},
    {StatementCode::EndSub, "EndSub"},
    {StatementCode::EndSub, "EndFunc"},
    {StatementCode::EndSub, "EndFunction"},
    {StatementCode::EndSub, "EndEvent"},
    {StatementCode::Run, "Run"},
    {StatementCode::LeaveLoop, "LeaveLoop"},
    {StatementCode::LeaveSub, "LeaveSub"},
    {StatementCode::LeaveSub, "LeaveEvent"},
    {StatementCode::Read, "Read"},
    {StatementCode::Write, "Write"},
    {StatementCode::Apply, "Apply"},
    {StatementCode::Execute, "Exec"},
    {StatementCode::Execute, "Execute"},
    {StatementCode::Return, "Return"},
    {StatementCode::Select, "Select"},
    {StatementCode::Straddle, "Straddle"},
    {StatementCode::Remove, "Remove"},
    {StatementCode::Replace, "Replace"},
    {StatementCode::Local, "Local"},
    {StatementCode::LoopNext, "LoopNext"},
    {StatementCode::ElseIf, "ElseIf"},
    {StatementCode::GlobalVar, "GlobalVar"},
    {StatementCode::Demote, "Demote"},
    {StatementCode::Split, "Split"},
    {StatementCode::Merge, "Merge"},
    {StatementCode::Wrap, "Wrap"},
    {StatementCode::Unwrap, "Unwrap"},
    {StatementCode::Promote, "Promote"},
    {StatementCode::CallClient, "CallClient"},
    {StatementCode::Sort, "Sort"},
    {StatementCode::DocCompare, "DocCompare"},
    {StatementCode::PopClipboard, "PopClipboard"},
    {StatementCode::PushClipboard, "PushCLIPBOARD"},
    {StatementCode::Export, "Export"},
    {StatementCode::Function, "Func"},
    {StatementCode::Function, "Function"},
    {StatementCode::RunFunction, "RunFunc"},
    {StatementCode::RunFunction, "RunFunction"},
    {StatementCode::LeaveScript, "LeaveScript"},
};

}  // namespace

int32_t StatementKeywordCode(const std::string& word) {
    for (const auto& row : StatementKeywordTable) {
        if (StrEqualNoCase(row.name, word.c_str())) return row.code;
    }
    return 0;
}
