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

uint64_t Journal::Begin(std::string_view call, std::string_view text) {
    auto count = counts_.find(call);
    if (count == counts_.end()) count = counts_.emplace(call, 0).first;
    ++count->second;
    if (lines_.size() < keptLines) lines_.emplace_back();
    Line& line = LineAt(next_);
    line.call = call;
    line.text = text;
    return next_++;
}

void Journal::Append(uint64_t serial, std::string_view text) {
    if (serial >= FirstKept()) LineAt(serial).text += text;
}

void Journal::Note(std::string_view text) {
    Begin("Note", text);
}

size_t Journal::Count(std::string_view call) const {
    auto count = counts_.find(call);
    return count == counts_.end() ? 0 : count->second;
}

std::vector<std::string> Journal::Lines(std::string_view call) const {
    std::vector<std::string> lines;
    for (uint64_t serial = FirstKept(); serial < next_; ++serial)
        if (const Line& line = LineAt(serial); call.empty() || line.call == call)
            lines.push_back(line.text);
    return lines;
}

void Journal::Clear() {
    first_ = next_;
    lines_ = {};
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
