// Windows itself: its version and messages, FrameMaker's main window, libraries, the environment,
// and where windows stood last time.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

struct HWND__;
struct HINSTANCE__;
struct HICON__;

// ---- The system ----

struct WindowsVersion {
    uint32_t major;
    uint32_t minor;
};
WindowsVersion GetWindowsVersion();
const char* GetWindowsVersionName(uint32_t major, uint32_t minor);
// The system's message for one of its error codes.
std::string GetSystemErrorText(uint32_t code);
std::string CopyEnvironmentVariable(const char* name);  // empty when it is not set
// For a category of the C library. That knows "German"; Windows' own names, such as "de-DE", are
// known as well. False when nobody knows the name.
bool SetLocaleByName(int category, const std::string& name);
// Whether a number that somebody sent for an address is one of this process.
bool CanReadMemory(uint64_t address, size_t size);
// Null when there is no such file; a file that can't be loaded is reported on the host's console.
HINSTANCE__* LoadLibraryLogged(const char* fileName);
// Windows' own icon for "Application", "Information", "Error", "Warning", "Question" or "WinLogo".
HICON__* LoadStandardIconByName(const char* name);

// ---- FrameMaker's main window ----

// Of this process only. Found once, and again when it is gone.
HWND__* GetHostMainWindow();
// Looks anew; without a match the last top-level window that was looked at.
HWND__* RefindHostMainWindow();

// ---- Placement of windows, kept in the registry under the window's name ----

struct WindowPlacement {
    int32_t left = 0;
    int32_t top = 0;
    int32_t width = 0;
    int32_t height = 0;
};
// -3 without a name, -2 without the key, -1 when a value is missing; the others are read even so.
int32_t ReadWindowPlacement(const char* name, WindowPlacement* placement);
// -3 without a name, -2 when there can be no key, -1 when a value could not be written.
int32_t WriteWindowPlacement(const char* name, const WindowPlacement& placement);
