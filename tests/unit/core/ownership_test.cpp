// Who owns cells, slots and objects, and what those read who point at something that is gone.
#include <gtest/gtest.h>

#include "core/collector.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/engine_services.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/typed_values.h"
#include "engine/members/members.h"
#include "engine/run/arguments.h"
#include "engine/run/identifiers.h"

namespace {

DPKTSTR* Integer(int32_t number) {
    return MakeResultInteger(nullptr, nullptr, number);
}

TEST(Cells, AreTakenOverByASlotAndCopiedFromOne) {
    EVarData a, b;
    DPKTSTR* loose = Integer(5);
    EXPECT_EQ(a.SetData(nullptr, loose), 0);
    EXPECT_EQ(a.data, loose);
    EXPECT_EQ(ReleaseDataPacket(loose), 3);
    b.SetData(nullptr, a.data);
    EXPECT_NE(b.data, loose);
    a.data->SetInteger(6);
    EXPECT_EQ(b.data->value.integer, 5);
}

TEST(Cells, LooseOnesGoAtACollectionUnlessHeld) {
    const int32_t before = CountLivePackets();
    PacketGuard held(Integer(1));
    Integer(2);
    EXPECT_EQ(CountLivePackets(), before + 2);
    CollectGarbage();
    EXPECT_EQ(CountLivePackets(), before + 1);
    EXPECT_EQ(held->value.integer, 1);
    ReleaseDataPacket(held.Get());
    EXPECT_EQ(held->value.integer, 1);
    held.Reset();
    EXPECT_EQ(CountLivePackets(), before);
}

}  // namespace
