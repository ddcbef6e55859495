// The encoding in which the engine runs. The engine fills this record when its encoding is chosen;
// everything that counts, compares, cuts or maps characters reads it at each call.
#pragma once

#include <cstdint>

namespace EncodingModes {
inline constexpr int32_t NotChosen = 1;
inline constexpr int32_t FrameRoman = 2;  // one byte a character, the host's own upper half
inline constexpr int32_t DoubleByte = 3;
inline constexpr int32_t Utf8 = 4;
}  // namespace EncodingModes

struct TextSettings {
    int32_t EncodingMode = EncodingModes::NotChosen;
    // The host kit's number of the encoding: 0 one byte a character, 1 Japanese, 2 Korean,
    // 3 traditional Chinese, 4 simplified Chinese, 5 UTF-8.
    int32_t HostEncodingIndex = 0;

    bool IsMultiByte() const { return EncodingMode >= EncodingModes::DoubleByte; }
};

inline TextSettings textSettings;
