// The numbers of the editor's commands, the names by which property files call them, and keyboard
// shortcuts as texts: "Ctrl+Shift+F5".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#define EDITOR_COMMAND(name, number) inline constexpr int32_t name = number;
#include "editor/settings/command_rows.inc"
#undef EDITOR_COMMAND

// A name that isn't known reads as a number: 0 for a word.
int32_t CommandIdFromName(const std::string& name);

// ---- Keys ----

// Modifiers in the upper half of a key code, a virtual key of Windows in the lower; 0 is no key.
namespace KeyModifier {
inline constexpr uint32_t Shift = 1;
inline constexpr uint32_t Control = 2;
inline constexpr uint32_t Alt = 4;
}  // namespace KeyModifier

uint32_t ParseShortcutKey(std::string_view text);
bool ShortcutMatches(uint32_t keyCode, uint32_t virtualKey, uint32_t modifiers);

struct UserShortcut {
    std::string key, command;
};
// "key|command|key|command|": a field without its "|" doesn't count.
std::vector<UserShortcut> ParseUserShortcuts(std::string_view text);
