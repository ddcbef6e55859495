#include "editor/shell/menu_bar.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/windows_api.h"
#include "editor/settings/command_names.h"

namespace {

constexpr int32_t MostTools = 50;

int32_t FindCommand(HMENU menu, int32_t command) {
    for (int32_t i = GetMenuItemCount(menu); i-- > 0;)
        if (GetMenuItemID(menu, i) == static_cast<UINT>(command)) return i;
    return -1;
}

void SetText(HMENU menu, int32_t position, std::wstring text) {
    MENUITEMINFOW item{.cbSize = sizeof item, .fMask = MIIM_STRING};
    item.dwTypeData = text.data();
    SetMenuItemInfoW(menu, position, true, &item);
}

// Walks all items below a menu, the deeper ones too.
template <class Action>
void ForEachItem(HMENU menu, const Action& action) {
    for (int32_t i = 0; i < GetMenuItemCount(menu); ++i) {
        action(menu, i);
        if (HMENU inner = GetSubMenu(menu, i)) ForEachItem(inner, action);
    }
}

ACCEL ToAccelerator(uint32_t key, int32_t command) {
    const uint32_t modifiers = key >> 16;
    BYTE flags = FVIRTKEY;
    if (modifiers & KeyModifier::Shift) flags |= FSHIFT;
    if (modifiers & KeyModifier::Control) flags |= FCONTROL;
    if (modifiers & KeyModifier::Alt) flags |= FALT;
    return {flags, static_cast<WORD>(key), static_cast<WORD>(command)};
}

}  // namespace

std::wstring GetMenuText(HMENU menu, int32_t position) {
    std::wstring text(GetMenuStringW(menu, position, nullptr, 0, MF_BYPOSITION) + 1, L'\0');
    text.resize(
        GetMenuStringW(menu, position, text.data(), static_cast<int>(text.size()), MF_BYPOSITION));
    return text;
}

MenuBar::~MenuBar() {
    if (accelerators_) DestroyAcceleratorTable(accelerators_);
}

void MenuBar::Attach(HWND window) {
    window_ = window;
    bar_ = GetMenu(window);
    changed_ = true;
}

void MenuBar::Translate(const std::function<std::string(const std::string&)>& translate) {
    ForEachItem(bar_, [&](HMENU menu, int32_t position) {
        const std::wstring text = GetMenuText(menu, position);
        if (text.empty()) return;
        const size_t tab = std::min(text.find(L'\t'), text.size());
        const std::string caption = translate(WideToText(text.substr(0, tab).c_str()));
        SetText(menu, position, TextToWide(caption.c_str()) + text.substr(tab));
    });
    DrawMenuBar(window_);
}

// ---- Items ----

void MenuBar::SetEntry(int32_t submenu, int32_t position, int32_t command, const std::string& text,
                       const std::string& shortcut) {
    HMENU menu = GetSubMenu(bar_, submenu);
    if (!menu) return;
    changed_ = true;
    if (text.empty()) {
        MENUITEMINFOW separator{.cbSize = sizeof separator, .fMask = MIIM_FTYPE | MIIM_ID};
        separator.fType = MFT_SEPARATOR;
        separator.wID = command;
        InsertMenuItemW(menu, position, true, &separator);
        return;
    }
    const std::string whole = ParseShortcutKey(shortcut) ? text + "\t" + shortcut : text;
    const std::wstring label = TextToWide(whole.c_str());
    const int32_t found = FindCommand(menu, command);
    if (found >= 0)
        SetText(menu, found, label);
    else
        InsertMenuW(menu, position, MF_BYPOSITION | MF_STRING, command, label.c_str());
}

void MenuBar::DeleteEntry(int32_t submenu, int32_t command) {
    if (!command) {
        DeleteMenu(bar_, submenu, MF_BYPOSITION);
        DrawMenuBar(window_);
        changed_ = true;
    } else if (HMENU menu = GetSubMenu(bar_, submenu)) {
        if (const int32_t found = FindCommand(menu, command); found >= 0) {
            DeleteMenu(menu, found, MF_BYPOSITION);
            changed_ = true;
        }
    }
}

void MenuBar::Check(int32_t command, bool on) {
    CheckMenuItem(bar_, command, MF_BYCOMMAND | (on ? MF_CHECKED : MF_UNCHECKED));
}
void MenuBar::Enable(int32_t command, bool enabled) {
    EnableMenuItem(bar_, command, MF_BYCOMMAND | (enabled ? MF_ENABLED : MF_GRAYED));
}

// ---- Keys ----

void MenuBar::CollectShortcuts(HMENU menu, std::vector<Shortcut>& shortcuts) const {
    ForEachItem(menu, [&](HMENU inner, int32_t position) {
        const std::wstring text = GetMenuText(inner, position);
        const size_t tab = text.find(L'\t');
        if (tab == text.npos) return;
        const uint32_t key = ParseShortcutKey(WideToText(text.substr(tab + 1).c_str()));
        if (key) shortcuts.push_back({key, static_cast<int32_t>(GetMenuItemID(inner, position))});
    });
}

void MenuBar::RefreshShortcuts() {
    if (!changed_) return;
    changed_ = false;
    shortcuts_.clear();
    CollectShortcuts(bar_, shortcuts_);
    // Alt and a digit show one of the first ten buffers.
    for (int32_t i = 0; i < 10; ++i)
        shortcuts_.push_back({KeyModifier::Alt << 16 | ('0' + (i + 1) % 10u), IDM_BUFFER + i});
    std::vector<ACCEL> table;
    for (const Shortcut& shortcut : shortcuts_)
        table.push_back(ToAccelerator(shortcut.key, shortcut.command));
    if (accelerators_) DestroyAcceleratorTable(accelerators_);
    accelerators_ = CreateAcceleratorTableW(table.data(), static_cast<int>(table.size()));
}

bool MenuBar::TranslateKey(MSG* message) {
    RefreshShortcuts();
    return accelerators_ && TranslateAcceleratorW(window_, accelerators_, message);
}

int32_t MenuBar::FindTool(uint32_t virtualKey, uint32_t modifiers) {
    RefreshShortcuts();
    for (const Shortcut& shortcut : shortcuts_)
        if (shortcut.command >= IDM_TOOLS && shortcut.command < IDM_TOOLS + MostTools &&
            ShortcutMatches(shortcut.key, virtualKey, modifiers))
            return shortcut.command;
    return 0;
}
