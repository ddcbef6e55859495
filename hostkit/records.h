// The records that cross the border to FrameMaker (include/host_records.h), and what C++ adds.
#pragma once

#include "include/host_records.h"

inline bool operator==(const HostTextLocation& a, const HostTextLocation& b) {
    return a.object == b.object && a.offset == b.offset;
}
inline bool operator==(const HostTextRange& a, const HostTextRange& b) {
    return a.begin == b.begin && a.end == b.end;
}
inline bool operator==(const HostElementLocation& a, const HostElementLocation& b) {
    return a.parent == b.parent && a.child == b.child && a.offset == b.offset;
}
inline bool operator==(const HostElementRange& a, const HostElementRange& b) {
    return a.begin == b.begin && a.end == b.end;
}

// The host's codes of the types that a value can have; the engine adds its own from 100 on.
namespace DataType {
inline constexpr uint32_t Bad = 0;
inline constexpr uint32_t Integer = 1;
inline constexpr uint32_t Metric = 2;
inline constexpr uint32_t String = 3;
inline constexpr uint32_t Id = 4;
inline constexpr uint32_t Metrics = 5;
inline constexpr uint32_t Strings = 6;
inline constexpr uint32_t Points = 7;
inline constexpr uint32_t Tabs = 8;
inline constexpr uint32_t TextLoc = 9;
inline constexpr uint32_t TextRange = 10;
inline constexpr uint32_t ElementCatalog = 12;
inline constexpr uint32_t Ints = 13;
inline constexpr uint32_t UBytes = 14;
inline constexpr uint32_t UInts = 15;
inline constexpr uint32_t AttributeDefs = 17;
inline constexpr uint32_t Attributes = 18;
inline constexpr uint32_t ElementRange = 19;
inline constexpr uint32_t AttributesEx = 21;
}  // namespace DataType
