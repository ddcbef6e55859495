// What the user would say. No dialog waits: each takes the next queued answer of its kind, and
// without one it answers by default.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

namespace framemaker {

enum class Dialog {
    Alert,   // the number of the button, from 0
    Prompt,  // the text typed
    List,    // scroll box and quick keys: the index, from 0
    File,    // the path chosen
    Close,   // "save changes?": yes or no
};

// The word that queues answers for a kind: "alert", "prompt", "list", "file", "close".
std::optional<Dialog> DialogByName(const std::string& name);

struct Answer {
    std::string text;
    bool cancelled;
};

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
