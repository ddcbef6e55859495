#include <gtest/gtest.h>

#include "objects/model/built_in_types.h"
#include "tests/unit/objects/object_script.h"
#include "values/engine_services.h"

namespace {

int32_t errorCode = 0;

class Containers : public testing::Test {
  protected:
    Containers() {
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
        engineServices.setErrorCode = [](THRSTR*, int32_t code) { errorCode = code; };
        errorCode = 0;
        RegisterObjectTypes(manager);
    }
    ~Containers() override {
        CollectAllGarbage();
        EXPECT_EQ(CountLiveObjects(), 0);
        engineServices = {};
    }

    ZymObjectManager manager;
};

TEST_F(Containers, ArrayHasTheSizeThatItWasGiven) {
    ScriptObject array(manager, "earray", {{"Count", 3}});
    EXPECT_EQ(array.Get("Count"), "3");
    EXPECT_EQ(array[2], "Null");
    EXPECT_EQ(array.SetAt(2, "b"), 0);
    EXPECT_EQ(array.SetAt(4, 1), -2528);
    EXPECT_EQ(array[0], "status -2528");
    EXPECT_EQ(array.Elements(), " b ");
    EXPECT_EQ(array.Set("size", 5), 0);
    EXPECT_EQ(array.Elements(), " b   ");
    array.Set("Size", 1);
    array.Set("Size", 2);
    EXPECT_EQ(array[2], "Null");
    EXPECT_EQ(array.Set("ObjectName", 1), -2523);
    EXPECT_EQ(array.Get("Nothing"), "status -2527");
    EXPECT_EQ(array.Call("FindPos", {{"Other", 1}}), "status -2408");
    EXPECT_EQ(array.Call("PushBack"), "status -2405");
}

TEST_F(Containers, SortReportsThroughItsResult) {
    const struct {
        std::initializer_list<Argument> values;
        const char* word;
        const char* sorted;
    } cases[] =
        {
            {{3, 1, 2}, "A", "1 2 3"},     {{1, 3, 2}, "down", "3 2 1"},
            {{"b", "A"}, "N", "A b"},      {{"b", "a", "C"}, "A", "C a b"},
            {{"b", "A", 1}, "A", "A b 1"},  // what was done before the mismatch stays
        };
    for (const auto& each : cases) {
        ScriptObject vector(manager, "EVector");
        vector.Call("PushBack", each.values);
        EXPECT_EQ(vector.Call("Sort", {each.word}), "0");
        EXPECT_EQ(vector.Elements(), each.sorted);
    }
    EXPECT_EQ(errorCode, -2505);
}

// Empties the vector that holds it when it is compared.
class Emptying : public ZymObjectInterface {
  public:
    explicit Emptying(ScriptObject& vector) : ZymObjectInterface("Emptying"), vector_(vector) {}
    int32_t CompareObjects(ZymObjectInterface*) override {
        vector_.Call("ClearAll");
        vector_.Call("PushBack", {1});
        return 1;
    }

