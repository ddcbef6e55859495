#include "engine/language/script.h"

#include <algorithm>
#include <new>

#include "base/code_names.h"
#include "base/strings.h"
#include "engine/language/statement_code.h"

namespace {

template <class Item>
void SetNameOrThrow(Item& item, const char* text) {
    item.SetName(text);
    if (text && !item.Name()) throw std::bad_alloc();
}

void MoveItems(ESingleListHeader& from, ESingleListHeader& to) {
    while (ESingleListObject* item = from.RemoveHead()) to.AddTail(item);
}

}  // namespace

// ---- Options ----

// The first equal sign in an expression, outside of its texts and brackets.
static size_t FindEqualSign(std::string_view expression) {
    bool isText = false;
    int32_t open = 0;
    for (size_t i = 0; i < expression.size(); ++i) {
        const char here = expression[i];
        if (here == '\'') isText = !isText;
        if (isText) continue;
        if (here == '=' && !open) return i;
        open += here == '(' || here == '[' || here == '{';
        open -= here == ')' || here == ']' || here == '}';
    }
    return expression.npos;
}

std::string_view ZymCommandOption::AssignedPlace() const {
    if (!IsPositional()) return {};
    const std::string_view text = value;
    const size_t sign = FindEqualSign(text);
    if (sign == text.npos || sign == 0) return {};
    const bool isComparison = std::string_view("<>!").find(text[sign - 1]) != text.npos ||
                              text.substr(sign + 1).starts_with('=');
    return isComparison ? "" : text.substr(0, sign);
}

void ZymOptionList::Append(std::string_view name, std::string_view value) {
    if (value.empty() && name == PositionalOptionName) return;
    AppendToCSList(this, new ZymCommandOption(name, value));
}

void ZymOptionList::Clear() {
    while (ZymCommandOption* option = PopCSList(this)) delete option;
}

// ---- Statements ----

ZymCommand::ZymCommand(int32_t code, const char* keyword) : code(code) {
    SetNameOrThrow(*this, keyword);
}

void ZymCommand::ClearOptionUsedFlags() {
    for (ZymCommandOption& option : options) option.used = 0;
}

// Blocks are emptied into this list before their statement goes, so that a long chain of ElseIf
// needs no stack.
ZymCommandList::~ZymCommandList() {
    while (auto* command = static_cast<ZymCommand*>(RemoveHead())) {
        command->GiveUpBlocks(*this);
        delete command;
    }
}

ZymIfCommand::ZymIfCommand(int32_t code)
    : ZymCommand(StatementCode::If, code == StatementCode::ElseIf ? "ELSEIF" : "IF") {}

void ZymIfCommand::GiveUpBlocks(ZymCommandList& list) {
    MoveItems(thenCommands, list);
    MoveItems(elseCommands, list);
}

ZymLoopCommand::ZymLoopCommand() : ZymCommand(StatementCode::Loop, "LOOP") {}

void ZymLoopCommand::GiveUpBlocks(ZymCommandList& list) {
    MoveItems(body, list);
}

static constexpr struct {
    const char* name;
    const ZymCommandOption* ZymLoopCommand::*field;
} LoopOptions[] = {
    {"LOOPVAR", &ZymLoopCommand::loopVarText}, {"INITVAL", &ZymLoopCommand::initText},
    {"INIT", &ZymLoopCommand::initText},       {"INCR", &ZymLoopCommand::incrText},
    {"FOREACH", &ZymLoopCommand::forEachText}, {"IN", &ZymLoopCommand::inText},
    {"WHILE", &ZymLoopCommand::whileText},     {"UNTIL", &ZymLoopCommand::untilText},
};

bool ZymLoopCommand::IsOptionName(std::string_view word) {
    return std::ranges::any_of(LoopOptions,
                               [&](const auto& row) { return EqualNoCase(row.name, word); });
}

void ZymLoopCommand::ParseLoopOptions() {
    for (ZymCommandOption& option : options) {
        if (option.IsPositional() && StrEqualNoCase(option.value.c_str(), "FOREVER"))
            forever = option.used = 1;
        for (const auto& row : LoopOptions) {
            if (!StrEqualNoCase(option.name.c_str(), row.name)) continue;
            this->*row.field = &option;
            option.used = 1;
        }
    }
    if (!loopVarText || !incrText) return;
    incrementText = std::make_unique<ZymCommandOption>(
        "INCR", loopVarText->value + "+(" + incrText->value + ")");
}

ZymLeaveCommand::ZymLeaveCommand(int32_t code)
    : ZymCommand(code, code == StatementCode::LeaveSub ? "LeaveSub" : "LeaveLoop") {}

ZymDebugCommand::ZymDebugCommand(int32_t debugKind)
    : ZymCommand(StatementCode::Debug, "Debug"), debugKind(debugKind) {}

const char* ZymDebugCommand::DebugKindName() const {
    static constexpr CodeNameRow Names[] = {
        {BeforeCommand, "BeforeCommand"},
        {EndOfSub, "EndOfSub"},
        {EndOfScript, "EndOfScript"},
        {EndOfLoop, "EndOfLoop"},
        {EndOfIf, "EndOfIf"},
        {EndOfBlock, "EndOfBlock"},
        {},
    };
    const char* name = LookupNameByCode(Names, debugKind);
    return name ? name : "Unknown";
}

// ---- Procedures and scripts ----

ZymProc::ZymProc(const char* name, int32_t kind) : kind(kind), nameId(InternName(View(name))) {
    SetNameOrThrow(*this, name);
}

bool ZymProc::IsFunction() const {
    return kind == StatementCode::Function;
}

ZymScript::ZymScript(const char* path) : sourceKind(FileSource) {
    SetNameOrThrow(*this, path);
}

ZymScript::ZymScript(const char* name, const char* text) : sourceKind(TextSource), text(text) {
    SetNameOrThrow(*this, name);
}

ZymScript::~ZymScript() {
    ClearProcedures();
}

bool ZymScript::IsNamed(const char* name) const {
    if (sourceKind == FileSource) return FilePath(Name()).SamePathAs(name);
    return StrEqualNoCase(Name(), name);
}

void ZymScript::AddProc(ZymProc* procedure) {
    edition = NewEdition();
    procedures.AddTail(procedure);
    procedureIndex_.try_emplace(procedure->nameId, procedure);
}

void ZymScript::ClearProcedures() {
    edition = NewEdition();
    procedureIndex_.clear();
    procedures.DeleteAll();
    files.clear();
    loaded = 0;
    errorCode = 0;
    compileErrorKind = 0;
}

ZymProc* ZymScript::FindProc(NameId name) const {
    const auto found = procedureIndex_.find(name);
    return found == procedureIndex_.end() ? nullptr : found->second;
}
