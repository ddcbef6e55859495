/*
 * Builds a Windows menu from the session's menu objects and turns a chosen item number back into a
 * command, whose Fcode goes to RunFunction. The Windows menu is a copy: later changes to the
 * objects show only after another refresh.
 */
#include "standin/framemaker/shell/menu_bar.h"

#include "base/windows_api.h"
#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/shell/functions.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

namespace {

// Windows numbers a menu's items with 16 bits: the id of a command without its type.
HostId CommandById(int windowsNumber) {
    // The type stands in the bits from 24 up, so number 5 becomes the command whose low bits are
    // 5. MakeWindowsMenu cut the id to 16 bits.
    return ObjectType::Command << 24 | windowsNumber;
}

UINT StateOf(const Object& command) {
    // A command marked as enabled is still grey when its code would do nothing.
    bool isEnabled = command.Int(PropertyCode::MenuItemIsEnabled) &&
                     HasFunction(command.Int(PropertyCode::Fcode));
    return (isEnabled ? MF_ENABLED : MF_GRAYED) |
           (command.Int(PropertyCode::CheckMarkIsOn) ? MF_CHECKED : MF_UNCHECKED);
}

constexpr int deepestMenu = 10;  // a menu can be made to hold itself

HMENU MakeWindowsMenu(const Menu& menu, HMENU made, int depth) {
    for (HostId id : menu.items) {
        const Object* item = SessionObjects().Find(id);
        std::wstring label = HostTextToWide(item->Text(PropertyCode::Label), TextEncoding());
        const Menu* submenu = FindMenu(id);
        // At depth 10 a submenu becomes a plain item, which ends the recursion for menus that hold
        // each other.
        if (submenu && depth < deepestMenu)
            AppendMenuW(
                made, MF_POPUP,
                reinterpret_cast<UINT_PTR>(MakeWindowsMenu(*submenu, CreatePopupMenu(), depth + 1)),
                label.c_str());
        else if (item->Type() == ObjectType::MenuItemSeparator)
            AppendMenuW(made, MF_SEPARATOR, 0, nullptr);
        else
            AppendMenuW(made, MF_STRING | StateOf(*item), id & 0xFFFF, label.c_str());
    }
    return made;
}

const Menu* FindMenuBar() {
    Object* menu = SessionObjects().First(ObjectType::Menu);
    while (menu && menu->Int(PropertyCode::MenuType) != 1) menu = SessionObjects().Next(menu->id);
    return static_cast<Menu*>(menu);
}

}  // namespace

void RefreshMenuBar(HWND window) {
    // Fetched before SetMenu replaces it, because SetMenu does not destroy the former menu.
    HMENU old = GetMenu(window);
    if (const Menu* bar = FindMenuBar()) SetMenu(window, MakeWindowsMenu(*bar, CreateMenu(), 0));
    DestroyMenu(old);
}

void ChooseFromMenuBar(int windowsNumber) {
    if (Object* command = SessionObjects().Find(CommandById(windowsNumber)))
        RunFunction(command->Int(PropertyCode::Fcode));
}

}  // namespace framemaker
