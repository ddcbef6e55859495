// Remove: a member, a property, an attribute, an item of a menu.
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/lists/changed_list.h"

namespace {

struct Removal {
    const ZymCommandOption* from = nullptr;
    bool isMember = false;
    const ZymCommandOption* member = nullptr;
    int32_t number = 0;
    const ZymCommandOption* property = nullptr;
    enum { NoAttribute, Undefined, OfElement } attributeForm = NoAttribute;
    HeapText attribute;
    IdValue document{};
    MenuItems items;
};

int32_t TakeMember(THRSTR*, ZymCommandOption& option, Removal& removal) {
    removal.isMember = true;
    return TakeTarget(option, &removal.member);
}
template <auto Form>
int32_t TakeAttribute(THRSTR* run, ZymCommandOption& option, Removal& removal) {
    removal.attributeForm = Form;
    return TakeOption<GetArgAsString>(run, option, &removal.attribute);
}

constexpr OptionRow<Removal> Options[] = {
    {"MenuObject", FillMenuItem<ObjectType::Menu, &MenuItems::menu>},
    {"CommandObject", FillMenuItem<ObjectType::Command, &MenuItems::command>},
    {"MenuSepObject", FillMenuItem<ObjectType::MenuItemSeparator, &MenuItems::separator>},
    {"From", FillTarget<&Removal::from>},
    {"Member", TakeMember, SetField<&Removal::isMember, true>},
    {"Number", FillField<GetArgAsInt, &Removal::number>},
    {"Property", FillTarget<&Removal::property>},
    {"UndefAttr", TakeAttribute<Removal::Undefined>},
    {"UndefAttrName", TakeAttribute<Removal::Undefined>},
    {"Attr", TakeAttribute<Removal::OfElement>},
    {"Attribute", TakeAttribute<Removal::OfElement>},
    {"DocObject", FillField<GetArgAsDocOrBookId, &Removal::document>},
    {"BookObject", FillField<GetArgAsDocOrBookId, &Removal::document>},
};

// ---- Lists ----

// Positions that a record or a data list lacks are no error there.
int32_t RemoveFromRecord(THRSTR* run, Value& value, const Value& member, int32_t number) {
    ZymDataRecord& record = value.Change<DataType::DataRecord>();
    if (member.IsNull()) {
        if (EVar* field = record.At(number - 1)) record.Delete(field);
    } else {
        DeleteVarByName(record, TextOfValue(run, member));
    }
    return 0;
}

int32_t RemoveMember(THRSTR* run, ZymCommand* command, const Removal& removal) {
    if (removal.number < 1 && !removal.member)
        return MissingParameter(run, command, "Missing Number or member");
    if (!removal.from) return MissingParameter(run, command, "Missing List");
    Value member;
    if (removal.member)
        if (const int32_t status = Keep(EvalExprValue(run, removal.member), member)) return status;
    return ChangeList(run, removal.from, {&member}, [&](Value& list) -> int32_t {
        if (list.IsNull()) return Status::MissingObject;
        if (list.Is(DataType::DataRecord))
            return RemoveFromRecord(run, list, member, removal.number);
        if (!NameOfMemberList(list.Type())) return Status::InvalidDataType;
        const int32_t position =
            removal.member ? FindMemberPosition(run, list, member) : removal.number;
        const bool isThere = HasPosition(list, position);
        if (list.Is(DataType::DataList)) {
            if (isThere) (void)list.Change<DataType::DataList>().RemoveAt(position);
            return 0;
        }
        if (!isThere) return Status::OutOfRange;
        RemoveListItem(list, static_cast<uint32_t>(position - 1));
        return 0;
    });
}

int32_t RemoveProperty(THRSTR* run, ZymCommand* command, const Removal& removal) {
    if (!removal.from) return MissingParameter(run, command, "Missing List");
    const HostPropertyRow* row = FindPropertyByName(removal.property->value.c_str());
    if (!row) return Status::InvalidProperty;
    return ChangeList(run, removal.from, {}, [&](Value& value) -> int32_t {
        if (!value.Is(DataType::PropertyList)) return Status::InvalidDataType;
        const HostPropValList& list = value.As<DataType::PropertyList>().list;
        for (uint32_t i = 0; i < list.count; ++i) {
            if (list.items[i].identifier.number != static_cast<uint32_t>(row->code)) continue;
            RemoveListItem(value, i);
            return 0;
        }
        return 0;
    });
}

// ---- Attributes ----

namespace Scope {
enum : int32_t { OneElement, AllOfDefinition, WholeDocument };
}

// The element, definition or document whose attribute goes. A name means a definition.
int32_t FindAttributeOwner(THRSTR* run, const Removal& removal, IdValue* owner) {
    HostId document = removal.document.object;
    if (!document) document = ActiveDocumentOrBook();
    *owner = {document, 0};
    if (!removal.from) return 0;
    uint32_t kind = 0;
    int32_t error = 0;
    IdValue given{};
    const HeapText name(GetArgAsIdOrString(run, removal.from, &kind, &given, &error));
    if (error) return error;
    if (!name) {
        *owner = given;
        return given.object ? 0 : Status::MissingObject;  // not the selected element
    }
    HostSetError(0);
    owner->object = ConvGetNamedObject(document, ObjectType::ElementDef, name.get());
    if (owner->object) return 0;
    return HostError() ? HostError() : HostErrors::NameNotFound;
}

int32_t RemoveUndefinedAttribute(IdValue owner, const char* name) {
    const bool isWhole = !owner.object || IsDocumentOrBook(owner.object);
    const int32_t scope = isWhole ? Scope::WholeDocument
                          : HostTypeOf(owner.object) == ObjectType::ElementDef
                              ? Scope::AllOfDefinition
                              : Scope::OneElement;
    return ConvDeleteUndefinedAttribute(DocumentOf(owner), name, scope, owner.object);
}

int32_t RemoveAttributeOfElement(IdValue owner, char* name) {
    HostId document = DocumentOf(owner);
    HostId element = owner.object;
    if (!element) {
        if (document)
            element =
                HostGetElementRange(document, document, PropertyCode::ElementSelection).begin.child;
        if (!element) return Status::MissingObject;
    }
    HostAttribute empty{};
    empty.name = name;
    const int32_t status =
        HostErrorOf(ConvSetAttributes, document, element, HostAttributeList{1, &empty});
    ConvDeleteUndefinedAttribute(document, name, Scope::OneElement, element);
    return status;
}

int32_t RemoveAttribute(THRSTR* run, ZymCommand* command, const Removal& removal) {
    if (!removal.attribute || !*removal.attribute)
        return MissingParameter(run, command, "Missing Attribute name");
    IdValue owner{};
    if (const int32_t status = FindAttributeOwner(run, removal, &owner)) return status;
    return removal.attributeForm == Removal::OfElement
               ? RemoveAttributeOfElement(owner, removal.attribute.get())
               : RemoveUndefinedAttribute(owner, removal.attribute.get());
}

// ---- Menus ----

int32_t RemoveFromMenu(THRSTR* run, ZymCommand* command, const Removal& removal) {
    if (!removal.from) return MissingParameter(run, command, "Missing Menu");
    HostId menu = 0;
    auto& from = const_cast<ZymCommandOption&>(*removal.from);
    if (const int32_t status = TakeMenuItem(run, from, ObjectType::Menu, &menu)) return status;
    const HostId item = removal.items.Chosen();
    if (!item) return MissingParameter(run, command, "Missing Menu/Command/Sep");
    return HostRemoveFromMenu(menu, item);
}

}  // namespace

int32_t ExecRemoveCommand(THRSTR* run, ZymCommand* command) {
    Removal removal;
    if (const int32_t status = FillFromOptions(run, command, Options, removal, nullptr))
        return status;
    if (removal.attributeForm) return RemoveAttribute(run, command, removal);
    if (removal.isMember) return RemoveMember(run, command, removal);
    return removal.property ? RemoveProperty(run, command, removal)
                            : RemoveFromMenu(run, command, removal);
}
