#include "base/code_names.h"

namespace {

int32_t CodeOf(const CodeNameRow* row, uint32_t* found) {
    if (found) *found = row != nullptr;
    return row ? row->code : 0;
}

}  // namespace

int32_t LookupCodeByName(CodeNameTable table, const char* name, uint32_t* found) {
    if (!table || !name) return CodeOf(nullptr, found);
    const CodeNameRow* row = table;
    while (row->name && !StrEqualNoCase(row->name, name)) ++row;
    if (!row->name && unknownNameAsked) unknownNameAsked(name, {table, row});
    return CodeOf(row->name ? row : nullptr, found);
}

const char* LookupNameByCode(CodeNameTable table, int32_t code, uint32_t* found) {
    while (table && table->name && table->code != code) ++table;
    const char* name = table ? table->name : nullptr;
    if (found) *found = name != nullptr;
    return name;
}

int32_t BinarySearchCodeByName(CodeNameTable table, int32_t rowCount, const char* name,
                               uint32_t* found) {
    if (!table || rowCount < 1) return CodeOf(nullptr, found);
    if (!table[rowCount - 1].name) --rowCount;
    return CodeOf(BinarySearchRow(std::span(table, rowCount), name), found);
}

int32_t CountCodeNameRows(CodeNameTable table) {
    int32_t count = 0;
    while (table && table[count].name) ++count;
    return count;
}

const char* GetCodeNameRow(CodeNameTable table, int32_t index, int32_t* code) {
    *code = table[index].code;
    return table[index].name;
}
