// What the New statement makes. Its first word says which kind of thing, and each word has a row:
// those of FrameMaker's documents, objects and menus stand in statements/new, those of the
// language's own values in statements/values. Any other word may be a type of script object.
#pragma once

#include <cstdint>
#include <span>

#include "engine/run/executor.h"

struct NewRow {
    const char* word;  // whatever its case
    // Gets the statement with its word, which is the first option. Null: nothing is made.
    int32_t (*make)(THRSTR* run, ZymCommand* command, int32_t kind);
    int32_t kind = 0;  // for makers of several kinds
};

extern const std::span<const NewRow> NewHostObjectRows;
extern const std::span<const NewRow> NewValueRows;
int32_t NewScriptObject(THRSTR* run, const char* typeName, ZymCommand* command);
