// What stands in a value cell (core/packet.h), for types that need more than a number or a list of
// the host.
#pragma once

#include <cstdint>

#include "core/link.h"
#include "core/names.h"
#include "hostkit/records.h"

class DPKTSTR;
class ZymScript;
class ZymProc;

// The parts of values that name a place in a document. An object id is 32 bits wide and carries the
// host's object type in its top byte.
struct IdValue {
    uint32_t document;
    uint32_t object;
    bool operator==(const IdValue&) const = default;
};
struct TextLocValue {
    uint32_t document;
    uint32_t object;
    int32_t offset;
    bool operator==(const TextLocValue&) const = default;
};
struct TextRangeValue {
    uint32_t document;
    uint32_t beginObject;
    int32_t beginOffset;
    uint32_t endObject;
    int32_t endOffset;
    bool operator==(const TextRangeValue&) const = default;
};
struct ElementLocValue {
    uint32_t document;
    uint32_t parent;
    uint32_t child;
    int32_t offset;
};
struct ElementRangeValue {
    uint32_t document;
    uint32_t beginParent;
    uint32_t beginChild;
    int32_t beginOffset;
    uint32_t endParent;
    uint32_t endChild;
    int32_t endOffset;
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

// A script as a value: `kind` 2 names a script, 4 and 5 own it together with their copies.
struct ScriptVarValue {
    bool OwnsScript() const { return kind == 4 || kind == 5; }

    uint32_t kind;
    LinkRecord* script;  // of a ZymScript
    char* path;
};
struct LibVarValue {
    char* path;
    uint64_t reserved;
};
// A procedure as a value: either a method of a script object or a Sub of a script, by name.
struct SubVarValue {
    LinkRecord* object;  // of a ZymObjectInterface, counted
    LinkRecord* script;  // of a ZymScript, once resolved; `procedure` is valid while it lives
    ZymProc* procedure;
    char* scriptName;
    char* subName;
    DPKTSTR* methodData;  // owned, held
};

// A reference to a slot. When the slot is a part of a script object, the reference keeps that
// object.
struct SlotValue {
    LinkRecord* target;     // of an EVarData
    LinkRecord* container;  // of a ZymObjectInterface, counted
};

// A name that is given as such. Its number is looked up when it is first asked for.
struct NameValue {
    char* text;
    NameId id;
};
