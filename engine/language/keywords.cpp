#include "engine/language/keywords.h"

#include "base/code_names.h"
#include "engine/language/script.h"
#include "engine/language/statement_code.h"

namespace {

constexpr CodeNameRow StatementKeywordTable[] = {
#define ALIAS(name, word) {StatementCode::name, #word},
#define CONTROL(code, name) ALIAS(name, name)
#define STATEMENT(code, name, handler) ALIAS(name, name)
#include "engine/language/statement_rows.inc"
    {},
};

}  // namespace

int32_t StatementKeywordCode(const std::string& word) {
    return LookupCodeByName(StatementKeywordTable, word.c_str());
}
