#include "engine/run/list_members.h"

#include <algorithm>

#include "core/conversions.h"
#include "core/pointers.h"
#include "core/status.h"
#include "engine/members/members.h"

static bool HasMembers(uint32_t type) {
    static constexpr uint32_t Types[] = {
        DataType::String,       DataType::Metrics,
        DataType::Strings,      DataType::Points,
        DataType::Tabs,         DataType::ElementCatalog,
        DataType::Ints,         DataType::UInts,
        DataType::UBytes,       DataType::AttributeDefs,
        DataType::Attributes,   DataType::AttributesEx,
        DataType::PropertyList, DataType::TextItemList,
        DataType::FontList,     DataType::CombinedFontList,
        DataType::DataRecord,   DataType::DataList,
    };
    return std::find(std::begin(Types), std::end(Types), type) != std::end(Types);
}

int32_t GetListMemberIntoVar(THRSTR* run, DPKTSTR* list, int32_t n, Expression variable) {
    if (!list || !HasMembers(list->typeCode)) return Status::InvalidDataType;
    if (list->typeCode == DataType::DataRecord && (n < 1 || n > GetValueSize(list))) return 0;
    if (n < 1 || n > GetValueSize(list)) return Status::OutOfRange;
    int32_t error = 0;
    const SpentPacket index(MakeResultInteger(run, nullptr, n, &error));
    if (error) return error;
    DPKTSTR* member = GetValueElement(run, list, index.Get(), &error);
    if (!error) member = DereferencePointer(run, member, false, &error);
    return error ? error : AssignToExprTarget(run, variable, member);
}
