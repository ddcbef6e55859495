// How a file that has just been read ends its lines and indents them: guessed from its text.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// As the editing component numbers them.
namespace EolMode {
inline constexpr int32_t CrLf = 0;
inline constexpr int32_t Cr = 1;
inline constexpr int32_t Lf = 2;
}  // namespace EolMode

struct LineEndCounts {
    int32_t cr = 0, lf = 0, crLf = 0;
};
LineEndCounts CountLineEndKinds(std::string_view text);
// The most frequent kind, the first of LF, CR and CR LF when two are level; nothing when all are.
std::optional<int32_t> MostFrequentEolMode(const LineEndCounts& counts);
// "LF", "CR" or "CRLF".
std::optional<int32_t> EolModeFromName(std::string_view name);

// The most frequent step between the indentations of neighbouring lines, 1 to 8 blanks; 0 when most
// indented lines begin with a tab. Nothing without an indented line.
std::optional<int32_t> MostFrequentIndentation(std::string_view text);
