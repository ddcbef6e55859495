#include "standin/framemaker/ids.h"

namespace framemaker {

std::string IdText(HostId id) {
    if (!id) return "0";
    return std::to_string(HostTypeOf(id)) + ":" + std::to_string(id & 0xFFFFFF);
}

}  // namespace framemaker
