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
    EVarData() = default;
    EVarData(const EVarData& source);
    EVarData& operator=(const EVarData&) = delete;
    ~EVarData() override;

    int32_t GetKind() override { return 10; }
    virtual DPKTSTR* DetachData();
    virtual int32_t ReleaseData();
    virtual int32_t SetData(THRSTR* run, DPKTSTR* packet);
    int32_t AssignPacket(THRSTR* run, DataPacket* holder);
    virtual char* Describe();

    DPKTSTR* GetData();
    uint32_t GetDataType();
    uint32_t SetDeclaredType(uint32_t code);
    void MarkData();

    bool IsBoundHere(const DPKTSTR* packet) const { return packet && packet->binding == this; }
    bool IsBoundElsewhere(const DPKTSTR* packet) const {
        return packet && packet->binding && packet->binding != this;
    }
    bool IsUnbound(const DPKTSTR* packet) const { return packet && !packet->binding; }
    bool CanRelease(const DPKTSTR* packet) const {
        return packet && (!packet->binding || packet->binding == this);
    }

    LinkRecord* HoldLink() { return links_.HoldLink(this); }
    // This slot takes the place of another whose storage is made anew: value, type and links
    // follow.
    void TakeOver(EVarData& former);

    DPKTSTR* data = nullptr;
    uint32_t declaredType = 0;
    uint32_t flags = 0;  // bit 0: constant
    // A root keeps what it holds alive by itself. Elements of objects, records, lists and pointers
    // are none: they live through their owner.
    bool isRoot = true;

  protected:
    void Bind(DPKTSTR* packet);

  private:
    LinkTarget<EVarData> links_;
};
