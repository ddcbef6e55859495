#include "tests/robustness/impatient_user.h"

#include "base/windows_api.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/support/cpu_time.h"

ImpatientUser::ImpatientUser() : calls_(*hostCalls) {
    former = hostCalls;
    calls_.IsCancelPending = IsCancelPending;
    calls_.Close = Close;
    hostCalls = &calls_;
    HANDLE thread;
    DuplicateHandle(GetCurrentProcess(), GetCurrentThread(), GetCurrentProcess(), &thread, 0, FALSE,
                    DUPLICATE_SAME_ACCESS);
    guard_ = std::thread([this, thread] { Watch(thread); });
}

ImpatientUser::~ImpatientUser() {
    over_ = true;
    guard_.join();
    hostCalls = former;
}

void ImpatientUser::BeginRun() {
    questions = 0;
    workedBefore = worked;
    looks_ = 0;
}

int32_t ImpatientUser::IsCancelPending() {
    return ++questions > Patience || worked - workedBefore > MostWork;
}

int32_t ImpatientUser::Close(HostId document, bool dropChanges) {
    return document ? former->Close(document, dropChanges) : 0;
}

void ImpatientUser::Watch(void* thread) {
    constexpr int looksInSecond = 10;
    constexpr int longestRun = 30;  // seconds
    for (; !over_; Sleep(1000 / looksInSecond)) {
        worked = CpuSeconds(thread);
        if (++looks_ > longestRun * looksInSecond) StopHangingThread(thread);
    }
}
