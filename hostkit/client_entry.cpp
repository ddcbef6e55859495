// Alone in its file: only a library that has the callbacks links it.
#include "hostkit/calls.h"

extern "C" int32_t F_ApiClientInit(const HostCallTable* calls, HostCallbacks* callbacks) {
    if (!calls || calls->size != sizeof(HostCallTable) || !callbacks) return -1;
    hostCalls = calls;
    *callbacks = {HostInitialize, HostNotify, HostCommand, HostMessage};
    return 0;
}
