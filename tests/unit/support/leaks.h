// Nothing that a test makes may stay behind, except for what is filled once and kept, such as the
// table of interned names. That shows when the same is done again: then nothing is added.
#pragma once

#include <gtest/gtest.h>

#include "tests/checking_heap/checking_heap.h"

// For steps of a test; a whole test is checked by the test program itself.
template <class Step>
void ExpectNoLeak(Step step) {
    const HeapMark start;
    step();
    if (!start.CountLive()) return;
    const HeapMark second;
    step();
    if (!second.HasGrown()) return start.AcceptLive();
    const ThoroughChecks checks;
    const HeapMark last;
    step();
    if (!last.HasGrown()) return start.AcceptLive();
    const std::string list = last.ListLive();
    ADD_FAILURE() << "Never freed:\n" << list;
}
