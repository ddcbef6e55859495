#include "editor/catalogue/caret_command.h"

#include <algorithm>
#include <tuple>

#include "base/code_names.h"
#include "base/format.h"
#include "editor/lexers/host_names.h"

namespace {

// The numbers that the caret-command window shows; the engine has others.
constexpr int32_t SetCode = 5, IfCode = 16, ElseIfCode = 48;
constexpr CodeNameRow CaretCommandKeywordTable[] = {
    {5, "Set"},           {46, "Local"},         {49, "GlobalVar"},   {16, "If"},
    {18, "Else"},         {48, "ElseIf"},        {17, "EndIf"},       {17, "IfEnd"},
    {34, "Run"},          {62, "RunFunc"},       {62, "RunFunction"}, {19, "Loop"},
    {20, "EndLoop"},      {20, "LoopEnd"},       {47, "LoopNext"},    {35, "LeaveLoop"},
    {36, "LeaveSub"},     {36, "LeaveEvent"},    {63, "LeaveScript"}, {31, "Get"},
    {4, "MsgBox"},        {6, "Display"},        {9, "Event"},        {10, "Sub"},
    {61, "Func"},         {61, "Function"},      {11, "End"},         {33, "EndSub"},
    {33, "EndFunc"},      {33, "EndFunction"},   {33, "EndEvent"},    {37, "Read"},
    {38, "Write"},        {12, "New"},           {13, "Delete"},      {14, "Install"},
    {15, "Uninstall"},    {21, "Add"},           {44, "Remove"},      {22, "DialogBox"},
    {23, "Clear"},        {24, "Copy"},          {25, "Cut"},         {26, "Paste"},
    {27, "Print"},        {28, "Update"},        {2, "Open"},         {8, "Save"},
    {3, "Close"},         {30, "Import"},        {60, "Export"},      {45, "Replace"},
    {32, "Generate"},     {39, "Apply"},         {40, "Exec"},        {40, "Execute"},
    {29, "Find"},         {7, "Quit"},           {41, "Return"},      {42, "Select"},
    {43, "Straddle"},     {50, "Demote"},        {51, "Split"},       {52, "Merge"},
    {53, "Wrap"},         {54, "Unwrap"},        {55, "CallClient"},  {56, "Sort"},
    {58, "PopClipboard"}, {59, "PushCLIPBOARD"}, {57, "DocCompare"},  {},
};
constexpr int32_t CodesWithoutOptions[] = {11, 17, 18, 20, 33, 35, 36, 63};

// 0 for any other token.
int32_t CommandCode(const EditorToken& token) {
    if (token.kind != EditorToken::Character) return 0;
    return LookupCodeByName(CaretCommandKeywordTable, token.text.c_str());
}

// ---- Where a statement begins and ends ----

class CaretCommandScanner {
  public:
    CaretCommandScanner(int32_t line, int32_t column) : line_(line), column_(column) {}

    void Take(const EditorToken& token);
    CaretPlace Finish(const TokenSpan& end);

  private:
    bool HoldsCaret(const EditorToken& token) const;
    void End(int32_t line, int32_t column);
    void Decide(CaretStatus status) {
        place_.status = status;
        place_.statement = statement_;
    }

