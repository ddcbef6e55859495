// A host that writes down what it is asked to show: alerts in brackets, console text as it comes.
#pragma once

#include <string>

#include "hostkit/calls.h"

struct RecordingHost {
    RecordingHost() {
        static int32_t errorWord;
        static HostCallTable table{};
        table.errorWord = &errorWord;
        table.Alert = [](const char* text, int32_t) {
            shown += std::string("[") + text + "]";
            return alertAnswer;
        };
        table.PrintToConsole = [](const char* text) {
            shown += text;
            return 0;
        };
        table.IsCancelPending = [] { return 0; };
        hostCalls = &table;
        shown.clear();
        alertAnswer = 0;
    }
    ~RecordingHost() { hostCalls = nullptr; }

    static inline std::string shown;
    static inline int32_t alertAnswer = 0;
};
