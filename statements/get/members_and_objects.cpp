// Get Member and Get Object.
#include <optional>

#include "base/status.h"
#include "engine/run/list_members.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "statements/get/forms.h"
#include "statements/option_rows.h"

namespace {

// ---- A member of a list ----

struct Member {
    int32_t number = 1;
    std::optional<Value> list;
    const ZymCommandOption* newVar = nullptr;
};

int32_t TakeList(THRSTR* run, ZymCommandOption& option, Member& member) {
    return TakeValue(run, option, &member.list.emplace());
}

constexpr OptionRow<Member> MemberOptions[] = {
    {"Number", FillField<GetArgAsInt, &Member::number>},
    {"From", TakeList},
    {"NewVar", FillTarget<&Member::newVar>},
};

// ---- An object of the host ----

struct NamedObject {
    ZymCommand* command;
    HostObjectType type = 0;
    HeapText name;
    std::optional<int32_t> uniqueNumber;
    IdValue document{};
    const ZymCommandOption* newVar = nullptr;
};

// The type stands there by its name, or in a text.
int32_t TakeType(THRSTR* run, ZymCommandOption& option, NamedObject& object) {
    uint32_t found = 0;
    int32_t type = ObjectTypeCodeByName(option.value.c_str(), &found);
    if (!found) {
        HeapText name;
        if (int32_t status = TakeOption<GetArgAsString>(run, option, &name)) return status;
        type = ObjectTypeCodeByName(name.get(), &found);
    }
    if (!found) return InvalidOption(run, object.command, option);
    object.type = static_cast<HostObjectType>(type);
    return 0;
}

int32_t TakeUniqueNumber(THRSTR* run, ZymCommandOption& option, NamedObject& object) {
    return TakeOption<GetArgAsInt>(run, option, &object.uniqueNumber.emplace());
}

constexpr OptionRow<NamedObject> ObjectOptions[] = {
    {"Type", TakeType},
    {"Name", FillField<GetArgAsString, &NamedObject::name>},
    {"NewVar", FillTarget<&NamedObject::newVar>},
    {"DocObject", FillField<GetArgAsDocOrBookId, &NamedObject::document>},
    {"Unique", TakeUniqueNumber},
};

bool BelongsToSession(HostObjectType type) {
    return type == ObjectType::Menu || type == ObjectType::Command ||
           type == ObjectType::MenuItemSeparator;
}

}  // namespace

int32_t GetMember(THRSTR* run, ZymCommand* command) {
    Member member;
    if (int32_t status = FillFromOptions(run, command, MemberOptions, member)) return status;
    if (!member.newVar || !member.list) return 0;
    return GetListMemberIntoVar(run, *member.list, member.number, member.newVar);
}

int32_t GetObjectByName(THRSTR* run, ZymCommand* command) {
    NamedObject wanted{command};
    if (int32_t status = FillFromOptions(run, command, ObjectOptions, wanted)) return status;
    if (!wanted.type) return ReportCommandParmError(run, command, nullptr, "Missing Object Type");
    if (!wanted.uniqueNumber && (!wanted.name || !*wanted.name))
        return ReportCommandParmError(run, command, nullptr, "Missing Name");

    HostSetError(0);
    HostId document = wanted.document.object;
    if (BelongsToSession(wanted.type))
        document = 0;
    else if (!document)
        document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    if (HostError()) return HostError();
    if (!document && !BelongsToSession(wanted.type)) return HostErrors::BadDocId;

    const HostId object = wanted.uniqueNumber
                              ? HostGetUniqueObject(document, wanted.type, *wanted.uniqueNumber)
                              : ConvGetNamedObject(document, wanted.type, wanted.name.get());
    // The variable never keeps what an earlier search found.
    int32_t status = HostError();
    if (wanted.newVar) KeepFirstFailure(status, SetVarAsId(run, wanted.newVar, {document, object}));
    return status;
}