    int32_t line_, column_;
    bool found_ = false, inside_ = false;
    TokenSpan statement_;  // the current one, or the last
    CaretPlace place_;
};

bool BeginsStatement(const EditorToken& token) {
    switch (token.kind) {
        case EditorToken::Eol:
        case EditorToken::LineComment:
        case EditorToken::BlockComment:
        case EditorToken::WhiteSpace:
            return false;
        default:
            return !token.IsDelimiter(';');
    }
}

// Blanks and line ends still hold a caret that stands right behind them.
bool CaretCommandScanner::HoldsCaret(const EditorToken& token) const {
    auto caret = std::tie(line_, column_);
    auto end = std::tie(token.span.endLine, token.span.endColumn);
    bool isBlank = token.kind == EditorToken::WhiteSpace || token.kind == EditorToken::Eol;
    return isBlank ? caret <= end : caret < end;
}

void CaretCommandScanner::End(int32_t line, int32_t column) {
    inside_ = false;
    statement_.endLine = line;
    statement_.endColumn = column;
    if (found_) Decide(CaretStatus::InStatement);
}

void CaretCommandScanner::Take(const EditorToken& token) {
    if (place_.status != CaretStatus::Undecided) return;
    uint32_t category = 0;
    if (token.kind == EditorToken::Character) FindHostConstant(token.text.c_str(), category);
    bool isKeyword = category & NameCategory::Statement;
    bool closesBlock = isKeyword && (category & NameCategory::BlockEnd);

    // A keyword ends the statement before it, which has the caret only when that came earlier.
    if (inside_ && isKeyword) End(token.span.startLine, token.span.startColumn);
    if (place_.status != CaretStatus::Undecided) return;

    if (!found_ && HoldsCaret(token)) {
        found_ = true;
        place_.tokenKind = token.kind;
        place_.token = token.span;
    }
    if (!inside_) {
        if (!BeginsStatement(token)) {
            if (found_) Decide(CaretStatus::AfterStatement);
            return;
        }
        inside_ = true;
        statement_ = token.span;
    }
    if (closesBlock || token.IsDelimiter(';')) End(token.span.endLine, token.span.endColumn);
}

// The last statement may lack its semicolon, and the caret may stand behind everything.
CaretPlace CaretCommandScanner::Finish(const TokenSpan& end) {
    if (place_.status != CaretStatus::Undecided) return place_;
    found_ = true;
    if (inside_) {
        End(end.startLine, end.startColumn);
    } else {
        Decide(CaretStatus::AfterStatement);
    }
    return place_;
}

// ---- What a statement consists of ----

class StatementParser {
  public:
    StatementParser(std::string_view statement, int32_t line, int32_t column)
        : text_(statement), stream_(text_, line, column) {
        stream_.KeepQuotes();
    }
    CaretCommand Parse();

  private:
    struct Expression {
        std::string text;
        TokenSpan span;
    };
    EditorToken Next();
    Expression ReadExpression(bool stopAtEquals = false);
    void ReadAssignment();
    bool ReadOption();
    void AddValue(const Expression& expression) {
        command_.options.push_back(
            {.value = std::move(expression.text), .valueSpan = expression.span});
    }

    GenMemBufInputTextStream text_;
    GenTokenInputStream stream_;
    CaretCommand command_;
};

// The next token that means something.
EditorToken StatementParser::Next() {
    for (;;) {
        EditorToken token = stream_.NextToken();
        switch (token.kind) {
            case EditorToken::Eol:
            case EditorToken::LineComment:
            case EditorToken::BlockComment:
            case EditorToken::WhiteSpace:
            case EditorToken::Directive:
                continue;
            default:
                return token;
        }
    }
}

CaretCommand StatementParser::Parse() {
    EditorToken first = Next();
    command_.code = CommandCode(first);
    if (command_.code) {
        command_.name = first.text;
        command_.span = first.span;
    } else {
        // An assignment doesn't need its keyword.
        command_.code = SetCode;
        command_.name = "SET";
        stream_.PushBackToken(first);
    }

    if (command_.code == SetCode) {
        ReadAssignment();
    } else if (command_.code == IfCode || command_.code == ElseIfCode) {
        AddValue(ReadExpression());
    } else if (std::ranges::find(CodesWithoutOptions, command_.code) ==
               std::end(CodesWithoutOptions)) {
        while (ReadOption()) {
        }
    }
    return std::move(command_);
}

void StatementParser::ReadAssignment() {
    AddValue(ReadExpression(true));
    EditorToken next = Next();
    if (next.IsDelimiter('=')) {
        AddValue(ReadExpression());
    } else if (next.kind == EditorToken::Delimiter && next.text != ";") {
        AddValue({next.text, {}});
    } else {
        AddValue({"0", {}});
    }
}

bool StatementParser::ReadOption() {
    EditorToken token = Next();
    if (token.kind == EditorToken::Eos || CommandCode(token) || token.IsDelimiter(';') ||
        token.IsDelimiter(',')) {
        return false;
    }
    if (token.kind != EditorToken::Character) {
        stream_.PushBackToken(token);
        AddValue(ReadExpression());
        return true;
    }

    EditorToken next = Next();
    if (next.IsDelimiter('(')) {
        Expression value = ReadExpression();
        command_.options.push_back({token.text, value.text, true, token.span, value.span});
        return true;
    }
    if (next.IsDelimiter(',')) {
        AddValue({token.text, token.span});
        return true;
    }
    stream_.PushBackToken(next);
    if (next.kind == EditorToken::Delimiter && next.text != ";") {
        stream_.PushBackToken(token);
        AddValue(ReadExpression());
    } else {
        AddValue({token.text, token.span});
    }
    return true;
}

// Two operands without an operator between them belong to two expressions; but a member may follow
// a bracket.
StatementParser::Expression StatementParser::ReadExpression(bool stopAtEquals) {
    Expression expression;
    int32_t brackets = 0;
    EditorToken before;
    for (;;) {
        EditorToken token = Next();
        bool isOperand = token.kind == EditorToken::Character || token.kind == EditorToken::String;
        bool followsOperand = before.kind == EditorToken::Character ||
                              before.kind == EditorToken::String ||
                              (before.IsDelimiter(')') && !token.text.starts_with('.'));
        if (token.kind == EditorToken::Eos || CommandCode(token) || token.IsDelimiter(';') ||
            (isOperand && followsOperand) ||
            (stopAtEquals && !brackets && token.IsDelimiter('='))) {
            stream_.PushBackToken(token);
            return expression;
        }
        if (token.IsDelimiter('(')) ++brackets;
        if (token.IsDelimiter(')') && brackets-- == 0) return expression;

        if (expression.span.startLine < 0) expression.span = token.span;
        expression.span.endLine = token.span.endLine;
        expression.span.endColumn = token.span.endColumn;
        expression.text += token.text;
        before = std::move(token);
    }
}

// The place of a line and column in a text, or its end.
size_t OffsetOf(std::string_view text, int32_t line, int32_t column) {
    size_t at = 0;
    for (; line > 0 && at < text.size(); --line) {
        at = text.find_first_of("\r\n", at);
        if (at == std::string_view::npos) return text.size();
        at += text.substr(at).starts_with("\r\n") ? 2 : 1;
    }
    return std::min(at + column, text.size());
}

const char* DescribeStatus(const CaretPlace& place) {
    if (place.statement.startLine < 0) return "Cursor is BEFORE any command";
    if (place.status == CaretStatus::InStatement) return "Cursor is IN the command";
    return "Cursor is AFTER the command";
}

}  // namespace

