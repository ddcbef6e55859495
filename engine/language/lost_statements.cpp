#include "engine/language/lost_statements.h"

#include <algorithm>

#include "base/code_names.h"
#include "base/format.h"
#include "base/strings.h"
#include "engine/language/statement_code.h"

namespace {

// These take any name: that of a Sub would be one more, and its call be lost without a word.
bool TakesAnyName(int32_t code) {
    return code == StatementCode::Run || code == StatementCode::RunFunction ||
           code == StatementCode::Local || code == StatementCode::GlobalVar ||
           code == StatementCode::New || code == StatementCode::Write ||
           code == StatementCode::Display || code == StatementCode::DialogBox ||
           code == StatementCode::Return;
}

// Some names mean something to them, even when a Sub is called so.
bool KnowsWord(int32_t code, std::string_view word) {
    static constexpr CodeNameRow Words[] = {
        {StatementCode::New, "Portrait"},       {StatementCode::New, "Landscape"},
        {StatementCode::New, "Visible"},        {StatementCode::New, "Invisible"},
        {StatementCode::New, "SingleSided"},    {StatementCode::New, "FirstPageLeft"},
        {StatementCode::New, "FirstPageRight"}, {StatementCode::New, "Append"},
        {StatementCode::New, "ReadOnly"},       {StatementCode::New, "WriteOnly"},
        {StatementCode::Write, "Console"},      {StatementCode::Write, "LogFile"},
        {StatementCode::Display, "Console"},    {StatementCode::Display, "LogFile"},
    };
    return std::ranges::any_of(Words, [&](const CodeNameRow& row) {
        return row.code == code && EqualNoCase(row.name, word);
    });
}

// These have a use for one expression, and call no function that stands in another.
bool TakesOneExpression(int32_t code) {
    return code == StatementCode::RunFunction || code == StatementCode::MsgBox ||
           code == StatementCode::DialogBox || code == StatementCode::Return;
}

// What stands behind these is never reached, so nothing of it is lost. Return goes on in a Sub.
bool LeavesAtOnce(const ZymCommand& command, bool isInFunction) {
    const ZymCommandOption* const value = command.options.first;
    const bool isResult =
        command.code == StatementCode::Return && isInFunction && value && !value->line;
    return isResult || command.code == StatementCode::LeaveScript ||
           command.code == StatementCode::LoopNext;
}

}  // namespace

void LostStatements::LookAtParameters(const ZymOptionList& parameters) {
    for (const ZymCommandOption& parameter : parameters)
        if (parameter.line) possibleCalls_.push_back(&parameter);
}

// What a statement is about may stand in a line of its own. But no Sub is the value of Return.
void LostStatements::KeepPossibleCalls(const ZymCommand& command) {
    const ZymCommandOption* const subject =
        command.code == StatementCode::Return ? nullptr : command.options.first;
    for (const ZymCommandOption& option : command.options)
        if (option.line && &option != subject && !KnowsWord(command.code, option.value))
            possibleCalls_.push_back(&option);
}

int32_t LostStatements::Refuse(const ZymCommand& command, bool isInFunction) {
    if (LeavesAtOnce(command, isInFunction)) return 0;
    if (TakesAnyName(command.code)) KeepPossibleCalls(command);
    bool isComplete = false;
    for (const ZymCommandOption& option : command.options) {
        std::string_view lost = option.AssignedPlace();
        if (isComplete && option.value.ends_with('}')) lost = option.value;
        if (option.line && !lost.empty()) return RefuseLine(option, lost);
        if (option.line && command.code == StatementCode::Run && option.value.ends_with('}'))
            source_.Warn(FormatText("%s is an argument of %s: write ; before it, or a comma",
                                    option.value, command.options.first->value),
                         {option.line, option.column});
        isComplete |= option.IsPositional() && TakesOneExpression(command.code);
    }
    return 0;
}

int32_t LostStatements::RefuseCalls() {
    for (const ZymCommandOption* option : possibleCalls_) {
        const ZymProc* procedure = script_.FindProc(option->value);
        if (procedure && procedure->kind == StatementCode::Sub)
            return RefuseLine(*option, option->value);
    }
    return 0;
}

int32_t LostStatements::RefuseLine(const ZymCommandOption& option, std::string_view next) {
    return MissSemicolon(source_, next, option.includeFile ? option.includeFile : script_.Name(),
                         {option.line, option.column});
}

int32_t MissSemicolon(ScriptSource& source, std::string_view next, const char* file,
                      SourcePosition position) {
    return source.ReportCompileError(
        CompileError::Syntax,
        FormatText("Expecting ; before %s, or a comma if it goes on with the statement", next),
        file, position);
}
