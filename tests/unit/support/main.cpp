/*
 * Lets gtest take its own flags, then runs the tests leak-checked.
 */
#include <gtest/gtest.h>

#include "tests/unit/support/test_run.h"

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    return RunTestsOnCheckingHeap();
}
