/*
 * Takes single letters from the front or back of encoded text as Unicode codes, and sorts such
 * codes into word characters, blanks and signs. The constructor prepares a table for single-byte
 * code pages; where it stays empty, First decodes UTF-8 or a byte pair instead. Last tries First
 * at several places near the end.
 */
#include "editor/pane/letters.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/utf8.h"
#include "base/windows_api.h"
#include "editor/core/scintilla.h"
#include "editor/pane/pane_text.h"

namespace {

// Marks bytes that are no letter.
constexpr uint32_t NoLetter = 0x110000;

// Windows takes a letter in place of a text's address.
uint32_t InCase(LPWSTR(WINAPI* change)(LPWSTR), uint32_t code) {
    // CharUpperW and CharLowerW would take a larger value for the address of a text, so codes
    // beyond 0xFFFF come back unchanged.
    if (code > 0xFFFF) return code;
    return static_cast<uint32_t>(
        reinterpret_cast<uintptr_t>(change(reinterpret_cast<LPWSTR>(uintptr_t{code}))));
}

}  // namespace

uint32_t UpperCaseLetter(uint32_t code) {
    return InCase(CharUpperW, code);
}
uint32_t LowerCaseLetter(uint32_t code) {
    return InCase(CharLowerW, code);
}

Letters::Letters(uint32_t codePage, std::string_view wordCharacters) : codePage_(codePage) {
    for (const char character : wordCharacters)
        if (static_cast<uint8_t>(character) < 0x80) ofWord_.set(character);
    if (codePage == SC_CP_UTF8 || HasTwoByteCharacters(codePage)) return;
    std::string bytes;
    for (int byte = 0x80; byte <= 0xFF; ++byte) bytes += static_cast<char>(byte);
    upperHalf_ = CodePageToWide(bytes, codePage);
}

Letters::Letter Letters::First(std::string_view text) const {
    const auto byte = static_cast<uint8_t>(text[0]);
    if (byte < 0x80) return {byte, 1};
    if (codePage_ == SC_CP_UTF8) {
        const Utf8Character letter = FirstUtf8Character(text);
        if (letter.length > 1) return {letter.code, letter.length};
    } else if (!upperHalf_.empty()) {
        return {upperHalf_[byte - 0x80], 1};
    } else if (const size_t length = FirstCharacterLength(text, codePage_); length > 1) {
        return {CodePageToWide(text.substr(0, length), codePage_)[0], length};
    }
    // A broken byte keeps its value above the range of Unicode: 0xE9 gives 0x1100E9, which differs
    // from real letters and from other broken bytes.
    return {NoLetter + byte, 1};
}

// Does a second byte stand here? It can look like a first one.
bool Letters::IsInsidePair(std::string_view text, size_t at) const {
    // Goes back over the bytes that could begin a pair; pairing starts afresh after one that
    // can't. With three such bytes before this place, the third pairs with the byte here, so an
    // odd count means inside.
    size_t before = at;
    while (before > 0 && FirstCharacterLength(text.substr(before - 1), codePage_) > 1) --before;
    return (at - before) % 2;
}

Letters::Letter Letters::Last(std::string_view text) const {
    // The longest fit wins: in "a€" as UTF-8, the last four bytes begin with a letter of one byte,
    // but the last three are exactly one letter.
    for (size_t length = std::min<size_t>(text.size(), 4); length > 1; --length) {
        const size_t at = text.size() - length;
        const Letter letter = First(text.substr(at));
        if (letter.length == length && !IsInsidePair(text, at)) return letter;
    }
    return First(text.substr(text.size() - 1));
}

Letters::Kind Letters::KindOf(uint32_t code) const {
    constexpr uint32_t FirstAccent = 0x300, LastAccent = 0x36F, FirstRareIdeograph = 0x20000;
    if (code < 0x80) return ofWord_[code] ? Kind::OfWord : code <= ' ' ? Kind::Blank : Kind::Sign;
    // Combining accents count as part of a word, so they don't split it from the letter they
    // belong to.
    const bool isOfWord = code > 0xFFFF ? code >= FirstRareIdeograph && code < NoLetter
                                        : IsCharAlphaNumericW(static_cast<wchar_t>(code)) ||
                                              (code >= FirstAccent && code <= LastAccent);
    return isOfWord ? Kind::OfWord : Kind::Sign;
}
