// A parsed script. Its nodes stand in one list each, whatever the depth of the tree, and point to
// each other.
#pragma once

#include <deque>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "standin/kyx/values.h"

namespace kyx {

enum class NodeKind : uint8_t {
    // Expressions
    Constant,  // value
    Name,      // name
    Self,
    List,    // items
    Member,  // left . name
    Index,   // left [ right ]
    Call,    // left ( items )
    Not,     // left
    Negate,  // left
    Binary,  // left operation right
    // Statements
    Evaluate,  // left
    Assign,    // left = right
    Return,    // left, or null
    Break,
    If,      // items are the arms
    Arm,     // left, or null for the last one; items
    While,   // left; items
    Try,     // items, and right for the catch with name and items
    Define,  // function
    DefineClass,
};

enum class Operation : uint8_t {
    Or,
    And,
    Equal,
    Unequal,
    Less,
    LessOrEqual,
    Greater,
    GreaterOrEqual,
    Add,
    Subtract,
    Multiply,
    Divide,
    Remainder,
};

struct Node {
    NodeKind kind;
    Operation operation = {};
    int32_t line = 0;
    Name name = 0;
    Name baseName = 0;  // of a class
    Node* left = nullptr;
    Node* right = nullptr;
    std::vector<Node*> items;
    Value value;
    const Function* function = nullptr;
};

struct Program;

struct Function {
    Name name = 0;
    bool isOfClass = false;  // cdef
    std::vector<Name> parameters;
    std::vector<Node*> body;
    const Program* program = nullptr;
};

struct Program {
    std::u16string file;
    std::deque<Node> nodes;
    std::deque<Function> functions;
    std::vector<Node*> body;
};

struct SyntaxError : std::runtime_error {
    SyntaxError(int32_t line, const std::string& message)
        : std::runtime_error(message), line(line) {}
    int32_t line;
};

// Throws a SyntaxError for a text that is no script.
std::unique_ptr<Program> Parse(Machine& machine, std::u16string file, std::u16string_view text);

}  // namespace kyx
