// Functions by their codes: those of the host and the commands of its clients.
#pragma once

#include <cstdint>

namespace framemaker {

// A client's command reaches its client. Of the host's own functions only what a person at the
// display needs does anything.
void RunFunction(int32_t code);
bool HasFunction(int32_t code);  // whether it does anything

}  // namespace framemaker
