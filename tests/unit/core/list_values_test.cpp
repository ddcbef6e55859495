#include "core/list_values.h"

#include <gtest/gtest.h>

namespace {

std::string Text(const HostStringList& list) {
    std::string text;
    for (uint32_t i = 0; i < list.count; ++i) text += list.items[i];
    return text;
}

TEST(ListValues, TakeItemsAtAnyPosition) {
    HostStringList list = {};
    for (const char* text : {"b", "c"}) EXPECT_TRUE(InsertIntoList(list, text));
    EXPECT_TRUE(InsertIntoList(list, "a", 0));
    EXPECT_TRUE(InsertIntoList(list, list.items[0], 99));
    EXPECT_EQ(Text(list), "abca");

    EXPECT_FALSE(RemoveFromList(list, 4));
    EXPECT_FALSE(RemoveFromList(list, -1));
    EXPECT_TRUE(RemoveFromList(list, 1));
    EXPECT_EQ(Text(list), "aca");
    while (RemoveFromList(list, 0)) {
    }
    EXPECT_EQ(list.count, 0u);
    EXPECT_EQ(list.items, nullptr);
}

TEST(ListValues, FindItemsByWhatNamesThem) {
    HostTab tabs[] = {{65536, 1, nullptr, 0}, {131072, 4, nullptr, ','}};
    EXPECT_EQ(IndexInList({2, tabs}, HostTab{131072, 2, nullptr, 0}), 1);

    HostCombinedFont fonts[] = {{7, 1, 1, 1}};
    const CombinedFontListValue list = {3, {1, fonts}};
    EXPECT_EQ(IndexInList(list, {3, {7, 2, 2, 2}}), 0);
    EXPECT_EQ(IndexInList(list, {4, {7, 1, 1, 1}}), -1);

    char name[] = "Lang";
    HostAttribute attributes[] = {{}, {name, {}, 0, 0}};
    const HostAttributeList attributeList = {2, attributes};
    EXPECT_EQ(IndexOfName(attributeList, "Lang"), 1);
    EXPECT_EQ(IndexOfName(attributeList, "lang"), -1);
    EXPECT_EQ(IndexInList(attributeList, HostAttribute{}), -1);  // nobody is called nothing
}

}  // namespace
