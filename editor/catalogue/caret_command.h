// How the editor reads the statement at the caret: which token the caret is in, where the statement
// begins and ends, and what command, options and values it has.
//
// A statement ends at its semicolon, where the next statement's keyword begins, or, when it closes
// a block, with its keyword. Line ends mean nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "editor/catalogue/token_stream.h"

enum class CaretStatus { Undecided = 1, InStatement = 2, AfterStatement = 3 };

struct CaretPlace {
    CaretStatus status = CaretStatus::Undecided;
    TokenSpan statement;
    EditorToken::Kind tokenKind = EditorToken::Unknown;
    TokenSpan token;
};
CaretPlace FindCaretStatement(std::string_view text, int32_t line, int32_t column);

struct CaretCommandOption {
    std::string name, value;
    bool hasName = false;
    TokenSpan nameSpan, valueSpan;
};
struct CaretCommand {
    int32_t code = 1;
    std::string name;
    TokenSpan span;
    std::vector<CaretCommandOption> options;
};
// `statement` begins at the given place of its document.
CaretCommand ParseStatement(std::string_view statement, int32_t line = 0, int32_t column = 0);

// The part of a document that a span covers.
std::string_view TextOfSpan(std::string_view text, const TokenSpan& span);

// What the caret-command window shows.
std::vector<std::string> DescribeCaret(std::string_view text, const CaretPlace& place);
