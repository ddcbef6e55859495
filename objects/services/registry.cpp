#include "objects/services/registry.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/multi_strings.h"
#include "base/strings.h"
#include "base/windows_api.h"

namespace {

struct Group {
    const char* name;
    HKEY root;
};
const Group Groups[] = {
    {"CLASSES", HKEY_CLASSES_ROOT},
    {"CURRENTUSER", HKEY_CURRENT_USER},
    {"LOCALMACHINE", HKEY_LOCAL_MACHINE},
    {"USERS", HKEY_USERS},
};
constexpr char ProductGroup[] = "Software\\Zym\\RegistryGroup";

// An open key.
class Key {
  public:
    Key(const RegistryPlace& place, REGSAM access) {
        const std::wstring path = TextToWide(place.path.c_str());
        error = RegOpenKeyExW(place.root, path.c_str(), 0, access, &key_);
    }
    Key(HKEY parent, const std::string& path) {
        error = RegCreateKeyExW(parent, TextToWide(path.c_str()).c_str(), 0, nullptr, 0,
                                KEY_ALL_ACCESS, nullptr, &key_, nullptr);
    }
    Key(const Key&) = delete;
    ~Key() {
        if (error == 0) RegCloseKey(key_);
    }
    operator HKEY() const { return key_; }
    WindowsError error;

  private:
    HKEY key_ = nullptr;
};

}  // namespace

std::optional<RegistryPlace> FindRegistryPlace(const char* group, const char* key) {
    const std::string path(View(key));
    if (!group || StrEqualNoCase(group, "ZYM")) {
        const bool needsBackslash = !path.empty() && path[0] != '\\';
        return RegistryPlace{HKEY_CURRENT_USER,
                             ProductGroup + std::string(needsBackslash, '\\') + path, true};
    }
    for (const Group& row : Groups)
        if (StrEqualNoCase(group, row.name)) return RegistryPlace{row.root, path, false};
    return std::nullopt;
}

// ---- Values ----

namespace {

std::optional<RegistryValue> ValueFrom(DWORD type, std::wstring data, size_t bytes) {
    const auto number = [&] {
        uint32_t value = 0;
        std::copy_n(reinterpret_cast<const char*>(data.data()), std::min(bytes, sizeof value),
                    reinterpret_cast<char*>(&value));
        return value;
    };
    switch (type) {
        case REG_SZ:
        case REG_LINK:
            return WideToText(data.c_str());
        case REG_EXPAND_SZ:
            return ExpandEnvironmentText(WideToText(data.c_str()));
        case REG_DWORD:
            return static_cast<int32_t>(number());
        case REG_DWORD_BIG_ENDIAN:
            return static_cast<int32_t>(__builtin_bswap32(number()));
        case REG_MULTI_SZ:
            return SplitMultiStringW(data);
        default:
            return std::nullopt;
    }
}

}  // namespace

WindowsError ReadRegistryValue(const RegistryPlace& place, const std::string& name,
                               std::optional<RegistryValue>* value) {
    const Key key(place, KEY_QUERY_VALUE);
    if (key.error) return key.error;
    const std::wstring wideName = TextToWide(name.c_str());
    std::wstring data(200, L'\0');
    DWORD type = REG_NONE;
    DWORD bytes;
    WindowsError error;
    // It may grow between two calls.
    do {
        bytes = static_cast<DWORD>(data.size() * sizeof(wchar_t));
        error = RegQueryValueExW(key, wideName.c_str(), nullptr, &type,
                                 reinterpret_cast<BYTE*>(data.data()), &bytes);
        if (error == ERROR_MORE_DATA) data.resize(std::max<size_t>(bytes, data.size() * 2));
    } while (error == ERROR_MORE_DATA);
    // A default value that was never set is an empty text.
    if (error == ERROR_FILE_NOT_FOUND && name.empty()) {
        *value = std::string();
        return 0;
    }
    if (error) return error;
    data.resize((bytes + 1) / sizeof(wchar_t));
    *value = ValueFrom(type, std::move(data), bytes);
    return 0;
}

WindowsError WriteRegistryValue(const RegistryPlace& place, const std::string& name,
                                const RegistryValue& value) {
    // An empty text ends a list there, and cuts off those behind it.
    const auto* list = std::get_if<std::vector<std::string>>(&value);
    const auto hasText = [](const std::string& text) { return !text.empty(); };
    if (list && !std::ranges::is_partitioned(*list, hasText)) return ERROR_INVALID_PARAMETER;
    std::optional<Key> key(std::in_place, place, KEY_SET_VALUE);
    if (key->error) key.emplace(place.root, place.path);
    if (key->error) return key->error;
    const auto write = [&](DWORD type, const void* data, size_t bytes) -> WindowsError {
        return RegSetValueExW(*key, TextToWide(name.c_str()).c_str(), 0, type,
                              static_cast<const BYTE*>(data), static_cast<DWORD>(bytes));
    };
    if (const auto* number = std::get_if<int32_t>(&value))
        return write(REG_DWORD, number, sizeof *number);
    if (list) {
        const std::wstring block = JoinMultiStringW(*list);
        return write(REG_MULTI_SZ, block.data(), block.size() * sizeof(wchar_t));
    }
    const std::wstring text = TextToWide(std::get<std::string>(value).c_str());
    return write(REG_SZ, text.c_str(), (text.size() + 1) * sizeof(wchar_t));
}

WindowsError DeleteRegistryValue(const RegistryPlace& place, const std::string& name) {
    const Key key(place, KEY_ALL_ACCESS);
    return key.error ? key.error : RegDeleteValueW(key, TextToWide(name.c_str()).c_str());
}

// ---- Keys ----

WindowsError CreateRegistryKey(const RegistryPlace& place, const std::string& subKey) {
    if (place.isProducts) Key(place.root, ProductGroup);  // a user's first script finds none
    const Key key(place, KEY_ALL_ACCESS);
    return key.error ? key.error : Key(key, subKey).error;
}

WindowsError DeleteRegistryKey(const RegistryPlace& place, const std::string& subKey) {
    const Key key(place, KEY_ALL_ACCESS);
    return key.error ? key.error : RegDeleteKeyW(key, TextToWide(subKey.c_str()).c_str());
}

namespace {

template <class Call>
WindowsError List(const RegistryPlace& place, std::optional<std::vector<std::string>>* names,
                  Call call) {
    const Key key(place, KEY_READ);
    WindowsError error = key.error;
    if (!error) names->emplace();
    std::wstring name(16384, L'\0');  // Windows allows no longer ones
    for (DWORD index = 0; !error; ++index) {
        auto length = static_cast<DWORD>(name.size());
        error = call(key, index, name.data(), &length, nullptr, nullptr, nullptr, nullptr);
        if (!error) (*names)->push_back(WideToText({name.data(), length}));
    }
    return error == ERROR_NO_MORE_ITEMS ? 0 : error;
}

}  // namespace

WindowsError ListRegistryKeys(const RegistryPlace& place,
                              std::optional<std::vector<std::string>>* names) {
    return List(place, names, RegEnumKeyExW);
}
WindowsError ListRegistryValues(const RegistryPlace& place,
                                std::optional<std::vector<std::string>>* names) {
    return List(place, names, RegEnumValueW);
}
