#include "hostkit/kit.h"

#include "hostkit/calls.h"

namespace {
int32_t errorWithoutHost = 0;
uint32_t ddeInstance = 0;

int32_t& ErrorWord() {
    return hostCalls ? *hostCalls->errorWord : errorWithoutHost;
}
}  // namespace

int32_t HostError() {
    return ErrorWord();
}
void HostSetError(int32_t code) {
    ErrorWord() = code;
}

uint32_t HostDdeInstance() {
    return ddeInstance;
}
void HostSetDdeInstance(uint32_t instance) {
    ddeInstance = instance;
}
