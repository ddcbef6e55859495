/*
 * Supplies an empty table of value rows and refuses every script object with a parameter error.
 */
#include "engine/language/errors.h"
#include "host/statements/new_rows.h"

const std::span<const NewRow> NewValueRows;

int32_t NewScriptObject(THRSTR* run, const char*, ZymCommand* command) {
    return ReportCommandParmError(run, command, nullptr, "Object Type");
}
