/*
 * Fills, copies, moves and describes value slots. SetData does the central work: it converts a
 * cell to the declared type, copies it if a slot owns it already, and binds it here; copy
 * construction and AssignPacket go through it. Describe runs under a guard that marks the slot and
 * counts the nesting.
 */
#include "core/var_data.h"

#include "core/conversions.h"
#include "core/data_packet.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"

EVarData::EVarData(const EVarData& source)
    : EDoubleListObject(), declaredType(source.declaredType) {
    // During construction this reaches EVarData::SetData, even for a derived class. `flags` is
    // still 0, so a constant source can be copied; Constant is set afterwards.
    SetData(nullptr, source.data);
    flags = source.flags & Constant;
}

// The new value is made before the old one goes: it may be a part of it.
int32_t EVarData::SetData(THRSTR* run, DPKTSTR* packet) {
    if (flags & Constant) return Status::ReadOnly;
    if (packet && packet == data) return 0;
    int32_t error = 0;
    if (!packet) packet = MakeResultInteger(run, nullptr, 0, &error);
    if (packet && declaredType)
        packet = ConvertPacketToType(run, declaredType, packet, &error, ResultMode::Reuse);
    if (packet && packet->binding) {
        packet = DuplicateDataPacket(packet);
        if (!packet) error = Status::MemoryFailure;
    }
    // When conversion or copying gives no cell, the slot ends up empty and does not keep its old
    // value.
    if (packet)
        Bind(packet);
    else
        ReleaseData();
    return error;
}

int32_t EVarData::AssignPacket(THRSTR* run, DataPacket* holder) {
    return SetData(run, holder->packet);
}

uint32_t EVarData::SetDeclaredType(uint32_t code) {
    return std::exchange(declaredType, code);
}

void EVarData::TakeOver(EVarData& former) {
    MoveDataFrom(former);
    declaredType = former.declaredType;
    flags = former.flags;
    former.links_.MoveLinksTo(links_, this);
}

// A value can reach itself through references, and a chain of references can be longer than the
// stack.
class Description {
  public:
    explicit Description(EVarData& slot) : slot_(slot) {
        slot_.flags |= EVarData::BeingDescribed;
        ++nested_;
    }
    ~Description() {
        slot_.flags &= ~EVarData::BeingDescribed;
        --nested_;
    }
    // Ends at a slot already being described, or at 100 nested descriptions.
    static bool MustEnd(const EVarData& slot) {
        return slot.flags & EVarData::BeingDescribed || nested_ == 100;
    }

  private:
    static inline int nested_ = 0;
    EVarData& slot_;
};

char* EVarData::Describe() {
    if (Description::MustEnd(*this)) return StrDup("...");
    if (!GetData()) return StrDup("VarData={NULL}");
    const Description running(*this);
    const HeapText text(data->GetTextCopy(nullptr));
    return StrDup(text ? std::string("VarData=") + text.get() : std::string());
}
