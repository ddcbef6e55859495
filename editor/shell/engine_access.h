// What the editor asks of the script engine. The engine's library fills the record; a test without
// an engine puts its own functions there. Both functions return when the run has ended, which for a
// debug run is after all its pauses.
#pragma once

#include <vector>

struct EngineAccess {
    // `isKyx`: in the second language.
    void (*runText)(const char* text, const std::vector<const char*>& arguments,
                    bool isKyx) = [](const char*, const std::vector<const char*>&, bool) {};
    void (*runFile)(const char* path, const std::vector<const char*>& arguments,
                    bool debug) = [](const char*, const std::vector<const char*>&, bool) {};
};
inline EngineAccess engineAccess;
