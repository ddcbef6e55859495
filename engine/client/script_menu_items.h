// Menus, commands and separators that scripts of both languages make.
//
// They go with their script when that is uninstalled. Should the host keep one even so, it refuses
// another one of that name: whoever makes that gets the old one. The host's own items, and those of
// scripts that are there, are nobody's to take.
#pragma once

#include <cstdint>

#include "hostkit/calls.h"

struct THRSTR;

struct NewMenuItem {
    HostObjectType type;
    const char* tag;
    const char* label = "";
    const char* shortcut = "";
    int32_t number = 0;  // of a command
    THRSTR* maker = nullptr;
};

// 0 when the host refuses. A command that is taken over keeps its number, which the item gets.
HostId MakeMenuItem(NewMenuItem& item);
// A command that calls a procedure of the run's script. 0 without that, or when the host refuses.
HostId DefineMenuCommand(THRSTR& run, const char* tag, const char* label, const char* shortcut,
                         const char* procedureName);
bool IsMadeByScript(HostId menuItem);
bool IsTakenAway(HostId menuItem);  // and the host has kept it
// The host's error, or 0.
int32_t TakeAwayMenuItem(HostId item);
void TakeAwayMenuItemsOf(const THRSTR& run);

// Takes an item out of the host's menus. The last error, or 0.
int32_t RemoveMenuItemEverywhere(HostId item);
