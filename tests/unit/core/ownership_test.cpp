// Who owns cells, slots and objects, and what those read who refer to something that is gone.
#include <gtest/gtest.h>

#include <deque>
#include <functional>

#include "core/collector.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/engine_services.h"
#include "core/reference.h"
#include "core/strings.h"

namespace {

// Makes a loose cell, one that no slot owns yet.
DPKTSTR* Integer(int32_t number) {
    return MakeResultInteger(nullptr, nullptr, number);
}

// An object with two slots, whose Delete can do what a script's handler would.
class Node : public ZymObjectInterface {
  public:
    explicit Node(bool countsReferences = true) : ZymObjectInterface("Node") {
        // With false the object is not freed for lack of references; it then lives or goes by
        // whether a full collection reaches it.
        freedWithoutReferences = countsReferences;
        // Tells each slot which object it is part of, so that a pointer to the slot can keep the
        // whole node.
        left.container = right.container = this;
        ++alive;
    }
    ~Node() override { --alive; }
    int32_t FreeContents() override {
        // The handler runs while both slots are still filled, so it can use what they refer to.
        // The node itself is destroyed later, in a separate step.
        if (onDelete) onDelete();
        left.ReleaseData();
        right.ReleaseData();
        return 0;
    }
    void MarkChildren() override {
        ++visits;
        left.MarkData();
        right.MarkData();
        // This plain pointer holds no reference, so marking it here is the one way a collection
        // learns of it.
        if (uncounted) uncounted->Mark();
    }
    int32_t RunMethod(THRSTR*, const char*, NamedArgList*, DataPacket*) override {
        onCall();
        // Reads a slot after the handler, which may have deleted this very node. The object and
        // its contents therefore have to last until the method returns.
        return left.data->value.integer;
    }
    // The slot need not belong to this node: tests also pass their own variables.
    void Refer(EVarData& slot, ZymObjectInterface* object) {
        slot.SetData(nullptr, MakeResultZymObject(nullptr, nullptr, object));
    }

    EVarData left, right;
    ZymObjectInterface* uncounted = nullptr;
    std::function<void()> onDelete, onCall;
    static inline int alive = 0;
    static inline int visits = 0;  // by a collection that looks for rings
};

class Ownership : public testing::Test {
  protected:
    Ownership() {
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
    }
    ~Ownership() override {
        // Rings and objects that do not go by references need the full collection. It comes before
        // the counts, which would otherwise report them as leaks.
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 0);
        EXPECT_EQ(CountLiveObjects(), 0);
        EXPECT_EQ(CountLivePackets(), 0);
        engineServices = {};
    }
};

// ---- Cells and slots ----

TEST_F(Ownership, SlotTakesOverALooseCellAndCopiesABoundOne) {
    EVarData a, b;
    DPKTSTR* loose = Integer(5);
    EXPECT_EQ(a.SetData(nullptr, loose), 0);
    EXPECT_EQ(a.data, loose);
    // A cell bound to a slot cannot be released from outside. The call answers 3 and the slot
    // keeps its value.
    EXPECT_EQ(ReleaseDataPacket(loose), 3);
    b.SetData(nullptr, a.data);
    EXPECT_NE(b.data, loose);
    a.data->SetInteger(6);
    // Clearing empties the value but leaves the cell with its slot, so the collection below does
    // not take it away.
    ClearDataPacket(b.data);
    EXPECT_EQ(b.data->binding, &b);
    EXPECT_EQ(a.data->value.integer, 6);
    CollectGarbage();
    EXPECT_TRUE(b.GetData()->IsNull());
    // A constant slot refuses even an empty value.
    a.flags |= EVarData::Constant;
    EXPECT_EQ(a.SetData(nullptr, nullptr), -2523);
}

TEST_F(Ownership, TypedSlotConvertsAndIsEmptyWhenThatFails) {
    EVarData slot;
    slot.SetDeclaredType(DataType::Integer);
    EXPECT_EQ(slot.SetData(nullptr, MakeResultString(nullptr, nullptr, "12")), 0);
    EXPECT_EQ(slot.data->value.integer, 12);
    EXPECT_EQ(slot.SetData(nullptr, MakeResultHandle(nullptr, nullptr, 1)), -2511);
    // The failed conversion leaves the slot empty; the earlier 12 is not kept.
    EXPECT_EQ(slot.data, nullptr);
    slot.SetDeclaredType(DataType::String);
    slot.SetData(nullptr, nullptr);
    // In a slot declared as text, a missing value is converted and becomes "0".
    EXPECT_STREQ(slot.data->value.text, "0");
}

