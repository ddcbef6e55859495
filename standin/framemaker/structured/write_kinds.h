// What the elements of an export stand for, and the events that tell of them.
#pragma once

#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

namespace framemaker {

struct WriteKind {
    HostObjectType object;  // 0 for containers
    int32_t type;           // of StructWriteObject
    int32_t begin;
    int32_t end;  // 0 for elements without content
};

struct PartKind {
    int32_t part;  // of StructTablePart
    int32_t rowType;
    HostProperty element;
    const char* tag;
    WriteKind kind;
};

extern const WriteKind titleKind;
extern const WriteKind columnKind;
extern const WriteKind rowKind;
extern const PartKind partKinds[3];

// For containers, and for elements that stand for an object of a type.
const WriteKind& KindOfObject(HostObjectType type);
// Whether an object ends with the event.
bool IsEnd(int32_t event);

}  // namespace framemaker
