// How the program is called.
#pragma once

#include <stdexcept>
#include <string>
#include <vector>

struct Assignment {
    std::wstring name;
    std::wstring value;
};

struct CommandLine {
    std::wstring script;  // a full path; empty for a person at the display
    std::wstring client;  // a full path
    std::vector<Assignment> arguments;
    std::vector<Assignment> options;  // of the client: SECTION.KEY
    std::vector<Assignment> answers;
    bool wantsHelp = false;
};

inline constexpr const char* usage =
    "framemaker [--client LIBRARY] [--run FILE [NAME=VALUE ...]]\n"
    "           [--set SECTION.KEY=VALUE ...] [--answer KIND=VALUE ...]\n";

// What is wrong with a call, in one line.
struct UsageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

CommandLine ReadCommandLine(const std::vector<std::wstring>& words);
