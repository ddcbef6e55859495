/*
 * Steps through, compares, searches and edits texts by character: a byte, a lead and trail pair or
 * a UTF-8 sequence, as the shared `textSettings` says at the time of the call. `GetCharByteLength`
 * decides where a character ends; stepping and decoding rest on it, and counting, searching and
 * cutting rest on those. Character positions become byte offsets by a walk from the start, except
 * where each character is a byte and both are the same. Pointers to characters have to stand at
 * the beginning of one, or the bytes from there on are divided differently.
 */
#include "base/text.h"

#include <algorithm>
#include <cstring>

#include "base/strings.h"
#include "base/text_settings.h"
#include "base/utf8.h"
#include "hostkit/characters.h"
#include "hostkit/encodings.h"

namespace {

bool IsDoubleByte() {
    return textSettings.EncodingMode == EncodingModes::DoubleByte;
}
bool IsUtf8() {
    return textSettings.EncodingMode == EncodingModes::Utf8;
}

uint8_t Byte(const char* p) {
    return static_cast<uint8_t>(*p);
}
bool IsLead(const char* p) {
    return HostIsLeadByte(textSettings.HostEncodingIndex, Byte(p));
}
bool IsTrail(const char* p) {
    return HostIsTrailByte(textSettings.HostEncodingIndex, Byte(p));
}

// What a UTF-8 lead byte announces; 1 for every other byte.
uint32_t SequenceLength(uint8_t lead) {
    // 192 and 193 could only begin overlong forms, and from 245 on a code would lie beyond
    // U+10FFFF. They count as single bytes, like a continuation byte without a lead.
    if (lead < 194 || lead > 244) return 1;
    return lead < 224 ? 2 : lead < 240 ? 3 : 4;
}

std::string_view CharAt(const char* p) {
    return {p, GetCharByteLength(p)};
}

std::string Encode(uint32_t code) {
    // The higher byte is the lead: 0x8140 becomes 0x81 0x40. `DecodeCharCode` puts the two
    // together again.
    if (IsDoubleByte() && code > 0xFF)
        return {static_cast<char>(code >> 8), static_cast<char>(code)};
    if (!IsUtf8()) return {static_cast<char>(code)};
    std::string bytes;
    AppendUtf8(bytes, code);
    return bytes;
}

// A cut or broken sequence and a byte that leads none have no case.
bool IsUnicodeChar(std::string_view character) {
    // The terminator can cut a sequence short: E2 82 and a NUL have 2 bytes where the lead
    // announces 3.
    return IsUtf8() && character.size() > 1 &&
           character.size() == SequenceLength(static_cast<uint8_t>(character[0]));
}

// The host's tables know its own upper half; a text in the Windows code page has it elsewhere.
bool HasHostChars(const char* p) {
    return Byte(p) < 0x80 || !ConvertsTexts();
}
char MapCaseOfByte(const char* p, char (*map)(char)) {
    if (HasHostChars(p)) return map(*p);
    const char byte = static_cast<char>(AnsiToFrameRomanByte(Byte(p)));
    const char mapped = map(byte);
    // A byte that `map` leaves alone is returned as it came, so it doesn't depend on the two
    // conversions leading back to the same value.
    return mapped == byte ? *p : static_cast<char>(FrameRomanToAnsiByte(Byte(&mapped)));
}

enum class Case { Upper, Lower };

std::string MapCase(const char* p, Case wanted) {
    std::string_view character = CharAt(p);
    if (IsUnicodeChar(character)) {
        uint32_t code = DecodeCharCode(p);
        return Encode(wanted == Case::Upper ? HostUpperCaseCode(code) : HostLowerCaseCode(code));
    }
    // Pairs and cut sequences stay as they are, and so does the empty character at the terminator.
    if (character.size() != 1) return std::string(character);
    return {MapCaseOfByte(p, wanted == Case::Upper ? UpperCase : FoldCase)};
}

int32_t CopyMappedChar(const char* p, char* buffer, uint32_t size, Case wanted) {
    std::string character = MapCase(p, wanted);
    if (size) buffer[0] = '\0';
    // The terminator needs room, too: a character of 2 bytes takes a size of 3. When it doesn't
    // fit, the buffer holds an empty text, unless its size is 0 and nothing may be written.
    if (character.size() >= size) return -1;
    StrNCopy(buffer, character.c_str(), size);
    return 0;
}

char* MapCaseCopy(const char* text, Case wanted) {
    if (!text) return nullptr;
    std::string mapped;
    // Collected in a string first, as a character's other case may take more or fewer bytes in
    // UTF-8.
    for (; *text; text = GetNextChar(text)) mapped += MapCase(text, wanted);
    return StrDup(mapped);
}

// By which characters are compared without regard to case.
uint32_t FoldedCode(const char* p) {
    std::string_view character = CharAt(p);
    if (character.size() == 1) return static_cast<uint8_t>(MapCaseOfByte(p, FoldCase));
    uint32_t code = DecodeCharCode(p);
    return IsUnicodeChar(character) ? HostFoldCaseCode(code) : code;
}

int32_t Sign(int64_t difference) {
    // Callers widen unsigned codes to 64 bits before they subtract: 1 - 2 in `uint32_t` would wrap
    // around and count as above 0.
    return (difference > 0) - (difference < 0);
}

}  // namespace

