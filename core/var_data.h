// The value slot: variables, run cells, keys of pointers and elements of containers are all slots.
// A slot holds one cell and owns it; it converts what is assigned to its declared type and refuses
// assignment when it is constant.
#pragma once

#include "core/link.h"
#include "core/lists.h"
#include "core/packet.h"

class DataPacket;

class EVarData : public EDoubleListObject {
  public:
    // Bits of `flags`.
    static constexpr uint32_t Constant = 1;
    static constexpr uint32_t BeingDescribed = 2;
    static constexpr uint32_t ByReference = 4;  // what is assigned goes elsewhere

    EVarData() = default;
    EVarData(const EVarData& source);
    EVarData& operator=(const EVarData&) = delete;
    ~EVarData() override { ReleaseData(); }

    int32_t GetKind() override { return 10; }
    // A loose cell is taken over, another slot's cell is copied, null makes Integer 0.
    virtual int32_t SetData(THRSTR* run, DPKTSTR* packet);
    int32_t AssignPacket(THRSTR* run, DataPacket* holder);
    virtual char* Describe();

    DPKTSTR* GetData() {
        if (data) data->DropDeadObject();
        return data;
    }
    uint32_t GetDataType() { return GetData() ? data->typeCode : 0; }
    // The cell leaves the slot and is the caller's, loose.
    DPKTSTR* DetachData() {
        DPKTSTR* packet = data;
        if (!packet) return nullptr;
        data = nullptr;
        packet->binding = nullptr;
        packetPool.AddLoose(packet);
        return packet;
    }
    int32_t ReleaseData() {
        if (DPKTSTR* packet = data) {
            data = nullptr;
            GiveUp(packet);
        }
        return 0;
    }
    uint32_t SetDeclaredType(uint32_t code);
    // May a new value of that type be written into the cell, instead of a new cell taking its
    // place? `holders` counts the caller's own holds.
    bool CanChangeInPlace(uint32_t type, uint32_t holders = 0) const {
        return data && data->holders == holders && !(flags & (Constant | ByReference)) &&
               (!declaredType || declaredType == type);
    }
    void MarkData() {
        if (data) data->Mark();
    }

    bool IsBoundHere(const DPKTSTR* packet) const { return packet && packet->binding == this; }
    bool IsBoundElsewhere(const DPKTSTR* packet) const {
        return packet && packet->binding && packet->binding != this;
    }
    bool IsUnbound(const DPKTSTR* packet) const { return packet && !packet->binding; }
    bool CanRelease(const DPKTSTR* packet) const {
        return packet && (!packet->binding || packet->binding == this);
    }

    LinkRecord* HoldLink() { return links_.HoldLink(this); }
    // Whoever refers to this slot reads Null from now on.
    void EmptyLinks() { links_.EmptyLinks(); }
    // The other slot's value moves here. What refers to either slot stays with it.
    void MoveDataFrom(EVarData& other) {
        ReleaseData();
        PlaceData(std::exchange(other.data, nullptr));
    }
    // For moving cells between slots: the cell belongs to a slot already, and this one is empty.
    void PlaceData(DPKTSTR* packet) {
        data = packet;
        if (packet) packet->binding = this;
    }
    // This slot takes the place of another whose storage is made anew: value, type and links
    // follow.
    void TakeOver(EVarData& former);

    DPKTSTR* data = nullptr;
    uint32_t declaredType = 0;
    uint32_t flags = 0;
    // The script object that this slot is a part of. Whoever refers to the slot keeps that object.
    ZymObjectInterface* container = nullptr;

  protected:
    // The slot owns the loose cell from now on, and gives up the one that it had.
    void Bind(DPKTSTR* packet) {
        DPKTSTR* former = data;
        data = packet;
        DataPacketPool::Unlink(packet);
        packet->binding = this;
        packet->flags &= ~DPKTSTR::ReleasePending;
        if (former) GiveUp(former);
    }

  private:
    static void GiveUp(DPKTSTR* packet) {
        packet->binding = nullptr;
        if (!packet->holders) return packetPool.Recycle(packet);
        packetPool.AddLoose(packet);
        packet->flags |= DPKTSTR::ReleasePending;
    }

    LinkTarget<EVarData> links_;
};
