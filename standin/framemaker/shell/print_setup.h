// The session's print setup: a DEVMODE in its 8-bit form and a DEVNAMES, kept as bytes and handed
// out in movable blocks.
#pragma once

#include <cstdint>
#include <string>

namespace framemaker {

struct PrintSetup {
    PrintSetup();

    std::string deviceMode;
    std::string deviceNames;
};

int32_t GetPrintSetup(void** deviceMode, void** deviceNames);
int32_t SetPrintSetup(void* deviceMode, void* deviceNames);

}  // namespace framemaker