// ---- One character ----

uint32_t GetCharByteLength(const char* p) {
    if (!p || !*p) return 0;
    // The byte after a lead can be read, since p isn't at the terminator. A lead without a trail
    // byte behind it is a character of one byte.
    if (IsDoubleByte()) return IsLead(p) && IsTrail(p + 1) ? 2 : 1;
    if (!IsUtf8() || Byte(p) < 0x80) return 1;
    return static_cast<uint32_t>(strnlen(p, SequenceLength(Byte(p))));
}

const char* GetNextChar(const char* p) {
    return p + GetCharByteLength(p);
}

// From a byte that surely begins a character, forward again: seen from behind, the second byte of a
// pair can look like a character of its own.
const char* GetPrevChar(const char* p, const char* start) {
    if (!p || p <= start) return nullptr;
    const char* character = p - 1;
    // Goes back over everything that could be a lead, to a byte that can't be the second of a
    // pair. Take X X T, where X can be lead and trail: from the first X, the two X form a pair and
    // T stands alone, though X T looks like a pair from behind.
    if (IsDoubleByte())
        while (character > start && IsLead(character - 1)) --character;
    if (IsUtf8())
        while (character > start && (Byte(character) & 0xC0) == 0x80) --character;
    while (character + std::max(GetCharByteLength(character), 1u) < p)
        character = GetNextChar(character);
    return character;
}

uint32_t EncodeCharCode(uint32_t code, char* buffer, uint32_t size) {
    std::string bytes = Encode(code);
    // UTF-8 asks for the longest sequence and a NUL whatever the code is, so even "A" is refused
    // in a buffer of 4. Otherwise the exact size is enough. A refusal leaves the buffer untouched.
    if (size < (IsUtf8() ? 5 : bytes.size() + 1)) return 0;
    bytes.copy(buffer, bytes.size());
    buffer[bytes.size()] = '\0';
    return static_cast<uint32_t>(bytes.size());
}

uint32_t DecodeCharCode(const char* p) {
    std::string_view character = CharAt(p);
    if (character.empty()) return 0;
    if (IsDoubleByte() && character.size() == 2) return Byte(p) * 256u + Byte(p + 1);
    if (!IsUnicodeChar(character)) return Byte(p);
    // The shift removes the length mark from the lead byte, and each further byte adds six bits.
    // E2 82 AC: 2, then 2 * 64 + 2 = 130, then 130 * 64 + 44 = 8364, which is U+20AC.
    uint32_t code = Byte(p) & (0x7F >> character.size());
    for (char more : character.substr(1)) code = code << 6 | (more & 0x3F);
    return code;
}

int32_t CopyCharAt(const char* p, char* buffer, uint32_t size) {
    uint32_t length = GetCharByteLength(p);
    // Less, not equal, because of the NUL. At the end of the text the length is 0, which fits any
    // buffer that isn't empty.
    bool fits = length < size;
    if (size) buffer[fits ? CharAt(p).copy(buffer, length) : 0] = '\0';
    return fits ? static_cast<int32_t>(length) : -1;
}

int32_t CompareCharAt(const char* p, const char* q, int32_t mode) {
    return mode == TextMode::Exact ? Sign(int64_t{DecodeCharCode(p)} - DecodeCharCode(q))
                                   : Sign(int64_t{FoldedCode(p)} - FoldedCode(q));
}

int32_t UpperCaseChar(const char* p, char* buffer, uint32_t size) {
    return CopyMappedChar(p, buffer, size, Case::Upper);
}
int32_t LowerCaseChar(const char* p, char* buffer, uint32_t size) {
    return CopyMappedChar(p, buffer, size, Case::Lower);
}

