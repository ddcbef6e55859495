// Nothing that a test makes may stay behind, except for what is filled once and kept, such as the
// table of interned names. That shows when the same is done again: then nothing stays.
#pragma once

#include <gtest/gtest.h>

#include "tests/checking_heap/checking_heap.h"

// For steps of a test; a whole test is checked by the test program itself.
template <class Step>
void ExpectNoLeak(Step step) {
    for (int tries = 0; tries < 2; ++tries) {
        const HeapMark mark;
        step();
        if (!mark.CountLive()) return;
        mark.AcceptLive();
    }
    const ThoroughChecks checks;
    const HeapMark mark;
    step();
    if (!mark.CountLive()) return;
    const std::string list = mark.ListLive();
    ADD_FAILURE() << "Never freed:\n" << list;
}