TEST_F(Ownership, AValueCanBeReplacedByAPartOfItself) {
    EVarData slot;
    auto* record = new ZymDataRecord(0);
    SetOrCreateStringVar(record, nullptr, "Town", "Ulm", EVar::OwnName);
    slot.SetData(nullptr, MakeResultAdoptDataRecord(nullptr, nullptr, record));
    // The new value is a cell inside the record that this assignment frees, so it has to be copied
    // out first.
    slot.SetData(nullptr, FindVarValueByName(record, "town"));
    EXPECT_STREQ(slot.data->value.text, "Ulm");
    // The source points into the cell's own text, one character on. It must be read before the old
    // buffer is freed.
    slot.data->SetString(slot.data->value.text + 1);
    EXPECT_STREQ(slot.data->value.text, "lm");
}

TEST_F(Ownership, LooseCellsGoAtACollectionUnlessHeld) {
    PacketGuard first(Integer(1)), second(first.Get());
    // Nobody holds this cell, so the collection takes it and leaves just the guarded one.
    Integer(2);
    CollectGarbage();
    EXPECT_EQ(CountLivePackets(), 1);
    // A held cell is refused with 2, a different answer from the 3 for a bound one. After the
    // first guard lets go, the second still keeps it.
    EXPECT_EQ(ReleaseDataPacket(first.Get()), 2);
    first.Reset();
    EXPECT_EQ(second->value.integer, 1);
    // A cell passed as the place for a result is not reused while somebody else holds it, so the 1
    // stays and a new cell comes back.
    EXPECT_NE(MakeResultInteger(nullptr, PacketGuard(second.Get()).Get(), 3), second.Get());
    second.Reset();
    CollectGarbage();
    EXPECT_EQ(CountLivePackets(), 0);
}

TEST_F(Ownership, PoolKeepsSixtyCells) {
    // The pool may hold cells from earlier tests. Emptying it makes the count below depend on this
    // test alone.
    packetPool.Drain();
    std::deque<DPKTSTR*> cells;
    for (int i = 0; i < 61; ++i) cells.push_back(Integer(i));
    for (DPKTSTR* cell : cells) ReleaseDataPacket(cell);
    // Of 61 released cells the pool keeps 60 and the last one is really freed.
    EXPECT_EQ(CountFreePackets(), 60);
    // These cells held numbers before, so a cell handed out again must read null.
    EXPECT_TRUE(AcquireDataPacket()->IsNull());
}

// ---- References to slots ----

TEST_F(Ownership, ReferencesFollowAnElementAndReadNullOnceItIsGone) {
    ZymDataList list(2, 2);
    DataPacket holder;
    for (int i = 1; i <= 2; ++i) {
        holder.packet = Integer(i);
        list.Append(nullptr, &holder);
    }
    EVarData pointer;
    DataPacket reference;
    // Gives a reference to the second element, not its value. The variable then keeps that
    // reference.
    list.CopyValueAt(nullptr, 2, &reference);
    pointer.SetData(nullptr, reference.packet);
    const auto read = [&] {
        DPKTSTR* value = DereferencePointer(nullptr, pointer.data, false, nullptr);
        return value->IsNull() ? -1 : value->value.integer;
    };
    // Growing may move the elements in memory; the reference must still find the second one.
    list.SetCapacity(nullptr, 50);
    EXPECT_EQ(read(), 2);
    EXPECT_EQ(AssignThroughPointer(nullptr, pointer.data, Integer(7), false), 0);
    EXPECT_EQ(list.GetValueAt(nullptr, 2)->value.integer, 7);
    list.PopLast(nullptr, &holder);
    EXPECT_EQ(read(), -1);
    EXPECT_EQ(AssignThroughPointer(nullptr, pointer.data, Integer(8), false), -2804);
    holder.packet = Integer(9);
    list.Append(nullptr, &holder);
    // A new element now stands at position 2, but the reference meant the old one and must not
    // pick up its successor.
    EXPECT_EQ(read(), -1);
}

