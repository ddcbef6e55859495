// What the host knows of characters: tables for its single-byte encoding FrameRoman, the bytes that
// can make up a pair in its four double-byte encodings, and the case of Unicode characters.
#pragma once

#include <array>
#include <cstdint>

using HostByteTable = std::array<uint8_t, 256>;

extern const HostByteTable HostUpperCase;
extern const HostByteTable HostFoldCase;
extern const HostByteTable HostLetterOrDigit;  // 0 or 1

// `encodingIndex`: 1 Japanese, 2 Korean, 3 traditional Chinese, 4 simplified Chinese. Others have
// no pairs.
bool HostIsLeadByte(int32_t encodingIndex, uint8_t byte);
bool HostIsTrailByte(int32_t encodingIndex, uint8_t byte);

uint32_t HostUpperCaseCode(uint32_t unicode);
uint32_t HostLowerCaseCode(uint32_t unicode);
// Equal for the forms of one letter. Greek has two small ones for a capital sigma.
uint32_t HostFoldCaseCode(uint32_t unicode);
bool HostIsLetterOrDigitCode(uint32_t unicode);
