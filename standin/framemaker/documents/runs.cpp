#include "standin/framemaker/documents/runs.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/characters.h"

namespace framemaker {

Run Run::Of(std::string_view text, PropertyBag properties) {
    return {std::string(text), 0, 0, std::move(properties), CountCharacters(text)};
}

Run Run::Item(uint32_t item, HostId object, PropertyBag properties) {
    return {{}, item, object, std::move(properties), 1};
}

namespace {

uint32_t KindOf(const Run& run) {
    return run.item ? run.item : run.length ? TextItemType::String : 0;
}

// ---- A row of runs ----

// The run that begins at the offset, made so if need be.
size_t Split(std::vector<Run>& row, int32_t offset) {
    size_t index = 0;
    for (; index < row.size() && offset >= row[index].length && offset > 0; ++index)
        offset -= row[index].length;
    if (offset <= 0 || index == row.size()) return index;
    Run& head = row[index];
    size_t bytes = BytesOfCharacters(head.text, offset);
    Run tail = {head.text.substr(bytes), 0, 0, head.properties, head.length - offset};
    head.text.resize(bytes);
    head.text.shrink_to_fit();  // a long document has many of them
    head.length = offset;
    row.insert(row.begin() + index + 1, std::move(tail));
    return index + 1;
}

// Runs that look the same become one, from the one before `first` to the one after `last`.
void Join(std::vector<Run>& row, size_t first, size_t last) {
    size_t begin = first ? first - 1 : 0;
    size_t end = std::min(last + 1, row.size());
    size_t kept = begin;  // the last run that stays
    for (size_t i = begin + 1; i < end; ++i) {
        Run& run = row[i];
        Run& before = row[kept];
        if (!run.item && !run.length) continue;
        if (!before.item && !before.length) {
            before = std::move(run);
        } else if (!run.item && !before.item && run.properties == before.properties) {
            before.text += run.text;
            before.length += run.length;
        } else if (++kept != i) {
            row[kept] = std::move(run);
        }
    }
    if (kept + 1 < end) row.erase(row.begin() + kept + 1, row.begin() + end);
}

// ---- Blocks ----

// A block with more runs is divided. There are more than two parts, so that a place where many runs
// come in, one after the other, isn't at the rim of a block each time.
constexpr size_t mostRuns = 256;
constexpr size_t runsOfPart = mostRuns / 3;

void Recount(RunBlock& block, int32_t begin) {
    block.endOffset = begin;
    block.kinds = 0;
    for (const Run& run : block.runs) {
        block.endOffset += run.length;
        block.kinds |= KindOf(run);
    }
}

}  // namespace

struct Runs::Long {
    std::vector<RunBlock> blocks;
    std::vector<uint32_t> numbers;  // of the blocks: they stay when others come in before them
    std::vector<size_t> places;     // of the blocks, by their numbers
    std::unordered_map<uint64_t, uint32_t> blockOfItem;

