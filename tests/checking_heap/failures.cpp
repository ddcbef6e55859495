#include "tests/checking_heap/failures.h"

void Failures::Begin(int series, int64_t after) {
    thread_ = GetCurrentThreadId();
    series_ = series;
    untilNext_ = after;
    ++pass_;
}

bool Failures::MustFailAt(const CallStack* place) {
    Failure& failure = tried_.emplace(place, Failure{series_, 0}).first->second;
    if (failure.series != series_ || failure.pass == pass_) return false;
    failure.pass = pass_;
    // Some succeed after each, so that the program goes on and comes to other places.
    untilNext_ = 100;
    return Fail(place);
}

bool Failures::Fail(const CallStack* place) {
    last = place;
    ++count;
    return true;
}
