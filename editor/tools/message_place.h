// Where a message in the output pane points: the file, line and column that a compiler, another
// tool or the engine names in it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The editing component's styles for lines of messages that matter here.
namespace MessageStyle {
inline constexpr int32_t Default = 0;
inline constexpr int32_t Gcc = 2;
inline constexpr int32_t Engine = 21;
}  // namespace MessageStyle

// Can "next message" stop at a line of this style?
bool IsMessageStyle(int32_t style);

// Lines and columns count from 0; -1: the message names none. Without a file it is about the
// current one.
struct MessagePlace {
    std::string file;
    int32_t line = -1, column = -1;
};
MessagePlace DecodeMessageLine(std::string_view text, int32_t style);
