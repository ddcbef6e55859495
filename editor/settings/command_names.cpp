#include "editor/settings/command_names.h"

#include "base/code_names.h"
#include "base/numbers.h"
#include "base/utilities.h"
#include "base/windows_api.h"

namespace {

constexpr CodeNameRow CommandNameTable[] = {
#define EDITOR_COMMAND(name, number) {number, #name},
#include "editor/settings/command_rows.inc"
#undef EDITOR_COMMAND
};

constexpr CodeNameRow NamedKeys[] = {
    {VK_LEFT, "Left"},
    {VK_RIGHT, "Right"},
    {VK_UP, "Up"},
    {VK_DOWN, "Down"},
    {VK_INSERT, "Insert"},
    {VK_END, "End"},
    {VK_HOME, "Home"},
    {VK_RETURN, "Enter"},
    {VK_SPACE, "Space"},
    {VK_TAB, "Tab"},
    {VK_ESCAPE, "Escape"},
    {VK_DELETE, "Delete"},
    {VK_PRIOR, "PageUp"},
    {VK_NEXT, "PageDown"},
    {VK_LWIN, "Win"},
    {VK_APPS, "Menu"},
    {VK_ADD, "KeypadPlus"},
    {VK_SUBTRACT, "KeypadMinus"},
    {VK_DECIMAL, "KeypadDecimal"},
    {VK_DIVIDE, "KeypadDivide"},
    {VK_MULTIPLY, "KeypadMultiply"},
};

// Keys that are numbered: "F5", "V200", "Keypad7".
struct NumberedKeys {
    std::string_view prefix;
    int32_t first, last, offset;
};
constexpr NumberedKeys KeyRanges[] = {
    {"F", 1, 12, VK_F1 - 1}, {"V", 1, 32767, 0}, {"Keypad", 0, 9, VK_NUMPAD0}};

// Takes every occurrence of the word out of the text.
bool Remove(std::string& text, std::string_view word) {
    size_t length = text.size();
    ReplaceAllOccurrences(text, word, "");
    return text.size() < length;
}

uint32_t VirtualKey(const std::string& name) {
    if (name.size() == 1) return VkKeyScanA(name[0]) & 0xFF;
    for (const NumberedKeys& keys : KeyRanges) {
        size_t length = keys.prefix.size();
        if (!name.starts_with(keys.prefix) || name.size() == length || !IsDigit(name[length])) {
            continue;
        }
        int32_t number = ParseInteger(name.c_str() + length);
        return number >= keys.first && number <= keys.last ? keys.offset + number : 0;
    }
    for (const CodeNameRow& key : NamedKeys) {
        if (name == key.name) return key.code;
    }
    return 0;
}

}  // namespace

int32_t CommandIdFromName(const std::string& name) {
    for (const CodeNameRow& command : CommandNameTable) {
        if (name == command.name) return command.code;
    }
    return ParseInteger(name.c_str());
}

uint32_t ParseShortcutKey(std::string_view text) {
    std::string name(text);
    uint32_t modifiers = 0;
    if (Remove(name, "Ctrl+")) modifiers |= KeyModifier::Control;
    if (Remove(name, "Shift+")) modifiers |= KeyModifier::Shift;
    if (Remove(name, "Alt+")) modifiers |= KeyModifier::Alt;
    uint32_t key = VirtualKey(name);
    return key ? modifiers << 16 | key : 0;
}

bool ShortcutMatches(uint32_t keyCode, uint32_t virtualKey, uint32_t modifiers) {
    if (virtualKey == VK_SHIFT || virtualKey == VK_CONTROL || !keyCode) return false;
    return (virtualKey | modifiers) <= 0xFFFF && keyCode == (modifiers << 16 | virtualKey);
}

std::vector<UserShortcut> ParseUserShortcuts(std::string_view text) {
    std::vector<UserShortcut> shortcuts;
    for (;;) {
        size_t key = text.find('|');
        size_t command = key == std::string_view::npos ? key : text.find('|', key + 1);
        if (command == std::string_view::npos) return shortcuts;
        shortcuts.push_back({std::string(text.substr(0, key)),
                             std::string(text.substr(key + 1, command - key - 1))});
        text.remove_prefix(command + 1);
    }
}
