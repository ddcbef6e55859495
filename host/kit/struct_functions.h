// FrameMaker's functions for structured import and export. They stand in a table, which FrameMaker
// hands over by its address in a message; one row here is the function of one slot. Until the table
// has come, a function does nothing and answers 0.
#pragma once

#include <cstdint>

using StructFunction = void (*)();
inline const StructFunction* structFunctions = nullptr;

inline void SetStructFuncs(const void* table) {
    structFunctions = static_cast<const StructFunction*>(table);
}

template <size_t slot, class Signature>
struct StructForwarder;

template <size_t slot, class Result, class... Arguments>
struct StructForwarder<slot, Result(Arguments...)> {
    Result operator()(Arguments... arguments) const {
        if (!structFunctions) return Result();
        return reinterpret_cast<Result (*)(Arguments...)>(structFunctions[slot])(arguments...);
    }
};

// The event that a conversion object is at, or null. A record begins with the event's type.
inline constexpr StructForwarder<25, const int32_t*(uint64_t)> StructApiGetReadEvent;
inline constexpr StructForwarder<133, const int32_t*(uint64_t)> StructApiGetWriteEvent;
inline constexpr StructForwarder<36, int32_t(uint64_t)> StructApiGetReadCVObjType;
inline constexpr StructForwarder<142, int32_t(uint64_t)> StructApiGetWriteCVObjType;

// What the host does with an event that no script handles: its record, its conversion object.
inline constexpr StructForwarder<24, int32_t(uint64_t, uint64_t)> StructApiDefaultReadEvent;
inline constexpr StructForwarder<109, int32_t(uint64_t, uint64_t)> StructApiDefaultWriteEvent;
