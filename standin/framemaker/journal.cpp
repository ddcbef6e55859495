#include "standin/framemaker/journal.h"

namespace framemaker {

namespace {
constexpr size_t keptLines = 100'000;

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

uint64_t Journal::Begin(std::string_view call, std::string line) {
    auto count = counts_.find(call);
    if (count == counts_.end()) count = counts_.emplace(call, 0).first;
    ++count->second;
    lines_.push_back({std::string(call), std::move(line)});
    if (lines_.size() > keptLines) {
        lines_.pop_front();
        ++firstSerial_;
    }
    return firstSerial_ + lines_.size() - 1;
}

void Journal::Append(uint64_t serial, std::string_view text) {
    if (serial >= firstSerial_ && serial - firstSerial_ < lines_.size())
        lines_[serial - firstSerial_].text += text;
}

void Journal::Note(std::string line) {
    Begin("Note", std::move(line));
}

size_t Journal::Count(std::string_view call) const {
    auto count = counts_.find(call);
    return count == counts_.end() ? 0 : count->second;
}

std::vector<std::string> Journal::Lines(std::string_view call) const {
    std::vector<std::string> lines;
    for (const Line& line : lines_)
        if (call.empty() || line.call == call) lines.push_back(line.text);
    return lines;
}

void Journal::Clear() {
    firstSerial_ += lines_.size();
    lines_.clear();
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
