// What the user typed into a field before, the latest first: the list behind a combo box. The texts
// are UTF-8, whatever the field holds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class HistoryList {
  public:
    static constexpr size_t MostEntries = 10;

    void PushFront(const std::string& text);
    // At the end, unless it is there or the list is full.
    void AppendUnique(const std::string& text);
    void AppendSeparated(std::string_view texts, std::string_view separator);
    const std::vector<std::string>& Entries() const { return entries_; }

  private:
    std::vector<std::string> entries_;
};
