#include "engine/language/compiler.h"

#include <memory>
#include <new>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/file_path.h"
#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/language/errors.h"
#include "engine/language/expression_reader.h"
#include "engine/language/keywords.h"
#include "engine/language/lost_statements.h"
#include "engine/language/statement_code.h"

namespace {

bool IsProcStart(int32_t code) {
    return code == StatementCode::Sub || code == StatementCode::Event ||
           code == StatementCode::Function;
}

// To these several values are a list: `Return 1, 2`. Others take one after the other.
bool TakesList(int32_t code) {
    return code == StatementCode::Return || code == StatementCode::Run ||
           code == StatementCode::RunFunction;
}

// The place of a statement's first token.
struct StatementStart {
    SourcePosition position;
    const char* includeFile = nullptr;
};

class ScriptCompiler {
  public:
    ScriptCompiler(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                   IncludeFiles& includes)
        : script_(script),
          source_(script, stream, errors, includes),
          lostStatements_(source_, script) {}

    int32_t Compile();

  private:
    static constexpr size_t MaxDepth = 50;

    bool SkipToStatement();
    int32_t CompileStatement();
    int32_t CompileKeyword(int32_t code, const std::string& keyword);
    int32_t CompileImplicit(ScriptToken first);
    int32_t CompileSet(std::optional<std::string> target);
    int32_t CompileIf(int32_t code);
    int32_t CompileLoop();
    int32_t CompileLeave(int32_t code);
    int32_t CompilePlain(int32_t code, const std::string& keyword, std::string_view positional);
    void WarnOfUndeclared(const ZymCommand& declaration);

    int32_t CompileProcStart(int32_t kind);
    void WarnOfSecondProc(const ScriptToken& name, int32_t kind);
    void WarnOfNamelessParameters(const ScriptToken& procedure);
    void NewProc(const char* name, int32_t kind, SourcePosition position);
    void OpenMainProc();
    void EndProc();
    void FinishMainProc();

    bool IsTooDeep();
    void PushBlock(ZymCommand& block) { blocks_.push_back(&block); }
    int32_t CompileBlockEnd(int32_t code, const std::string& keyword);
    void CloseBlock();

    // Where the next statement belongs.
    ZymCommandList& CurrentList();
    // Both answer the debugger statement; null unless the script is compiled for debugging.
    ZymDebugCommand* AddCommand(std::unique_ptr<ZymCommand> command);
    ZymDebugCommand* AddDebugCommand(ZymCommandList& list, int32_t debugKind,
                                     SourcePosition position);

