// Following references, assigning through them, and their text.
#include "core/reference.h"

#include <gtest/gtest.h>

#include <deque>

#include "core/collector.h"
#include "core/data_space.h"
#include "core/strings.h"

namespace {

DPKTSTR* Integer(int32_t number) {
    return MakeResultInteger(nullptr, nullptr, number);
}
DPKTSTR* Name(const char* text) {
    return MakeResultVarName(nullptr, nullptr, text);
}

class Pointers : public testing::Test {
  protected:
    Pointers() {
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
        // Members and elements answer their key, so that a test sees which was applied last.
        engineServices.getValueElement = [](THRSTR*, DPKTSTR*, DPKTSTR* index, int32_t*) {
            return DuplicateDataPacket(index);
        };
        engineServices.getValueProperty = [](THRSTR*, DPKTSTR*, DPKTSTR* name, int32_t*) {
            return MakeResultString(nullptr, nullptr, name->value.text);
        };
        engineServices.isPointerKeyword = [](const DPKTSTR* name) {
            return StrEqualNoCase(name->value.text, "P") != 0;
        };
    }
    ~Pointers() override {
        CollectAllGarbage();
        EXPECT_EQ(CountLivePackets(), 0);
        engineServices = {};
    }
};

TEST_F(Pointers, AChainEndsAfterTwentySteps) {
    for (int references : {19, 20}) {
        std::deque<EVarData> chain(references + 1);
        chain[0].SetData(nullptr, Integer(1));
        for (int i = 1; i <= references; ++i)
            chain[i].SetData(nullptr, MakeResultVarDataReference(nullptr, nullptr, &chain[i - 1]));
        int32_t error = 0;
        DPKTSTR* value = DereferencePointer(nullptr, chain.back().data, false, &error);
        EXPECT_EQ(error, references == 19 ? 0 : -2804);
        EXPECT_EQ(value, chain[0].data);
    }
}

TEST_F(Pointers, AStoredReferenceKeepsItsKeysAndATemporaryOneGivesThemUp) {
    EVarData variable, stored;
    variable.SetData(nullptr, Integer(5));
    DPKTSTR* reference = MakeResultDataPacketReferenceTo(nullptr, nullptr, variable.data);
    reference->value.packetPointer->indexKey.SetData(nullptr, Integer(1));
    reference->value.packetPointer->propertyKey.SetData(nullptr, Name("Town"));
    stored.SetData(nullptr, reference);
    for (int i = 0; i < 2; ++i) {
        DPKTSTR* value = DereferencePointer(nullptr, stored.data, false, nullptr);
        EXPECT_STREQ(value->value.text, "Town");
        CollectGarbage();
    }
    DPKTSTR* temporary = stored.DetachData();
    EXPECT_STREQ(DereferencePointer(nullptr, temporary, false, nullptr)->value.text, "Town");
}

TEST_F(Pointers, TheirTextShowsTargetAndKeys) {
    EVar variable;
    variable.SetName("v");
    variable.SetData(nullptr, Integer(5));
    PacketGuard pointer(AcquireDataPacket());
    pointer->MakeDataPacketPointerTo(variable.data);
    EXPECT_STREQ(HeapText(pointer->GetTextCopy(nullptr)).get(), "Pointer->{Name(v)-VarData=5}");
    pointer->value.packetPointer->indexKey.SetData(nullptr, Integer(1));
    pointer->value.packetPointer->propertyKey.SetData(nullptr, Name("Name"));
    EXPECT_STREQ(HeapText(pointer->GetTextCopy(nullptr)).get(),
                 "Pointer->{Name(v)-VarData=5[1].Name}");
    pointer->MakeDataPacketPointerTo(Integer(1));
    EXPECT_STREQ(HeapText(pointer->GetTextCopy(nullptr)).get(), "Pointer->{DATA}");
    ReleaseDataPacket(pointer.Get());
}

TEST_F(Pointers, OnlyTheirTargetCanBeAssigned) {
    EVarData variable, pointer;
    variable.SetData(nullptr, Integer(5));
    pointer.SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &variable));
    const struct {
        DPKTSTR* name;
        DPKTSTR* index;
        int32_t status;
        int32_t value;
    } cases[] = {
        {Name("Other"), nullptr, -2527, 5},
        {Name("p"), Integer(1), -2528, 5},
        {Name("p"), nullptr, 0, 8},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(SetPointerValueProperty(nullptr, pointer.data, each.name, each.index, Integer(8)),
                  each.status);
        EXPECT_EQ(variable.data->value.integer, each.value);
    }
    EXPECT_EQ(AssignThroughPointer(nullptr, variable.data, Integer(1), false), -2511);
    EXPECT_EQ(AssignThroughPointer(nullptr, Integer(1), Integer(1), true), -2523);
    DPKTSTR* toLoose = MakeResultDataPacketReferenceTo(nullptr, nullptr, Integer(1));
    EXPECT_EQ(AssignThroughPointer(nullptr, toLoose, Integer(2), false), 0);
}

// Items of a menu carry the menu as their document, and keep it when a script goes on from them.
TEST_F(Pointers, ObjectsOfTheHostKnowTheirDocument) {
    constexpr uint32_t doc = 4u << 24 | 1, menu = 55u << 24 | 2, command = 56u << 24 | 3,
                       table = 36u << 24 | 4;
    static uint32_t read;
    static const char* property;
    engineServices.readHostProperty = [](THRSTR*, IdValue, const HostPropertyRow*,
                                         HostTypedValue* value) {
        value->type = DataType::Id;
        value->object = read;
        return 0;
    };
    engineServices.hostPropertyName = [](const HostPropertyRow*) { return property; };
    const struct {
        IdValue from;
        const char* property;
        uint32_t read;
        uint32_t document;
    } cases[] = {
        {{doc, table}, "NextTblInDoc", table, doc},
        {{0, doc}, "FirstTblInDoc", table, doc},
        {{doc, table}, "Doc", doc, doc},
        {{0, menu}, "FirstMenuItemInMenu", command, menu},
        {{menu, command}, "NextMenuItemInMenu", command, menu},
    };
    for (const auto& each : cases) {
        read = each.read;
        property = each.property;
        const auto* row = reinterpret_cast<const HostPropertyRow*>(1);
        DPKTSTR* value = GetHostObjectPropertyPacket(nullptr, each.from, row, nullptr);
        EXPECT_EQ(value->value.id, (IdValue{each.document, each.read})) << each.property;
    }
}

}  // namespace
