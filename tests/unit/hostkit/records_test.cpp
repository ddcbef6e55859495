/*
 * A value-initialised string list has a zero count and a null array.
 */
#include "hostkit/records.h"

#include <gtest/gtest.h>

TEST(HostRecords, AnEmptyListHasNoArray) {
    HostStringList list{};
    EXPECT_EQ(list.count, 0u);
    EXPECT_EQ(list.items, nullptr);
}
