#include "standin/framemaker/documents/selection.h"

#include <algorithm>

namespace framemaker {

// Text that comes in at either end of a selected stretch isn't selected.
template <class Change>
void Selection::ChangeAfter(HostId holder, int32_t at, Change change) {
    auto& [begin, end] = text;
    bool isCursor = begin.object == end.object && begin.offset == end.offset;
    bool changesBegin = begin.object == holder && begin.offset >= at;
    bool changesEnd = isCursor ? changesBegin : end.object == holder && end.offset > at;
    if (changesBegin) change(begin);
    if (changesEnd) change(end);
}

void Selection::Inserted(HostId holder, int32_t at, int32_t count) {
    ChangeAfter(holder, at, [&](HostTextLocation& location) { location.offset += count; });
}

void Selection::Removed(HostId holder, int32_t begin, int32_t end) {
    ChangeAfter(holder, begin, [&](HostTextLocation& location) {
        location.offset -= std::min(location.offset, end) - begin;
    });
}

void Selection::Moved(HostId holder, int32_t at, HostTextLocation to) {
    ChangeAfter(holder, at, [&](HostTextLocation& location) {
        location = {to.object, to.offset + location.offset - std::max(at, 0)};
    });
}

}  // namespace framemaker
