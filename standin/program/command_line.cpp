#include "standin/program/command_line.h"

#include "base/windows_api.h"
#include "hostkit/encodings.h"

namespace {

std::string Printable(const std::wstring& text) {
    return HostTextFromWide(text, HostEncoding::Utf8);
}

std::wstring FullPath(const std::wstring& path) {
    std::wstring full(GetFullPathNameW(path.c_str(), 0, nullptr, nullptr), 0);
    if (full.empty()) return path;
    full.resize(
        GetFullPathNameW(path.c_str(), static_cast<DWORD>(full.size()), full.data(), nullptr));
    return full;
}

Assignment Split(const std::wstring& word, const char* form) {
    size_t sign = word.find(L'=');
    if (sign == std::wstring::npos || sign == 0)
        throw UsageError("'" + Printable(word) + "' is not " + form);
    return {word.substr(0, sign), word.substr(sign + 1)};
}

void CheckScript(const std::wstring& path) {
    DWORD attributes = GetFileAttributesW(path.c_str());
    if (attributes == INVALID_FILE_ATTRIBUTES)
        throw UsageError("there is no file " + Printable(path));
    if (attributes & FILE_ATTRIBUTE_DIRECTORY)
        throw UsageError(Printable(path) + " is a folder, not a script");
    HANDLE file = CreateFileW(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE,
                              nullptr, OPEN_EXISTING, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) throw UsageError(Printable(path) + " can't be read");
    CloseHandle(file);
}

std::wstring BesideProgram(const wchar_t* name) {
    std::wstring path(MAX_PATH, 0);
    while (GetModuleFileNameW(nullptr, path.data(), static_cast<DWORD>(path.size())) == path.size())
        path.resize(path.size() * 2);
    return path.substr(0, path.rfind(L'\\') + 1) + name;
}

}  // namespace

CommandLine ReadCommandLine(const std::vector<std::wstring>& words) {
    CommandLine line;
    line.client = BesideProgram(L"zym.dll");
    for (size_t i = 0; i < words.size(); ++i) {
        const std::wstring& word = words[i];
        auto next = [&]() -> const std::wstring& {
            if (i + 1 == words.size()) throw UsageError(Printable(word) + " needs a value");
            return words[++i];
        };
        if (word == L"--run") {
            line.script = FullPath(next());
        } else if (word == L"--client") {
            line.client = FullPath(next());
        } else if (word == L"--set") {
            line.options.push_back(Split(next(), "SECTION.KEY=VALUE"));
        } else if (word == L"--answer") {
            line.answers.push_back(Split(next(), "KIND=VALUE"));
        } else if (word == L"--help") {
            line.wantsHelp = true;
        } else if (word.starts_with(L"--")) {
            throw UsageError("there is no option " + Printable(word));
        } else {
            line.arguments.push_back(Split(word, "NAME=VALUE"));
        }
    }
    if (!line.script.empty())
        CheckScript(line.script);
    else if (!line.arguments.empty())
        throw UsageError("'" + Printable(line.arguments.front().name) +
                         "' needs a script to go to");
    return line;
}
