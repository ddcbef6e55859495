// What the options say about finding scripts and showing their errors. The engine keeps the record
// true when it reads its options.
#pragma once

#include <string>
#include <vector>

// Where errors are shown.
struct ErrorSwitches {
    bool console = true;
    bool display = true;  // an alert
    bool logFile = true;
};

struct ScriptSettings {
    std::vector<std::string> searchPath;
    std::string extensions = "dvp,dvq";
    ErrorSwitches compileErrors;
    ErrorSwitches runErrors;
};
inline ScriptSettings scriptSettings;
