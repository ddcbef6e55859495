// FrameMaker's functions for structured import and export. They stand in a table, which FrameMaker
// hands over by its address in a message. Until the table has come, a function does nothing and
// answers 0, null or an empty record.
#pragma once

#include <algorithm>
#include <cstddef>

#include "hostkit/calls.h"
#include "hostkit/files.h"
#include "hostkit/structured_records.h"

using StructFunction = void (*)();
inline constexpr size_t HighestStructSlot = std::max({
#define STRUCT_CALL(slot, ...) size_t{slot},
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
});
inline const StructFunction* structFunctions = nullptr;

inline void SetStructFuncs(const void* table) {
    structFunctions = static_cast<const StructFunction*>(table);
}

template <size_t slot, class Signature>
struct StructForwarder;

template <size_t slot, class Result, class... Arguments>
struct StructForwarder<slot, Result(Arguments...)> {
    Result operator()(Arguments... arguments) const {
        if (!structFunctions || !structFunctions[slot]) return Result();
        return reinterpret_cast<Result (*)(Arguments...)>(structFunctions[slot])(arguments...);
    }
};

// StructApi<name> for every row: StructApiGetErrorCode(), StructApiGetReadEvent(object), ...
#define STRUCT_CALL(slot, result, name, ...) \
    inline constexpr StructForwarder<slot, result(__VA_ARGS__)> StructApi##name{};
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
