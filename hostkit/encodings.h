// The host's text encodings: their names, and texts from one to another.
//
// An encoding has an index (0 one byte a character, 1 Japanese, 2 Korean, 3 traditional Chinese,
// 4 simplified Chinese, 5 UTF-8), and conversions name it by an id, which tells more of them apart.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The ids of the encodings that texts are held in. There are more, for conversions that a script
// asks for: those of the font encodings.
namespace HostEncoding {
inline constexpr uint32_t FrameRoman = 0;
inline constexpr uint32_t Ansi = 3;  // the Windows code page
inline constexpr uint32_t Japanese = 6;
inline constexpr uint32_t TraditionalChinese = 8;
inline constexpr uint32_t SimplifiedChinese = 10;
inline constexpr uint32_t Korean = 12;
inline constexpr uint32_t Utf8 = 16;
inline constexpr uint32_t Utf16 = 17;
}  // namespace HostEncoding

// By index.
std::span<const char* const> HostEncodingNames();
// Without regard to case; -1 for an encoding that the host lacks.
int32_t HostFindEncoding(std::string_view name);

// What options and scripts may call an encoding, and the host's name of it.
struct AcceptedEncoding {
    const char* accepted;
    const char* name;
};
std::span<const AcceptedEncoding> AcceptedEncodings();
// Null when nothing is called so.
const char* FindAcceptedEncoding(std::string_view accepted);

// What Windows calls the encoding; 0, the code page of the user, when it doesn't know it.
uint32_t WindowsCodePage(uint32_t encoding);

// An id that Windows has no code page for leaves the bytes as they are. Characters that the target
// lacks become its default character.
std::string HostConvertText(std::string_view text, uint32_t from, uint32_t to);
// 0 is the Windows ANSI code page.
std::wstring CodePageToWide(std::string_view text, uint32_t codePage = 0);
std::string WideToCodePage(std::wstring_view text, uint32_t codePage = 0);
// Of the first character of a text that isn't empty. In East Asian code pages it can be 2, and the
// second byte then looks like a letter, a brace or a backslash. In UTF-8 no byte does, so each
// counts.
size_t FirstCharacterLength(std::string_view text, uint32_t codePage);
std::wstring HostTextToWide(std::string_view text, uint32_t encoding);
std::string HostTextFromWide(std::wstring_view text, uint32_t encoding);

// Between the Windows code page and FrameRoman. The maps are not inverse everywhere.
uint8_t AnsiToFrameRomanByte(uint8_t byte);
uint8_t FrameRomanToAnsiByte(uint8_t byte);

// The encoding of the texts that name files (hostkit/files.h); FrameRoman at first.
void HostSetFileNameEncoding(uint32_t encoding);
uint32_t HostFileNameEncoding();
