// What a value of each data type holds: one row a type.
//
// Contents of up to 8 bytes stand inside the value, the others in a block. Those that are records
// of the host own their texts and lists, which are blocks of the host's allocator; the engine's own
// are classes that look after themselves.
#pragma once

#include <new>
#include <type_traits>

#include "base/data_types.h"
#include "values/value_records.h"

class Reference;
class ScriptVarValue;
class SubVarValue;
class ZymDataList;
class ZymDataRecord;

// String and VarName, whose content is a text, and ZymObject have no row.
#define VALUE_CONTENTS(ROW)                            \
    ROW(Integer, int32_t)                              \
    ROW(Metric, HostMetric)                            \
    ROW(Real, double)                                  \
    ROW(File, int32_t)                                 \
    ROW(Handle, uint64_t)                              \
    ROW(StructReadObject, uint64_t)                    \
    ROW(StructWriteObject, uint64_t)                   \
    ROW(Id, IdValue)                                   \
    ROW(Point, HostPoint)                              \
    ROW(Metrics, HostMetricList)                       \
    ROW(Strings, HostStringList)                       \
    ROW(Points, HostPointList)                         \
    ROW(Tabs, HostTabList)                             \
    ROW(Ints, HostIntList)                             \
    ROW(UBytes, HostByteList)                          \
    ROW(UInts, HostUIntList)                           \
    ROW(AttributeDefs, HostAttributeDefList)           \
    ROW(Attributes, HostAttributeList)                 \
    ROW(AttributesEx, HostAttributeExList)             \
    ROW(FontList, HostFontList)                        \
    ROW(TextLoc, TextLocValue)                         \
    ROW(TextRange, TextRangeValue)                     \
    ROW(ElementLoc, ElementLocValue)                   \
    ROW(ElementRange, ElementRangeValue)               \
    ROW(Tab, HostTab)                                  \
    ROW(Font, HostFont)                                \
    ROW(Attribute, HostAttribute)                      \
    ROW(AttributeEx, HostAttributeEx)                  \
    ROW(AttributeDef, HostAttributeDef)                \
    ROW(Property, PropertyValue)                       \
    ROW(PropertyList, PropertyListValue)               \
    ROW(TextItem, TextItemValue)                       \
    ROW(TextItemList, TextItemListValue)               \
    ROW(CombinedFont, CombinedFontValue)               \
    ROW(CombinedFontList, CombinedFontListValue)       \
    ROW(ElementCatalogEntry, ElementCatalogEntryValue) \
    ROW(ElementCatalog, ElementCatalogValue)           \
    ROW(LibVar, LibVarValue)                           \
    ROW(ScriptVar, ScriptVarValue)                     \
    ROW(SubVar, SubVarValue)                           \
    ROW(DataRecord, ZymDataRecord)                     \
    ROW(DataList, ZymDataList)                         \
    ROW(VarDataPointer, Reference)                     \
    ROW(VarDataReference, Reference)                   \
    ROW(DataPacketPointer, Reference)                  \
    ROW(DataPacketReference, Reference)                \
    ROW(FrameObjectPointer, Reference)                 \
    ROW(FrameObjectReference, Reference)               \
    ROW(ZymObjectPointer, Reference)                   \
    ROW(ZymObjectReference, Reference)

template <uint32_t Type>
struct ContentOfType;
#define CONTENT_OF(type, content)          \
    template <>                            \
    struct ContentOfType<DataType::type> { \
        using Content = content;           \
    };
VALUE_CONTENTS(CONTENT_OF)
#undef CONTENT_OF
template <uint32_t Type>
using ContentOf = typename ContentOfType<Type>::Content;

template <class Content>
inline constexpr bool StandsInside = sizeof(Content) <= 8 && std::is_trivially_copyable_v<Content>;

// Records of the host are plain data, whose parts are copied and freed by `OwnedParts`.
template <class Content>
void MakeOwnContent(Content& content) {
    if constexpr (std::is_trivially_copyable_v<Content>) {
        if (MakeOwnCopy(content)) return;
        FreeRecord(content);
        throw std::bad_alloc();
    }
}
template <class Content>
void FreeContent(Content& content) {
    if constexpr (std::is_trivially_copyable_v<Content>) FreeRecord(content);
}
