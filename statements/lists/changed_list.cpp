#include "statements/lists/changed_list.h"

#include "values/type_table.h"

const char* NameOfMemberList(uint32_t listType) {
    static constexpr TypeTable<const char*> names = {
        {DataType::Metrics, "MetricList"},
        {DataType::Strings, "StringList"},
        {DataType::Points, "PointList"},
        {DataType::Tabs, "TabList"},
        {DataType::Ints, "IntList"},
        {DataType::UBytes, "UByteList"},
        {DataType::UInts, "UIntList"},
        {DataType::AttributeDefs, "AttributeDefList"},
        {DataType::Attributes, "AttributeList"},
        {DataType::AttributesEx, "AttributeExList"},
        {DataType::FontList, "FontList"},
        {DataType::CombinedFontList, "CombinedFontList"},
        {DataType::DataList, "DataList"},
    };
    return names[listType];
}

void GiveMemberForm(THRSTR* run, const Value& place, Value& member) {
    if (!member.Is(DataType::ZymObject)) return;
    const Value* list = FindDesignated(place, true);
    if (!list || !IsHostList(list->Type())) return;
    Result form = ConvertValue(run, ElementTypeOf(list->Type()), member);
    if (form) member = form.Take();
}

int32_t FindMemberPosition(THRSTR* run, const Value& list, const Value& member) {
    if (list.Is(DataType::DataList)) return list.As<DataType::DataList>().FindPos(member);
    const Result wanted = MemberFor(run, list, member);
    return wanted ? FindListItem(list, *wanted) + 1 : 0;
}

int32_t TakeMenuItem(THRSTR* run, ZymCommandOption& option, HostObjectType type, HostId* item) {
    IdValue found{};
    const int32_t status = TakeNamedObject(run, option, type, 0, &found, HostErrors::NotMenu);
    if (!status) *item = found.object;
    return status;
}
