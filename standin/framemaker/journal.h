// Every call of the client leaves a line: its name, arguments, parameter list and result, the same
// in every run. The lines are made from the rows of hostkit/call_rows.inc (call_families.cpp); nobody
// writes them by hand. Names of calls stand here as in those rows.
//
// A test can also wish for an answer: the next call of that name then does nothing, or hands out
// these status codes.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace framemaker {

class Journal {
  public:
    // Opens a line and answers its serial number, so that the result can be added when calls in
    // between have left lines of their own.
    uint64_t Begin(std::string_view call, std::string_view text);
    void Append(uint64_t serial, std::string_view text);
    // A line about something that is no call, such as a hint that the host only takes note of.
    void Note(std::string_view text);

    size_t Count(std::string_view call) const;
    std::vector<std::string> Lines(std::string_view call) const;  // "" for all
    void Clear();

    void WishResult(const std::string& call, int32_t code) { results_[call] = code; }
    std::optional<int32_t> TakeResult(std::string_view call);
    void WishStatus(const std::string& call, std::vector<int32_t> codes);
    std::optional<std::vector<int32_t>> TakeStatus(std::string_view call);

  private:
    // A piece of a line: its beginning, with the name of the call, or what was added to it later.
    struct Piece {
        uint64_t serial;
        const std::string* call;
        size_t begin;
        size_t length;
    };
    struct Page {
        std::string text;
        std::vector<Piece> pieces;
    };
    void Write(Piece piece, std::string_view text);

    // A script that walks a large document makes millions of calls: the counts stay exact, and of
    // the lines the latest are kept. When a page is full, the other one is written anew.
    std::array<Page, 2> pages_;
    size_t page_ = 0;
    uint64_t lastSerial_ = 0;
    std::map<std::string, size_t, std::less<>> counts_;
    std::map<std::string, int32_t, std::less<>> results_;
    std::map<std::string, std::vector<int32_t>, std::less<>> statuses_;
};

}  // namespace framemaker