    ZymScript& script_;
    ScriptSource source_;
    LostStatements lostStatements_;
    StatementStart start_;
    ZymProc* currentProc_ = nullptr;
    std::vector<ZymCommand*> blocks_;  // open If and Loop statements, innermost last
    struct ProcPlace {
        std::string file;
        int32_t line, column;
        bool operator==(const ProcPlace& other) const {
            return line == other.line && column == other.column &&
                   FilePath(file).SamePathAs(other.file);
        }
    };
    std::unordered_map<NameId, ProcPlace> procPlaces_;
};

int32_t ScriptCompiler::Compile() {
    int32_t status = 0;
    while (status == 0 && SkipToStatement()) status = CompileStatement();
    EndProc();
    FinishMainProc();
    return status ? status : lostStatements_.RefuseCalls();
}

bool ScriptCompiler::SkipToStatement() {
    for (;;) {
        ScriptToken token = source_.GetToken();
        if (token.IsDelimiter(';')) continue;
        start_ = {token.position, source_.IncludeFile()};
        bool more = token.kind != ScriptToken::End;
        source_.PushBackToken(std::move(token));
        return more;
    }
}

int32_t ScriptCompiler::CompileStatement() try {
    ScriptToken first = source_.GetToken();
    if (first.kind != ScriptToken::Word) {
        return source_.ReportCompileError(
            CompileError::InvalidCommand,
            FormatText("Expecting a Command name, found %s", first.text));
    }
    if (int32_t code = StatementKeywordCode(first.text)) return CompileKeyword(code, first.text);
    return CompileImplicit(std::move(first));
} catch (const std::bad_alloc&) {
    return source_.ReportCompileError(CompileError::Memory, "Compile Error");
} catch (const std::exception& problem) {
    return source_.ReportCompileError(CompileError::Internal, problem.what());
}

int32_t ScriptCompiler::CompileKeyword(int32_t code, const std::string& keyword) {
    switch (code) {
        case StatementCode::Set:
            return CompileSet({});
        case StatementCode::If:
            return CompileIf(code);
        case StatementCode::Loop:
            return CompileLoop();
        case StatementCode::LeaveLoop:
        case StatementCode::LeaveSub:
            return CompileLeave(code);
        case StatementCode::End:
        case StatementCode::EndIf:
        case StatementCode::Else:
        case StatementCode::ElseIf:
        case StatementCode::EndLoop:
        case StatementCode::EndSub:
            return CompileBlockEnd(code, keyword);
    }
    return IsProcStart(code) ? CompileProcStart(code) : CompilePlain(code, keyword, {});
}

// ---- Statements ----

// A word that is no keyword begins an assignment, or calls a function or a procedure.
int32_t ScriptCompiler::CompileImplicit(ScriptToken first) {
    source_.PushBackToken(std::move(first));
    std::optional<std::string> text = ScanExpression(source_, "=");
    if (!text) return CompileError::Syntax;
    if (source_.PeekToken().IsDelimiter('=')) return CompileSet(std::move(text));
    if (text->ends_with('}')) {
        CompilePlain(StatementCode::RunFunction, "CALLFUNC", *text);
    } else {
        CompilePlain(StatementCode::Run, "RUN", *text);
    }
    return 0;  // what is wrong with its options doesn't end the compilation
}

int32_t ScriptCompiler::CompileSet(std::optional<std::string> target) try {
    bool isExplicit = !target;
    if (isExplicit) target = ScanExpression(source_, "=");
    if (!target) return CompileError::Syntax;

    std::optional<std::string> value = "0";
    ScriptToken next = source_.GetToken();
    if (next.IsDelimiter('=')) {
        value = ScanExpression(source_);
        if (!value) return CompileError::Syntax;
    } else if (!isExplicit || (next.kind == ScriptToken::Delimiter && !next.IsDelimiter(';'))) {
        return source_.ReportCompileError(CompileError::Syntax, "Expecting =, found");
    } else {
        source_.PushBackToken(std::move(next));
    }
    auto command = std::make_unique<ZymCommand>(StatementCode::Set, "SET");
    command->options.Append("VAR", *target);
    command->options.Append("EXPR", *value);
    AddCommand(std::move(command));
    return 0;
} catch (const std::bad_alloc&) {
    return source_.ReportCompileError(CompileError::Memory,
                                      "Error building SET command-(Memory failure)");
}

int32_t ScriptCompiler::CompileIf(int32_t code) {
    // One EndIf closes a whole chain.
    bool isNewBlock = code == StatementCode::If;
    if (isNewBlock && IsTooDeep()) return CompileError::Internal;
    std::optional<std::string> condition = ScanExpression(source_);
    if (!condition) return CompileError::Syntax;
    auto command = std::make_unique<ZymIfCommand>(code);
    command->options.Append("EXPR", *condition);
    ZymIfCommand& block = *command;
    AddCommand(std::move(command));
    if (!isNewBlock) blocks_.pop_back();
    PushBlock(block);
    return 0;
}

int32_t ScriptCompiler::CompileLoop() {
    if (IsTooDeep()) return CompileError::Internal;
    auto command = std::make_unique<ZymLoopCommand>();
    if (!ReadOptions(source_, command->options)) return CompileError::Syntax;
    command->ParseLoopOptions();
    ZymLoopCommand& block = *command;
    block.debugCommand = AddCommand(std::move(command));
    PushBlock(block);
    return lostStatements_.Refuse(block);
}

int32_t ScriptCompiler::CompileLeave(int32_t code) {
    std::optional<std::string> value = ScanExpression(source_);
    if (!value) return CompileError::Syntax;
    auto command = std::make_unique<ZymLeaveCommand>(code);
    if (!value->empty()) command->options.Append("EXPR", *value);
    AddCommand(std::move(command));
    return 0;
}

int32_t ScriptCompiler::CompilePlain(int32_t code, const std::string& keyword,
                                     std::string_view positional) {
    auto command = std::make_unique<ZymCommand>(code, keyword.c_str());
    if (!positional.empty()) command->options.Append(PositionalOptionName, positional);
    if (!ReadOptions(source_, command->options, TakesList(code) ? "" : ","))
        return CompileError::Syntax;
    const ZymCommand& added = *command;
    AddCommand(std::move(command));
    if (code == StatementCode::Local || code == StatementCode::GlobalVar) WarnOfUndeclared(added);
    return lostStatements_.Refuse(added, currentProc_ && currentProc_->IsFunction());
}

// Scripts have `Local vCount = 0`, and go on with the run's variable.
void ScriptCompiler::WarnOfUndeclared(const ZymCommand& declaration) {
    for (const ZymCommandOption& option : declaration.options) {
        const std::string_view place = option.line ? "" : option.AssignedPlace();
        if (place.empty()) continue;
        const std::string_view value = std::string_view(option.value).substr(place.size() + 1);
        source_.Warn(FormatText("%s doesn't declare %s: write %s(%s)", declaration.Name(), place,
                                place, value),
                     start_.position);
    }
}

// ---- Procedures ----

int32_t ScriptCompiler::CompileProcStart(int32_t kind) {
    ScriptToken name = source_.GetToken();
    // `End Sub` ends a procedure, and would begin another one.
    if (name.kind != ScriptToken::Word || IsProcStart(StatementKeywordCode(name.text))) {
        source_.ReportCompileError(CompileError::MissingProcName,
                                   FormatText("Expecting a Sub name, found %s", name.text));
        return Status::CompileError;
    }
    EndProc();
    WarnOfSecondProc(name, kind);
    try {
        NewProc(name.text.c_str(), kind, name.position);
    } catch (const std::bad_alloc&) {
        return source_.ReportCompileError(
            CompileError::Memory,
            FormatText("Error making a new procedure- %s (Memory failure)", name.text));
    }
    ZymOptionList& parameters = currentProc_->parameters;
    if (!ReadParameters(source_, parameters, currentProc_->IsFunction()))
        return CompileError::Syntax;
    lostStatements_.LookAtParameters(parameters);
    WarnOfNamelessParameters(name);
    return 0;
}

// `Function Area(vWidth, vHeight)` would have none that its statements know.
void ScriptCompiler::WarnOfNamelessParameters(const ScriptToken& procedure) {
    for (const ZymCommandOption& parameter : currentProc_->parameters) {
        if (!parameter.IsPositional() || !parameter.value.starts_with('(')) continue;
        source_.Warn(FormatText("%s has no parameter %s: write the names without parentheses",
                                procedure.text, parameter.value),
                     procedure.position);
    }
}

// The first procedure of a name is the one that is called, so a script can replace those of a file
// that it includes. Nobody does that with an Event. A file that is included twice brings the same
// one again.
void ScriptCompiler::WarnOfSecondProc(const ScriptToken& name, int32_t kind) {
    const ProcPlace place{std::string(View(source_.SourceName())), name.position.line,
                          name.position.column};
    const auto [first, isFirst] = procPlaces_.try_emplace(InternName(name.text), place);
    if (isFirst || first->second == place) return;
    const bool isOfSameFile = FilePath(first->second.file).SamePathAs(place.file);
    if (!isOfSameFile && kind != StatementCode::Event) return;
    source_.Warn(FormatText("There is another %s before, so this one is never called", name.text),
                 name.position);
}

void ScriptCompiler::NewProc(const char* name, int32_t kind, SourcePosition position) {
    currentProc_ = new ZymProc(name, kind);
    script_.AddProc(currentProc_);
    currentProc_->line = position.line;
    currentProc_->column = position.column;
}

// Statements outside of procedures belong to one main procedure, wherever they stand.
void ScriptCompiler::OpenMainProc() {
    currentProc_ = script_.FindProc(MainProcName);
    if (!currentProc_) NewProc(MainProcName, StatementCode::Sub, start_.position);
}

// Blocks that are still open end with it.
void ScriptCompiler::EndProc() {
    blocks_.clear();
    ZymProc* procedure = std::exchange(currentProc_, nullptr);
    if (!procedure) return;
    SourcePosition end = start_.position;
    procedure->endLine = end.line;
    procedure->endColumn = end.column;
    if (procedure->nameId != InternName(MainProcName)) {
        AddDebugCommand(procedure->commands, ZymDebugCommand::EndOfSub, end);
    }
}

// Only now is it known that nothing more is added to the main procedure.
void ScriptCompiler::FinishMainProc() {
    ZymProc* main = script_.FindProc(MainProcName);
    if (!main) return;
    AddDebugCommand(main->commands, ZymDebugCommand::EndOfScript, {main->endLine, main->endColumn});
}

// ---- Blocks ----

bool ScriptCompiler::IsTooDeep() {
    if (blocks_.size() < MaxDepth) return false;
    source_.ReportCompileError(
        CompileError::Internal,
        FormatText("Error Creating nested block- Limit of %ld reached", MaxDepth));
    return true;
}

int32_t ScriptCompiler::CompileBlockEnd(int32_t code, const std::string& keyword) {
    auto refuse = [&](const char* message) {
        return source_.ReportCompileError(CompileError::Block, FormatText(message, keyword));
    };
    if (!currentProc_) return refuse("Block command-%s, Outside of a Procedure");
    if (code == StatementCode::EndSub || (code == StatementCode::End && blocks_.empty())) {
        EndProc();
        return 0;
    }
    if (blocks_.empty()) return refuse("Block command-%s, Outside of a block");

    bool isIf = blocks_.back()->code == StatementCode::If;
    if (isIf && (code == StatementCode::Else || code == StatementCode::ElseIf)) {
        auto& block = static_cast<ZymIfCommand&>(*blocks_.back());
        if (block.inElse) return refuse("Two ELSE blocks in a row");
        block.inElse = 1;
        return code == StatementCode::ElseIf ? CompileIf(code) : 0;
    }
    int32_t expected = isIf ? StatementCode::EndIf : StatementCode::EndLoop;
    if (code != expected && code != StatementCode::End) {
        return refuse(isIf ? "Expecting ENDIF, ELSE or ELSEIF, found %s"
                           : "Expecting ENDLOOP, found %s");
    }
    CloseBlock();
    return 0;
}

void ScriptCompiler::CloseBlock() {
    SourcePosition end = start_.position;
    bool isIf = blocks_.back()->code == StatementCode::If;
    AddDebugCommand(CurrentList(), isIf ? ZymDebugCommand::EndOfIf : ZymDebugCommand::EndOfLoop,
                    end);
    auto close = [&](auto& block) {
        block.endLine = end.line;
        block.endColumn = end.column;
    };
    if (isIf) {
        close(static_cast<ZymIfCommand&>(*blocks_.back()));
    } else {
        close(static_cast<ZymLoopCommand&>(*blocks_.back()));
    }
    blocks_.pop_back();
}

// ---- Places in the script ----

ZymCommandList& ScriptCompiler::CurrentList() {
    if (!currentProc_) OpenMainProc();
    if (blocks_.empty()) return currentProc_->commands;
    if (blocks_.back()->code == StatementCode::Loop) {
        return static_cast<ZymLoopCommand&>(*blocks_.back()).body;
    }
    auto& block = static_cast<ZymIfCommand&>(*blocks_.back());
    return block.inElse ? block.elseCommands : block.thenCommands;
}

ZymDebugCommand* ScriptCompiler::AddCommand(std::unique_ptr<ZymCommand> command) {
    ZymCommandList& list = CurrentList();
    ZymDebugCommand* marker =
        AddDebugCommand(list, ZymDebugCommand::BeforeCommand, start_.position);
    command->line = start_.position.line;
    command->column = start_.position.column;
    command->includeFile = start_.includeFile;
    list.AddTail(command.release());
    return marker;
}

ZymDebugCommand* ScriptCompiler::AddDebugCommand(ZymCommandList& list, int32_t debugKind,
                                                 SourcePosition position) {
    if (!script_.debug) return nullptr;
    auto marker = std::make_unique<ZymDebugCommand>(debugKind);
    marker->SetSourceFile(start_.includeFile ? start_.includeFile : script_.Name());
    marker->line = position.line;
    marker->column = position.column;
    list.AddTail(marker.get());
    return marker.release();
}

}  // namespace

int32_t CompileScriptText(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                          IncludeFiles& includes) {
    int32_t status = ScriptCompiler(script, stream, errors, includes).Compile();
    script.loaded = 1;
    return status;
}
