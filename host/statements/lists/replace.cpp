// Replace: another value for a member of a list.
#include "host/statements/lists/changed_list.h"
#include "host/statements/statements.h"

namespace {

// Word is the code for bare options, which the table lists under PositionalOptionName.
enum Option : int32_t { Member, Number, In, With, Word };
constexpr CodeNameRow Words[] = {{Member, "MEMBER"}, {Number, "NUMBER"},           {In, "IN"},
                                 {With, "WITH"},     {Word, PositionalOptionName}, {0, nullptr}};

}  // namespace

// Takes the options, checks them in a fixed order, evaluates both values and only then changes the
// list. MEMBER with a value looks for that member; bare MEMBER needs NUMBER for the position.
int32_t ExecReplaceCommand(THRSTR* run, ZymCommand* command) {
    bool isMember = false;
    const ZymCommandOption *member = nullptr, *target = nullptr, *with = nullptr;
    int32_t number = 0;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case Member:
                isMember = true;
                return TakeTarget(option, &member);
            case Number:
                return TakeOption<GetArgAsInt>(run, option, &number);
            case In:
                return TakeTarget(option, &target);
            case With:
                return TakeTarget(option, &with);
        }
        isMember = EqualNoCase(option.value, "MEMBER");
        return isMember ? 0 : InvalidOption(run, command, option);
    };
    if (const int32_t status = WalkOptions(run, command, Words, take)) return status;
    // Without MEMBER in either form nothing is replaced, and that is no error.
    if (!isMember) return 0;
    // Positions count from 1, so the initial 0 also stands for a NUMBER that was left out.
    if (number < 1 && !member) return MissingParameter(run, command, "Missing Number or member");
    if (!target) return MissingParameter(run, command, "Missing List");
    if (!with) return MissingParameter(run, command, "Missing With");

    Value wanted, replacement;
    // Both values are evaluated before ChangeList starts, so a failing expression leaves the list
    // as it was.
    int32_t status = member ? Keep(EvalExprValue(run, member), wanted) : 0;
    if (!status) status = Keep(EvalExprValue(run, with), replacement);
    if (status) return status;
    return ChangeList(run, target, {&wanted, &replacement}, [&](Value& list) -> int32_t {
        if (!NameOfMemberList(list.Type())) return Status::InvalidDataType;
        // A member wins over NUMBER if both are given. Either way the position has to pass
        // HasPosition before it is used.
        const int32_t position = member ? FindMemberPosition(run, list, wanted) : number;
        if (!HasPosition(list, position)) return Status::OutOfRange;
        const Result value = MemberFor(run, list, replacement);
        if (!value) return value.Status();
        if (list.Is(DataType::DataList))
            return list.Change<DataType::DataList>().SetValueAt(position, *value);
        // SetListItem counts from 0, SetValueAt above from 1: position 3 is index 2 here. The cast
        // relies on HasPosition, as position 0 would wrap to a huge index.
        SetListItem(list, static_cast<uint32_t>(position - 1), *value);
        return 0;
    });
}
