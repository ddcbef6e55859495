// Structured import and export: at three points FrameMaker asks an installed script, by its name,
// what to do. A script without the procedure, or none of that name, leaves it to FrameMaker.
//
// Another client of the host brings the two together, by messages (engine/client/messages.h) or
// through a table of functions.
#pragma once

#include <cstdint>

#include "base/strings.h"

// The answer that the host expects for the event.
int32_t StructReadEvent(const char* scriptName, uint64_t event, uint64_t object);
int32_t StructWriteEvent(const char* scriptName, uint64_t event, uint64_t object);
// The file that the script names for an entity; null when it names none.
HeapText StructEntityHandler(const char* scriptName, const char* entityName, const char* scope,
                             const char* fileName);

// The address of the table of these events. It fits into the 32 bits of a reply to the host; 0 when
// there is no such memory.
int32_t GetStructCallbackTable();