CaretPlace FindCaretStatement(std::string_view text, int32_t line, int32_t column) {
    if (text.empty()) return {};
    CaretCommandScanner finder(line, column);
    GenMemBufInputTextStream source(text);
    GenTokenInputStream stream(source);
    for (;;) {
        EditorToken token = stream.NextToken();
        if (token.kind == EditorToken::Eos) return finder.Finish(token.span);
        finder.Take(token);
    }
}

CaretCommand ParseStatement(std::string_view statement, int32_t line, int32_t column) {
    return StatementParser(statement, line, column).Parse();
}

std::string_view TextOfSpan(std::string_view text, const TokenSpan& span) {
    if (span.startLine < 0) return {};
    size_t start = OffsetOf(text, span.startLine, span.startColumn);
    size_t end = OffsetOf(text, span.endLine, span.endColumn);
    return text.substr(start, end > start ? end - start : 0);
}

std::vector<std::string> DescribeCaret(std::string_view text, const CaretPlace& place) {
    std::vector<std::string> lines{EditorToken::KindName(place.tokenKind), DescribeStatus(place)};
    if (place.status == CaretStatus::InStatement) {
        const TokenSpan& statement = place.statement;
        CaretCommand command =
            ParseStatement(TextOfSpan(text, statement), statement.startLine, statement.startColumn);
        lines.push_back(FormatText("Command-%s Code(%ld)", command.name, command.code));
        lines.push_back(FormatText("   Option Count(%ld)", command.options.size()));
        for (const CaretCommandOption& option : command.options) {
            lines.push_back(FormatText("   Option-%s Value(%s)",
                                       option.hasName ? option.name : "NoName",
                                       option.value.empty() ? "NoValue" : option.value));
        }
    }
    const TokenSpan& token = place.token;
    lines.push_back(FormatText("Token Start(%ld, %ld) End(%ld, %ld)", token.startLine,
                               token.startColumn, token.endLine, token.endColumn));
    std::string_view tokenText = TextOfSpan(text, token);
    if (tokenText.empty()) {
        lines.push_back("Get Text Error");
    } else {
        lines.push_back(FormatText("Token String Len-%ld", tokenText.size()));
        lines.emplace_back(tokenText);
    }
    return lines;
}
