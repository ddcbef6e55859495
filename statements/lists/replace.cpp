// Replace: another value for a member of a list.
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "statements/lists/changed_list.h"

namespace {

// The command runs only when isMember is set. Both handlers of the Member row set it, but only
// TakeMember also fills member, so a set isMember with a null member means that Number gives the
// place.
struct Replacement {
    bool isMember = false;
    const ZymCommandOption* member = nullptr;
    int32_t number = 0;
    const ZymCommandOption* target = nullptr;
    const ZymCommandOption* with = nullptr;
};

int32_t TakeMember(THRSTR*, ZymCommandOption& option, Replacement& replacement) {
    replacement.isMember = true;
    return TakeTarget(option, &replacement.member);
}

constexpr OptionRow<Replacement> Options[] = {
    {"Member", TakeMember, SetField<&Replacement::isMember, true>},
    {"Number", FillField<GetArgAsInt, &Replacement::number>},
    {"In", FillTarget<&Replacement::target>},
    {"With", FillTarget<&Replacement::with>},
};

}  // namespace

int32_t ExecReplaceCommand(THRSTR* run, ZymCommand* command) {
    Replacement asked;
    if (const int32_t status = FillFromOptions(run, command, Options, asked, nullptr))
        return status;
    const auto& [isMember, member, number, target, with] = asked;
    if (!isMember) {
        run->Warn("Nothing is replaced without the word Member");
        return 0;
    }
    // When member is given, number isn't looked at: the position then comes from the search for
    // that member.
    if (number < 1 && !member) return MissingParameter(run, command, "Missing Number or member");
    if (!target) return MissingParameter(run, command, "Missing List");
    if (!with) return MissingParameter(run, command, "Missing With");

    // Both values are evaluated before the list is opened for change, so a failing expression
    // leaves the list as it was. With Number alone, wanted stays empty.
    Value wanted, replacement;
    int32_t status = member ? Keep(EvalExprValue(run, member), wanted) : 0;
    if (!status) status = Keep(EvalExprValue(run, with), replacement);
    if (status) return status;
    return ChangeList(run, target, {&wanted, &replacement}, [&](Value& list) -> int32_t {
        if (!NameOfMemberList(list.Type())) return Status::InvalidDataType;
        const int32_t position = member ? FindMemberPosition(run, list, wanted) : number;
        if (!HasPosition(list, position)) return Status::OutOfRange;
        // The new value is fitted to the list before anything is written, so a failure here
        // changes no member.
        const Result value = MemberFor(run, list, replacement);
        if (!value) return value.Status();
        if (list.Is(DataType::DataList))
            return list.Change<DataType::DataList>().SetValueAt(position, *value);
        // Positions count from 1, while SetListItem takes an index from 0: position 3 writes index
        // 2. HasPosition has already refused what lies outside the list.
        SetListItem(list, static_cast<uint32_t>(position - 1), *value);
        return 0;
    });
}
