#include "host/operations/object_walk.h"

#include "hostkit/error_word.h"

int32_t ObjectWalk::MoveToNext() {
    if (started_ && !object_) return 0;
    HostSetError(0);
    object_ = started_ ? FindNext() : GetFirst();
    started_ = true;
    const int32_t error = HostError();
    if (error) object_ = 0;
    if (object_) {
        passed_.push_back(object_);
        following_ = HostGetId(document_, object_, next_);
    }
    HostSetError(0);
    return error;
}

HostId ObjectWalk::FindNext() {
    const HostId next = HostGetId(document_, object_, next_);
    if (!HostError() || !following_) return next;
    HostSetError(0);
    if (HostIsValidObject(document_, following_)) return following_;
    // Both are gone. Behind the last one that is still there stands what hasn't been seen.
    for (; !passed_.empty(); passed_.pop_back()) {
        HostSetError(0);
        const HostId behind = HostGetId(document_, passed_.back(), next_);
        if (!HostError()) return behind;
    }
    HostSetError(0);
    return GetFirst();
}
