// The error word: calls to the host set it when they fail and leave it alone when they succeed, so
// whoever wants to know sets it to 0 first.
#pragma once

#include <cstdint>

int32_t HostError();
void HostSetError(int32_t code);
// The error of a call whose answer doesn't matter.
template <class Call, class... Arguments>
int32_t HostErrorOf(const Call& call, const Arguments&... arguments) {
    HostSetError(0);
    call(arguments...);
    return HostError();
}
