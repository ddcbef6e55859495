// Literals: numbers, lengths, characters by their code, and texts.
#pragma once

#include <optional>

#include "engine/language/token_scanner.h"
#include "values/value.h"

// None when the token is a name.
std::optional<Value> MakeLiteral(const ScriptToken& token);