    static uint64_t KeyOf(uint32_t item, HostId object) { return uint64_t{object} << 32 | item; }
    void Enter(std::span<const Run> runs, size_t place) {
        for (const Run& run : runs)
            if (run.item) blockOfItem[KeyOf(run.item, run.object)] = numbers[place];
    }
    void Forget(std::span<const Run> runs) {
        for (const Run& run : runs) blockOfItem.erase(KeyOf(run.item, run.object));
    }
    void FindPlaces() {
        for (size_t i = 0; i < blocks.size(); ++i) places[numbers[i]] = i;
    }
};

Runs::Runs() = default;
Runs::~Runs() = default;

std::span<const RunBlock> Runs::Blocks() const {
    if (long_) return long_->blocks;
    return {&only_, 1};
}
std::span<RunBlock> Runs::Blocks() {
    if (long_) return long_->blocks;
    return {&only_, 1};
}

size_t Runs::BlockBefore(int32_t offset) const {
    const auto blocks = Blocks();
    const auto found = std::ranges::lower_bound(blocks, offset, {}, &RunBlock::endOffset);
    return std::min<size_t>(found - blocks.begin(), blocks.size() - 1);
}
size_t Runs::BlockBehind(int32_t offset) const {
    const auto blocks = Blocks();
    const auto found = std::ranges::upper_bound(blocks, offset, {}, &RunBlock::endOffset);
    return std::min<size_t>(found - blocks.begin(), blocks.size() - 1);
}

void Runs::Unite(size_t first, size_t last) {
    if (first == last) return;
    auto& [blocks, numbers, places, blockOfItem] = *long_;
    RunBlock& united = blocks[first];
    for (size_t i = first + 1; i <= last; ++i)
        std::ranges::move(blocks[i].runs, std::back_inserter(united.runs));
    united.endOffset = blocks[last].endOffset;
    blocks.erase(blocks.begin() + first + 1, blocks.begin() + last + 1);
    numbers.erase(numbers.begin() + first + 1, numbers.begin() + last + 1);
    long_->FindPlaces();
}

void Runs::Divide(size_t place) {
    if (!long_) {
        long_ = std::make_unique<Long>();
        long_->blocks.push_back(std::move(only_));
        long_->numbers = {0};
        long_->places = {0};
    }
    auto& [blocks, numbers, places, blockOfItem] = *long_;
    std::vector<Run> runs = std::move(blocks[place].runs);
    const size_t parts = runs.size() / runsOfPart + 1;
    blocks.insert(blocks.begin() + place + 1, parts - 1, RunBlock());
    numbers.insert(numbers.begin() + place + 1, parts - 1, 0);
    for (size_t i = 0; i < parts; ++i) {
        RunBlock& part = blocks[place + i];
        if (i) {
            numbers[place + i] = static_cast<uint32_t>(places.size());
            places.push_back(0);
        }
        part.runs.assign(std::move_iterator(runs.begin() + runs.size() * i / parts),
                         std::move_iterator(runs.begin() + runs.size() * (i + 1) / parts));
        Recount(part, BeginOf(place + i));
        long_->Enter(part.runs, place + i);
    }
    long_->FindPlaces();
}

// ---- Changes ----

template <class Change>
void Runs::Edit(int32_t begin, int32_t end, Change change) {
    const size_t place = BlockBefore(begin), last = BlockBehind(end);
    Unite(place, last);
    RunBlock& block = Blocks()[place];
    const int32_t offset = BeginOf(place), oldEnd = block.endOffset;
    change(place, begin - offset, end - offset);
    Recount(block, offset);
    for (RunBlock& later : Blocks().subspan(place + 1)) later.endOffset += block.endOffset - oldEnd;
    if (block.runs.size() > mostRuns) return Divide(place);
    if (place < last) long_->Enter(block.runs, place);
    if (long_ && Blocks().size() == 1) {
        only_ = std::move(block);
        long_.reset();
    }
}

void Runs::Insert(int32_t offset, std::vector<Run> runs) {
    Edit(offset, offset, [&](size_t place, int32_t at, int32_t) {
        if (long_) long_->Enter(runs, place);
        std::vector<Run>& row = Blocks()[place].runs;
        size_t first = Split(row, at);
        row.insert(row.begin() + first, std::move_iterator(runs.begin()),
                   std::move_iterator(runs.end()));
        Join(row, first, first + runs.size());
    });
}

std::vector<Run> Runs::Cut(int32_t begin, int32_t end) {
    std::vector<Run> cut;
    Edit(begin, end, [&](size_t place, int32_t from, int32_t to) {
        std::vector<Run>& row = Blocks()[place].runs;
        size_t first = Split(row, from), last = Split(row, to);
        cut.assign(std::move_iterator(row.begin() + first), std::move_iterator(row.begin() + last));
        row.erase(row.begin() + first, row.begin() + last);
        if (row.capacity() > 4 * row.size()) row.shrink_to_fit();
        // Text that is typed into an emptied paragraph looks like what was there.
        if (row.empty() && !cut.empty()) row.push_back(Run::Of("", cut.front().properties));
        Join(row, first, first);
    });
    if (long_) long_->Forget(cut);
    return cut;
}

void Runs::ChangeProperties(int32_t begin, int32_t end,
                            const std::function<void(PropertyBag&)>& change) {
    Edit(begin, end, [&](size_t place, int32_t from, int32_t to) {
        std::vector<Run>& row = Blocks()[place].runs;
        if (row.empty()) row.push_back(Run::Of("", {}));  // for text to come
        size_t first = Split(row, from), last = std::max(Split(row, to), first + !Length());
        for (size_t i = first; i < last; ++i) change(row[i].properties);
        Join(row, first, last);
    });
}

void Runs::Exchange(Runs& other) {
    std::swap(only_, other.only_);
    std::swap(long_, other.long_);
}

// ---- Looking ----

Runs::Stretch Runs::Around(int32_t begin, int32_t end) const {
    const size_t first = BlockBefore(begin), last = BlockBehind(end);
    return {BeginOf(first), View(Blocks().subspan(first, last + 1 - first))};
}

std::vector<Run> Runs::Copy() const {
    const View all = All();
    return {all.begin(), all.end()};
}

std::vector<Run> Runs::Copy(int32_t begin, int32_t end) const {
    const auto [offset, runs] = Around(begin, end);
    std::vector<Run> row(runs.begin(), runs.end());
    const size_t first = Split(row, begin - offset), last = Split(row, end - offset);
    row.erase(row.begin() + last, row.end());
    row.erase(row.begin(), row.begin() + first);
    return row;
}

int32_t Runs::Find(uint32_t item, HostId object) const {
    size_t place = 0;
    if (long_) {
        const auto found = long_->blockOfItem.find(Long::KeyOf(item, object));
        if (found == long_->blockOfItem.end()) return -1;
        place = long_->places[found->second];
    }
    int32_t offset = BeginOf(place);
    for (const Run& run : Blocks()[place].runs) {
        if (run.object == object && run.item == item) return offset;
        offset += run.length;
    }
    return -1;
}

Runs::Found Runs::FindBefore(int32_t offset, uint32_t kinds) const {
    for (const RunBlock& block : Blocks().first(BlockBefore(offset) + 1) | std::views::reverse) {
        if (!(block.kinds & kinds)) continue;
        int32_t begin = block.endOffset;
        for (const Run& run : block.runs | std::views::reverse) {
            begin -= run.length;
            if (begin < offset && KindOf(run) & kinds) return {&run, begin};
        }
    }
    return {};
}

Runs::Found Runs::FindBehind(int32_t offset, uint32_t kinds) const {
    for (size_t place = BlockBehind(offset); place < Blocks().size(); ++place) {
        const RunBlock& block = Blocks()[place];
        if (!(block.kinds & kinds)) continue;
        int32_t end = BeginOf(place);
        for (const Run& run : block.runs) {
            end += run.length;
            if (end > offset && KindOf(run) & kinds) return {&run, end - run.length};
        }
    }
    return {};
}

const PropertyBag& Runs::PropertiesAt(int32_t offset) const {
    static const PropertyBag none;
    const PropertyBag* properties = &none;
    const size_t place = BlockBehind(offset);
    offset -= BeginOf(place);
    for (const Run& run : Blocks()[place].runs) {
        properties = &run.properties;
        if (offset < run.length) break;
        offset -= run.length;
    }
    return *properties;
}

}  // namespace framemaker
