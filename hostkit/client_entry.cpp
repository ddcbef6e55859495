// Alone in its file: only a library that has the callbacks links it.
#include <new>

#include "hostkit/calls.h"
#include "hostkit/memory.h"
#include "hostkit/shortage.h"

// `new` calls this before it gives up.
static void NoteShortage() {
    hostMemoryWasShort = true;
    throw std::bad_alloc();
}

extern "C" int32_t F_ApiClientInit(const HostCallTable* calls, HostCallbacks* callbacks) {
    if (!calls || calls->size != sizeof(HostCallTable) || !callbacks) return -1;
    PrepareForShortage();
    std::set_new_handler(NoteShortage);
    hostCalls = calls;
    *callbacks = {HostInitialize, HostNotify, HostCommand, HostMessage};
    return 0;
}
