// Menus, their items and commands. They are objects of the session; an item can stand in several
// menus, with other neighbours in each, so a menu keeps the list of its items.
#pragma once

#include <vector>

#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct Menu : Object {
    using Object::Object;

    std::vector<HostId> items;
};

bool IsMenuItem(HostObjectType type);
Menu* FindMenu(HostId id);  // null when it is no menu
bool MenuHolds(HostId menu, HostId item);

// With a menu the item only leaves that one.
int32_t DeleteMenuItem(HostId menu, HostId item);

// The menus and commands that every session begins with.
void MakeStandardMenus();

}  // namespace framemaker
