// The text of a paragraph or text line: runs of characters that look the same, and between them
// items. An item is an object that stands in the text as one character, or the begin or the end of
// an object that spans a stretch of it. Offsets count characters of the host's text encoding, and
// an item takes one.
//
// Most texts have a handful of runs, but a hundred thousand elements may begin and end in a single
// paragraph. So the runs stand in blocks of a few hundred at most, which know where they end and
// what kinds of runs they hold. A change concerns one block, and a search passes over those that
// hold nothing of its kind. A usual text is a single block.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "standin/framemaker/objects/property_bag.h"

namespace framemaker {

struct Run {
    std::string text;   // as the client gave it; empty for an item
    uint32_t item = 0;  // of TextItemType or InlineComponentItem, such as MarkerAnchor; 0 for text
    HostId object = 0;  // that the item belongs to
    PropertyBag properties;  // only what was set on the text itself
    int32_t length = 1;      // in characters

    static Run Of(std::string_view text, PropertyBag properties);
    static Run Item(uint32_t item, HostId object, PropertyBag properties);
};

struct RunBlock {
    std::vector<Run> runs;
    int32_t endOffset = 0;  // in the text
    uint32_t kinds = 0;     // of all runs in it

    auto begin() const { return runs.begin(); }
    auto end() const { return runs.end(); }
};

class Runs {
  public:
    Runs();
    ~Runs();

    using View = std::ranges::join_view<std::span<const RunBlock>>;
    View All() const { return View(Blocks()); }
    // All that stand between two offsets, and maybe some around them.
    struct Stretch {
        int32_t begin;  // the offset of the first run
        View runs;
    };
    Stretch Around(int32_t begin, int32_t end) const;
    std::vector<Run> Copy() const;
    std::vector<Run> Copy(int32_t begin, int32_t end) const;
    int32_t Length() const { return Blocks().back().endOffset; }

    void Insert(int32_t offset, std::vector<Run> runs);
    // What stands between the two offsets; it is taken out.
    std::vector<Run> Cut(int32_t begin, int32_t end);

    void Exchange(Runs& other);

    // The offset of an object's item; -1 when it isn't here.
    int32_t Find(uint32_t item, HostId object) const;
    // The last run of some kinds that begins before an offset, and the first one that ends behind
    // it. Kinds are the items, and TextItemType::String. The run is null when there is none.
    struct Found {
        const Run* run = nullptr;
        int32_t offset = 0;
    };
    Found FindBefore(int32_t offset, uint32_t kinds) const;
    Found FindBehind(int32_t offset, uint32_t kinds) const;

    // The properties of the character at the offset, or of the last one at the end of the text.
    const PropertyBag& PropertiesAt(int32_t offset) const;
    // `change` gets the properties of each run between the offsets.
    void ChangeProperties(int32_t begin, int32_t end,
                          const std::function<void(PropertyBag&)>& change);

  private:
    struct Long;  // several blocks, and where the items are among them

    std::span<const RunBlock> Blocks() const;
    std::span<RunBlock> Blocks();
    int32_t BeginOf(size_t block) const { return block ? Blocks()[block - 1].endOffset : 0; }
    // The block with the character before or behind an offset, or the one at that end of the text.
    size_t BlockBefore(int32_t offset) const;
    size_t BlockBehind(int32_t offset) const;

    // `change` gets the place of a block with the runs between the offsets and the ones beside
    // them, and the offsets in this block.
    template <class Change>
    void Edit(int32_t begin, int32_t end, Change change);
    void Unite(size_t first, size_t last);  // all from the first to the last become one
    void Divide(size_t block);              // one that has grown too long

    RunBlock only_;  // of a text that isn't long
    std::unique_ptr<Long> long_;
};

}  // namespace framemaker
