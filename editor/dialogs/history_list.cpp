#include "editor/dialogs/history_list.h"

#include <algorithm>

void HistoryList::PushFront(const std::string& text) {
    if (text.empty()) return;
    std::erase(entries_, text);
    entries_.insert(entries_.begin(), text);
    if (entries_.size() > MostEntries) entries_.pop_back();
}

void HistoryList::AppendUnique(const std::string& text) {
    if (text.empty() || entries_.size() == MostEntries) return;
    if (std::ranges::find(entries_, text) == entries_.end()) entries_.push_back(text);
}

void HistoryList::AppendSeparated(std::string_view texts, char separator) {
    for (size_t start = 0; start <= texts.size();) {
        const size_t end = std::min(texts.find(separator, start), texts.size());
        AppendUnique(std::string(texts.substr(start, end - start)));
        start = end + 1;
    }
}