bool IsWordChar(const char* p) {
    std::string_view character = CharAt(p);
    if (character.empty()) return false;
    if (IsUnicodeChar(character)) return HostIsLetterOrDigitCode(DecodeCharCode(p));
    // Every pair counts as part of a word; a cut UTF-8 sequence doesn't.
    if (character.size() > 1) return IsDoubleByte();
    if (!HasHostChars(p)) return HostLetterOrDigit[AnsiToFrameRomanByte(Byte(p))];
    return HostLetterOrDigit[Byte(p)] && (Byte(p) < 0x80 || !textSettings.IsMultiByte());
}

// ---- Positions ----

int32_t CountChars(const char* text) {
    if (!textSettings.IsMultiByte()) return static_cast<int32_t>(StrLength(text));
    int32_t count = 0;
    for (const char* p = text; p && *p; p = GetNextChar(p)) ++count;
    return count;
}

int32_t GetCharsByteLength(const char* text, int32_t n) {
    // Bounded by n, so a long text isn't read to its end; a negative n gives 0, and one beyond the
    // end gives the whole length.
    if (text && !textSettings.IsMultiByte())
        return static_cast<int32_t>(strnlen(text, std::max(n, 0)));
    return text ? static_cast<int32_t>(GetCharPointer(text, n) - text) : 0;
}

const char* GetCharPointer(const char* text, int32_t n, int32_t byteLength) {
    if (!text) return nullptr;
    if (!textSettings.IsMultiByte()) {
        // A length from the caller spares the counting and is used unchecked, so it mustn't be
        // more than the text has. Multi-byte modes ignore it and walk to the terminator.
        int32_t length = byteLength < 0 ? StrLength(text) : byteLength;
        return n >= 0 && n < length ? text + n : nullptr;
    }
    for (; n > 0 && *text; --n) text = GetNextChar(text);
    return text;
}

char* DupCharAt(const char* text, int32_t n, int32_t byteLength) {
    const char* p = GetCharPointer(text, n, byteLength);
    // Beyond the end this is null for single bytes, but an empty heap string in multi-byte modes,
    // where the pointer is at the terminator.
    return p ? StrDup(CharAt(p)) : nullptr;
}

int32_t GetCharIndex(const char* text, const char* p) {
    if (!text) return 0;
    if (!textSettings.IsMultiByte()) return static_cast<int32_t>(p - text);
    int32_t index = 0;
    // Counts the characters that begin before p, so a p inside a character gives the index of the
    // next one.
    for (; *text && text < p; text = GetNextChar(text)) ++index;
    return index;
}

// ---- Comparing and finding ----

int32_t CompareText(const char* a, const char* b) {
    return Sign(View(a).compare(View(b)));
}

int32_t CompareTextNoCase(const char* a, const char* b) {
    return CompareTextNNoCase(a, b, INT32_MAX);
}

int32_t CompareTextN(const char* a, const char* b, int32_t n) {
    auto part = [n](const char* text) { return View(text).substr(0, GetCharsByteLength(text, n)); };
    return n < 1 ? 0 : Sign(part(a).compare(part(b)));
}

int32_t CompareTextNNoCase(const char* a, const char* b, int32_t n) {
    a = a ? a : "";
    b = b ? b : "";
    // Goes on until both texts have ended: the terminator of the shorter one is still compared
    // with the other's next character.
    for (; n > 0 && (*a || *b); --n) {
        // Single bytes in every encoding, and most of what texts are made of.
        if (Byte(a) < 0x80 && Byte(b) < 0x80) {
            if (int32_t order = Sign(FoldCase(*a++) - FoldCase(*b++))) return order;
            continue;
        }
        int32_t order = CompareCharAt(a, b, TextMode::IgnoreCase);
        if (order != 0) return order;
        a = GetNextChar(a);
        b = GetNextChar(b);
    }
    return 0;
}

const char* FindCharForward(const char* text, const char* p, int32_t mode) {
    for (; text && *text; text = GetNextChar(text))
        if (CompareCharAt(text, p, mode) == 0) return text;
    return nullptr;
}

bool IsWholeWordAt(const char* text, const char* p, int32_t n, int32_t word) {
    const char* before = GetPrevChar(p, text);
    const char* behind = p + GetCharsByteLength(p, n);
    // The neighbours decide where there are any. At either end of the text the flags answer for
    // what stood there before the text was taken out.
    return !(before ? IsWordChar(before) : word & TextMode::AfterLetter) &&
           !(*behind ? IsWordChar(behind) : word & TextMode::BeforeLetter);
}

