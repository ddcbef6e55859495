#include "base/stack_guard.h"

#include "base/windows_api.h"

// What a statement may need: dialogs and drivers of other makers run on the same stack.
static constexpr ULONG_PTR Reserve = 256 * 1024;

// The stack of the thread that asked first, which is the one that runs scripts. It lives as long as
// the process, so an address that lies in it tells the thread, and Windows need not be asked.
static struct {
    ULONG_PTR low;
    ULONG_PTR high;
} first;

static bool HasStackLeft(ULONG_PTR here) {
    ULONG_PTR low;
    ULONG_PTR high;
    GetCurrentThreadStackLimits(&low, &high);
    if (!first.high) first = {low, high};
    return here - low > Reserve;
}

bool HasStackLeft() {
    const auto here = reinterpret_cast<ULONG_PTR>(__builtin_frame_address(0));
    return (here < first.high && here > first.low + Reserve) || HasStackLeft(here);
}
