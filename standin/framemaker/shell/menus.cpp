/*
 * Keeps menus, commands and separators as session objects, while each menu's own list of ids
 * decides membership and order. Neighbours are therefore worked out from that list at each
 * request, and setting one moves the item within it. The calls to define, add and remove change
 * the same lists, which the menu bar reads when it is rebuilt. A list should hold an id once and
 * only ids of living objects; the functions here keep to that when they add and delete.
 */
#include "standin/framemaker/shell/menus.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/objects/type_chain.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr HostObjectType itemTypes[] = {ObjectType::Menu, ObjectType::Command,
                                        ObjectType::MenuItemSeparator};

Menu* FirstMenu() {
    return static_cast<Menu*>(SessionObjects().First(ObjectType::Menu));
}
Menu* NextMenu(HostId after) {
    return static_cast<Menu*>(SessionObjects().Next(after));
}

Menu* FirstMenuWith(HostId item) {
    Menu* menu = FirstMenu();
    while (menu && !std::ranges::count(menu->items, item)) menu = NextMenu(menu->id);
    return menu;
}

// ---- Neighbours. The menu stands in the place of the document; without one the first menu that
// holds the item counts. ----

Menu* MenuOf(const Target& target) {
    return target.document ? FindMenu(target.document) : FirstMenuWith(target.object->id);
}

template <int direction>
Value GetNeighbour(const Target& target) {
    // Without a menu there are no neighbours, and the answer is id 0.
    Menu* menu = MenuOf(target);
    if (!menu) return Value::Id(0);
    auto place = std::ranges::find(menu->items, target.object->id) - menu->items.begin();
    auto neighbour = place + direction;
    // Signed arithmetic matters here: the first item's previous place is -1, which fails the test
    // and gives 0.
    bool there = neighbour >= 0 && neighbour < std::ssize(menu->items);
    return Value::Id(there ? menu->items[neighbour] : 0);
}

// Moves the item so that it gets this neighbour; 0 moves it to that end of the menu.
template <int direction>
int32_t SetNeighbour(const Target& target, const Value& value) {
    Menu* menu = MenuOf(target);
    HostId neighbour = value.Record().object;
    HostId item = target.object->id;
    // An item in no menu has no neighbours already, so setting none succeeds.
    if (!menu && !neighbour) return 0;
    // The checks come before the list is touched, so a refused request leaves the order as it was.
    if (!menu || (neighbour && !MenuHolds(menu->id, neighbour))) return HostErrors::NotInMenu;
    if (neighbour == item) return HostErrors::BadObjId;
    // Taken out before the places are looked up, since erasing shifts the items and invalidates
    // iterators.
    std::erase(menu->items, item);
    auto place = direction > 0 ? menu->items.end() : menu->items.begin();
    // With {A, B, C}, making C the next of A leaves {B, C} and inserts at C: {B, A, C}. Making C
    // the previous of A inserts one place further: {B, C, A}.
    if (neighbour) place = std::ranges::find(menu->items, neighbour) + (direction < 0);
    menu->items.insert(place, item);
    return 0;
}

Value GetFirstItem(const Target& target) {
    // The cast holds because AddMenuRules attaches this getter to menus alone.
    auto& items = static_cast<Menu*>(target.object)->items;
    return Value::Id(items.empty() ? 0 : items.front());
}

// ---- The session's chains: all menus, then all commands, then all separators ----

Value GetFirstItemInSession(const Target&) {
    return IdOrNone(FirstOfTypes(SessionObjects(), itemTypes));
}
Value GetNextItemInSession(const Target& target) {
    return IdOrNone(NextOfTypes(SessionObjects(), itemTypes, *target.object));
}
Value GetFirstCommand(const Target&) {
    return IdOrNone(SessionObjects().First(ObjectType::Command));
}

// ---- The calls ----

bool IsTaken(HostObjectType type, const char* tag) {
    // A missing or empty tag counts as taken, so both define calls refuse it with the error for a
    // duplicate name.
    return !tag || !*tag || SessionObjects().FindNamed(type, tag);
}

HostId DefineMenu(const char* tag, const char* label) {
    if (IsTaken(ObjectType::Menu, tag)) return Fail(HostErrors::DupName), 0;
    // Made as a Menu and not as a plain Object, which the casts from ObjectType::Menu to Menu* in
    // this file rely on.
    Object& menu = SessionObjects().Make<Menu>(ObjectType::Menu);
    menu.Set(Name, Value::String(tag));
    menu.Set(Label, Value::String(label ? label : ""));
    menu.Set(MenuItemIsEnabled, Value::Integer(1));
    return menu.id;
}

HostId DefineCommand(int32_t number, const char* tag, const char* label, const char* shortcut) {
    if (IsTaken(ObjectType::Command, tag)) return Fail(HostErrors::DupName), 0;
    Object& command = SessionObjects().Make(ObjectType::Command);
    command.Set(Name, Value::String(tag));
    command.Set(Label, Value::String(label ? label : ""));
    command.Set(Fcode, Value::Integer(number));
    // The same number goes into both properties: the menu bar passes on Fcode, and a client's
    // command is recognised by CommandNum.
    command.Set(CommandNum, Value::Integer(number));
    command.Set(MenuItemIsEnabled, Value::Integer(1));
    if (shortcut && *shortcut) command.Set(KeyboardShortcuts, Value::Strings({shortcut}));
    return command.id;
}

