/*
 * Stores the journal's lines as pieces on two pages that take turns, and counts the calls apart
 * from them, so that a count outlives its lines. Lines puts the pieces together again by serial
 * number. The wishes of a test lie in maps of their own and are used up when taken.
 */
#include "standin/framemaker/journal.h"

namespace framemaker {

namespace {
template <class Value>
std::optional<Value> TakeFrom(std::map<std::string, Value, std::less<>>& wishes,
                              std::string_view call) {
    auto found = wishes.find(call);
    if (found == wishes.end()) return std::nullopt;
    Value value = std::move(found->second);
    wishes.erase(found);
    return value;
}
}  // namespace

// Pieces keep a pointer to the name returned here. That holds because a map's keys stay where they
// are when others are added.
const std::string& Journal::CountCall(std::string_view call) {
    auto count = counts_.find(call);
    if (count == counts_.end()) count = counts_.emplace(call, 0).first;
    ++count->second;
    return count->first;
}

Journal::Page& Journal::PageWithRoom() {
    constexpr size_t fullPage = 500'000;
    // Looked at before a piece is written, so a page may end beyond the limit by one piece, and a
    // piece is never split.
    if (pages_[page_].text.size() >= fullPage) {
        page_ = 1 - page_;
        pages_[page_].text.clear();
        pages_[page_].pieces.clear();
    }
    return pages_[page_];
}

void Journal::Note(std::string_view text) {
    Begin("Note", [&](std::string& line) { line += text; });
}

size_t Journal::Count(std::string_view call) const {
    auto count = counts_.find(call);
    return count == counts_.end() ? 0 : count->second;
}

std::vector<std::string> Journal::Lines(std::string_view call) const {
    std::map<uint64_t, std::string> lines;
    // The older page comes first, so that the pieces of a line join in the order they were
    // written.
    for (const Page* page : {&pages_[1 - page_], &pages_[page_]}) {
        for (const Piece& piece : page->pieces) {
            // Only the beginning of a line makes an entry. An addition whose beginning was on a
            // page since emptied finds none and is left out.
            if (piece.call && (call.empty() || *piece.call == call)) lines[piece.serial];
            auto line = lines.find(piece.serial);
            if (line != lines.end())
                line->second.append(page->text, piece.begin, piece.end - piece.begin);
        }
    }
    std::vector<std::string> texts;
    for (auto& [serial, text] : lines) texts.push_back(std::move(text));
    return texts;
}

void Journal::Clear() {
    // Pages and counts must go together, since pieces point to names in counts_. Wishes stay, and
    // serial numbers run on.
    pages_ = {};
    counts_.clear();
}

std::optional<int32_t> Journal::TakeResult(std::string_view call) {
    return TakeFrom(results_, call);
}

void Journal::WishStatus(const std::string& call, std::vector<int32_t> codes) {
    statuses_[call] = std::move(codes);
}
std::optional<std::vector<int32_t>> Journal::TakeStatus(std::string_view call) {
    return TakeFrom(statuses_, call);
}

}  // namespace framemaker
