// The registry. Scripts have a group of the product for themselves; other places are open to read,
// and to change only for a run that is allowed to.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "objects/services/environment.h"

struct HKEY__;

struct RegistryPlace {
    HKEY__* root;
    std::string path;
    bool isProducts;  // whoever runs may change it
};
// Null stands for what isn't given. Nothing when there is no group of that name.
std::optional<RegistryPlace> FindRegistryPlace(const char* group, const char* key);

using RegistryValue = std::variant<int32_t, std::string, std::vector<std::string>>;
// An empty name is the key's default value. A value of another type than these gives nothing.
WindowsError ReadRegistryValue(const RegistryPlace& place, const std::string& name,
                               std::optional<RegistryValue>* value);
// Makes the key when it isn't there.
WindowsError WriteRegistryValue(const RegistryPlace& place, const std::string& name,
                                const RegistryValue& value);
WindowsError DeleteRegistryValue(const RegistryPlace& place, const std::string& name);

WindowsError CreateRegistryKey(const RegistryPlace& place, const std::string& subKey);
WindowsError DeleteRegistryKey(const RegistryPlace& place, const std::string& subKey);
// No list without the key.
WindowsError ListRegistryKeys(const RegistryPlace& place,
                              std::optional<std::vector<std::string>>* names);
WindowsError ListRegistryValues(const RegistryPlace& place,
                                std::optional<std::vector<std::string>>* names);
