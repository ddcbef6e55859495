/*
 * Counts ids up separately for each type, packs type and number into one value, and writes ids as
 * text.
 */
#include "standin/framemaker/ids.h"

#include <algorithm>
#include <new>

#include "host/symbols/symbols.h"

namespace framemaker {

HostId IdCounter::Next(HostObjectType type) {
    uint32_t& last = last_[type & 0xFF];
    // One more than 0xFFFFFF would carry into the type byte and give an id of another type.
    if (last == highestNumber) throw std::bad_alloc();
    return type << 24 | ++last;
}

HostId IdCounter::Last(HostObjectType type) const {
    const uint32_t last = last_[type & 0xFF];
    return last ? type << 24 | last : 0;
}

void IdCounter::Pass(HostId id) {
    uint32_t& last = last_[HostTypeOf(id)];
    // Only ever raises the count, so ids may be passed in any order.
    last = std::max(last, NumberOf(id));
}

std::string TypeText(HostObjectType type) {
    const char* name = ObjectTypeNameByCode(static_cast<int32_t>(type));
    return name ? name : std::to_string(type);
}

std::string IdText(HostId id) {
    if (!id) return "0";
    return TypeText(HostTypeOf(id)) + ' ' + std::to_string(NumberOf(id));
}

}  // namespace framemaker
