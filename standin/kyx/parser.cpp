// From words to a program, by recursive descent.
#include <algorithm>

#include "standin/kyx/machine.h"
#include "standin/kyx/program.h"
#include "standin/kyx/scanner.h"

namespace kyx {

namespace {

constexpr std::u16string_view Keywords[] = {
    u"if",    u"elseif", u"else",  u"end",  u"while", u"try",  u"catch",     u"def",  u"cdef",
    u"class", u"return", u"break", u"true", u"false", u"null", u"undefined", u"self",
};

struct OperatorRow {
    std::u16string_view sign;
    int level;  // the higher binds tighter
    Operation operation;
};
constexpr OperatorRow Operators[] = {
    {u"|", 0, Operation::Or},        {u"&", 0, Operation::And},
    {u"==", 1, Operation::Equal},    {u"!=", 1, Operation::Unequal},
    {u"<", 1, Operation::Less},      {u"<=", 1, Operation::LessOrEqual},
    {u">", 1, Operation::Greater},   {u">=", 1, Operation::GreaterOrEqual},
    {u"+", 2, Operation::Add},       {u"-", 2, Operation::Subtract},
    {u"*", 3, Operation::Multiply},  {u"/", 3, Operation::Divide},
    {u"%", 3, Operation::Remainder},
};
constexpr int HighestLevel = 3;
constexpr int DeepestNesting = 100;

class Parser {
  public:
    Parser(Machine& machine, Program& program, std::u16string_view text)
        : machine_(machine), program_(program), scanner_(text) {
        Advance();
    }

    void ParseProgram() {
        program_.body = ParseStatements();
        if (token_.kind != TokenKind::End) Complain(Describe() + " has no beginning");
    }

  private:
    // ---- Words ----

    void Advance() { token_ = scanner_.Next(); }
    bool Accept(std::u16string_view text) {
        if (!token_.IsSign(text) && !token_.IsWord(text)) return false;
        Advance();
        return true;
    }
    void Expect(std::u16string_view text) {
        if (!Accept(text)) Complain("expected " + Narrow(text) + " before " + Describe());
    }
    void ExpectEndOf(const char* block, int32_t line) {
        if (!Accept(u"end"))
            Complain("expected the end of the " + std::string(block) + " of line " +
                     std::to_string(line) + " before " + Describe());
    }
    void SkipLineEnds() {
        while (token_.kind == TokenKind::Line) Advance();
    }
    [[noreturn]] void Complain(const std::string& message) {
        throw SyntaxError(token_.line, message);
    }
    std::string Describe() const {
        switch (token_.kind) {
            case TokenKind::End:
                return "the end of the text";
            case TokenKind::Line:
                return "the end of the statement";
            case TokenKind::Integer:
            case TokenKind::Number:
                return "a number";
            case TokenKind::String:
                return "a string";
            default:
                return Narrow(token_.text);
        }
    }
    bool IsKeyword() const {
        return token_.kind == TokenKind::Word && std::ranges::count(Keywords, token_.text);
    }
    Name ParseName() {
        if (token_.kind != TokenKind::Word || IsKeyword())
            Complain("expected a name before " + Describe());
        return ParseAnyWord();
    }
    Name ParseAnyWord() {
        const Name name = machine_.NameOf(token_.text);
        Advance();
        return name;
    }

    Node* New(NodeKind kind, Node* left = nullptr, Node* right = nullptr) {
        Node& node = program_.nodes.emplace_back();
        node.kind = kind;
        node.line = left ? left->line : token_.line;
        node.left = left;
        node.right = right;
        return &node;
    }

    // Texts may nest deeper than the stack reaches.
    class Nesting {
      public:
        explicit Nesting(Parser& parser) : depth_(parser.depth_) {
            if (++depth_ > DeepestNesting) parser.Complain("this is nested too deeply");
        }
        ~Nesting() { --depth_; }

      private:
        int& depth_;
    };

    // ---- Statements ----

