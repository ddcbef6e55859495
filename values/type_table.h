// One entry for each data type that has one, found by the type's code. What the engine does with a
// value by its type is written as such tables: a row a type, and a walker that looks its row up.
#pragma once

#include <array>
#include <initializer_list>

#include "base/data_types.h"

template <class Entry>
class TypeTable {
  public:
    struct Row {
        uint32_t type;
        Entry entry;
    };
    constexpr TypeTable(std::initializer_list<Row> rows) : entries_{} {
        for (const Row& row : rows) entries_[Place(row.type)] = row.entry;
    }
    // An empty entry for a type without a row.
    constexpr const Entry& operator[](uint32_t type) const { return entries_[Place(type)]; }

  private:
    static constexpr uint32_t NullPlace = DataType::ZymObjectReference + 1;
    static constexpr uint32_t Place(uint32_t type) {
        if (type == DataType::Null) return NullPlace;
        return type < NullPlace ? type : DataType::Bad;
    }

    std::array<Entry, NullPlace + 1> entries_;
};