const char* FindText(const char* text, const char* pattern, int32_t* index, int32_t mode,
                     int32_t direction, int32_t word) {
    if (index) *index = -1;
    if (!text || !pattern || !*pattern) return nullptr;
    // The comparison without case needs characters, since a match may have another number of bytes
    // than the pattern; the exact one needs bytes.
    int32_t n = CountChars(pattern);
    size_t length = std::strlen(pattern);
    auto matches = [&](const char* p) {
        bool isEqual = mode == TextMode::Exact ? std::strncmp(p, pattern, length) == 0
                                               : CompareTextNNoCase(p, pattern, n) == 0;
        return isEqual && (!(word & TextMode::WholeWord) || IsWholeWordAt(text, p, n, word));
    };
    // Backward means the last match. Going forward finds it, too, and doesn't have to find out at
    // each step where the character before begins.
    const char* found = nullptr;
    const bool isForward = direction == TextMode::Forward;
    // Advances by one character even after a match, so overlapping ones count: the last "aa" in
    // "aaa" is at 1.
    for (const char* p = text; *p && !(found && isForward); p = GetNextChar(p))
        if (matches(p)) found = p;
    if (found && index) *index = GetCharIndex(text, found);
    return found;
}

// ---- New texts ----

char* UpperCaseCopy(const char* text) {
    return MapCaseCopy(text, Case::Upper);
}
char* LowerCaseCopy(const char* text) {
    return MapCaseCopy(text, Case::Lower);
}

void ReverseTextInPlace(char* text, int32_t byteLength) {
    if (!text) return;
    // Works from a copy, as the text is overwritten from its end. A character keeps the order of
    // its bytes: A, lead, trail becomes lead, trail, A.
    std::string original(text, strnlen(text, std::max(byteLength, 0)));
    char* end = text + original.size();
    for (const char* p = original.c_str(); *p; p = GetNextChar(p)) {
        end -= GetCharByteLength(p);
        CharAt(p).copy(end, GetCharByteLength(p));
    }
}

namespace {

// A range of characters as bytes. Its ends are moved into the text.
struct ByteSpan {
    ByteSpan(const char* text, int32_t from, int32_t to) {
        int32_t count = CountChars(text);
        // A negative end means the last character. In "hello", 1 to 99 becomes 1 to 4, and the
        // bytes run from 1 up to, but not including, 5.
        if (to < 0 || to >= count) to = count - 1;
        from = std::clamp(from, 0, std::max(count - 1, 0));
        // An empty text has no character to name, so each range in it is valid and empty rather
        // than a reason for null.
        isValid = from <= to || count == 0;
        begin = GetCharsByteLength(text, from);
        end = GetCharsByteLength(text, to + 1);
    }
    bool isValid;
    size_t begin;
    size_t end;
};

}  // namespace

char* SubstringByChars(const char* text, int32_t from, int32_t to) {
    ByteSpan span(text, from, to);
    if (!text || !span.isValid) return nullptr;
    return StrDup(View(text).substr(span.begin, span.end - span.begin));
}

char* DeleteChars(const char* text, int32_t from, int32_t to) {
    ByteSpan span(text, from, to);
    if (!text || !span.isValid) return nullptr;
    return StrDup(std::string(text).erase(span.begin, span.end - span.begin));
}

char* InsertTextAt(const char* text, const char* insert, int32_t position) {
    if (!text || !insert) return nullptr;
    // A position beyond the last character appends, as the byte length ends with the text.
    return StrDup(
        std::string(text).insert(GetCharsByteLength(text, std::max(position, 0)), insert));
}

// ---- Texts inside ----

bool IsPairAt(std::string_view text, size_t at) {
    // The bytes can't tell whether `at` is itself the second half of a pair, so callers have to
    // come from the start of the text, character by character.
    return IsDoubleByte() && at + 1 < text.size() && IsLead(&text[at]) && IsTrail(&text[at + 1]);
}

void CutText(std::string& text, size_t mostBytes) {
    if (text.size() <= mostBytes) return;
    size_t end = 0;
    while (const uint32_t length = GetCharByteLength(&text[end])) {  // 0 at a NUL inside
        // With room for 4 bytes, two characters of 3 bytes are cut to 3, not 4.
        if (end + length > mostBytes) break;
        end += length;
    }
    text.resize(end);
}

size_t FindInText(std::string_view text, std::string_view pattern, size_t from) {
    // In UTF-8 a lead byte never looks like a continuation byte, so a pattern that begins with a
    // whole character can't match inside another. Pairs lack this property and need the walk
    // below, for which `from` has to be the start of a character.
    if (!IsDoubleByte()) return text.find(pattern, from);
    for (; from < text.size(); from += IsPairAt(text, from) ? 2 : 1)
        if (text.substr(from).starts_with(pattern)) return from;
    return std::string_view::npos;
}
