#include "standin/framemaker/ids.h"

#include "host/symbols/symbols.h"

namespace framemaker {

std::string IdText(HostId id) {
    if (!id) return "0";
    return ObjectTypeNameByCode(static_cast<int32_t>(HostTypeOf(id))) +
           (' ' + std::to_string(id & 0xFFFFFF));
}

}  // namespace framemaker
