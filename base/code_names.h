// Tables of names with their codes: keywords, options, constants, types, messages.
//
// A table ends with a row without a name. Several names may share a code; the first row of a code
// is the one that answers. Every search tells through `found`, which may be null, whether it
// matched: code 0 is an ordinary code.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

#include "base/strings.h"

struct CodeNameRow {
    int32_t code;
    const char* name;
};
using CodeNameTable = const CodeNameRow*;

// Names are compared without regard to case.
int32_t LookupCodeByName(CodeNameTable table, const char* name, uint32_t* found = nullptr);
const char* LookupNameByCode(CodeNameTable table, int32_t code, uint32_t* found = nullptr);
// For tables that are sorted by name, as if all names were folded. The row without a name may be
// counted or not.
int32_t BinarySearchCodeByName(CodeNameTable table, int32_t rowCount, const char* name,
                               uint32_t* found = nullptr);

// The language's reference is made of what the system knows, not of what somebody remembered to
// write down: it asks for a name that nobody has, and is told here which there are.
inline void (*unknownNameAsked)(const char* name, std::span<const CodeNameRow> known) = nullptr;
template <class Rows>
void TellKnownNames(std::string_view name, const Rows& rows) {
    if (!unknownNameAsked) return;
    std::vector<CodeNameRow> known;
    for (const auto& row : rows) known.push_back({static_cast<int32_t>(known.size()), row.name});
    unknownNameAsked(std::string(name).c_str(), known);
}

// The row of that name among rows of any kind, sorted in the same way; null without one.
template <class Row>
const Row* BinarySearchRow(std::span<const Row> rows, const char* name) {
    if (!name) return nullptr;
    auto row = std::lower_bound(rows.begin(), rows.end(), name, [](const Row& a, const char* b) {
        return StrNCompareNoCase(a.name, b, INT32_MAX) < 0;
    });
    return row != rows.end() && StrEqualNoCase(row->name, name) ? &*row : nullptr;
}

int32_t CountCodeNameRows(CodeNameTable table);
const char* GetCodeNameRow(CodeNameTable table, int32_t index, int32_t* code);
