#include "tests/robustness/impatient_user.h"

#include "core/windows_api.h"
#include "tests/checking_heap/checking_heap.h"

ImpatientUser::ImpatientUser() : former_(hostCalls), calls_(*hostCalls) {
    calls_.IsCancelPending = IsCancelPending;
    hostCalls = &calls_;
    HANDLE thread;
    DuplicateHandle(GetCurrentProcess(), GetCurrentThread(), GetCurrentProcess(), &thread, 0, FALSE,
                    DUPLICATE_SAME_ACCESS);
    guard_ = std::thread([this, thread] { Watch(thread); });
}

ImpatientUser::~ImpatientUser() {
    over_ = true;
    guard_.join();
    hostCalls = former_;
}

void ImpatientUser::BeginRun() {
    questions = 0;
    seconds = 0;
}

int32_t ImpatientUser::IsCancelPending() {
    return ++questions > Patience || seconds > 1;
}

void ImpatientUser::Watch(void* thread) {
    constexpr int longest = 30;  // seconds
    for (; !over_; Sleep(1000))
        if (++seconds > longest) StopHangingThread(thread);
}
