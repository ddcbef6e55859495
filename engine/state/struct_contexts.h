// The event that a conversion object of structured import or export is at.
#pragma once

#include "base/platform.h"
#include "engine/state/run_state.h"
#include "host/operations/struct_functions.h"

// The host has no record for some objects; the event that the run handles may be theirs. Its number
// comes in a message, and may be anything.
template <class Event>
const Event* EventOrHandled(const Event* event, const StructEventContext& handled,
                            uint64_t object) {
    if (event || handled.object != object) return event;
    return CanReadMemory(handled.host, sizeof(Event)) ? reinterpret_cast<const Event*>(handled.host)
                                                      : nullptr;
}

// Null when there is none.
inline const HostReadEvent* GetStructReadContext(const THRSTR* run, uint64_t object) {
    const HostReadEvent* event = StructApiGetReadEvent(object);
    return run ? EventOrHandled(event, run->structRead, object) : event;
}
inline const HostWriteEvent* GetStructWriteContext(const THRSTR* run, uint64_t object) {
    const HostWriteEvent* event = StructApiGetWriteEvent(object);
    return run ? EventOrHandled(event, run->structWrite, object) : event;
}
