#include "core/result_packets.h"

DPKTSTR* CopyPacketIfBound(THRSTR*, DPKTSTR* packet, int32_t* error) {
    if (!packet) return AcquireDataPacket(error);
    if (packet->binding) packet = DuplicateDataPacket(packet);
    if (error) *error = packet ? 0 : Status::InternalError;
    return packet;
}

DPKTSTR* ReuseOrAcquirePacket(THRSTR*, DPKTSTR* offered, int32_t* error, uint32_t mode) {
    if (mode == ResultMode::Fresh || !offered || !offered->IsReusable())
        return AcquireDataPacket(error);
    ClearDataPacket(offered);
    if (error) *error = 0;
    return offered;
}
