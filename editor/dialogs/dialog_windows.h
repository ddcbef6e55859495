// The dialogs that stay open beside the editor, and what all its dialogs share.
#pragma once

#include <cstdint>
#include <string>

#include "editor/dialogs/history_list.h"

struct HWND__;
struct tagMSG;

struct DialogWindows {
    // Null while they are closed. Find and replace are never open together.
    HWND__* findReplace = nullptr;
    HWND__* searchStrip = nullptr;
    HWND__* findInFiles = nullptr;
    HWND__* parameters = nullptr;
    int32_t onScreen = 0;  // message boxes and save dialogs that wait for an answer

    HistoryList findTexts, replaceTexts, filePatterns, directories;
    int32_t openFilter = 1;     // the one chosen last
    std::string parametersFor;  // the command that asks for parameters

    // True when one of them took the message.
    bool Route(tagMSG* message) const;
    void DestroyAll();
};
