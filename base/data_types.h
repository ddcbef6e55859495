// The data type codes: one numbering for cells, declared types, argument lists and the interface of
// the extension libraries. Those below 100 are the host's own (hostkit/records.h).
#pragma once

#include <cstdint>

#include "hostkit/records.h"

namespace DataType {
inline constexpr uint32_t Real = 100;
inline constexpr uint32_t Property = 101;
inline constexpr uint32_t PropertyList = 102;
inline constexpr uint32_t TextItem = 103;
inline constexpr uint32_t TextItemList = 104;
inline constexpr uint32_t Tab = 107;
inline constexpr uint32_t Point = 108;
inline constexpr uint32_t OperatorToken = 109;
inline constexpr uint32_t File = 110;
inline constexpr uint32_t Font = 111;
inline constexpr uint32_t ZymObject = 112;
inline constexpr uint32_t ElementLoc = 113;
inline constexpr uint32_t FontList = 114;
inline constexpr uint32_t Attribute = 115;
inline constexpr uint32_t AttributeDef = 116;
inline constexpr uint32_t CombinedFont = 118;
inline constexpr uint32_t CombinedFontList = 119;
inline constexpr uint32_t ElementCatalogEntry = 120;
inline constexpr uint32_t AttributeEx = 122;
inline constexpr uint32_t ScriptVar = 130;
inline constexpr uint32_t LibVar = 131;
inline constexpr uint32_t SubVar = 132;
inline constexpr uint32_t Handle = 133;
inline constexpr uint32_t DataRecord = 134;
inline constexpr uint32_t DataList = 135;
inline constexpr uint32_t StructReadObject = 140;
inline constexpr uint32_t StructWriteObject = 141;
inline constexpr uint32_t VarName = 201;
inline constexpr uint32_t VarDataPointer = 202;
inline constexpr uint32_t VarDataReference = 203;
inline constexpr uint32_t DataPacketPointer = 204;
inline constexpr uint32_t DataPacketReference = 205;
inline constexpr uint32_t FrameObjectPointer = 206;
inline constexpr uint32_t FrameObjectReference = 207;
inline constexpr uint32_t ZymObjectPointer = 208;
inline constexpr uint32_t ZymObjectReference = 209;
inline constexpr uint32_t Null = 999;
}  // namespace DataType

// The names that scripts use for types, ignoring case; 0 and null when there is none.
uint32_t DataTypeCodeByName(const char* name, uint32_t* found = nullptr);
const char* DataTypeNameByCode(uint32_t code, uint32_t* found = nullptr);