TEST_F(Ownership, EveryKindOfReferenceReadsNullAfterItsVariable) {
    EVarData keeper[4];
    {
        EVar variable;
        variable.SetData(nullptr, Integer(1));
        // Four ways to refer to one variable: a reference, a pointer, a reference to its cell, and
        // a copy of the last. All of them outlive the variable, which ends with this scope.
        keeper[0].SetData(nullptr, MakeResultVarDataReference(nullptr, nullptr, &variable));
        keeper[1].SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &variable));
        keeper[2].SetData(nullptr,
                          MakeResultDataPacketReferenceTo(nullptr, nullptr, variable.data));
        keeper[3].SetData(nullptr, keeper[2].data);
        EXPECT_EQ(DereferencePointer(nullptr, keeper[3].data, false, nullptr), variable.data);
    }
    for (int i : {0, 2, 3})
        EXPECT_TRUE(DereferencePointer(nullptr, keeper[i].data, false, nullptr)->IsNull());
    // The plain pointer is checked on its own: it has no slot any more and counts as false.
    EXPECT_EQ(keeper[1].data->Slot(), nullptr);
    EXPECT_FALSE(keeper[1].data->GetBoolean());
    EXPECT_EQ(AssignThroughPointer(nullptr, keeper[2].data, Integer(1), false), -2804);
}

TEST_F(Ownership, AReferenceHoldsATemporaryValue) {
    EVarData keeper;
    DPKTSTR* temporary = Integer(4);
    keeper.SetData(nullptr, MakeResultDataPacketReferenceTo(nullptr, nullptr, temporary));
    // The variable's reference holds the cell, so neither this release nor the collection ends it.
    ReleaseDataPacket(temporary);
    CollectGarbage();
    EXPECT_EQ(DereferencePointer(nullptr, keeper.data, false, nullptr)->value.integer, 4);

    DPKTSTR* loose = MakeResultDataPacketReferenceTo(nullptr, nullptr, Integer(5));
    // Here the reference is itself loose, yet it already holds its target against a release.
    ReleaseDataPacket(loose->value.packetPointer->GetTarget());
    EXPECT_EQ(DereferencePointer(nullptr, loose, false, nullptr)->value.integer, 5);
}

TEST_F(Ownership, ByReferenceParametersReachTheFirstCallersVariable) {
    EVar variable;
    variable.SetData(nullptr, Integer(0));
    std::deque<EVarList> calls(50);
    EVarData* target = &variable;
    // Each call passes on what it got from the one before, making a chain of 50 references that
    // starts at the variable. Setting the last parameter has to write through to the variable.
    for (EVarList& call : calls)
        target = SetOrCreateByRefVar(&call, nullptr, "p",
                                     MakeResultVarDataReference(nullptr, nullptr, target));
    EXPECT_EQ(target->SetData(nullptr, Integer(3)), 0);
    EXPECT_EQ(DereferencePointer(nullptr, target->data, false, nullptr)->value.integer, 3);

    EVar other;
    // "P" is the same parameter as "p", so the count stays 1. Binding it again replaces the
    // reference instead of writing to the old variable, which keeps its 3.
    EVar* again = SetOrCreateByRefVar(&calls[49], nullptr, "P",
                                      MakeResultVarDataReference(nullptr, nullptr, &other));
    again->SetData(nullptr, Integer(4));
    EXPECT_EQ(variable.data->value.integer, 3);
    EXPECT_EQ(other.data->value.integer, 4);
    EXPECT_EQ(calls[49].count, 1);
}

TEST_F(Ownership, AValueThatReachesItselfHasAFiniteText) {
    EVarData slot;
    slot.SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &slot));
    EXPECT_STREQ(HeapText(slot.Describe()).get(), "VarData=Pointer->{...}");
}

