#include "hostkit/calls.h"

const HostCallTable* hostCalls = nullptr;

namespace {
int32_t errorWithoutHost = 0;
int32_t& ErrorWord() {
    return hostCalls ? *hostCalls->errorWord : errorWithoutHost;
}
}  // namespace

int32_t HostError() {
    return ErrorWord();
}
void SetHostError(int32_t code) {
    ErrorWord() = code;
}
