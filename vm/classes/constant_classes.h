// The classes whose members are the host's constants. The machine is given their values.
#pragma once

#include "host/symbols/symbols.h"
#include "vm/binding/native_call.h"

namespace KyxFm {

template <int32_t (*find)(const char* name, uint32_t* found)>
MemberRow FindConstant(const std::string& name) {
    uint32_t found = 0;
    const int32_t value = find(name.c_str(), &found);
    return found ? MemberRow{"", nullptr, value} : MemberRow{};
}

// All of them together, with the kind in front of the name: FVTRUE, FCFileOpen, FTIString.
MemberRow FindPrefixedConstant(const std::string& name);

}  // namespace KyxFm
