// Where reports go. Texts are in the encoding that the engine runs in; the host gets them in its
// own.
#pragma once

#include <cstdint>
#include <string>

namespace AlertStyle {
inline constexpr int32_t Cancellable = 0;
inline constexpr int32_t Note = 2;  // with a button to go on
inline constexpr int32_t Warning = 3;
}  // namespace AlertStyle

// Errors that were reported since the library was loaded, whatever the options show of them. Every
// reporter counts here, and ZYMreportederrors tells the host, whose command line makes an exit
// status of it.
inline uint32_t reportedErrors = 0;

void ReportToConsole(const std::string& text);
// What the user answered: 0 for OK.
int32_t ReportInAlert(const std::string& text, int32_t style);
