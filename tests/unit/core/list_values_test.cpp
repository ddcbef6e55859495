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

TEST(ListValues, ChangeTheFormOfAttributes) {
    char name[] = "Lang";
    char value[] = "en";
    char* values[] = {value};
    HostAttribute attributes[] = {{name, {1, values}, 5, 1}};
    HostAttributeExList extended = AttributesExFromAttributes({1, attributes});
    ASSERT_EQ(extended.count, 1u);
    EXPECT_STREQ(extended.items[0].values.items[0], "en");
    EXPECT_EQ(extended.items[0].flags, 5);
    EXPECT_EQ(extended.items[0].originalValues.count, 0u);

    HostAttributeList plain = AttributesFromAttributesEx(extended);
    FreeRecord(extended);
    ASSERT_EQ(plain.count, 1u);
    EXPECT_STREQ(plain.items[0].name, "Lang");
    FreeRecord(plain);
}

TEST(ListValues, DropPropertiesWithoutAnIdentifier) {
    HostPropValList list = {};
    InsertIntoList(list, HostPropVal{});
    char name[] = "Facet";
    InsertIntoList(list, HostPropVal{{0, name}, {}});
    InsertIntoList(list, HostPropVal{{20, nullptr}, {}});
    CompactPropertyList(list);
    ASSERT_EQ(list.count, 2u);
    EXPECT_STREQ(list.items[0].identifier.name, "Facet");
    FreeRecord(list);
}

}  // namespace
