// What the user would say. Each dialog takes the next queued answer of its kind. Without one it
// asks the person at the display, if there is one, and otherwise answers by default: a script that
// runs alone never waits.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace framemaker {

enum class Dialog {
    Alert,   // the number of the button, from 0, or no
    Prompt,  // the text typed
    List,    // scroll box and quick keys: the index, from 0
    File,    // the path chosen
    Close,   // "save changes?": yes or no
    Form,    // of a script: the caption of the button to press
};

// The word that queues answers for a kind: "alert", "prompt", "list", "file", "close", "form".
std::optional<Dialog> DialogByName(const std::string& name);
std::string DialogNames();  // "alert, prompt, ..."
// What can be answered, in words; empty when the dialog understands the answer.
std::string WhatCanBeAnswered(Dialog dialog, const std::string& answer);

struct Question {
    Dialog dialog;
    std::string text;
    std::string initial;             // what stands there at first, for a list its index
    int32_t style = 0;               // an alert's buttons, a file chooser's mode
    std::string folder;              // where a file chooser begins
    std::vector<std::string> items;  // of a list
};

struct Answer {
    std::string text;
    bool cancelled;
};

// Nothing means: answer by default.
std::optional<Answer> Ask(const Question& question);

class Answers {
  public:
    // The text "cancel" cancels the dialog.
    void Queue(Dialog dialog, std::string text);
    std::optional<Answer> Take(Dialog dialog);
    void Clear() { queues_.clear(); }

  private:
    std::map<Dialog, std::deque<std::string>> queues_;
};

}  // namespace framemaker
