// Who owns values, slots and objects, and what those read who refer to something that is gone.
#include <gtest/gtest.h>

#include <functional>

#include "values/called_values.h"
#include "values/collector.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/reference.h"
#include "values/zym_object.h"

namespace {

// An object with two slots, whose Delete can do what a script's handler would.
class Node : public ZymObjectInterface {
  public:
    // Passing false clears freedWithoutReferences, for a node that something points to without
    // being counted, as the member uncounted does.
    explicit Node(bool countsReferences = true) : ZymObjectInterface("Node") {
        freedWithoutReferences = countsReferences;
        ++alive;
    }
    ~Node() override { --alive; }
    // The handler runs while both links are still in place. Clearing them afterwards lets go of
    // the next nodes, which is how a chain or ring comes apart.
    int32_t FreeContents() override {
        if (onDelete) onDelete();
        left = right = Value();
        return 0;
    }
    // Shows the collector what this node refers to. No count stands for the pointer in uncounted,
    // so marking it here is what keeps its node.
    void MarkChildren() override {
        ++visits;
        left.Mark();
        right.Mark();
        if (uncounted) uncounted->Mark();
    }
    // Reads left after onCall has run. If the callback deletes this node, the right result shows
    // that FreeContents waited for the method to return. onCall must be set, because calling an
    // empty std::function throws.
    Result RunMethod(THRSTR*, std::string_view, Arguments) override {
        onCall();
        return left;
    }

    Value left, right;
    ZymObjectInterface* uncounted = nullptr;
    std::function<void()> onDelete, onCall;
    static inline int alive = 0;
    static inline int visits = 0;  // by a collection that looks for rings
};

class Ownership : public testing::Test {
  protected:
    // Runs after the variables of the test body are gone, so one full collection has to free each
    // node that is left. This checks for leaks in all tests of the fixture.
    ~Ownership() override {
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 0);
        EXPECT_EQ(CountLiveObjects(), 0);
    }
};

Value ListWith(Value value) {
    ZymDataList list;
    list.Append(std::move(value), 1);
    return Value::Adopt<DataType::DataList>(std::move(list));
}

// ---- Slots ----

TEST_F(Ownership, SlotsKeepToTheirType) {
    EVarData slot;
    slot.declaredType = DataType::Integer;
    // The slot converts what it is given to its declared type: the text "12" is stored as the
    // number 12.
    EXPECT_EQ(slot.SetData(nullptr, Value("12")), 0);
    EXPECT_EQ(slot.GetData().AsInteger(), 12);
    // A handle cannot become an integer. Besides the error, the slot loses its former 12 and reads
    // null.
    EXPECT_EQ(slot.SetData(nullptr, Value::Handle(1)), -2511);
    EXPECT_TRUE(slot.GetData().IsNull());
    slot.flags |= EVarData::Constant;
    // The value would fit the type, so the error comes from the Constant flag.
    EXPECT_EQ(slot.SetData(nullptr, Value(1)), -2523);
}

TEST_F(Ownership, AValueCanBeReplacedByAPartOfItself) {
    ZymDataRecord record;
    SetOrCreateVar(record, nullptr, "Town", Value("Ulm"));
    Value value = Value::Adopt<DataType::DataRecord>(std::move(record));
    value = value.As<DataType::DataRecord>().At(0)->GetData();
    EXPECT_EQ(value.AsText(), "Ulm");
    Value list = ListWith(Value("Ulm"));
    // PlaceAt counts from 1 and points into the list that this assignment lets go of. The new
    // value must be secured before the old one is released, or it would be read from freed memory.
    list = *list.Change<DataType::DataList>().PlaceAt(1);
    EXPECT_EQ(list.AsText(), "Ulm");
}

TEST_F(Ownership, ReferencesReadNullAfterTheirVariable) {
    Value reference;
    {
        EVarData variable(Value(1));
        // The inner block ends the variable's life while the reference lives on. The reference
        // must notice that, not keep the address of a slot that is gone.
        reference = ReferenceTo(&variable);
        EXPECT_EQ(ReferenceOf(reference).slot.Get(), &variable);
    }
    EXPECT_EQ(ReferenceOf(reference).slot.Get(), nullptr);
    EXPECT_FALSE(IsTrue(reference));
}

// Freeing and describing go down into a value, and must end before the stack does.
TEST_F(Ownership, ListsNestToAnyDepth) {
    Value value(1);
    for (int i = 0; i < 1000000; ++i) value = ListWith(std::move(value));
    // A million levels cannot be written out, so the description has to stop at some depth and put
    // "..." there.
    EXPECT_NE(TextOfValue(nullptr, value).find("..."), std::string::npos);
    Value copy = value;
    // The copy shares its contents with value until it is changed. The change must give the copy a
    // list of its own, so value still counts 1.
    copy.Change<DataType::DataList>().Append(Value(2), 1);
    EXPECT_EQ(value.As<DataType::DataList>().count, 1);
}

// ---- Objects ----

