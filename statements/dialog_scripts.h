// Dialogs that are scripts of the system, in the folder SysScripts beside the engine. Such a script
// finds what it shows in variables, and answers by changing them.
#pragma once

#include <cstdint>
#include <string>

#include "hostkit/records.h"

struct THRSTR;

// A negative status when there is no such script; `index` counts from 0, `answer` 0 is OK.
int32_t RunScrollBoxScript(THRSTR* run, const char* title, const char* caption,
                           const HostStringList& items, int32_t initialIndex, int32_t* index,
                           int32_t* answer);

// Texts that are null aren't shown.
struct MultiEditDialog {
    const char* caption;
    const char* title;
    const char* labels[3];
    const char* edits[3];
    const char* buttons[2];
    const char* boxLabels[4];
    int32_t boxes[4];
    std::string texts[3];  // what stands in the fields at the end
};
// 1 when the user gave up; then nothing has changed.
int32_t RunMultiEditScript(THRSTR* run, MultiEditDialog& dialog);
