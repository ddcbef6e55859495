// The event that a conversion object of structured import or export is at.
#pragma once

#include "engine/run/run_state.h"
#include "host/kit/struct_functions.h"

// The host has no record for some objects; the event that the run handles may be theirs.
inline const int32_t* EventOrHandled(const int32_t* event, const StructEventContext& handled,
                                     uint64_t object) {
    if (event || handled.object != object) return event;
    return reinterpret_cast<const int32_t*>(handled.host);
}

// A record, which begins with the type of the event, or null.
inline const int32_t* GetStructReadContext(const THRSTR* run, uint64_t object) {
    const int32_t* event = StructApiGetReadEvent(object);
    return run ? EventOrHandled(event, run->structRead, object) : event;
}
inline const int32_t* GetStructWriteContext(const THRSTR* run, uint64_t object) {
    const int32_t* event = StructApiGetWriteEvent(object);
    return run ? EventOrHandled(event, run->structWrite, object) : event;
}