int32_t AddToMenu(HostId menuId, HostId item) {
    Menu* menu = FindMenu(menuId);
    if (!menu) return Fail(HostErrors::NotMenu);
    // The type is read from the id itself, so the object must also be looked up to learn whether
    // it exists.
    if (!IsMenuItem(HostTypeOf(item)) || !SessionObjects().Find(item))
        return Fail(HostErrors::NotCommand);
    // Only direct membership in itself is refused. Two menus can still hold each other, which is
    // why the menu bar limits its depth.
    if (item == menuId) return Fail(HostErrors::BadOperation);
    // Adding an item again succeeds without a second entry, since neighbours are found by the
    // first place of an id.
    if (!MenuHolds(menuId, item)) menu->items.push_back(item);
    return 0;
}

int32_t RemoveFromMenu(HostId menuId, HostId item) {
    Menu* menu = FindMenu(menuId);
    if (!menu) return Fail(HostErrors::NotMenu);
    return std::erase(menu->items, item) ? 0 : Fail(HostErrors::NotInMenu);
}

}  // namespace

bool IsMenuItem(HostObjectType type) {
    return std::ranges::count(itemTypes, type) != 0;
}

Menu* FindMenu(HostId id) {
    // The type is checked before the cast, so an id of another type gives null.
    return HostTypeOf(id) == ObjectType::Menu ? static_cast<Menu*>(SessionObjects().Find(id))
                                              : nullptr;
}

bool MenuHolds(HostId menuId, HostId item) {
    Menu* menu = FindMenu(menuId);
    return menu && std::ranges::count(menu->items, item);
}

int32_t DeleteMenuItem(HostId menu, HostId item) {
    if (menu) return RemoveFromMenu(menu, item);
    // Without a menu the object itself goes. Its id leaves the lists first, because the menu bar
    // uses the object behind each id without a check for null.
    for (Menu* holder = FirstMenu(); holder; holder = NextMenu(holder->id))
        std::erase(holder->items, item);
    SessionObjects().Delete(item);
    return 0;
}

void MakeStandardMenus() {
    // One existing menu is enough to skip the work, so a repeated call adds nothing.
    if (SessionObjects().First(ObjectType::Menu)) return;
    struct Item {
        const char* menu;
        int32_t code;  // 0 for a menu
        const char* tag;
        const char* label;
    };
    // A parent must stand before its items: the loop looks it up by tag and uses the result at
    // once.
    constexpr Item items[] = {
        {nullptr, 0, "MainMenu", ""},
        {"MainMenu", 0, "FileMenu", "&File"},
        {"FileMenu", CommandCode::KBDNEW, "New", "&New..."},
        {"FileMenu", CommandCode::KBDOPEN, "Open", "&Open..."},
        {"FileMenu", CommandCode::KBDSAVE, "Save", "&Save"},
        {"FileMenu", CommandCode::KBDQUITALL, "Exit", "E&xit"},
        {"MainMenu", 0, "EditMenu", "&Edit"},
        {"EditMenu", CommandCode::KBDCOPY, "Copy", "&Copy"},
        {"EditMenu", CommandCode::KBDPASTE, "Paste", "&Paste"},
    };
    for (const Item& item : items) {
        // The number is 0 so that these commands are not taken for a client's; their real code is
        // set afterwards, in Fcode alone.
        HostId made = item.code ? DefineCommand(0, item.tag, item.label, nullptr)
                                : DefineMenu(item.tag, item.label);
        if (item.code) SessionObjects().Find(made)->Set(Fcode, Value::Integer(item.code));
        // The one entry without a parent gets MenuType 1, by which FindMenuBar recognises the bar.
        if (item.menu)
            AddToMenu(SessionObjects().FindNamed(ObjectType::Menu, item.menu)->id, made);
        else
            SessionObjects().Find(made)->Set(MenuType, Value::Integer(1));
    }
}

void AddMenuRules(PropertyRules& rules) {
    // The three item types share the neighbour rules, so a submenu or separator can be moved just
    // like a command.
    for (HostObjectType type : itemTypes) {
        rules.Derive(type, NextMenuItemInMenu, GetNeighbour<1>, SetNeighbour<1>);
        rules.Derive(type, PrevMenuItemInMenu, GetNeighbour<-1>, SetNeighbour<-1>);
        rules.Derive(type, NextMenuItemInSession, GetNextItemInSession);
    }
    rules.Derive(ObjectType::Menu, FirstMenuItemInMenu, GetFirstItem);
    rules.Derive(ObjectType::Command, NextCommandInSession, GetNextInSession);
    rules.Derive(ObjectType::Session, FirstMenuItemInSession, GetFirstItemInSession);
    rules.Derive(ObjectType::Session, FirstCommandInSession, GetFirstCommand);
}

void ServeMenus(HostCallTable& calls) {
    calls.DefineMenu = DefineMenu;
    calls.DefineCommand = DefineCommand;
    calls.AddToMenu = AddToMenu;
    calls.RemoveFromMenu = RemoveFromMenu;
}

}  // namespace framemaker
