// What texts and files must know of the program that they are used in. The engine fills this record
// at its start and keeps it true; texts are in the encoding that the engine runs in.
#pragma once

#include <cstdint>
#include <string>

struct Thrown;  // base/guarded.h

struct ProgramInfo {
    std::string productName = "Dorvish";
    int32_t majorVersion = 7;
    int32_t minorVersion = 0;
    std::string revisionText = "R1";
    int32_t buildNumber = 79;
    int32_t hostVersion = 150;    // of the FrameMaker that it was made for
    std::string engineDirectory;  // with "\\" at its end
    std::string logFile;          // empty: no log
    std::string scriptFolder;     // where a script was last chosen
    bool optionsChanged = false;  // they must be saved
    // So should the last folder and the recent scripts, but nobody misses them where that's
    // impossible.
    bool choicesChanged = false;
};

inline ProgramInfo programInfo;

// What it does for them. Until the engine fills this record, too, nothing is shown.
struct ProgramServices {
    // Does the current run keep its texts in the Windows code page? They are converted on their way
    // to the host and back then.
    bool (*usesPlatformEncoding)() = [] { return false; };
    void (*printToConsole)(const char* text) = [](const char*) {};
    void (*showNote)(const char* text) = [](const char*) {};  // with a button to go on
    // Of an exception that a way into the library caught. `execution` is there again as the caller
    // left it.
    void (*tellThrown)(const Thrown& thrown) noexcept = [](const Thrown&) noexcept {};
};
inline ProgramServices programServices;
