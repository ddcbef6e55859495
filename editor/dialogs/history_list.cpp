/*
 * Keeps the texts of a combo box free of duplicates and empty ones, with at most ten entries.
 */
#include "editor/dialogs/history_list.h"

#include <algorithm>

#include "base/strings.h"

void HistoryList::PushFront(const std::string& text) {
    if (text.empty()) return;
    // A repeated text moves to the front; a new eleventh one pushes out the last.
    std::erase(entries_, text);
    entries_.insert(entries_.begin(), text);
    if (entries_.size() > MostEntries) entries_.pop_back();
}

void HistoryList::AppendUnique(const std::string& text) {
    if (text.empty() || entries_.size() == MostEntries) return;
    if (std::ranges::find(entries_, text) == entries_.end()) entries_.push_back(text);
}

void HistoryList::AppendSeparated(std::string_view texts, std::string_view separator) {
    for (const std::string& text : SplitText(texts, separator)) AppendUnique(text);
}
