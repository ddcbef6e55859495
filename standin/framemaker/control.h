// How tests steer the host. Scripts reach the same commands as a client named "StandIn"; they stand
// with their words in control.cpp.
#pragma once

#include <cstdint>
#include <string>

namespace framemaker {

// 0, or -43 for a command that isn't understood.
int32_t Control(const std::string& message);

void ChooseCommand(int32_t number);
int32_t CallOwnClient(const char* message);  // the answer is the client's reply

}  // namespace framemaker
