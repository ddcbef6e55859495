// The object types that the library brings, in the order in which it announces them.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "corvak/iface/ext_object.h"

namespace corvak {

struct ExtType {
    int32_t id;
    const char* name;
    // Null for objects that scripts get from others.
    ExtObject* (*make)(int32_t id) = nullptr;
    // Does the engine destroy the object when no value refers to it?
    bool collectable = true;
};

namespace ExtTypeId {
inline constexpr int32_t DateTime = 40003;
inline constexpr int32_t TimeSpan = 40004;
inline constexpr int32_t FileInfo = 40005;
inline constexpr int32_t ActiveXObject = 40009;
inline constexpr int32_t Form = 40010;
inline constexpr int32_t Panel = 40101;
inline constexpr int32_t DropDownBox = 40128;
inline constexpr int32_t MenuBar = 40130;
inline constexpr int32_t MenuSeparator = 40133;
inline constexpr int32_t OdbcInfo = 40401;
inline constexpr int32_t Database = 40402;
inline constexpr int32_t Query = 40403;
inline constexpr int32_t QueryFieldList = 40404;
inline constexpr int32_t QueryFieldItem = 40405;
}  // namespace ExtTypeId

std::span<const ExtType> ExtTypeTable();
const ExtType* FindExtType(int32_t id);
const ExtType* FindExtType(std::string_view name);

}  // namespace corvak
