// Hands commands to Windows: programs and documents to its shell, and questions to its help.
#pragma once

#include <string>
#include <string_view>

class FilePath;
struct HWND__;

// A program's path may have blanks: it ends behind ".exe", or with its quotes.
struct ShellCommand {
    std::string file, parameters;
};
ShellCommand SplitShellCommand(std::string_view command);

// What there is to tell the user; nothing when it went well.
std::string ShellExecuteCommand(HWND__* owner, std::string_view command, const FilePath& directory);

// "keywords!file"
void ShowHelp(const std::string& command, bool isHtml);
