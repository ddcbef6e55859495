// What scripts add to the host's menus.
#include <algorithm>

#include "base/format.h"
#include "engine/client/script_menu_items.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/binding/session.h"

namespace KyxFm {

namespace {

int32_t lastMenuNumber = 2000;  // of all sessions; a command's number too

}  // namespace

const EFmMenuObjectT* KYxSessionT::NewMenuObject(HostObjectType kind, const std::string& name,
                                                 const std::string& label,
                                                 const std::string& shortcut) {
    HostSetError(0);
    if (kind != ObjectType::MenuItemSeparator && label.empty()) return nullptr;
    ++lastMenuNumber;
    const char* format = kind == ObjectType::Menu      ? "KyxMenu%d"
                         : kind == ObjectType::Command ? "KyxMenuCmd%d"
                                                       : "KyxMenuSep%d";
    const std::string tag = name.empty() ? FormatText(format, lastMenuNumber) : name;
    NewMenuItem item{kind, tag.c_str(), label.c_str(), shortcut.c_str(), lastMenuNumber};
    const HostId id = MakeMenuItem(item);
    if (!id || HostError()) return nullptr;
    const int32_t number = kind == ObjectType::Command ? item.number : 0;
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
    TakeAwayMenuItem(id);
}

}  // namespace KyxFm
