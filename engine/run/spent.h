// A value that an operator uses up.
#pragma once

#include "core/data_packet.h"
#include "core/packet.h"

// A value that has left the stack: held while its operator works, released afterwards. `Get` may be
// offered to a result builder; a result that stands in the same cell is kept by its new holder.
class Spent {
  public:
    explicit Spent(DPKTSTR* packet = nullptr) : packet_(packet) {}  // takes over the stack's hold
    Spent(const Spent&) = delete;
    Spent& operator=(const Spent&) = delete;
    ~Spent() { Drop(); }

    DPKTSTR* Get() const { return packet_; }
    DPKTSTR* operator->() const { return packet_; }
    uint32_t Type() const { return packet_ ? packet_->typeCode : DataType::Null; }
    void Reset(DPKTSTR* packet) {
        if (packet == packet_) return;
        PacketGuard::Hold(packet);
        Drop();
        packet_ = packet;
    }

  private:
    // Whoever else holds the cell, as the stack does with a result, keeps it.
    void Drop() {
        if (!packet_) return;
        const bool release = packet_->holders == 1 && !(packet_->flags & DPKTSTR::ReleasePending);
        PacketGuard::LetGo(packet_);
        if (release) ReleaseDataPacket(packet_);
    }

    DPKTSTR* packet_;
};
