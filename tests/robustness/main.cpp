#include <gtest/gtest.h>

#include "tests/checking_heap/checking_heap.h"

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    BeginTestOnHeap();
    return RUN_ALL_TESTS();
}
