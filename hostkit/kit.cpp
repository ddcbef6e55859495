#include "hostkit/kit.h"

namespace {
int32_t errorWord = 0;
uint32_t ddeInstance = 0;
}  // namespace

int32_t HostError() {
    return errorWord;
}
void HostSetError(int32_t code) {
    errorWord = code;
}

uint32_t HostDdeInstance() {
    return ddeInstance;
}
void HostSetDdeInstance(uint32_t instance) {
    ddeInstance = instance;
}
