/*
 * Makes menu items in the host for scripts and keeps a record of them in
 * `engineState->scriptMenuItems`. Making one tries `Define` first and `TakeOver` when that yields
 * no id; `MakeMenuItem` then writes the record. Taking one away removes it from the menus and
 * deletes it in the host. The record is then erased, or marked as left when the deletion fails,
 * and that mark is what lets `TakeOver` hand the item out again later.
 */
#include "engine/client/script_menu_items.h"

#include <algorithm>

#include "engine/client/installed_scripts.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"

namespace {

HostId Define(const NewMenuItem& item) {
    switch (item.type) {
        case ObjectType::Menu:
            return ConvDefineMenu(item.tag, item.label);
        case ObjectType::Command:
            return ConvDefineCommand(item.number, item.tag, item.label, item.shortcut);
        default:
            return ConvNewNamedObject(0, item.type, item.tag);
    }
}

// Null without an engine state or a record, so an id of 0 from a failed lookup can be passed on
// without a test.
ScriptMenuItem* Find(HostId id) {
    if (!engineState) return nullptr;
    auto& items = engineState->scriptMenuItems;
    const auto found = std::ranges::find(items, id, &ScriptMenuItem::id);
    return found == items.end() ? nullptr : &*found;
}

HostId TakeOver(NewMenuItem& item) {
    // Read before the lookup, which could replace it. When the name can't be taken over it is put
    // back, so the caller learns why the item was refused.
    const int32_t refusal = HostError();
    const HostId former = ConvGetNamedObject(0, item.type, item.tag);
    const ScriptMenuItem* known = Find(former);
    const bool isFree = known && known->isLeft;
    HostSetError(isFree ? 0 : refusal);
    if (!isFree) return 0;
    if (item.type != ObjectType::MenuItemSeparator)
        ConvSetString(0, former, PropertyCode::Label, item.label);
    if (item.type == ObjectType::Command) {
        char* shortcut = const_cast<char*>(item.shortcut);
        // The count is 0 or 1: an empty shortcut gives an empty list, so the one of the former
        // command doesn't stay behind.
        ConvSetStrings(0, former, PropertyCode::KeyboardShortcuts, {*shortcut != 0, &shortcut});
        // The caller must go by this number and not by the one it proposed.
        item.number = HostGetInt(0, former, PropertyCode::CommandNum);
    }
    return former;
}

}  // namespace

HostId MakeMenuItem(NewMenuItem& item) {
    HostId made = Define(item);
    if (!made) made = TakeOver(item);
    // Without an engine state the item exists in the host, but nothing records it.
    if (!made || !engineState) return made;
    ScriptMenuItem* known = Find(made);
    if (!known) known = &engineState->scriptMenuItems.emplace_back();
    // Only a resident run is kept as the maker. Items of other runs get a record with no maker, so
    // `TakeAwayMenuItemsOf` doesn't find them, though `IsMadeByScript` is true for them.
    const bool isInstalled = item.maker && item.maker->resident;
    *known = {made, Link<THRSTR>(isInstalled ? item.maker : nullptr)};
    if (item.type == ObjectType::Menu) PlaceStandardItems();
    return made;
}

HostId DefineMenuCommand(THRSTR& run, const char* tag, const char* label, const char* shortcut,
                         const char* procedureName) {
    // The procedure is looked for before the host is asked, so a wrong name leaves no command
    // behind.
    if (!tag || !label || !FindScriptProc(&run, run.mainScript.Get(), procedureName)) return 0;
    NewMenuItem item{ObjectType::Command, tag, label, shortcut ? shortcut : "",
                     nextCommandNumber,   &run};
    const uint32_t command = MakeMenuItem(item);
    if (!command) return 0;
    // The counter moves on only when its number was used. At 7, a new command takes 7 and the next
    // gets 8; one taken over with number 3 leaves 7 free.
    if (item.number == nextCommandNumber) ++nextCommandNumber;
    run.menuCommands.push_front({item.number, command, tag, procedureName});
    return command;
}

bool IsMadeByScript(HostId menuItem) {
    return Find(menuItem);
}

bool IsTakenAway(HostId menuItem) {
    const ScriptMenuItem* known = Find(menuItem);
    return known && known->isLeft;
}

int32_t TakeAwayMenuItem(HostId item) {
    // Asked now, as the id may stand for nothing once the item is deleted.
    const bool isMenu = HostTypeOf(item) == ObjectType::Menu;
    RemoveMenuItemEverywhere(item);
    // Errors from the removal are dropped here, so what is returned tells of the deletion alone.
    HostSetError(0);
    HostDeleteObject(0, item);
    const int32_t error = HostError();
    if (ScriptMenuItem* known = Find(item)) {
        if (error)
            *known = {.id = item, .isLeft = true};
        else
            std::erase_if(engineState->scriptMenuItems,
                          [item](const auto& each) { return each.id == item; });
    }
    if (isMenu) PlaceStandardItems();
    return error;
}

void TakeAwayMenuItemsOf(const THRSTR& run) {
    if (!engineState) return;
    auto& items = engineState->scriptMenuItems;
    const auto isMade = [&run](const ScriptMenuItem& item) { return item.maker.Get() == &run; };
    // The search starts afresh each time because `TakeAwayMenuItem` may erase the record. It comes
    // to an end even if the host refuses, since a record marked as left has lost its maker.
    for (auto item = std::ranges::find_if(items, isMade); item != items.end();
         item = std::ranges::find_if(items, isMade))
        TakeAwayMenuItem(item->id);
}

// The place of an item that was removed is gone, so the next one is read before.
static int32_t RemoveMenuItem(HostId menu, HostId item) {
    int32_t error = 0;
    HostId at = HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu);
    while (at) {
        const HostId next = HostGetId(menu, at, PropertyCode::NextMenuItemInMenu);
        if (at == item) {
            HostSetError(0);
            HostRemoveFromMenu(menu, item);
            if (HostError()) error = HostError();
        }
        // The walk goes on after a match, so an item that stands in the menu twice is removed
        // twice.
        at = next;
    }
    return error;
}

int32_t RemoveMenuItemEverywhere(HostId item) {
    int32_t error = 0;
    HostId at = HostGetId(0, 0, PropertyCode::FirstMenuItemInSession);
    while (at) {
        const HostId next = HostGetId(0, at, PropertyCode::NextMenuItemInSession);
        // A later success doesn't clear an earlier failure: with results -1, 0 and -3 from three
        // menus, -3 is returned.
        if (HostTypeOf(at) == ObjectType::Menu)
            if (const int32_t failure = RemoveMenuItem(at, item)) error = failure;
        at = next;
    }
    return error;
}
