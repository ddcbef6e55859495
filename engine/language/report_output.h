// Where reports go. Texts are in the encoding that the engine runs in; the host gets them in its
// own.
#pragma once

#include <cstdint>
#include <string>

namespace AlertStyle {
inline constexpr int32_t Cancellable = 0;
inline constexpr int32_t Warning = 3;
}  // namespace AlertStyle

void ReportToConsole(std::string text);
// What the user answered: 0 for OK.
int32_t ReportInAlert(std::string text, int32_t style);
