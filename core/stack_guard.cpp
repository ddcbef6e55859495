#include "core/stack_guard.h"

#include "core/windows_api.h"

// What a statement may need: dialogs and drivers of other makers run on the same stack.
static constexpr ULONG_PTR Reserve = 256 * 1024;

bool HasStackLeft() {
    ULONG_PTR low;
    ULONG_PTR high;
    GetCurrentThreadStackLimits(&low, &high);
    return reinterpret_cast<ULONG_PTR>(__builtin_frame_address(0)) - low > Reserve;
}
