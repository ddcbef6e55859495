// Characters in the encoding that the engine runs in (base/text_settings.h): a byte, a lead and
// trail pair or a UTF-8 sequence. None reaches past the end of its text: the terminator is no
// character, and its length is 0.
//
// Character positions count from 0. New texts are heap strings, which the caller frees with
// `FreeMemory`. Null reads as an empty text.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace TextMode {
inline constexpr int32_t Exact = 1;
inline constexpr int32_t IgnoreCase = 2;
inline constexpr int32_t Forward = 1;
inline constexpr int32_t Backward = 2;
inline constexpr int32_t WholeWord = 2;
// Beside it, when the text was taken out of another: a letter stands right before or behind it.
inline constexpr int32_t AfterLetter = 4;
inline constexpr int32_t BeforeLetter = 8;
}  // namespace TextMode

// ---- One character ----

uint32_t GetCharByteLength(const char* p);
const char* GetNextChar(const char* p);
const char* GetPrevChar(const char* p, const char* start);
// The bytes of a character and a NUL; their number, or 0 when the buffer is too small for them.
uint32_t EncodeCharCode(uint32_t code, char* buffer, uint32_t size);
uint32_t DecodeCharCode(const char* p);
int32_t CopyCharAt(const char* p, char* buffer, uint32_t size);
int32_t CompareCharAt(const char* p, const char* q, int32_t mode);
int32_t UpperCaseChar(const char* p, char* buffer, uint32_t size);
int32_t LowerCaseChar(const char* p, char* buffer, uint32_t size);
bool IsWordChar(const char* p);

// ---- Texts ----

int32_t CountChars(const char* text);
int32_t GetCharsByteLength(const char* text, int32_t n);
// Beyond the end: null where a character is a byte, otherwise the terminator.
const char* GetCharPointer(const char* text, int32_t n, int32_t byteLength = -1);
char* DupCharAt(const char* text, int32_t n, int32_t byteLength = -1);
int32_t GetCharIndex(const char* text, const char* p);

// Below 0, 0 or above 0. By byte, which orders UTF-8 by code point too.
int32_t CompareText(const char* a, const char* b);
int32_t CompareTextNoCase(const char* a, const char* b);
int32_t CompareTextN(const char* a, const char* b, int32_t n);
int32_t CompareTextNNoCase(const char* a, const char* b, int32_t n);
inline bool TextEquals(const char* a, const char* b) {
    return CompareText(a, b) == 0;
}
inline bool TextEqualsNoCase(const char* a, const char* b) {
    return CompareTextNoCase(a, b) == 0;
}
inline bool TextEqualsN(const char* a, const char* b, int32_t n) {
    return CompareTextN(a, b, n) == 0;
}
inline bool TextEqualsNNoCase(const char* a, const char* b, int32_t n) {
    return CompareTextNNoCase(a, b, n) == 0;
}

// The first character of the text that equals the one at p.
const char* FindCharForward(const char* text, const char* p, int32_t mode);
bool IsWholeWordAt(const char* text, const char* p, int32_t n, int32_t word = TextMode::WholeWord);
// The match, and its position in characters; null and -1 without one.
const char* FindText(const char* text, const char* pattern, int32_t* index, int32_t mode,
                     int32_t direction, int32_t word);

char* UpperCaseCopy(const char* text);
char* LowerCaseCopy(const char* text);
void ReverseTextInPlace(char* text, int32_t byteLength);
// Both ends belong to the range and are moved into the text; null when `from` lies after `to`.
char* SubstringByChars(const char* text, int32_t from, int32_t to);
char* DeleteChars(const char* text, int32_t from, int32_t to);
char* InsertTextAt(const char* text, const char* insert, int32_t position);

// ---- Texts inside ----

// Do a lead and a trail byte stand here? Their second byte can look like a letter or a backslash.
bool IsPairAt(std::string_view text, size_t at);
// Leaves the characters that fit whole.
void CutText(std::string& text, size_t mostBytes);
// As `std::string_view::find`, but never in the middle of a character.
size_t FindInText(std::string_view text, std::string_view pattern, size_t from = 0);

// ---- Character sets ----

// Does the current run keep its texts in the Windows code page, while the host has characters of
// its own? To be asked anew at every call.
bool ConvertsTexts();
// Between the Windows code page and the host's own upper half, in place; only in the FrameRoman
// mode.
void ConvertToHostCharset(char* text);
void ConvertFromHostCharset(char* text);
std::string ToHostCharset(std::string text);
std::string FromHostCharset(std::string text);
char* DupConvertedToHost(const char* text);
char* DupConvertedFromHost(const char* text);

// The host kit's ids of encodings: `HostEncoding` in hostkit/encodings.h.
uint32_t GetConversionEncoding(int32_t hostEncodingIndex);
// The encoding of a run's texts; the flag is the run's `PlatformEncodingMode`.
uint32_t GetRunConversionEncoding(bool platformEncodingMode);
