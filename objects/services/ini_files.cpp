#include "objects/services/ini_files.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/paths.h"
#include "base/streams.h"
#include "base/strings.h"
#include "base/utilities.h"
#include "base/windows_api.h"
#include "hostkit/files.h"
#include "objects/services/files.h"

namespace {

// A name without a folder is one of Windows' own.
bool IsOfWindows(const std::string& name) {
    return GetDirectoryPart(name.c_str()).empty();
}

bool CanBeFile(const std::string& name) {
    const std::string path = IsOfWindows(name) ? WindowsDirectory() + '\\' + name : name;
    return !IsTooLong(path) && !HostIsDevice(TextToWide(name.c_str()).c_str());
}

std::wstring Wide(const std::string& text, const IniPlace& place) {
    return place.usesBytes ? CodePageToWide(text) : TextToWide(text.c_str());
}
std::string Narrow(std::wstring_view text, const IniPlace& place) {
    return place.usesBytes ? WideToCodePage(text) : WideToText(text);
}

// Null for what isn't given. `left` is what Windows leaves free when the text was cut.
std::wstring Read(const IniPlace& place, const std::string* section, const std::string* key,
                  const std::string& otherwise, uint32_t left) {
    const std::wstring wideSection = section ? Wide(*section, place) : L"";
    const std::wstring wideKey = key ? Wide(*key, place) : L"";
    const std::wstring wideOtherwise = Wide(otherwise, place);
    const std::wstring file = TextToWide(place.file.c_str());
    if (!CanBeFile(place.file)) return wideOtherwise;
    std::wstring text(1000, L'\0');
    while (true) {
        const auto size = static_cast<DWORD>(text.size());
        const DWORD length = GetPrivateProfileStringW(
            section ? wideSection.c_str() : nullptr, key ? wideKey.c_str() : nullptr,
            wideOtherwise.c_str(), text.data(), size, file.c_str());
        if (length < size - left) {
            text.resize(length);
            return text;
        }
        text.assign(text.size() * 2, L'\0');
    }
}

// A section with a blank beside its name would be found to write, and not to delete.
WindowsError Write(const IniPlace& place, const std::string* key, const std::string* value) {
    const std::string section(TrimBlanks(place.section));
    const std::wstring wideKey = key ? Wide(*key, place) : L"";
    const std::wstring wideValue = value ? Wide(*value, place) : L"";
    const std::wstring file = TextToWide(place.file.c_str());
    if (!CanBeFile(place.file)) return ERROR_FILE_NOT_FOUND;
    return WritePrivateProfileStringW(Wide(section, place).c_str(), key ? wideKey.c_str() : nullptr,
                                      value ? wideValue.c_str() : nullptr, file.c_str())
               ? 0
               : GetLastError();
}

std::vector<std::string> List(const IniPlace& place, const std::string* section) {
    const std::wstring block = Read(place, section, nullptr, "", 2);
    std::vector<std::string> names;
    for (size_t at = 0, end; (end = block.find(L'\0', at)) != std::wstring::npos; at = end + 1)
        if (end > at) names.push_back(Narrow(std::wstring_view(block).substr(at, end - at), place));
    return names;
}

// Windows writes the file anew, and what a full disk cuts off is lost.
bool HasRoom(const IniPlace& place, const std::string& value) {
    constexpr size_t spare = 4096;
    const size_t added =
        (place.section.size() + place.key.size() + value.size()) * sizeof(wchar_t) + spare;
    const std::string folder = IsOfWindows(place.file)
                                   ? WindowsDirectory()
                                   : GetDirectoryPart(FullPathname(place.file).c_str());
    ULARGE_INTEGER room;
    return !GetDiskFreeSpaceExW(TextToWide(folder.c_str()).c_str(), &room, nullptr, nullptr) ||
           room.QuadPart >= added;
}

// Windows writes a file in its code page unless the file begins with the mark of UTF-16.
bool CanHold(const IniPlace& place, const std::string& value) {
    for (const std::string& text : {place.section, place.key, value}) {
        const std::wstring wide = Wide(text, place);
        if (CodePageToWide(WideToCodePage(wide)) == wide) continue;
        if (IsOfWindows(place.file)) return false;
        FileInputTextStream file;
        if (file.Open(place.file.c_str(), 16) == 0 && file.TotalSize() > 0)
            return file.ReadByte() == 0xFF && file.ReadByte() == 0xFE;
        file.Close();
        FileOutputTextStream fresh;
        return fresh.Open(place.file.c_str(), 16, false) == 0 && fresh.WriteString("\xFF\xFE") &&
               fresh.Close() == 0;
    }
    return true;
}

bool HasSection(const IniPlace& place) {
    const std::vector<std::string> sections = List(place, nullptr);
    return std::ranges::any_of(sections, [&](const std::string& section) {
        return EqualNoCase(section, TrimBlanks(place.section));
    });
}

// Windows writes any name, but may read the line as another key, a heading or a comment.
bool IsFoundAgain(const IniPlace& place) {
    const std::string_view key = TrimBlanks(place.key);
    return key.find('=') == key.npos && !key.starts_with('[') && !key.starts_with(';') &&
           (place.section.find(']') == place.section.npos || HasSection(place));
}

// Windows reads a value without the blanks around it, and then without a pair of quotes. That is
// what a script wants which puts the whole value into quotes itself.
bool LosesItsEnds(std::string_view value) {
    if (value.empty()) return false;
    const char first = value.front(), last = value.back();
    const auto isBlank = [](char end) { return end == ' ' || end == '\t'; };
    const bool hasQuotes = value.size() > 1 && first == last && (first == '"' || first == '\'');
    return isBlank(first) || isBlank(last) ||
           (hasQuotes && value.find(first, 1) < value.size() - 1);
}

}  // namespace

std::string GetIniValue(const IniPlace& place, const std::string& otherwise) {
    return Narrow(Read(place, &place.section, &place.key, otherwise, 1), place);
}

WindowsError SetIniValue(const IniPlace& place, const std::string& value) {
    if (HasLineEnd(place.section + place.key + value) || !IsFoundAgain(place))
        return ERROR_INVALID_DATA;
    if (!HasRoom(place, value)) return ERROR_DISK_FULL;
    if (!CanHold(place, value)) return ERROR_NO_UNICODE_TRANSLATION;
    const std::string written = LosesItsEnds(value) ? '"' + value + '"' : value;
    return Write(place, &place.key, &written);
}

WindowsError DeleteIniKey(const IniPlace& place) {
    return Write(place, &place.key, nullptr);
}
WindowsError DeleteIniSection(const IniPlace& place) {
    return Write(place, nullptr, nullptr);
}

std::vector<std::string> ListIniSections(const IniPlace& place) {
    return List(place, nullptr);
}
std::vector<std::string> ListIniKeys(const IniPlace& place) {
    return List(place, place.section.empty() ? nullptr : &place.section);
}
