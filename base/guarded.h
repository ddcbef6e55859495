// No exception leaves the library. FrameMaker, Windows and libraries in C call it, and know nothing
// of C++: one that came to them would end the process, and with it all documents that nobody has
// saved. So every way in does its work inside of these:
//
//     return Guarded(DDE_FNOTPROCESSED, [&] { return Execute(topic, data); });
//
// The user is told, and the caller gets the other answer. The executor has a guard of its own: what
// a statement throws is its error, and the script goes on.
#pragma once

#include <cstdint>

// What was caught.
struct Thrown {
    int32_t status;  // -2801 for a shortage of memory, -2804 for anything else
    char text[200];  // what it says of itself
};

// For the block of a `catch (...)`.
Thrown LookAtThrown() noexcept;
// Likewise, and tells the user. Answers the status.
int32_t TellThrown() noexcept;

template <class Answer, class Work>
Answer Guarded(Answer otherwise, Work&& work) noexcept {
    try {
        return work();
    } catch (...) {
        TellThrown();
        return otherwise;
    }
}

// For work without an answer: false when it broke off.
template <class Work>
bool Guarded(Work&& work) noexcept {
    return Guarded(false, [&] {
        work();
        return true;
    });
}

// For work that answers a status itself.
template <class Work>
int32_t GuardedStatus(Work&& work) noexcept {
    try {
        return work();
    } catch (...) {
        return TellThrown();
    }
}