  private:
    ScriptObject& vector_;
};

TEST_F(Containers, SortMayChangeWhatItSorts) {
    ScriptObject vector(manager, "EVector");
    for (int i = 0; i < 3; ++i) vector.Call("PushBack", {Value(new Emptying(vector))});
    EXPECT_EQ(vector.Call("Sort"), "0");
    EXPECT_EQ(vector.Elements(), "Emptying Emptying Emptying");
}

TEST_F(Containers, VectorGrowsAndChangesAtBothEnds) {
    ScriptObject vector(manager, "EVector");
    EXPECT_EQ(vector.Get("SlotCount"), "10");
    vector.Call("PushBack", {"x", "y"});
    vector.Call("PushFront", {"a", "b", "c"});
    EXPECT_EQ(vector.Elements(), "a b c x y");
    EXPECT_EQ(vector.Call("PopFront"), "a");
    EXPECT_EQ(vector.Call("PopBack"), "y");
    EXPECT_EQ(vector.Call("Remove", {{"Number", 3}}), "x");
    vector.Call("PushBack", {"z"});
    EXPECT_EQ(vector.Call("Remove", {{"Number", 9}}), "z");
    EXPECT_EQ(vector.Call("Remove", {{"Number", 0}}), "Null");
    EXPECT_EQ(vector.Elements(), "b c");
    EXPECT_EQ(vector.Call("Insert", {{"Value", 5}}), "0");
    EXPECT_EQ(vector.Call("Insert", {{"Value", 6}, {"Before", 3}}), "0");
    EXPECT_EQ(vector.Call("Insert", {{"Value", 7}, {"Before", 9}}), "0");
    EXPECT_EQ(vector.Elements(), "5 b 6 c 7");
    for (int i = 0; i < 6; ++i) vector.Call("PushBack", {i});
    EXPECT_EQ(vector.Get("SlotCount"), "20");
    EXPECT_EQ(vector.Call("FindPos", {"b"}), "2");
    EXPECT_EQ(vector.Call("FindPos", {"B"}), "0");
    EXPECT_EQ(vector.Set("Count", 1), -2523);
    vector.Set("SlotCount", 1);
    EXPECT_EQ(vector.Elements(), "5");
    EXPECT_EQ(vector.Call("ClearAll"), "1");
    EXPECT_EQ(vector.Call("PopBack"), "status -2528");

    ScriptObject fixed(manager.NewObjectWithCount(nullptr, "EVector", 0, 0).Take());
    EXPECT_EQ(fixed.Call("PushBack", {1}), "status -2528");
}

TEST_F(Containers, StackIsReadFromItsTop) {
    ScriptObject stack(manager, "EStackList", {{"InitCount", 2}, {"Incr", 2}});
    EXPECT_EQ(stack.Get("Peek"), "status -2528");
    EXPECT_EQ(stack.Get("IsEmpty"), "1");
    stack.Call("Push", {1, 2, 3});
    EXPECT_EQ(stack.Get("SlotCount"), "4");
    EXPECT_EQ(stack.Call("Pop"), "3");

    EXPECT_EQ(stack.Set("Peek", "top"), 0);
    EXPECT_EQ(stack.Get("Peek"), "top");
    EXPECT_EQ(stack.Get("Count"), "2");
    EXPECT_EQ(stack[1], "status -2410");
}

TEST_F(Containers, CollectionFindsMembersByKeyAndKeepsThemInOrder) {
    ScriptObject collection(manager, "ECollection", {1, 2});
    collection.Call("PushFront", {0});
    EXPECT_EQ(collection.Elements(), "0 1 2");
    collection.SetAt("a", 5);
    collection.SetAt("a", 6);
    EXPECT_EQ(collection.Elements(), "0 1 2 6");
    EXPECT_EQ(collection["A"], "Null");
    EXPECT_EQ(collection.Call("FindMember", {{"Other", 1}}), "status -2408");

    ScriptObject member(collection.Read("FirstMember").Take());
    member.Set("NextMember", 7);
    EXPECT_EQ(collection.Elements(), "0 7 1 2 6");
    EXPECT_EQ(member.Get("Value"), "0");
    EXPECT_EQ(member.Get("ObjectName"), "EMember");
    EXPECT_EQ(member.Get("Parent"), "ECollection");
    EXPECT_EQ(member.Get("PrevMember"), "Null");

    // A member keeps its collection; one that left is gone for whoever kept it.
    collection.value = Value();
    CollectAllGarbage();
    EXPECT_EQ(member.Get("Parent"), "ECollection");
    collection.value = member.Read("Parent").Take();
    EXPECT_EQ(collection.Call("PopFront"), "0");
    EXPECT_FALSE(member.Object());
    EXPECT_EQ(collection.Call("PopBack"), "6");
    EXPECT_EQ(collection.Elements(), "7 1 2");
}

TEST_F(Containers, StructureHasTheMembersThatScriptsGiveIt) {
    ScriptObject structure(manager, "EStructure", {{"a", 1}, {"b", 2}});
    EXPECT_EQ(structure.Get("A"), "1");
    EXPECT_EQ(structure.Get("c"), "Null");
    structure.Set("c", 3);
    structure.Set("a", 4);
    EXPECT_EQ(structure.Get("Count"), "3");
    EXPECT_EQ(structure[3], "3");
    EXPECT_EQ(structure["a"], "4");
    EXPECT_EQ(structure[0], "status -2528");
    EXPECT_EQ(structure.Set("Count", 3), -2523);
    structure.Call("Add", {{"Count", 8}});
    EXPECT_EQ(structure.Get("Count"), "4");
    EXPECT_EQ(structure.Call("GetMemberWithName", {"Count"}), "8");
    structure.Call("AddMemberWithName", {"x", 1, "y", 2});
    structure.Call("AddMemberWithName", {{"Name", "z"}, {"Value", 3}});
    structure.Call("AddMemberWithName", {{"Name", "bare"}});
    EXPECT_EQ(structure.Get("x") + structure.Get("y") + structure.Get("z"), "123");
    EXPECT_EQ(structure.Get("bare"), "0");
    EXPECT_EQ(structure.Call("AddMemberWithName", {{"Other", 1}}), "status -2408");
    structure.Call("Remove", {{"x", 0}, {"none", 0}});
    EXPECT_EQ(structure.Get("x"), "Null");
}

}  // namespace