    std::vector<Node*> ParseStatements() {
        const Nesting nesting(*this);
        std::vector<Node*> statements;
        for (SkipLineEnds(); !IsBlockEnd(); SkipLineEnds()) {
            statements.push_back(ParseStatement());
            if (token_.kind != TokenKind::Line && !IsBlockEnd())
                Complain("expected the end of the statement before " + Describe());
        }
        return statements;
    }
    bool IsBlockEnd() const {
        return token_.kind == TokenKind::End || token_.IsWord(u"end") || token_.IsWord(u"else") ||
               token_.IsWord(u"elseif");
    }

    Node* ParseStatement() {
        const int32_t line = token_.line;
        Node* node = nullptr;
        if (Accept(u"if"))
            node = ParseIf(line);
        else if (Accept(u"while"))
            node = ParseWhile(line);
        else if (Accept(u"try"))
            node = ParseTry(line);
        else if (Accept(u"def"))
            node = ParseDef(line, false);
        else if (Accept(u"class"))
            node = ParseClass();
        else if (Accept(u"return"))
            node = New(NodeKind::Return, EndsHere() ? nullptr : ParseExpression());
        else if (Accept(u"break"))
            node = New(NodeKind::Break);
        else
            node = ParseSimpleStatement();
        node->line = line;
        return node;
    }
    bool EndsHere() const { return token_.kind == TokenKind::Line || IsBlockEnd(); }

    Node* ParseSimpleStatement() {
        Node* target = ParseExpression();
        if (!token_.IsSign(u"=")) return New(NodeKind::Evaluate, target);
        if (target->kind != NodeKind::Name && target->kind != NodeKind::Member &&
            target->kind != NodeKind::Index)
            Complain("nothing can be assigned to this expression");
        Advance();
        Node* value = ParseExpression();
        return New(NodeKind::Assign, target, value);
    }

    Node* ParseIf(int32_t line) {
        Node* node = New(NodeKind::If);
        do {
            Node* condition = ParseExpression();
            AddArm(*node, condition);
        } while (Accept(u"elseif"));
        if (Accept(u"else")) AddArm(*node, nullptr);
        ExpectEndOf("if", line);
        return node;
    }
    void AddArm(Node& node, Node* condition) {
        Node* arm = New(NodeKind::Arm, condition);
        arm->items = ParseStatements();
        node.items.push_back(arm);
    }
    Node* ParseWhile(int32_t line) {
        Node* node = New(NodeKind::While, ParseExpression());
        node->items = ParseStatements();
        ExpectEndOf("while", line);
        return node;
    }
    Node* ParseTry(int32_t line) {
        Node* node = New(NodeKind::Try);
        node->items = ParseStatements();
        ExpectEndOf("try", line);
        SkipLineEnds();
        const int32_t catchLine = token_.line;
        Expect(u"catch");
        node->right = New(NodeKind::Arm);
        node->right->name = ParseName();
        node->right->items = ParseStatements();
        ExpectEndOf("catch", catchLine);
        return node;
    }

    Node* ParseDef(int32_t line, bool isOfClass) {
        Function& function = program_.functions.emplace_back();
        function.program = &program_;
        function.isOfClass = isOfClass;
        function.name = ParseName();
        Expect(u"(");
        if (!Accept(u")")) {
            do {
                const Name name = ParseName();
                if (std::ranges::count(function.parameters, name))
                    Complain("two parameters have one name");
                function.parameters.push_back(name);
            } while (Accept(u","));
            Expect(u")");
        }
        function.body = ParseStatements();
        ExpectEndOf("def", line);
        Node* node = New(NodeKind::Define);
        node->line = line;
        node->name = function.name;
        node->function = &function;
        return node;
    }
    Node* ParseClass() {
        Node* node = New(NodeKind::DefineClass);
        node->name = ParseName();
        if (Accept(u":")) node->baseName = ParseName();
        for (SkipLineEnds(); !token_.IsWord(u"end"); SkipLineEnds()) {
            const int32_t defLine = token_.line;
            const bool isOfClass = Accept(u"cdef");
            if (!isOfClass && !Accept(u"def"))
                Complain("expected def, cdef or the end of the class before " + Describe());
            node->items.push_back(ParseDef(defLine, isOfClass));
        }
        Advance();
        return node;
    }

