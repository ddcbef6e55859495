// What can be called in the current language: a line for each entry, such as
//
//     MsgBox{text, title} Shows a message
//
// Call tips show entries, completion lists their names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class ApiWordList {
  public:
    void SetText(std::string text);
    bool IsEmpty() const { return entries_.empty(); }

    struct Query {
        std::string_view prefix;
        bool ignoreCase = false;
    };
    // The names that begin so, between blanks. A name ends at the separator or at "(". With
    // `exactLength` it must be the prefix.
    std::string NearestWords(Query query, char separator, bool exactLength) const;
    // The whole entry: the one with this number among those whose name is the prefix. Empty when
    // there is none.
    std::string_view NearestWord(Query query, std::string_view wordCharacters, size_t index) const;

  private:
    std::vector<std::string_view> Matches(Query query) const;

    std::string text_;
    std::vector<std::string_view> entries_;  // sorted without regard to case
};

// The order of the component's lists, which look words up by it.
bool ComesBefore(std::string_view one, std::string_view other, bool ignoreCase);
