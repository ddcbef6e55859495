// What scripts add to the host's menus.
#include <algorithm>

#include "base/format.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/binding/session.h"

namespace KyxFm {

namespace {

int32_t lastMenuNumber = 2000;  // of all sessions; a command's number too

std::string NameOrNumber(const std::string& name, const char* format) {
    return name.empty() ? FormatText(format, lastMenuNumber) : name;
}

HostId DefineInHost(HostObjectType kind, const std::string& name, const std::string& label,
                    const std::string& shortcut) {
    if (kind != ObjectType::MenuItemSeparator && label.empty()) return 0;
    ++lastMenuNumber;
    switch (kind) {
        case ObjectType::Menu:
            return ConvDefineMenu(NameOrNumber(name, "KyxMenu%d").c_str(), label.c_str());
        case ObjectType::Command:
            return ConvDefineCommand(lastMenuNumber, NameOrNumber(name, "KyxMenuCmd%d").c_str(),
                                     label.c_str(), shortcut.c_str());
        default:
            return ConvNewNamedObject(0, kind, NameOrNumber(name, "KyxMenuSep%d").c_str());
    }
}

}  // namespace

const EFmMenuObjectT* KYxSessionT::NewMenuObject(HostObjectType kind, const std::string& name,
                                                 const std::string& label,
                                                 const std::string& shortcut) {
    HostSetError(0);
    const HostId id = DefineInHost(kind, name, label, shortcut);
    if (!id || HostError()) return nullptr;
    const int32_t number = kind == ObjectType::Command ? lastMenuNumber : 0;
    menuObjects_.push_back(std::make_unique<EFmMenuObjectT>(EFmMenuObjectT{id, kind, number}));
    return menuObjects_.back().get();
}

const EFmMenuObjectT* KYxSessionT::FindMenuObject(HostId id) const {
    const auto found =
        std::ranges::find_if(menuObjects_, [id](const auto& object) { return object->id == id; });
    return found == menuObjects_.end() ? nullptr : found->get();
}

bool KYxSessionT::MadeCommand(int32_t number) const {
    return std::ranges::any_of(
        menuObjects_, [number](const auto& object) { return object->commandNumber == number; });
}

void KYxSessionT::DeleteMenuObject(HostId id) {
    std::erase_if(menuObjects_, [id](const auto& object) { return object->id == id; });
    RemoveMenuItemEverywhere(id);
}

// The place of an item that was removed is gone, so the next one is read before.
int32_t RemoveMenuItem(HostId menu, HostId item) {
    int32_t error = 0;
    HostId at = HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu);
    while (at) {
        const HostId next = HostGetId(menu, at, PropertyCode::NextMenuItemInMenu);
        if (at == item) {
            HostSetError(0);
            HostRemoveFromMenu(menu, item);
            if (HostError()) error = HostError();
        }
        at = next;
    }
    return error;
}

int32_t RemoveMenuItemEverywhere(HostId item) {
    int32_t error = 0;
    HostId at = HostGetId(0, 0, PropertyCode::FirstMenuItemInSession);
    while (at) {
        const HostId next = HostGetId(0, at, PropertyCode::NextMenuItemInSession);
        if (HostTypeOf(at) == ObjectType::Menu)
            if (const int32_t failure = RemoveMenuItem(at, item)) error = failure;
        at = next;
    }
    return error;
}

}  // namespace KyxFm