    // ---- Expressions ----

    Node* ParseExpression() {
        const Nesting nesting(*this);
        return ParseBinary(0);
    }
    Node* ParseBinary(int level) {
        if (level > HighestLevel) return ParseUnary();
        Node* left = ParseBinary(level + 1);
        while (const OperatorRow* row = FindOperator(level)) {
            Advance();
            Node* right = ParseBinary(level + 1);
            left = New(NodeKind::Binary, left, right);
            left->operation = row->operation;
        }
        return left;
    }
    const OperatorRow* FindOperator(int level) const {
        for (const OperatorRow& row : Operators)
            if (row.level == level && token_.IsSign(row.sign)) return &row;
        return nullptr;
    }
    Node* ParseUnary() {
        const bool isNot = token_.IsSign(u"!");
        if (!isNot && !token_.IsSign(u"-")) return ParsePostfix();
        const Nesting nesting(*this);
        Advance();
        return New(isNot ? NodeKind::Not : NodeKind::Negate, ParseUnary());
    }
    Node* ParsePostfix() {
        Node* node = ParsePrimary();
        for (;;) {
            if (Accept(u".")) {
                if (token_.kind != TokenKind::Word)
                    Complain("expected the name of a member before " + Describe());
                node = New(NodeKind::Member, node);
                node->name = ParseAnyWord();
            } else if (Accept(u"(")) {
                node = New(NodeKind::Call, node);
                node->items = ParseList(u")");
            } else if (Accept(u"[")) {
                Node* index = ParseExpression();
                Expect(u"]");
                node = New(NodeKind::Index, node, index);
            } else {
                return node;
            }
        }
    }
    std::vector<Node*> ParseList(std::u16string_view end) {
        std::vector<Node*> items;
        if (Accept(end)) return items;
        do items.push_back(ParseExpression());
        while (Accept(u","));
        Expect(end);
        return items;
    }
    Node* ParsePrimary() {
        if (Accept(u"(")) {
            Node* node = ParseExpression();
            Expect(u")");
            return node;
        }
        Node* node = New(NodeKind::Constant);
        if (Accept(u"[")) {
            node->kind = NodeKind::List;
            node->items = ParseList(u"]");
            return node;
        }
        if (Accept(u"self")) {
            node->kind = NodeKind::Self;
            return node;
        }
        if (token_.kind == TokenKind::Word && !IsKeyword()) {
            node->kind = NodeKind::Name;
            node->name = ParseAnyWord();
            return node;
        }
        node->value = ParseConstant();
        return node;
    }
    Value ParseConstant() {
        const Token token = token_;
        if (Accept(u"true")) return Value(true);
        if (Accept(u"false")) return Value(false);
        if (Accept(u"null")) return Value(Type::Null);
        if (Accept(u"undefined")) return Value(Type::Undefined);
        if (token.kind != TokenKind::Integer && token.kind != TokenKind::Number &&
            token.kind != TokenKind::String)
            Complain("expected a value before " + Describe());
        Advance();
        if (token.kind == TokenKind::Integer) return Value(token.integer);
        if (token.kind == TokenKind::Number) return Value(token.number);
        return machine_.NewText(token.text);
    }

    Machine& machine_;
    Program& program_;
    Scanner scanner_;
    Token token_;
    int depth_ = 0;
};

}  // namespace

std::unique_ptr<Program> Parse(Machine& machine, std::u16string file, std::u16string_view text) {
    auto program = std::make_unique<Program>();
    program->file = std::move(file);
    Parser(machine, *program, text).ParseProgram();
    return program;
}

}  // namespace kyx
