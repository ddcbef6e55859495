// Every call of the client leaves a line: its name, arguments, parameter list and result, the same
// in every run. The lines are made from the rows of hostkit/call_rows.inc (call_families.cpp);
// nobody writes them by hand. Names of calls stand here as in those rows.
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
    template <class Write>
    uint64_t Begin(std::string_view call, Write write) {
        AddPiece(++lastSerial_, &CountCall(call), write);
        return lastSerial_;
    }
    template <class Write>
    void Append(uint64_t serial, Write write) {
        AddPiece(serial, nullptr, write);
    }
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
        uint32_t begin;
        uint32_t end;
    };
    struct Page {
        std::string text;
        std::vector<Piece> pieces;
    };
    const std::string& CountCall(std::string_view call);  // counts it, and answers the name
    Page& PageWithRoom();
    // `write` adds its text to the page's.
    template <class Write>
    void AddPiece(uint64_t serial, const std::string* call, Write write) {
        Page& page = PageWithRoom();
        const auto begin = static_cast<uint32_t>(page.text.size());
        page.pieces.push_back({serial, call, begin, begin});
        write(page.text);
        page.pieces.back().end = static_cast<uint32_t>(page.text.size());
    }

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
