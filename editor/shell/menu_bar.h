// The menu bar of the editor's window and the keys that its items name behind a tab.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct HACCEL__;
struct HMENU__;
struct HWND__;
struct tagMSG;

class MenuBar {
  public:
    MenuBar() = default;
    MenuBar(const MenuBar&) = delete;
    MenuBar& operator=(const MenuBar&) = delete;
    ~MenuBar();

    void Attach(HWND__* window);
    // Every caption, without its key.
    void Translate(const std::function<std::string(const std::string&)>& translate);

    void SetEntry(int32_t submenu, int32_t position, int32_t command, const std::string& text,
                  const std::string& shortcut);
    void DeleteEntry(int32_t submenu, int32_t command);
    void Check(int32_t command, bool on);
    void Enable(int32_t command, bool enabled);

    // Sends the command whose key it is.
    bool TranslateKey(tagMSG* message);
    // The user's tool with this key, or 0.
    int32_t FindTool(uint32_t virtualKey, uint32_t modifiers);

  private:
    struct Shortcut {
        uint32_t key;
        int32_t command;
    };
    void CollectShortcuts(HMENU__* menu, std::vector<Shortcut>& shortcuts) const;
    void RefreshShortcuts();

    HWND__* window_ = nullptr;
    HMENU__* bar_ = nullptr;
    HACCEL__* accelerators_ = nullptr;
    std::vector<Shortcut> shortcuts_;
    bool changed_ = true;
};

std::wstring GetMenuText(HMENU__* menu, int32_t position);
