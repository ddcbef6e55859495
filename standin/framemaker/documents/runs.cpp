#include "standin/framemaker/documents/runs.h"

#include <algorithm>
#include <iterator>

#include "standin/framemaker/documents/characters.h"

namespace framemaker {

Run Run::Of(std::string_view text, PropertyBag properties) {
    return {std::string(text), 0, 0, std::move(properties), CountCharacters(text)};
}

Run Run::Item(uint32_t item, HostId object, PropertyBag properties) {
    return {{}, item, object, std::move(properties), 1};
}

int32_t Runs::Length() const {
    int32_t length = 0;
    for (const Run& run : runs_) length += run.length;
    return length;
}

void Runs::Insert(int32_t offset, std::vector<Run> runs) {
    size_t first = Split(offset);
    size_t count = runs.size();
    runs_.insert(runs_.begin() + first, std::make_move_iterator(runs.begin()),
                 std::make_move_iterator(runs.end()));
    Join(first, first + count);
}

std::vector<Run> Runs::Cut(int32_t begin, int32_t end) {
    size_t place = Split(begin), last = Split(end);
    auto first = runs_.begin() + place;
    std::vector<Run> cut(std::make_move_iterator(first),
                         std::make_move_iterator(runs_.begin() + last));
    runs_.erase(first, runs_.begin() + last);
    // Text that is typed into an emptied paragraph looks like what was there.
    if (runs_.empty() && !cut.empty()) runs_.push_back(Run::Of("", cut.front().properties));
    Join(place, place);
    return cut;
}

int32_t Runs::Find(uint32_t item, HostId object) const {
    int32_t offset = 0;
    for (const Run& run : runs_) {
        if (run.object == object && run.item == item) return offset;
        offset += run.length;
    }
    return -1;
}

const PropertyBag& Runs::PropertiesAt(int32_t offset) const {
    static const PropertyBag none;
    const PropertyBag* properties = &none;
    for (const Run& run : runs_) {
        properties = &run.properties;
        if (offset < run.length) break;
        offset -= run.length;
    }
    return *properties;
}

size_t Runs::Split(int32_t offset) {
    size_t index = 0;
    for (; index < runs_.size() && offset >= runs_[index].length && offset > 0; ++index)
        offset -= runs_[index].length;
    if (offset <= 0 || index == runs_.size()) return index;
    Run& head = runs_[index];
    size_t bytes = BytesOfCharacters(head.text, offset);
    Run tail = {head.text.substr(bytes), 0, 0, head.properties, head.length - offset};
    head.text.resize(bytes);
    head.text.shrink_to_fit();  // a long document has many of them
    head.length = offset;
    runs_.insert(runs_.begin() + index + 1, std::move(tail));
    return index + 1;
}

void Runs::Join(size_t first, size_t last) {
    size_t begin = first ? first - 1 : 0;
    size_t end = std::min(last + 1, runs_.size());
    size_t kept = begin;  // the last run that stays
    for (size_t i = begin + 1; i < end; ++i) {
        Run& run = runs_[i];
        Run& before = runs_[kept];
        if (!run.item && !run.length) continue;
        if (!before.item && !before.length) {
            before = std::move(run);
        } else if (!run.item && !before.item && run.properties == before.properties) {
            before.text += run.text;
            before.length += run.length;
        } else if (++kept != i) {
            runs_[kept] = std::move(run);
        }
    }
    if (kept + 1 < end) runs_.erase(runs_.begin() + kept + 1, runs_.begin() + end);
}

}  // namespace framemaker
