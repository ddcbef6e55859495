#include "hostkit/error_word.h"

#include "hostkit/calls.h"

namespace {
int32_t errorWithoutHost = 0;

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
