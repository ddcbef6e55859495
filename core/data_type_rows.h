// What the engine knows about each data type: one row of functions a type.
//
// Copying begins with the bare words of the value: `own` then gives the copy blocks and references
// of its own. A type without a function has nothing to do there.
#pragma once

#include "core/packet.h"

struct DataTypeRow {
    uint32_t code;
    int32_t (*own)(DPKTSTR::Value& value) = nullptr;  // 0 or -2801, with what could be copied
    void (*free)(DPKTSTR::Value& value) = nullptr;
    bool (*truth)(const DPKTSTR::Value& value) = nullptr;        // null: never true
    int32_t (*size)(const DPKTSTR::Value& value) = nullptr;      // null: 1, a single value
    int32_t (*children)(const DPKTSTR::Value& value) = nullptr;  // null: not a list of parts
    const char* const* parts = nullptr;                          // their names, ended by null
    // For a collection: tells every reference to a script object that the value holds.
    void (*mark)(const DPKTSTR::Value& value) = nullptr;
};

// An unknown code gets the row of Null, which holds nothing.
const DataTypeRow& RowOfDataType(uint32_t code);
