// Which names are members of which values.
//
// A name that is given as such knows its number, and what the number means for a kind of value is
// looked up in the tables once. So a member that is read in a loop costs two steps.
#include <deque>
#include <vector>

#include "base/code_names.h"
#include "base/strings.h"
#include "engine/members/value_members.h"
#include "host/symbols/symbols.h"
#include "values/type_table.h"

namespace {

// What every value understands.
constexpr CodeNameRow generalNames[] = {
    {MemberCode::Size, "Size"},
    {MemberCode::Size, "Count"},
    {MemberCode::Size, "ObjectSize"},
    {MemberCode::ObjectName, "ObjectName"},
    {MemberCode::IsObject, "IsObject"},
    {MemberCode::IsObject, "IsFrameObject"},
    {MemberCode::Valid, "Valid"},
    {MemberCode::Valid, "IsValidFrameObject"},
    {0, nullptr},
};

constexpr TypeTable<const ValueMembers*> tables = {
    {DataType::String, &stringMembers},
    {DataType::Id, &idMembers},
    {DataType::TextLoc, &textLocMembers},
    {DataType::TextRange, &textRangeMembers},
    {DataType::ElementRange, &elementRangeMembers},
    {DataType::Property, &propertyMembers},
    {DataType::PropertyList, &propertyListMembers},
    {DataType::TextItem, &textItemMembers},
    {DataType::Tab, &tabMembers},
    {DataType::Point, &pointMembers},
    {DataType::File, &fileMembers},
    {DataType::Font, &fontMembers},
    {DataType::ElementLoc, &elementLocMembers},
    {DataType::Attribute, &attributeMembers},
    {DataType::AttributeDef, &attributeDefMembers},
    {DataType::ElementCatalogEntry, &catalogEntryMembers},
    {DataType::AttributeEx, &attributeExMembers},
    {DataType::ScriptVar, &scriptVarMembers},
    {DataType::LibVar, &libVarMembers},
    {DataType::SubVar, &subVarMembers},
    {DataType::DataRecord, &dataRecordMembers},
    {DataType::DataList, &dataListMembers},
    {DataType::VarName, &nameMembers},
    {DataType::StructReadObject, &structReadMembers},
    {DataType::StructWriteObject, &structWriteMembers},
    {DataType::VarDataPointer, &pointerMembers},
    {DataType::DataPacketPointer, &dataPointerMembers},
    {DataType::FrameObjectPointer, &pointerMembers},
    {DataType::ZymObjectPointer, &pointerMembers},
};

uint32_t CodeIn(CodeNameTable table, const char* name) {
    uint32_t found = 0;
    const int32_t code = LookupCodeByName(table, name, &found);
    return found ? static_cast<uint32_t>(code) : MemberCode::None;
}

// Text and lists of properties have what any type of object may have.
const HostPropertyRow* FindProperty(uint32_t type, uint32_t objectType, const char* name) {
    switch (type) {
        case DataType::Id:
            return FindObjectProperty(static_cast<int32_t>(objectType), name);
        case DataType::TextLoc:
        case DataType::PropertyList:
            return FindPropertyByName(name);
    }
    return nullptr;
}

MemberMeaning FindMeaning(uint32_t type, uint32_t objectType, const char* name) {
    const ValueMembers* members = tables[type];
    return {members ? FindMember(members->rows, name) : nullptr, CodeIn(generalNames, name),
            FindProperty(type, objectType, name)};
}

struct KnownMeaning {
    uint32_t type;
    uint32_t objectType;
    MemberMeaning meaning;
};

}  // namespace

MemberMeaning MeaningOf(const Value& value, const Value& name) {
    static std::deque<std::vector<KnownMeaning>> known;  // by the number of the name
    if (!name.Is(DataType::VarName)) return {};
    const NameId id = name.AsName();
    if (id >= known.size()) known.resize(id + 1);
    const uint32_t type = value.Type();
    const uint32_t objectType = type == DataType::Id ? HostTypeOf(value.AsId().object) : 0;
    for (const KnownMeaning& each : known[id])
        if (each.type == type && each.objectType == objectType) return each.meaning;
    const MemberMeaning meaning = FindMeaning(type, objectType, name.Characters());
    known[id].push_back({type, objectType, meaning});
    return meaning;
}

const ValueMembers* MembersOfType(uint32_t type) {
    return tables[type];
}

const Member* FindMember(std::span<const Member> rows, const char* name) {
    for (const Member& row : rows)
        if (name &&
            (StrEqualNoCase(row.name, name) || (row.synonym && StrEqualNoCase(row.synonym, name))))
            return &row;
    return nullptr;
}
