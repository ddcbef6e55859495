#include "engine/run/list_members.h"

#include "core/conversions.h"
#include "core/list_items.h"
#include "core/pointers.h"
#include "core/status.h"
#include "engine/members/members.h"

static bool HasMembers(uint32_t type) {
    return IsHostList(type) || type == DataType::String || type == DataType::DataRecord ||
           type == DataType::DataList;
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
