// The process and its machine. An answer of type `WindowsError` is 0 or one of the system's codes.
#pragma once

#include <cstdint>
#include <string>

using WindowsError = uint32_t;

// `CopyEnvironmentVariable` in base/platform.h reads one.
WindowsError SetEnvironmentText(const std::string& name, const std::string& value);
std::string ExpandEnvironmentText(const std::string& text);  // every %NAME%

std::string CurrentDirectory();
WindowsError SetCurrentDirectoryText(const std::string& path);
std::string WindowsDirectory();
std::string UserName();
std::string ComputerName();

// In the dots that scripts measure forms in. The numbers are Windows' own.
enum class ScreenSize : int32_t {
    Width = 0,
    Height = 1,
    CaptionHeight = 4,
    ClientWidth = 16,
    ClientHeight = 17,
};
int32_t GetScreenSize(ScreenSize size);

// Starts a program and waits for it, for ever with a negative time. The exit code is 259 when it
// still runs.
WindowsError RunProgram(const std::string& commandLine, int32_t milliseconds, int32_t* exitCode);
// Lets the thread's windows handle the next message that waits.
void HandleOneMessage();
