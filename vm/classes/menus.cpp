// FmMenuObject, FmMenu and FmCommand.
#include "engine/client/script_menu_items.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"

namespace KyxFm {

namespace {

// An item that the session knows, or that a script made, is deleted through the session, so that
// its record goes too. Other items belong to the host alone and are deleted there, with 0 as the
// document because menu items stand in none. Both ways end in the host's error word, cleared
// beforehand.
KyxHandle DeleteItem(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    if (call.session.FindMenuObject(self) || IsMadeByScript(self))
        call.session.DeleteMenuObject(self);
    else
        HostDeleteObject(0, self);
    return ErrorResult(call.session);
}

// Without an FmMenu as first argument the item leaves all menus, and the result is the number that
// this operation returns. With one it leaves that menu alone, and the result is the host's error
// instead.
KyxHandle RemoveFrom(VmCall& call) {
    const HostId self = SelfId(call);
    const bool isMenu = call.Has(0) && call.session.IsInstanceOf(call.Argument(0), u"FmMenu");
    if (!isMenu) return call.session.NewInteger(RemoveMenuItemEverywhere(self));
    const HostId menu = GetObjectIds(call.session, call.Argument(0)).object;
    HostSetError(0);
    HostRemoveFromMenu(menu, self);
    return ErrorResult(call.session);
}

// Puts an item next to another one of this menu.
template <HostProperty neighbour>
KyxHandle SetNeighbour(VmCall& call) {
    const KYxSessionT& session = call.session;
    // Gives 0 for a missing argument and for one that is no FmMenuObject, so both cases are
    // handled alike below.
    const auto itemAt = [&](int32_t index) {
        const bool isItem =
            call.Has(index) && session.IsInstanceOf(call.Argument(index), FmClass::FmMenuObject);
        return isItem ? GetObjectIds(session, call.Argument(index)).object : 0;
    };
    const HostId menu = SelfId(call), item = itemAt(0), other = itemAt(1);
    HostSetError(0);
    // Only the menu and the item are required. A neighbour of 0 is still passed to the host as the
    // new value of the property.
    if (menu && item) HostSetId(menu, item, neighbour, other);
    return ErrorResult(session);
}

KyxHandle AddToMenus(VmCall& call) {
    const KYxSessionT& session = call.session;
    const HostId self = SelfId(call);
    // Takes any number of menus, as objects or by name, and stops at the first missing argument.
    // Menus added before a bad argument keep the item.
    for (int32_t i = 0; call.Has(i); ++i) {
        const KyxHandle target = call.Argument(i);
        HostId menu = 0;
        if (session.IsInstanceOf(target, u"FmMenu"))
            menu = GetObjectIds(session, target).object;
        else if (session.IsString(target))
            menu = ConvGetNamedObject(0, ObjectType::Menu, session.ToString(target).c_str());
        else
            session.RaiseErrorByName(call.scope, u"TypeError", u"Invalid Menu type");
        // A menu of 0 is passed over, so the loop can go on to the next argument.
        if (menu) HostAddToMenu(menu, self);
    }
    return 0;
}

// ---- The method that a command calls ----

KyxHandle AccessMethod(VmCall& call) {
    KYxSessionT& session = call.session;
    const EFmMenuObjectT* command = session.FindMenuObject(SelfId(call));
    // Without an argument this reads the bound method, and a command that the session does not
    // know has no value.
    if (!call.Has(0)) return command ? session.BoundMethod(call.scope, command->commandNumber) : 0;
    const int32_t number = command ? command->commandNumber : 0;
    // A plain method is first wrapped in a MethodRef that holds this command as its object, and an
    // existing reference is taken as it is.
    const KyxHandle method = ReadMethodRef(call, call.Argument(0));
    if (!method) call.Raise(u"TypeError", u"Invalid method type");
    session.BindCommand(call.scope, number, method);
    return 0;
}

KyxHandle AccessCommandNumber(VmCall& call) {
    // Assigning to CommandNum binds a method, exactly as mr does. Reading differs: it gives the
    // host's number, not the method.
    if (call.Has(0)) return AccessMethod(call);
    return call.session.NewInteger(HostGetInt(0, SelfId(call), PropertyCode::CommandNum));
}

constexpr MethodRow ItemMethods[] = {
    {u"delete", Native<DeleteItem>},
    {u"removeFrom", Native<RemoveFrom>},
    {u"setNextMenuItemInMenu", Native<SetNeighbour<PropertyCode::NextMenuItemInMenu>>},
    {u"setPrevMenuItemInMenu", Native<SetNeighbour<PropertyCode::PrevMenuItemInMenu>>},
};
constexpr MethodRow MenuMethods[] = {{u"addToMenu", Native<AddToMenus>}};
constexpr MethodRow CommandMethods[] = {
    {u"mr", Native<AccessMethod>},
    {u"addToMenu", Native<AddToMenus>},
};
constexpr MemberRow CommandMembers[] = {{"CommandNum", Native<AccessCommandNumber>}};

}  // namespace

constinit const std::span<const MethodRow> FmMenuObjectMethods = ItemMethods;
constinit const std::span<const MethodRow> FmMenuMethods = MenuMethods;
constinit const std::span<const MethodRow> FmCommandMethods = CommandMethods;

MemberRow FindCommandMember(const std::string& name) {
    return FindOwnOrObjectMember(CommandMembers, name);
}

}  // namespace KyxFm
