// What the typing aids remember between two keys.
#pragma once

#include <cstdint>
#include <string>

struct CallTip {
    int32_t brackets = 0;   // open ones since the tip was opened
    int32_t position = 0;   // of the caret then
    std::string word;       // whose tip it is
    int32_t wordStart = 0;  // in the caret's line
    std::string definition;
    int32_t entry = 0, entries = 0;  // of those with this name
};

struct TypingState {
    CallTip tip;
    bool listOpenedByTyping = false;
};
