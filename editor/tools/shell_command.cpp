#include "editor/tools/shell_command.h"

#include <algorithm>

#include "base/ascii_case.h"
#include "base/code_names.h"
#include "base/encodings.h"
#include "base/file_path.h"
#include "base/format.h"
#include "base/libraries.h"
#include "base/windows_api.h"
#include "editor/settings/property_file.h"

#include <shellapi.h>

namespace {

// In UTF-8.
constexpr CodeNameRow LaunchErrors[] = {
    {0, "The operating system is out of memory or resources."},
    {2, "The specified file was not found."},
    {3, "The specified path was not found."},
    {5, "The operating system denied access to the specified file."},
    {8, "There was not enough memory to complete the operation."},
    {11, "The .exe file is invalid (non-Win32® .exe or error in .exe image)."},
    {26, "A sharing violation occurred."},
    {27, "The file name association is incomplete or invalid."},
    {28, "The DDE transaction could not be completed because the request timed out."},
    {29, "The DDE transaction failed."},
    {30,
     "The DDE transaction could not be completed because other DDE transactions were being "
     "processed."},
    {31, "There is no application associated with the given file name extension."},
    {32, "The specified dynamic-link library was not found."},
    {},
};

// The place behind a program's name, or 0.
size_t EndOfProgram(std::string_view command) {
    const std::string lowered = AsciiLower(command);
    size_t end = std::string::npos;
    for (std::string_view extension : {".exe", ".cmd", ".bat", ".com"}) {
        for (size_t at = lowered.find(extension); at != std::string::npos;
             at = lowered.find(extension, at + 1)) {
            const size_t behind = at + extension.size();
            if (behind == lowered.size() || lowered[behind] == ' ') end = std::min(end, behind);
        }
    }
    return end == std::string::npos ? 0 : end;
}

// Where the command shell begins to read, if it is what runs there; the line is in lower case.
size_t StartForShell(const std::string& line) {
    const bool isInQuotes = line.starts_with('"');
    const FilePath program(
        line.substr(isInQuotes, line.find(isInQuotes ? '"' : ' ', 1) - isInQuotes));
    const std::string extension = program.ExtensionPart().Text();
    if (extension == "bat" || extension == "cmd") return 0;
    if (program.StemPart().Text() != "cmd") return std::string::npos;
    const size_t option = std::min(line.find(" /c "), line.find(" /k "));
    if (option == std::string::npos) return std::string::npos;
    // There it takes away the first quote.
    const size_t start = line.find_first_not_of(' ', option + 4);
    return start != std::string::npos && line[start] == '"' ? start + 1 : start;
}

}  // namespace

ShellCommand SplitShellCommand(std::string_view command) {
    size_t start = 0, end = EndOfProgram(command), next = end;
    if (!end && command.starts_with('"')) {
        start = 1;
        end = std::min(command.find('"', 1), command.size());
        next = std::min(end + 1, command.size());
    } else if (!end) {
        end = next = std::min(command.find(' '), command.size());
    }
    const size_t parameters = std::min(command.find_first_not_of(' ', next), command.size());
    return {std::string(command.substr(start, end - start)),
            std::string(command.substr(parameters))};
}

bool WouldRunText(const EditorPropertyFile& properties, const std::string& command) {
    // What somebody else may have written; the user's own parameters may well be commands. Each is
    // a control character at first, so that the command's own text can be told from it.
    constexpr const char* Texts[] = {"CurrentSelection", "CurrentWord", "CurrentMessage",
                                     "FilePath",         "FileDir",     "FileName",
                                     "FileExt",          "FileNameExt"};
    EditorPropertyFile marked(&properties);
    for (size_t i = 0; i < std::size(Texts); ++i)
        marked.Define(Texts[i], std::string(1, static_cast<char>(i + 1)));
    const std::string line = marked.Expand(command);

    const size_t start = StartForShell(AsciiLower(line));
    if (start == std::string::npos) return false;
    bool quoted = false;
    for (const char own : line.substr(start)) {
        const bool isText = own > 0 && own <= static_cast<char>(std::size(Texts));
        const std::string part = isText ? properties.Lookup(Texts[own - 1]) : std::string(1, own);
        for (const char character : part) {
            if (character == '"') quoted = !quoted;
            const bool endsCommand =
                character == '&' || character == '|' || character == '<' || character == '>';
            if (isText && !quoted && endsCommand) return true;
        }
    }
    return false;
}

std::string ShellExecuteCommand(HWND owner, std::string_view text, const FilePath& directory) {
    const ShellCommand command = SplitShellCommand(text);
    const std::wstring file = TextToWide(command.file.c_str());
    const std::wstring parameters = TextToWide(command.parameters.c_str());
    const std::wstring folder = TextToWide(directory.AsText());
    const INT_PTR code = reinterpret_cast<INT_PTR>(
        ShellExecuteW(owner, nullptr, file.c_str(), parameters.c_str(),
                      folder.empty() ? nullptr : folder.c_str(), SW_SHOWNORMAL));
    if (code > 32) return {};

    std::string problem = "Error while launching:\n\"" + command.file;
    if (!command.parameters.empty()) problem += "\" with Params:\n\"" + command.parameters;
    uint32_t found = 0;
    const char* reason = LookupNameByCode(LaunchErrors, static_cast<int32_t>(code), &found);
    return problem + "\"\n" +
           (found ? WideToText(Utf8ToWide(reason)) : FormatText("Unknown error code: %d", code));
}

void ShowHelp(const std::string& command, bool isHtml) {
    const size_t mark = command.find('!');
    if (mark == std::string::npos) return;
    const std::string keywords = command.substr(0, mark), file = command.substr(mark + 1);
    if (!isHtml) {
        WinHelpA(nullptr, file.c_str(), HELP_KEY, reinterpret_cast<ULONG_PTR>(keywords.c_str()));
        return;
    }
    // The record that the help's own header calls HH_AKLINK.
    struct KeywordLink {
        int size;
        BOOL reserved;
        const char *keywords, *url, *messageText, *messageTitle, *window;
        BOOL indexOnFailure;
    } link{sizeof link, FALSE, keywords.c_str(), nullptr, nullptr, nullptr, nullptr, TRUE};
    constexpr UINT KeywordLookup = 13;
    using HtmlHelpFunction = HWND(WINAPI*)(HWND, const char*, UINT, DWORD_PTR);
    // It stays loaded: its windows belong to it.
    static const HMODULE library = LoadSystemLibrary(L"HHCTRL.OCX");
    const auto help = reinterpret_cast<HtmlHelpFunction>(
        library ? GetProcAddress(library, "HtmlHelpA") : nullptr);
    if (help) help(nullptr, file.c_str(), KeywordLookup, reinterpret_cast<DWORD_PTR>(&link));
}
