// The codes of the statements. A new row makes everything that includes this anew.
#pragma once

#include <cstdint>

namespace StatementCode {
#define CONTROL(code, name) inline constexpr int32_t name = code;
#define STATEMENT(code, name, handler) CONTROL(code, name)
#include "engine/language/statement_rows.inc"
inline constexpr int32_t Debug = 90;  // where a debugger may stop; no word makes one
}  // namespace StatementCode
