// Every name that the script language knows, and what kind of thing it names: the editor colours
// scripts by it, and offers the names for insertion.
//
// The names stand in host_names.txt. They are sorted without regard to case, and no two differ in
// case only. A name may belong to several categories: "Color" is a property, an option and a type.
#pragma once

#include <cstddef>
#include <cstdint>

namespace NameCategory {
inline constexpr uint32_t Constant = 0x1;
inline constexpr uint32_t Property = 0x2;
inline constexpr uint32_t Statement = 0x4;
inline constexpr uint32_t Option = 0x8;  // of a statement
inline constexpr uint32_t ObjectType = 0x10;
inline constexpr uint32_t FileParameter = 0x20;  // of opening, saving, importing, finding ...
inline constexpr uint32_t TextItem = 0x40;
inline constexpr uint32_t CharacterProperty = 0x80;
inline constexpr uint32_t Member = 0x100;     // of a value or a record
inline constexpr uint32_t ValueType = 0x200;  // data types and script objects
inline constexpr uint32_t NewVariable = 0x400;
inline constexpr uint32_t Command = 0x800;
inline constexpr uint32_t FurtherConstant = 0x1000;
inline constexpr uint32_t Notification = 0x2000;
inline constexpr uint32_t SystemVariable = 0x4000;
inline constexpr uint32_t TypeName = 0x8000;
inline constexpr uint32_t ObjectClass = 0x10000;
inline constexpr uint32_t BlockEnd = 0x20000;  // statements that close a block
}  // namespace NameCategory

struct HostNameRow {
    const char* name;
    uint32_t category;
};
inline constexpr size_t HostNameCount = 4810;
extern const HostNameRow HostConstantNames[HostNameCount];

const HostNameRow* FindHostName(const char* name);  // null without a match
// Without a match the category stays as it was.
bool FindHostConstant(const char* name, uint32_t& category);
