// The records of structured import and export: what FrameMaker's functions for it (hostkit/
// struct_rows.inc) take and answer.
//
// Conversion objects and events are named by handles, numbers of 64 bits. An event's handle is the
// address of its record.
#pragma once

#include <cstdint>

#include "hostkit/records.h"

// A list of texts that only the functions of the table read and change.
struct HostStructStrings;

struct HostStructAttribute {
    char* name;
    HostStructStrings* values;
    uint32_t flags;  // 1 ValueSpecified, 2 IsCData, 4 IsId, 8 IsFixed, 16 IsIDRef, 32 IsNameToken
};
using HostStructAttributeList = HostList<HostStructAttribute>;

struct HostStructTextItem {
    uint32_t kind;  // 1 text, 2 the number of a character, 3 its name, 4 an entity
    union {
        char* text;
        uint8_t character;  // of kind 2
    };
};
using HostStructTextList = HostList<HostStructTextItem>;

struct HostEntityDef {
    char* name;
    char* text;
    uint32_t scope;  // 1 General, 2 Parameter
    uint32_t type;   // of EntityType
    int32_t isExternal;
    char* publicId;
    char* systemId;
    char* notation;
    HostStructAttributeList dataAttributes;
};

struct HostReadEvent {
    int32_t type;                        // of StructReadEvent
    const char* text;                    // a name or the content
    HostStructAttributeList attributes;  // of the source element, at its begin and end
};

struct HostWriteEvent {
    int32_t type;         // of StructWriteEvent
    uint32_t textObject;  // where it is met
    int32_t textOffset;
    uint32_t element;
    HostAttributeExList attributes;  // of the element, at its begin and end
    uint32_t object;
    const char* text;
    uint8_t character;
    const char* characterTag;
};

struct HostConversionProperty {
    uint32_t code;  // of ConversionProperty
    char* value;
};
using HostConversionPropertyList = HostList<HostConversionProperty>;

struct HostReadSettings {
    int32_t isBatchMode;
    char* tableRulingStyle;
    int32_t canOverwriteFiles;
};

struct HostWriteSettings {
    int32_t includeDtd;
    int32_t includeSgmlDecl;
    char* docTypeSysId;
    char* docTypePubId;
    int32_t canOverwriteFiles;
};

struct HostInsertLocation {
    int32_t kind;     // 1 flow, 2 book or component, 3 place among elements, 4 marker
    uint32_t object;  // of kind 3 the parent
    uint32_t child;   // the next two are of kind 3
    int32_t offset;
};

// Where a message of the import or export log belongs.
struct StructMsgLocation {
    int32_t place;     // 1 a file, 2 an element of a document
    uint64_t file;     // its path, or the document
    int32_t detail;    // 1 none, 2 an element, 3 a line
    int32_t position;  // the element or the line
};

// The parts of a table in the order in which they are written: 1 title, 2 heading, 3 body, 4
// footing, 0 none.
struct TableScanOrder {
    int32_t parts[4];
};

static_assert(sizeof(HostStructAttribute) == 24 && sizeof(HostStructTextItem) == 16 &&
              sizeof(HostEntityDef) == 72 && sizeof(HostReadSettings) == 24 &&
              sizeof(HostWriteSettings) == 32 && sizeof(HostInsertLocation) == 16 &&
              sizeof(StructMsgLocation) == 24 && sizeof(HostAttributeEx) == 48);
static_assert(offsetof(HostReadEvent, attributes) == 16 &&
              offsetof(HostWriteEvent, attributes) == 16);
