// Hands commands to Windows: programs and documents to its shell, and questions to its help.
#pragma once

#include <string>
#include <string_view>

class EditorPropertyFile;
class FilePath;
struct HWND__;

// A program's path may have blanks: it ends behind ".exe", or with its quotes.
struct ShellCommand {
    std::string file, parameters;
};
ShellCommand SplitShellCommand(std::string_view command);

// Does a command for the command shell have a text in it, such as the selection or a file's name,
// which the shell would take for more commands? Whoever wrote the text would say what runs.
bool WouldRunText(const EditorPropertyFile& properties, const std::string& command);

// What there is to tell the user; nothing when it went well.
std::string ShellExecuteCommand(HWND__* owner, std::string_view command, const FilePath& directory);

// "keywords!file"
void ShowHelp(const std::string& command, bool isHtml);
