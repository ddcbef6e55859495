// What is searched for and how. The dialogs fill it in, and the searches in the editor pane and the
// other buffers go by it.
#pragma once

#include <cstdint>
#include <string>

struct FindState {
    std::string what, replacement;  // as dialogs have them: UTF-8
    bool matchCase = false, wholeWord = false, regExp = false;
    bool wrap = true;
    bool escapes = false;  // the texts may say "\t"
    bool reverse = false;
    bool inStyle = false;  // only what has this style
    int32_t style = 0;

    bool replacing = false;  // the replace dialog is open
    bool found = false;      // the last search found something, which is selected
};
