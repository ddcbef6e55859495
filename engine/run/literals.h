// Numbers, lengths, characters and texts as expressions write them.
#pragma once

#include <new>

#include "core/result_packets.h"
#include "core/var_data.h"
#include "engine/language/token_scanner.h"

// Fills the slot. False when the token is a name.
bool ReadLiteral(EVarData& slot, const ScriptToken& token);

// Half an expression is worse than none: without memory its preparation ends.
template <class Builder, class Value>
void SetOrThrow(EVarData& slot, const Builder& make, Value value) {
    int32_t error = 0;
    DPKTSTR* packet = make(nullptr, nullptr, value, &error, ResultMode::Fresh);
    if (error) throw std::bad_alloc();
    slot.SetData(nullptr, packet);
}
