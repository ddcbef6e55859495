/* The records that cross the border to FrameMaker, and to extension libraries.

   Every list is {count; array}; an empty one is {0, null}. Arrays, texts and nested lists are
   blocks of one allocator, so that the host, the engine and the libraries can free each other's.
   The records are plain data: they have no constructors, since they stand in unions and cross
   library borders. All zeros is an empty one. */
#ifndef HOST_RECORDS_H
#define HOST_RECORDS_H

#include <stdint.h>

#ifdef __cplusplus
template <class Item>
struct HostList {
    uint32_t count;
    Item* items;
};
#define HOST_LIST(Name, Item) typedef HostList<Item> Name
#else
#define HOST_LIST(Name, Item) \
    typedef struct Name {     \
        uint32_t count;       \
        Item* items;          \
    } Name
#endif

typedef struct HostPoint HostPoint;
typedef struct HostTab HostTab;
typedef struct HostFont HostFont;
typedef struct HostCombinedFont HostCombinedFont;
typedef struct HostElementCatalogEntry HostElementCatalogEntry;
typedef struct HostAttribute HostAttribute;
typedef struct HostAttributeEx HostAttributeEx;
typedef struct HostAttributeDef HostAttributeDef;
typedef struct HostTextLocation HostTextLocation;
typedef struct HostTextRange HostTextRange;
typedef struct HostElementLocation HostElementLocation;
typedef struct HostElementRange HostElementRange;
typedef struct HostTextItem HostTextItem;
typedef struct HostTypedValue HostTypedValue;
typedef struct HostPropertyIdentifier HostPropertyIdentifier;
typedef struct HostPropVal HostPropVal;

/* Lengths are fixed-point numbers: 65536 is one point. */
typedef int32_t HostMetric;

struct HostPoint {
    HostMetric x;
    HostMetric y;
};

struct HostTab {
    HostMetric position;
    uint8_t alignment; /* 2 center, 3 right, 4 decimal, any other value left */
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

HOST_LIST(HostStringList, char*);
HOST_LIST(HostIntList, int32_t);
HOST_LIST(HostUIntList, uint32_t);
HOST_LIST(HostMetricList, HostMetric);
HOST_LIST(HostByteList, uint8_t);
HOST_LIST(HostPointList, HostPoint);
HOST_LIST(HostTabList, HostTab);
HOST_LIST(HostFontList, HostFont);
HOST_LIST(HostCombinedFontList, HostCombinedFont);
HOST_LIST(HostElementCatalogList, HostElementCatalogEntry);

struct HostAttribute {
    char* name;
    HostStringList values;
    uint8_t flags;
    uint8_t allowed;
};
HOST_LIST(HostAttributeList, HostAttribute);

struct HostAttributeEx {
    char* name;
    HostStringList values;
    HostStringList originalValues;
    uint8_t flags;
    uint8_t allowed;
    uint8_t overrideKind; /* 1 NoValue, 2 ConrefDuct, 3 KeydefToKeydef, any other Default */
};
HOST_LIST(HostAttributeExList, HostAttributeEx);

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
HOST_LIST(HostAttributeDefList, HostAttributeDef);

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
        char* text;      /* of the item type String (1) */
        uint32_t object; /* of every other type */
    };
};
HOST_LIST(HostTextItemList, HostTextItem);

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

/* A property is named by its number or, when that is 0, by its name. */
struct HostPropertyIdentifier {
    uint32_t number;
    char* name;
};

struct HostPropVal {
    HostPropertyIdentifier identifier;
    HostTypedValue value;
};
HOST_LIST(HostPropValList, HostPropVal);

#endif
