// The text of a paragraph or text line: runs of characters that look the same, and between them
// items. An item is an object that stands in the text as one character, or the begin or the end of
// an object that spans a stretch of it. Offsets count characters of the host's text encoding, and
// an item takes one.
#pragma once

#include <algorithm>
#include <cstdint>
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

class Runs {
  public:
    const std::vector<Run>& All() const { return runs_; }
    int32_t Length() const;

    void Insert(int32_t offset, std::vector<Run> runs);
    // What stands between the two offsets; it is taken out.
    std::vector<Run> Cut(int32_t begin, int32_t end);

    // The offset of an object's item; -1 when it isn't here.
    int32_t Find(uint32_t item, HostId object) const;
    // The properties of the character at the offset, or of the last one at the end of the text.
    const PropertyBag& PropertiesAt(int32_t offset) const;
    // It looks like the character before it, or like the first one.
    const PropertyBag& PropertiesOfNewText(int32_t offset) const {
        return PropertiesAt(offset > 0 ? offset - 1 : 0);
    }
    // `change` gets the properties of each run between the offsets.
    template <class Change>
    void ChangeProperties(int32_t begin, int32_t end, Change change) {
        if (runs_.empty()) runs_.push_back(Run::Of("", {}));  // for text to come
        size_t first = Split(begin), last = std::max(Split(end), first + !Length());
        for (size_t i = first; i < last; ++i) change(runs_[i].properties);
        Join(first, last);
    }

  private:
    // The run that begins at the offset, made so if need be.
    size_t Split(int32_t offset);
    // Runs that look the same become one, from the one before `first` to the one after `last`.
    void Join(size_t first, size_t last);

    std::vector<Run> runs_;
};

}  // namespace framemaker