// Copying and describing go down into a value, and must end before the stack does.
TEST_F(Ownership, ListsNestToAnyDepth) {
    EVarData variable;
    variable.SetData(nullptr, Integer(1));
    for (int i = 0; i < 20000; ++i) {
        auto* list = new ZymDataList(1, 1);
        // The cell is moved, not copied. Copying the whole nest in each round would soon hit the
        // depth limit that is tested below.
        DataPacket inner(variable.DetachData());
        list->Append(nullptr, &inner);
        variable.SetData(nullptr, MakeResultAdoptDataList(nullptr, nullptr, list));
    }
    // Too deep a value is not copied at all, and the text puts "..." for the part it does not
    // enter. Freeing the 20000 levels at the end has to work without a limit.
    EXPECT_EQ(DuplicateDataPacket(variable.data), nullptr);
    const HeapText text(variable.data->GetTextCopy(nullptr));
    EXPECT_NE(View(text.get()).find("..."), std::string_view::npos);
}

// ---- Objects ----

TEST_F(Ownership, ObjectsGoWithTheirLastReference) {
    EVarData variable;
    auto* first = new Node;
    first->Refer(variable, first);
    auto* second = new Node;
    // The second node hangs on the first alone, so it must stay now and go together with the first
    // later.
    first->Refer(first->left, second);
    CollectGarbage();
    EXPECT_EQ(Node::alive, 2);
    variable.SetData(nullptr, Integer(0));
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, AChainOfAHundredThousandObjectsGoes) {
    for (bool countsReferences : {true, false}) {
        EVarData variable;
        for (int i = 0; i < 100000; ++i) {
            auto* node = new Node(countsReferences);
            // The new node takes the old reference over, so the variable refers to the newest node
            // and the chain grows behind it. Releasing it one call deeper per node would exhaust
            // the stack.
            if (variable.data) node->left.SetData(nullptr, variable.DetachData());
            node->Refer(variable, node);
        }
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 100000);
        variable.ReleaseData();
        CollectAllGarbage();
        EXPECT_EQ(Node::alive, 0);
    }
}

TEST_F(Ownership, RingsGoButNotWhatIsReferredToFromOutside) {
    EVarData variable;
    auto* a = new Node;
    auto* b = new Node;
    auto* list = new ZymDataList(1, 1);
    DataPacket toA(MakeResultZymObject(nullptr, nullptr, a));
    list->Append(nullptr, &toA);
    // This closes the ring by way of a list: a refers to b, b holds the list, and the list refers
    // to a.
    b->left.SetData(nullptr, MakeResultAdoptDataList(nullptr, nullptr, list));
    a->Refer(a->left, b);
    a->Refer(variable, b);
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2);
    EXPECT_EQ(variable.GetData()->Object(), b);
    // The variable now points to a slot of b, not to b. The container of that slot leads the
    // collection to the node.
    variable.SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &b->right));
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2) << "a pointer to a part keeps the whole";
    variable.ReleaseData();
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0) << "few objects are looked at in every collection";
}

// A pointer inside a ring aimed at a loose value that a variable took over: the variable counts.
TEST_F(Ownership, ARingDoesNotTakeAVariablesObjectAlong) {
    EVarData variable;
    auto* ring = new Node;
    auto* wanted = new Node;
    DPKTSTR* loose = MakeResultZymObject(nullptr, nullptr, wanted);
    ring->Refer(ring->left, ring);
    // The ring refers to the cell while it is still loose. The variable takes over this same cell
    // next, so from then on the object belongs to something outside the ring.
    ring->right.SetData(nullptr, MakeResultDataPacketReferenceTo(nullptr, nullptr, loose));
    variable.SetData(nullptr, loose);
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 1);
    EXPECT_EQ(variable.GetData()->Object(), wanted);
}

TEST_F(Ownership, AnUncountedReferenceKeepsAnObject) {
    EVarData variable;
    auto* owner = new Node;
    owner->Refer(variable, owner);
    owner->uncounted = new Node(false);
    CollectAllGarbage();
    // The second collection shows that the object is not merely spared once for being new.
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 2);
}

