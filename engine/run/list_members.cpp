#include "engine/run/list_members.h"

#include "base/status.h"
#include "engine/members/members.h"
#include "values/conversions.h"
#include "values/list_items.h"

static bool HasMembers(uint32_t type) {
    return IsHostList(type) || type == DataType::String || type == DataType::DataRecord ||
           type == DataType::DataList;
}

int32_t GetListMemberIntoVar(THRSTR* run, const Value& list, int32_t n,
                             const Expression& variable) {
    if (!HasMembers(list.Type())) return Status::InvalidDataType;
    if (n < 1 || n > GetValueSize(list)) {
        if (list.Is(DataType::DataRecord)) return 0;
        if (list.Is(DataType::DataList)) (void)AssignToExprTarget(run, variable, Value());
        return Status::OutOfRange;
    }
    Result member = GetValueElement(run, list, Value(n));
    if (member) member = FollowReference(run, member.Take(), false);
    return member ? AssignToExprTarget(run, variable, member.Take()) : member.Status();
}
