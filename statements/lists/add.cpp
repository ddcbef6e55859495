// Add: a member to a list, properties to a list of properties, an item to a menu.
#include <span>

#include "base/format.h"
#include "engine/members/value_members.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/given_properties.h"
#include "statements/lists/changed_list.h"
#include "statements/values/value_options.h"

namespace {

struct Addition {
    const ZymCommandOption* target = nullptr;
    bool isMember = false;
    const ZymCommandOption* member = nullptr;
    int32_t position = 0;  // from 1; others append
    bool isProperty = false;
    std::vector<ZymCommandOption*> properties;
    MenuItems items;
};

int32_t TakeMember(THRSTR*, ZymCommandOption& option, Addition& addition) {
    addition.isMember = true;
    return TakeTarget(option, &addition.member);
}
int32_t TakeAfter(THRSTR* run, ZymCommandOption& option, Addition& addition) {
    const int32_t status = TakeOption<GetArgAsInt>(run, option, &addition.position);
    ++addition.position;
    return status;
}

constexpr auto Appends = SetField<&Addition::position, 0, Addition>;
constexpr auto AddsProperties = SetField<&Addition::isProperty, true, Addition>;

constexpr OptionRow<Addition> Options[] = {
    {"MenuObject", FillMenuItem<ObjectType::Menu, &MenuItems::menu>},
    {"CmdObject", FillMenuItem<ObjectType::Command, &MenuItems::command>},
    {"CommandObject", FillMenuItem<ObjectType::Command, &MenuItems::command>},
    {"MenuSepObject", FillMenuItem<ObjectType::MenuItemSeparator, &MenuItems::separator>},
    {"AddTo", FillTarget<&Addition::target>},
    {"To", FillTarget<&Addition::target>},
    {"Member", TakeMember},
    {"Before", FillField<GetArgAsInt, &Addition::position>},
    {"After", TakeAfter},
    {"Append", Appends, Appends},
    {"Property", AddsProperties, AddsProperties},
    {"Properties", AddsProperties, AddsProperties},
};

// ---- The forms ----

int32_t AddMember(THRSTR* run, ZymCommand* command, const Addition& addition) {
    if (!addition.target) {
        run->Fail(Status::MissingRequiredParameter,
                  "List name not specified on Add Member command");
        return MissingParameter(run, command, "Missing List");
    }
    Value member;
    const int32_t error = addition.member ? Keep(EvalExprValue(run, addition.member), member)
                                          : Status::InvalidDataType;
    return ChangeList(run, addition.target, {&member}, [&](Value& list) -> int32_t {
        const char* name = NameOfMemberList(list.Type());
        if (!name)
            return run->Fail(Status::InvalidDataType,
                             "Invalid List Data Type for Add Member Command");
        const Result added = error ? Failure{error} : MemberFor(run, list, member);
        if (!added)
            return run->Fail(Status::InvalidDataType,
                             FormatText("Invalid Member value for Add to %s", name));
        const int32_t count = GetValueSize(list);
        const int32_t position =
            HasPosition(list, addition.position) ? addition.position : count + 1;
        if (list.Is(DataType::DataList)) {
            ZymDataList& values = list.Change<DataType::DataList>();
            return values.InsertAt(position, *added, values.increment);
        }
        InsertListItem(list, static_cast<uint32_t>(position - 1), *added);
        return 0;
    });
}

// The option's name is the property, or an expression for its name.
const HostPropertyRow* FindAddedProperty(THRSTR* run, const ZymCommandOption& option) {
    const std::string& name = option.IsPositional() ? option.value : option.name;
    if (const HostPropertyRow* row = FindPropertyByName(name.c_str())) return row;
    const HeapText meant(GetArgAsString(run, name.c_str()));
    return meant ? FindPropertyByName(meant.get()) : nullptr;
}

int32_t AddProperties(THRSTR* run, ZymCommand* command, const Addition& addition) {
    if (!addition.target) {
        run->Fail(Status::MissingRequiredParameter,
                  "Property List not specified on Add Property command");
        return MissingParameter(run, command, "Missing Property List");
    }
    std::deque<PropertyOption> added;
    int32_t status = 0;
    for (ZymCommandOption* option : addition.properties) {
        const HostPropertyRow* row = FindAddedProperty(run, *option);
        if (row)
            KeepFirstFailure(status, TakePropertyOption(run, *option, *row, added));
        else
            KeepFirstFailure(status, run->Fail(Status::InvalidProperty,
                                               "Invalid Property name for Add to PropertyList"));
    }
    if (status || added.empty()) return status;
    return ChangeList(run, addition.target, {}, [&](Value& list) -> int32_t {
        if (!list.Is(DataType::PropertyList)) return Status::InvalidDataType;
        int32_t error = 0;
        for (auto& [property, document] : added)
            KeepFirstFailure(error, PutProperty(list.Change<DataType::PropertyList>(),
                                                property.record, document));
        return error;
    });
}

int32_t AddToMenu(THRSTR* run, ZymCommand* command, const Addition& addition) {
    if (!addition.target) {
        run->Fail(Status::MissingRequiredParameter, "Missing Target Menu on Add command");
        return MissingParameter(run, command, "Missing Menu");
    }
    HostId menu = 0;
    auto& target = const_cast<ZymCommandOption&>(*addition.target);
    if (const int32_t status = TakeMenuItem(run, target, ObjectType::Menu, &menu)) return status;
    if (!addition.items.Chosen()) {
        run->Fail(Status::MissingRequiredParameter,
                  "Missing Menu/Command/Separator on Add command");
        return MissingParameter(run, command, "Missing Menu/Command/Sep");
    }
    return HostAddToMenu(menu, addition.items.Chosen());
}

}  // namespace

int32_t ExecAddCommand(THRSTR* run, ZymCommand* command) {
    Addition addition;
    const auto takeOther = [&](ZymCommandOption& option) {
        if (!addition.isProperty) return InvalidOption(run, command, option);
        addition.properties.push_back(&option);
        return 0;
    };
    if (const int32_t status = FillFromOptions(run, command, Options, addition, nullptr, takeOther))
        return status;
    if (addition.isMember) return AddMember(run, command, addition);
    return addition.isProperty ? AddProperties(run, command, addition)
                               : AddToMenu(run, command, addition);
}