// What a script keeps costs a collection nothing; handing references around pays for few looks.
TEST_F(Ownership, ACollectionLooksAtWhatChanged) {
    constexpr int kept = 10000;
    ZymDataList list(kept, 1);
    for (int i = 0; i < kept; ++i) {
        DataPacket holder(MakeResultZymObject(nullptr, nullptr, new Node));
        list.Append(nullptr, &holder);
    }
    // Looks at the 10000 kept nodes once, so that the count below starts with them settled.
    CollectAllGarbage();
    EVarData variable;
    Node::visits = 0;
    for (int i = 1; i <= kept; ++i) {
        variable.SetData(nullptr, list.GetValueAt(nullptr, i));
        CollectGarbage();
    }
    // That is 50 looks per collection on average, or 500000. Looking at all the nodes every time
    // would take 100 million.
    EXPECT_LE(Node::visits, 50 * kept);

    // Rings go all the same.
    for (int i = 0; i < 10 * kept; ++i) {
        auto* ring = new Node;
        ring->Refer(ring->left, ring);
        if (i % 10 == 0) CollectGarbage();
    }
    // The 10000 kept nodes count as well, so up to 40000 of the 100000 rings may still be waiting.
    EXPECT_LE(Node::alive, 5 * kept);
}

TEST_F(Ownership, DeletedObjectsReadNullAtOnce) {
    EVarData variable, pointer, method, copy;
    auto* node = new Node;
    node->Refer(variable, node);
    CollectGarbage();
    pointer.SetData(nullptr, MakeResultZymObjectPointerTo(nullptr, nullptr, node));
    // The cell also owns the method's data, a loose number that has to survive the next
    // collection.
    method.SetData(nullptr, MakeResultSubVar(nullptr, nullptr, node, "Run", Integer(1)));
    CollectGarbage();
    EXPECT_EQ(method.data->value.sub.methodData->value.integer, 1);
    EXPECT_EQ(DeleteZymObject(nullptr, node), 0);
    // Deleting twice is allowed and does nothing more. The node's memory stays while values still
    // refer to it.
    EXPECT_EQ(DeleteZymObject(nullptr, node), 0);
    EXPECT_EQ(Node::alive, 1);
    copy.SetData(nullptr, variable.data);
    EXPECT_TRUE(copy.GetData()->IsNull());
    EXPECT_TRUE(variable.GetData()->IsNull());
    EXPECT_TRUE(pointer.GetData()->IsNull());
    // The method value itself is not null; it has just lost its object.
    EXPECT_EQ(method.GetData()->Object(), nullptr);
    CollectGarbage();
    // The variables above still exist, but references to a deleted object no longer keep it.
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, AnObjectOutlivesItsRunningMethod) {
    EVarData variable;
    auto* node = new Node;
    node->Refer(variable, node);
    node->left.SetData(nullptr, Integer(42));
    // While the method runs, its object is deleted, loses its last reference and sees a full
    // collection.
    node->onCall = [&] {
        DeleteZymObject(nullptr, node);
        variable.ReleaseData();
        CollectAllGarbage();
    };
    // The object returned by ObjectCall lives to the end of the expression and holds the node
    // meanwhile. The 42 shows that the slots were not emptied early either.
    EXPECT_EQ(ObjectCall(node)->RunMethod(nullptr, "", nullptr, nullptr), 42);
    EXPECT_EQ(Node::alive, 1);
    CollectGarbage();
    EXPECT_EQ(Node::alive, 0);
}

TEST_F(Ownership, DeletingMayDeleteCollectAndMakeObjects) {
    EVarData global;
    for (int i = 0; i < 20; ++i) {
        auto* node = new Node;
        auto* partner = new Node;
        node->Refer(node->left, partner);
        node->Refer(partner->left, node);
        // The partner is a bare pointer into the same ring, so its memory must still be there when
        // this handler runs, even if the collection is already taking both.
        node->onDelete = [&global, partner] {
            DeleteZymObject(nullptr, partner);
            // A collection started from within a deletion must leave alone what the outer one is
            // working on.
            CollectAllGarbage();
            auto* fresh = new Node;
            // Each new node pushes the previous one out of the global variable, so 19 of the 20
            // end up without a reference.
            fresh->Refer(global, fresh);
            CollectGarbage();
        };
    }
    CollectAllGarbage();
    EXPECT_EQ(Node::alive, 20);  // the last one is referred to, the others wait for the next time
    CollectGarbage();
    EXPECT_EQ(Node::alive, 1);
}

}  // namespace
