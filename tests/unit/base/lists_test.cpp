/*
 * Exercises the linked lists, the stack and the tree cursor mostly with objects that live in the
 * test itself, so that it shows who unlinks and who deletes. Named items spell the order of a
 * double list as one text, which Names builds from both ends. Counted items report through a
 * counter of the test when they are destroyed. The tests end their scopes on purpose, since much
 * of what they check happens in destructors.
 */
#include "base/lists.h"

#include <gtest/gtest.h>

#include "base/hierarchy.h"
#include "base/string_buffer.h"

namespace {

struct Named : ENamedDoubleListObject {
    explicit Named(const char* text) { SetName(text); }
};

struct Counted : ESingleListObject {
    explicit Counted(int& alive) : alive(alive) { ++alive; }
    ~Counted() override { --alive; }
    int& alive;
};

// Walks forward with Items and backward with Prev, so a link that is set in one direction only
// shows as a difference. The count is compared with the length of the text, which works only while
// each name has one character.
std::string Names(const EDoubleListHeader& list) {
    std::string forward, backward;
    for (Named& item : Items<Named>(list)) forward += item.name;
    for (auto* item = list.Last(); item; item = item->Prev())
        backward.insert(0, static_cast<Named*>(item)->name);
    EXPECT_EQ(forward, backward);
    EXPECT_EQ(list.count, static_cast<int32_t>(forward.size()));
    return forward;
}

TEST(DoubleList, KeepsOrderCountAndOwner) {
    Named a("a"), b("b"), c("c"), d("d");
    EDoubleListHeader list;
    EXPECT_EQ(list.RemoveHead(), nullptr);
    list.AddTail(&b);
    list.AddHead(&a);
    // The new item comes first and its neighbour second: "ab" becomes "abd" here, and c before d
    // makes "abcd".
    list.InsertAfter(&d, &b);
    list.InsertBefore(&c, &d);
    EXPECT_EQ(Names(list), "abcd");
    EXPECT_EQ(list.AddTail(nullptr), nullptr);

    EXPECT_EQ(list.Remove(&b), &b);
    EXPECT_EQ(b.Next(), nullptr);
    EXPECT_EQ(b.Owner(), nullptr);
    // Without a neighbour InsertBefore puts the item at the head, hence "bacd".
    list.InsertBefore(&b, nullptr);
    EXPECT_EQ(Names(list), "bacd");
    EXPECT_TRUE(list.Contains(&d));
    EXPECT_EQ(d.Owner(), &list);
    list.RemoveAll();
    EXPECT_EQ(Names(list), "");
    EXPECT_EQ(d.Prev(), nullptr);
}

TEST(DoubleList, ItemsMayLeaveWhileTheyAreVisited) {
    Named a("a"), b("b"), c("c");
    EDoubleListHeader list;
    for (Named* item : {&a, &b, &c}) list.AddTail(item);
    // Remove clears the links of the item, so the loop must know the next item before its body
    // runs.
    for (Named& item : Items<Named>(list))
        if (&item != &b) list.Remove(&item);
    EXPECT_EQ(Names(list), "b");
}

TEST(DoubleList, FindsNames) {
    Named first("Main"), unnamed(nullptr);
    EDoubleListHeader list;
    list.AddTail(&first);
    EXPECT_EQ(list.FindByName("MAIN", false), nullptr);
    EXPECT_EQ(list.FindByName("MAIN", true), &first);
    EXPECT_EQ(list.FindByName(nullptr, true), nullptr);
    list.AddTail(&unnamed);
    // A null name finds an item that has no name; before this one was added the same search found
    // nothing.
    EXPECT_EQ(list.FindByName(nullptr, true), &unnamed);
    first.SetName(nullptr);
    EXPECT_STREQ(first.name, "Main");
    // The new text lies inside the name that it replaces, so SetName must be done with reading it
    // before the old text goes.
    first.SetName(first.name + 2);
    EXPECT_STREQ(first.name, "in");
}

TEST(SingleList, OnlyOwningListsDeleteTheirItems) {
    int alive = 0;
    auto* kept = new Counted(alive);
    {
        ESingleListHeader list;
        EXPECT_EQ(list.AddTail(nullptr), -1);
        // A refused insertion leaves the item unlinked, so the next line can still add it.
        EXPECT_EQ(list.InsertAfter(kept, nullptr), -1);
        EXPECT_EQ(list.AddTail(kept), 0);
    }
    EXPECT_EQ(alive, 1);
    {
        ETokenListHeader list;
        // The first list has gone without deleting the item; from here on this list owns it and
        // the two others, and brings the counter from 3 to 0.
        list.AddTail(kept);
        auto* last = new Counted(alive);
        list.InsertAfter(last, kept);
        EXPECT_EQ(list.tail, last);
        list.AddHead(new Counted(alive));
        EXPECT_EQ(list.count, 3);
    }
    EXPECT_EQ(alive, 0);
}

TEST(ErrorList, FormatsItsItems) {
    ErrorListBase list;
    list.AddError(-2404, "Missing File");
    EStrBuf text;
    static_cast<ErrorListItemBase*>(list.head)->FormatError(text);
    EXPECT_STREQ(text.Text(), "Error -2404-Missing File");
}

TEST(Stack, GrowsEvenWithoutAStep) {
    int items[25];
    EStack stack(2, 0);
    for (int& item : items) stack.Push(&item);
    EXPECT_EQ(stack.At(0), &items[0]);
    EXPECT_EQ(stack.At(25), nullptr);
    EXPECT_EQ(stack.At(-1), nullptr);
    for (int i = 24; i >= 0; --i) EXPECT_EQ(stack.Pop(), &items[i]);
    EXPECT_EQ(stack.Pop(), nullptr);
    EXPECT_EQ(stack.Top(), nullptr);
}

// The cursor is given the address of its holder, which is what the methods ending in Value return.
struct TreeItem {
    EDListCursor cursor{this};
};

TEST(Tree, ObjectsMoveAndGoInAnyOrder) {
    // These outlive both parents, so the last lines can see that a parent's end clears the links
    // of its children.
    TreeItem first, second, last;
    {
        TreeItem root, other;
        root.cursor.AddChild(second.cursor);
        root.cursor.AddChild(last.cursor);
        // The flag puts the child in front of its siblings, which gives first, second, last.
        root.cursor.AddChild(first.cursor, true);
        EXPECT_EQ(root.cursor.FirstChildValue(), &first);
        EXPECT_EQ(first.cursor.NextValue(), &second);
        EXPECT_EQ(second.cursor.NextValue(), &last);
        EXPECT_EQ(last.cursor.ParentValue(), &root);

        // Joining another parent takes the child out of the old one and closes the gap there.
        other.cursor.AddChild(second.cursor);
        EXPECT_FALSE(root.cursor.HasChildValue(&second));
        EXPECT_EQ(root.cursor.ChildCount(), 2);
        EXPECT_EQ(first.cursor.NextValue(), &last);
        {
            // Ends while it is still a child, and must take itself out of the chain so that last
            // is the last child again.
            TreeItem shortLived;
            root.cursor.AddChild(shortLived.cursor);
        }
        EXPECT_EQ(root.cursor.LastChildValue(), &last);
        EXPECT_EQ(second.cursor.Release(), 0);
        // The first Release has already parted the child from its parent, so there is nothing left
        // to leave.
        EXPECT_EQ(second.cursor.Release(), -2522);
    }
    EXPECT_EQ(first.cursor.ParentValue(), nullptr);
    EXPECT_EQ(last.cursor.PrevValue(), nullptr);
}

TEST(PlainList, LinksRecords) {
    CListHeader list;
    CListNode a, b, c;
    EXPECT_EQ(AppendToCList(nullptr, &a), -1);
    AppendToCList(&list, &b);
    // A null neighbour means the head, so the order becomes a, b, c.
    InsertIntoCList(&list, &a, nullptr);
    InsertIntoCList(&list, &c, &b);
    EXPECT_EQ(GetCListLast(&list), &c);
    UnlinkFromCList(&list, &b);
    EXPECT_EQ(GetCListNext(&list, &a), &c);
    EXPECT_EQ(GetCListPrev(&list, &c), &a);
    UnlinkFromCList(&list, &a);
    UnlinkFromCList(&list, &c);
    EXPECT_EQ(list.first, nullptr);
    EXPECT_EQ(list.last, nullptr);
    EXPECT_EQ(GetCListCount(&list), 0u);
}

}  // namespace
