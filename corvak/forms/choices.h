// Settings that scripts name and Windows numbers.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "corvak/iface/members.h"

namespace corvak {

struct Choice {
    const char* name;
    int32_t value;
};

inline std::string NameOfChoice(std::span<const Choice> choices, int32_t value,
                                const char* otherwise) {
    for (const Choice& choice : choices)
        if (choice.value == value) return choice.name;
    return otherwise;
}

// False for an unknown name, which changes nothing.
inline bool TakeChoice(std::span<const Choice> choices, std::string_view name, int32_t& value) {
    for (const Choice& choice : choices)
        if (IsOneOf(choice.name, name)) {
            value = choice.value;
            return true;
        }
    return false;
}

}  // namespace corvak
