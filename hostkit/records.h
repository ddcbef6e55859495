// The records that cross the border to FrameMaker.
//
// Every list is {count; array}; an empty one is {0, null}. Arrays, texts and nested lists are
// blocks of the host kit's allocator, so that the host, the engine and the extension libraries can
// free each other's. The records are plain data: they have no constructors, since they stand in
// unions and cross library borders. `Record{}` gives an empty one.
#pragma once

#include <cstdint>

template <class Item>
struct HostList {
    uint32_t count;
    Item* items;
};

// Lengths are fixed-point numbers: 65536 is one point.
using HostMetric = int32_t;

struct HostPoint {
    HostMetric x;
    HostMetric y;
};

struct HostTab {
    HostMetric position;
    uint8_t alignment;  // 2 center, 3 right, 4 decimal, any other value left
    char* leader;
    uint8_t decimal;
};

struct HostFont {
    uint32_t family;
    uint32_t variation;
    uint32_t weight;
    uint32_t angle;
};

struct HostCombinedFont {
    uint32_t object;
    uint32_t variation;
    uint32_t weight;
    uint32_t angle;
};

struct HostElementCatalogEntry {
    uint32_t object;
    uint32_t flags;
};

using HostStringList = HostList<char*>;
using HostIntList = HostList<int32_t>;
using HostUIntList = HostList<uint32_t>;
using HostMetricList = HostList<HostMetric>;
using HostByteList = HostList<uint8_t>;
using HostPointList = HostList<HostPoint>;
using HostTabList = HostList<HostTab>;
using HostFontList = HostList<HostFont>;
using HostCombinedFontList = HostList<HostCombinedFont>;
using HostElementCatalogList = HostList<HostElementCatalogEntry>;

struct HostAttribute {
    char* name;
    HostStringList values;
    uint8_t flags;
    uint8_t allowed;
};
using HostAttributeList = HostList<HostAttribute>;

struct HostAttributeEx {
    char* name;
    HostStringList values;
    HostStringList originalValues;
    uint8_t flags;
    uint8_t allowed;
    uint8_t overrideKind;  // 1 NoValue, 2 ConrefDuct, 3 KeydefToKeydef, any other Default
};
using HostAttributeExList = HostList<HostAttributeEx>;

struct HostAttributeDef {
    char* name;
    uint32_t required;
    uint32_t flags;
    uint32_t type;
    HostStringList choices;
    HostStringList defaults;
    char* rangeMinimum;
    char* rangeMaximum;
};
using HostAttributeDefList = HostList<HostAttributeDef>;

struct HostTextLocation {
    uint32_t object;
    int32_t offset;
};

struct HostTextRange {
    HostTextLocation begin;
    HostTextLocation end;
};

struct HostElementLocation {
    uint32_t parent;
    uint32_t child;
    int32_t offset;
};

struct HostElementRange {
    HostElementLocation begin;
    HostElementLocation end;
};

struct HostTextItem {
    int32_t offset;
    uint32_t type;
    union {
        char* text;       // of the item type String (1)
        uint32_t object;  // of every other type
    };
};
using HostTextItemList = HostList<HostTextItem>;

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

struct HostTypedValue {
    uint32_t type;
    union {
        int32_t integer;
        HostMetric metric;
        uint32_t object;
        char* text;
        HostStringList strings;
        HostIntList ints;
        HostUIntList uints;
        HostMetricList metrics;
        HostByteList bytes;
        HostPointList points;
        HostTabList tabs;
        HostElementCatalogList elementCatalog;
        HostAttributeDefList attributeDefs;
        HostAttributeList attributes;
        HostAttributeExList attributesEx;
        HostTextLocation location;
        HostTextRange range;
        HostElementRange* elementRange;
    };
};

// A property is named by its number or, when that is 0, by its name.
struct HostPropertyIdentifier {
    uint32_t number;
    char* name;
};

struct HostPropVal {
    HostPropertyIdentifier identifier;
    HostTypedValue value;
};
using HostPropValList = HostList<HostPropVal>;