TEST_F(Ownership, ObjectsGoWithTheirLastReference) {
    Value variable;
    auto* first = new Node;
    variable = Value(first);
    auto* second = new Node;
    first->left = Value(second);
    CollectGarbage();
    EXPECT_EQ(Node::alive, 2);
    // Letting go of first frees its contents, which drops the last reference to second. A single
    // collection has to take both.
    variable = Value(0);
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, AChainOfAHundredThousandObjectsGoes) {
    // Each node holds the one before it, so dropping the variable sets off 100000 releases in a
    // row. The second round clears freedWithoutReferences, so the same chain must also go when
    // counts alone do not free it.
    for (bool countsReferences : {true, false}) {
        Value variable;
        for (int i = 0; i < 100000; ++i) {
            auto* node = new Node(countsReferences);
            node->left = std::move(variable);
            variable = Value(node);
        }
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 100000);
        variable = Value();
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 0);
    }
}

TEST_F(Ownership, RingsGoButNotWhatIsReferredToFromOutside) {
    Value variable;
    auto* a = new Node;
    auto* b = new Node;
    // The ring runs through a list: b holds the list, the list holds a, and a holds b. The
    // collector has to look into list values to see it.
    b->left = ListWith(Value(a));
    a->left = Value(b);
    variable = Value(b);
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2);
    EXPECT_EQ(variable.AsObject(), b);
    // The variable now holds a reference to the member Right of b instead of b itself. That must
    // keep b, and through its links the rest of the ring.
    variable = AddKey(ReferenceToValue(Value(b)), {Value::Name("Right"), false});
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2) << "a reference to a part keeps the whole";
    variable = Value();
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0) << "few objects are looked at in every collection";
}

TEST_F(Ownership, AnUncountedReferenceKeepsAnObject) {
    Value variable;
    auto* owner = new Node;
    variable = Value(owner);
    // No counted reference leads to this node. It lives because its owner marks it, and the second
    // collection checks that this holds more than once.
    owner->uncounted = new Node(false);
    CollectAllGarbage();
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2);
}

// What a script keeps costs a collection nothing; handing references around pays for few looks.
TEST_F(Ownership, ACollectionLooksAtWhatChanged) {
    constexpr int kept = 10000;
    ZymDataList list;
    for (int i = 0; i < kept; ++i) list.Append(Value(new Node), 1);
    CollectAllGarbage();
    Value variable;
    // Visits made while the list was built do not count towards the limit.
    Node::visits = 0;
    for (int i = 1; i <= kept; ++i) {
        // Moving the variable along changes references to two nodes at each step. Looking at all
        // 10000 nodes each time would take 100 million visits, while the limit allows 500000.
        variable = list.GetValueAt(i).Take();
        CollectGarbage();
    }
    EXPECT_LE(Node::visits, 50 * kept);

    // Rings go all the same.
    for (int i = 0; i < 10 * kept; ++i) {
        auto* ring = new Node;
        // A node that refers to itself does not lose its last reference, so just the search for
        // rings can free it.
        ring->left = Value(ring);
        if (i % 10 == 0) CollectGarbage();
    }
    // The 10000 nodes of the list are part of this number, so at most 40000 of the 100000 rings
    // may still be waiting.
    EXPECT_LE(Node::alive, 5 * kept);
}

TEST_F(Ownership, DeletedObjectsReadNullAtOnce) {
    auto* node = new Node;
    const Value variable(node), method = MakeMethodValue(node, "Run", Value(1));
    EXPECT_EQ(DeleteZymObject(nullptr, node), 0);
    // Deleting twice is allowed and also returns 0. The node's memory stays until the next
    // collection, but whoever refers to it reads null from now on.
    EXPECT_EQ(DeleteZymObject(nullptr, node), 0);
    EXPECT_EQ(Node::alive, 1);
    EXPECT_FALSE(variable.AsObject());
    EXPECT_TRUE(EVarData(variable).GetData().IsNull());
    EXPECT_FALSE(method.As<DataType::SubVar>().object.AsObject());
    // Frees the node although variable and method still refer to it: once an object is deleted,
    // references no longer hold it.
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, AnObjectOutlivesItsRunningMethod) {
    Value variable;
    auto* node = new Node;
    variable = Value(node);
    node->left = Value(42);
    // Takes away all that keeps the node while its method is running: its contents, its last
    // reference, and then a full collection.
    node->onCall = [&] {
        DeleteZymObject(nullptr, node);
        variable = Value();
        CollectAllGarbage();
    };
    // ObjectCall holds the node until the end of this statement. The collection inside the call
    // has passed it over, so one node is left for the next.
    EXPECT_EQ(ObjectCall(node)->RunMethod(nullptr, "", {})->AsInteger(), 42);
    EXPECT_EQ(Node::alive, 1);
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, DeletingMayDeleteCollectAndMakeObjects) {
    Value global;
    for (int i = 0; i < 20; ++i) {
        auto* node = new Node;
        auto* partner = new Node;
        node->left = Value(partner);
        partner->left = Value(node);
        // The handlers run in the middle of a collection and start others, which must not free a
        // node twice. The 20 rings make 40 nodes, all of which go, while the handlers make 20 new
        // ones.
        node->onDelete = [&global, partner] {
            DeleteZymObject(nullptr, partner);
            CollectAllGarbage();
            auto* fresh = new Node;
            global = Value(fresh);
            CollectGarbage();
        };
    }
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 20);  // the last one is referred to, the others wait for the next time
    CollectGarbage();
    EXPECT_EQ(Node::alive, 1);
}

}  // namespace
