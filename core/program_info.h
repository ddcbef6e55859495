// What the core must know of the program that it works in, and what it asks of the host. The engine
// fills this record at its start and keeps it true; texts are in the encoding that the engine runs
// in.
#pragma once

#include <cstdint>
#include <string>

struct FileChoice {
    std::string title;
    std::string directory;
    std::string name;
    std::string filter;
    bool isSave;
};

struct ProgramInfo {
    std::string productName = "Dorvish";
    int32_t majorVersion = 7;
    int32_t minorVersion = 0;
    std::string revisionText = "R1";
    std::string engineDirectory;  // with "\" at its end
    std::string logFile;          // empty: no log
    std::string scriptFolder;     // where a script was last chosen
    bool optionsChanged = false;

    void (*printToConsole)(const char* text) = nullptr;
    void (*showNote)(const char* text) = nullptr;
    // The chosen path; empty when the user cancels.
    std::string (*chooseFile)(const FileChoice& choice) = nullptr;
};

inline ProgramInfo programInfo;

inline void PrintToHostConsole(const std::string& text) {
    if (programInfo.printToConsole) programInfo.printToConsole(text.c_str());
}
