// Records that stand in values (values/value_contents.h) and come not from the host as they are:
// its places and records together with the document that they belong to.
#pragma once

#include <cstdint>
#include <string>

#include "hostkit/record_copies.h"

// An object id is 32 bits wide and carries the host's object type in its top byte.
struct IdValue {
    uint32_t document;
    uint32_t object;
    bool operator==(const IdValue&) const = default;
};
struct TextLocValue {
    uint32_t document;
    HostTextLocation location;
    bool operator==(const TextLocValue&) const = default;
};
struct TextRangeValue {
    uint32_t document;
    HostTextRange range;
    HostTextLocation emptiedAt;  // where a script deleted its text: the next one comes in its place
    bool operator==(const TextRangeValue&) const = default;
};
struct ElementLocValue {
    uint32_t document;
    HostElementLocation location;
    bool operator==(const ElementLocValue&) const = default;
};
struct ElementRangeValue {
    uint32_t document;
    HostElementRange range;
    bool operator==(const ElementRangeValue&) const = default;
};

struct CombinedFontValue {
    uint32_t document;
    HostCombinedFont font;
};
struct ElementCatalogEntryValue {
    uint32_t document;
    HostElementCatalogEntry entry;
};
struct PropertyValue {
    uint32_t document;
    HostPropVal property;
};
struct PropertyListValue {
    uint32_t document;
    HostPropValList list;
};
struct TextItemValue {
    uint32_t document;
    HostTextItem item;
};
struct TextItemListValue {
    uint32_t document;
    HostTextItemList list;
};
struct CombinedFontListValue {
    uint32_t document;
    HostCombinedFontList list;
};
struct ElementCatalogValue {
    uint32_t document;
    HostElementCatalogList list;
};
struct LibVarValue {
    std::string path;
};

template <class Visit>
void OwnedParts(PropertyValue& value, Visit visit) {
    visit(value.property);
}
template <class Visit>
void OwnedParts(PropertyListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(TextItemValue& value, Visit visit) {
    visit(value.item);
}
template <class Visit>
void OwnedParts(TextItemListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(CombinedFontListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(ElementCatalogValue& value, Visit visit) {
    visit(value.list);
}
