// The words that begin a statement.
#pragma once

#include <cstdint>
#include <string>

// The statement's code, whatever the word's case; 0 for any other word.
int32_t StatementKeywordCode(const std::string& word);
inline bool IsStatementKeyword(const std::string& word) {
    return StatementKeywordCode(word) != 0;
}
