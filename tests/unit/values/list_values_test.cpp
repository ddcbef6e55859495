/*
 * Checks lists of host items in three ways: strings put in and taken out by position, items looked
 * up by the part that identifies them, and script indices turned into places in a list. The string
 * list starts zeroed and grows through the calls, while the lists to be searched are plain arrays
 * wrapped in a Value. Positions for inserting, removing and finding count from 0, but script
 * indices count from 1, or from the end when negative.
 */
#include "values/list_values.h"

#include <gtest/gtest.h>

#include "values/list_items.h"

namespace {

std::string Text(const HostStringList& list) {
    std::string text;
    for (uint32_t i = 0; i < list.count; ++i) text += list.items[i];
    return text;
}

TEST(ListValues, TakeItemsAtAnyPosition) {
    HostStringList list = {};
    for (const char* text : {"b", "c"}) EXPECT_TRUE(InsertIntoList(list, text));
    // Without a position an item goes to the end, with 0 to the front, and with one past the end
    // to the end as well: "bc", "abc", "abca".
    EXPECT_TRUE(InsertIntoList(list, "a", 0));
    // The text to insert is one of the list's own strings, so it has to be read correctly although
    // the insertion changes the array that holds it.
    EXPECT_TRUE(InsertIntoList(list, list.items[0], 99));
    EXPECT_EQ(Text(list), "abca");

    // With four items the last position is 3. A refused removal must leave the list as it was, or
    // the "aca" below would not come out.
    EXPECT_FALSE(RemoveFromList(list, 4));
    EXPECT_FALSE(RemoveFromList(list, -1));
    EXPECT_TRUE(RemoveFromList(list, 1));
    EXPECT_EQ(Text(list), "aca");
    while (RemoveFromList(list, 0)) {
    }
    EXPECT_EQ(list.count, 0u);
    // Taking out the last item must also give up the array: an empty list has a null pointer, like
    // one that was just zeroed.
    EXPECT_EQ(list.items, nullptr);
}

TEST(ListValues, FindItemsByWhatNamesThem) {
    using namespace DataType;
    HostTab tabs[] = {{65536, 1, nullptr, 0}, {131072, 4, nullptr, ','}};
    const Value tabList = Value::CopyOf<Tabs>({2, tabs});
    // The tab sought shares just its first number, 131072, with the second tab. The other fields
    // differ and must not count.
    EXPECT_EQ(FindListItem(tabList, Value::CopyOf<Tab>({131072, 2, nullptr, 0})), 1);

    HostCombinedFont fonts[] = {{7, 1, 1, 1}};
    const Value fontList = Value::CopyOf<CombinedFontList>({3, {1, fonts}});
    // A font is found by the number in front of the list, here 3, together with the first number
    // of the font, here 7. The three numbers after it may differ, while a 4 in front prevents the
    // match even if the rest is equal.
    EXPECT_EQ(FindListItem(fontList, Value::CopyOf<CombinedFont>({3, {7, 2, 2, 2}})), 0);
    EXPECT_EQ(FindListItem(fontList, Value::CopyOf<CombinedFont>({4, {7, 1, 1, 1}})), -1);

    char name[] = "Lang";
    char other[] = "lang";
    // The first attribute has no name. The search has to step over it to reach "Lang" at 1, and it
    // must not match the nameless attribute sought last.
    HostAttribute attributes[] = {{}, {name, {}, 0, 0}};
    const Value attributeList = Value::CopyOf<Attributes>({2, attributes});
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({name, {}, 0, 0})), 1);
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({other, {}, 0, 0})), -1);
    // Nobody is called nothing.
    EXPECT_EQ(FindListItem(attributeList, Value::CopyOf<Attribute>({})), -1);
}

TEST(ListValues, IndicesCountFromBothEnds) {
    struct Case {
        double value;
        int32_t index;
        bool notAnElement;
    };
    // The list has five elements, so -1 means 5 and -5 means 1. Numbers outside still get a usable
    // place and are flagged: -6 gives 1, while 9 gives 6, just behind the last element. Fractions
    // are flagged too, even between two elements, as 2.5 is.
    for (const Case& each : std::initializer_list<Case>{{2, 2, false},
                                                        {-1, 5, false},
                                                        {-5, 1, false},
                                                        {-6, 1, true},
                                                        {0, 1, true},
                                                        {9, 6, true},
                                                        {2.5, 3, true},
                                                        {-2.5, 5, true},
                                                        {0.5, 1, true},
                                                        {5.5, 6, true},
                                                        {1e12, 6, true},
                                                        {-1e12, 1, true}}) {
        int32_t index = 0;
        // Starts as the opposite of the expected flag, so that a call that forgets to write it
        // fails.
        bool notAnElement = !each.notAnElement;
        EXPECT_EQ(NormalizeListIndex(Value(each.value), 5, &index, &notAnElement), 0);
        EXPECT_EQ(index, each.index) << each.value;
        EXPECT_EQ(notAnElement, each.notAnElement) << each.value;
    }
}

}  // namespace
