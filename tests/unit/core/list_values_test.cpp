/*
 * Checks how items are put into, taken out of and looked up in counted lists. The first test takes
 * one string list through inserts and removals until it is empty; the second builds values that
 * hold whole lists and searches them for single items. Positions count from 0, and a search
 * without a match gives -1.
 */
#include "core/list_values.h"

#include <gtest/gtest.h>

#include "core/list_items.h"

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
    // The new text comes from the list itself, so it must be copied before the array behind it is
    // replaced. Position 99 is past the end and means append, giving "abca".
    EXPECT_TRUE(InsertIntoList(list, list.items[0], 99));
    EXPECT_EQ(Text(list), "abca");

    // Four items have positions 0 to 3, so 4 and -1 are refused and change nothing.
    EXPECT_FALSE(RemoveFromList(list, 4));
    EXPECT_FALSE(RemoveFromList(list, -1));
    EXPECT_TRUE(RemoveFromList(list, 1));
    EXPECT_EQ(Text(list), "aca");
    while (RemoveFromList(list, 0)) {
    }
    EXPECT_EQ(list.count, 0u);
    // Removing the last item also lets go of the array, so nothing is left to free.
    EXPECT_EQ(list.items, nullptr);
}

TEST(ListValues, FindItemsByWhatNamesThem) {
    using namespace DataType;
    HostTab tabs[] = {{65536, 1, nullptr, 0}, {131072, 4, nullptr, ','}};
    const Value tabList = Value::CopyOf<Tabs>({2, tabs});
    // Tabs are matched by position alone: 131072 is found at 1 although the other fields differ.
    EXPECT_EQ(FindListItem(tabList, Value::CopyOf<Tab>({131072, 2, nullptr, 0})), 1);

    HostCombinedFont fonts[] = {{7, 1, 1, 1}};
    const Value fontList = Value::CopyOf<CombinedFontList>({3, {1, fonts}});
    EXPECT_EQ(FindListItem(fontList, Value::CopyOf<CombinedFont>({3, {7, 2, 2, 2}})), 0);
    // The font's number matches, but the 3 and 4 stored beside it differ, so it is another font.
    EXPECT_EQ(FindListItem(fontList, Value::CopyOf<CombinedFont>({4, {7, 1, 1, 1}})), -1);

    char name[] = "Lang";
    char other[] = "lang";
    // The first attribute has no name. The search must pass over it to find "Lang" at 1, and a
    // search without a name must not match it.
    HostAttribute attributes[] = {{}, {name, {}, 0, 0}};
    const Value attributeList = Value::CopyOf<Attributes>({2, attributes});
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({name, {}, 0, 0})), 1);
    // Attribute names are compared by case.
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({other, {}, 0, 0})), -1);
    // Nobody is called nothing.
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({})), -1);
}

}  // namespace
