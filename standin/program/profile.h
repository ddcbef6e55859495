// The client keeps its options below APPDATA and ALLUSERSPROFILE. A script run from the command
// line gets folders and an options file of its own, so that it starts quietly, is the same for
// everybody, and runs at the same time don't disturb each other. For their sake it has its own
// window station, too: with that go the clipboard and the windows that DDE and searches by title
// see.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "standin/program/command_line.h"

class RunProfile {
  public:
    // With a display the windows stand where the user sees them; otherwise no other run does.
    RunProfile(const std::vector<Assignment>& options, uint32_t encoding, bool hasDisplay = false);
    RunProfile(const RunProfile&) = delete;
    RunProfile& operator=(const RunProfile&) = delete;
    ~RunProfile();

  private:
    std::filesystem::path folder_;
};

// What the options file beside the client says, with which new users begin.
std::wstring DeliveredOption(const wchar_t* section, const wchar_t* key,
                             const std::wstring& client);
// An option of the person at the window, whose client reads the first options file that there is.
std::wstring UsersOption(const wchar_t* section, const wchar_t* key, const std::wstring& client);
