#include "hostkit/waiting.h"

#include <windows.h>

#include <algorithm>

static_assert(NoTimeLimit == INFINITE);

bool HostWaitFor(void* object, uint32_t milliseconds) {
    const ULONGLONG start = GetTickCount64();
    uint32_t left = milliseconds;
    while (true) {
        const DWORD reason = MsgWaitForMultipleObjects(1, &object, FALSE, left, QS_SENDMESSAGE);
        if (reason != WAIT_OBJECT_0 + 1) return reason != WAIT_TIMEOUT;
        MSG message;
        PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE | PM_QS_SENDMESSAGE);
        if (milliseconds == NoTimeLimit) continue;
        const ULONGLONG passed = GetTickCount64() - start;
        left = milliseconds - static_cast<uint32_t>(std::min<ULONGLONG>(passed, milliseconds));
    }
}
