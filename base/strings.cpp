/*
 * Puts null checks in front of the host's allocator and the C string functions, and compares and
 * folds 8-bit texts without regard to case. Single bytes are mapped by the host's tables, behind a
 * check that leaves the upper half alone in multi-byte encodings; whole texts add the handling of
 * pairs and UTF-8 sequences. The mode is read from the shared `textSettings` at every call, so a
 * folded text kept over a change of mode may no longer match a new one.
 */
#include "base/strings.h"

#include <algorithm>
#include <cstring>

#include "base/text.h"
#include "base/text_settings.h"
#include "base/utf8.h"
#include "hostkit/characters.h"

void* AllocMemory(size_t size) {
    return HostAllocate(size);
}
void* AllocZeroedArray(size_t count, size_t size) {
    return HostAllocateZeroed(count, size);
}
char* AllocString(size_t length) {
    return static_cast<char*>(HostAllocateZeroed(length + 1, sizeof(char)));
}
void FreeMemory(void* block) {
    HostFree(block);
}

char* StrDup(const char* text) {
    return text ? StrDup(std::string_view(text)) : nullptr;
}

char* StrDup(std::string_view text) {
    auto* copy = static_cast<char*>(AllocMemory(text.size() + 1));
    // `copy` returns the number of bytes it wrote, which is the place of the terminator: 3 for
    // "abc", 0 for an empty text, which still gets a block of one byte.
    if (copy) copy[text.copy(copy, text.size())] = '\0';
    return copy;
}

uint32_t StrLength(const char* text) {
    return static_cast<uint32_t>(View(text).size());
}

namespace {

uint8_t Same(char character) {
    // Unsigned, so that a byte such as 0xE4 sorts above the ASCII letters; as a signed char it
    // would be -28 and sort below them.
    return static_cast<uint8_t>(character);
}
uint8_t Folded(char character) {
    return static_cast<uint8_t>(FoldCase(character));
}

// The difference of the first characters that differ, within n of them.
template <uint8_t (*Map)(char)>
int32_t Compare(const char* a, const char* b, int32_t n) {
    // Comes before n is looked at: null and a text differ even when n is 0.
    if (!a || !b) return a == b ? 0 : -1;
    for (; n > 0; --n, ++a, ++b) {
        int32_t difference = Map(*a) - Map(*b);
        // A text that ends first differs by its terminator: "ab" against "abc" gives 0 - 99. Only
        // a zero in both gets to the second condition.
        if (difference != 0 || *a == '\0') return difference;
    }
    return 0;
}

}  // namespace

bool StrEqual(const char* a, const char* b) {
    return a && b ? std::strcmp(a, b) == 0 : a == b;
}
bool StrEqualNoCase(const char* a, const char* b) {
    return a && b ? EqualNoCase(a, b) : a == b;
}
bool StrNEqual(const char* a, const char* b, int32_t n) {
    return Compare<Same>(a, b, n) == 0;
}
bool StrNEqualNoCase(const char* a, const char* b, int32_t n) {
    return Compare<Folded>(a, b, n) == 0;
}
int32_t StrNCompare(const char* a, const char* b, int32_t n) {
    return Compare<Same>(a, b, n);
}
int32_t StrNCompareNoCase(const char* a, const char* b, int32_t n) {
    return Compare<Folded>(a, b, n);
}

void StrNCopy(char* destination, const char* source, size_t size) {
    // A null source leaves the destination as it was, while an empty one empties it.
    if (destination && source && size > 0)
        destination[View(source).copy(destination, size - 1)] = '\0';
}

const char* StrFindChar(const char* text, char character) {
    // `strchr` would find the terminator when asked for a zero.
    return text && character ? std::strchr(text, character) : nullptr;
}

const char* StrFindLastChar(const char* text, char character) {
    return text && character ? std::strrchr(text, character) : nullptr;
}

const char* StrFindString(const char* text, const char* pattern) {
    return text && *text && pattern ? std::strstr(text, pattern) : nullptr;
}

int32_t StrFindAnyChar(const char* text, const char* set) {
    size_t position = View(text).find_first_of(View(set));
    return position == std::string_view::npos ? -1 : static_cast<int32_t>(position) + 1;
}

namespace {

// In the other encodings the host's upper half would turn one character into another.
char Mapped(const HostByteTable& table, char character) {
    auto byte = static_cast<uint8_t>(character);
    return byte >= 0x80 && textSettings.IsMultiByte() ? character : static_cast<char>(table[byte]);
}

}  // namespace

char UpperCase(char character) {
    return Mapped(HostUpperCase, character);
}
char FoldCase(char character) {
    return Mapped(HostFoldCase, character);
}

// As long as before, so that only texts of one length can be the same name.
static std::string FoldedUtf8(std::string_view text) {
    std::string folded;
    while (!text.empty()) {
        const Utf8Character character = FirstUtf8Character(text);
        // At least one byte, or a length of 0 would keep the loop from ending.
        const size_t length = std::max<size_t>(character.length, 1);
        std::string letter(text.substr(0, length));
        if (length > 1) {
            std::string lower;
            AppendUtf8(lower, HostFoldCaseCode(character.code));
            if (lower.size() == length) letter = lower;
        } else {
            letter[0] = FoldCase(letter[0]);
        }
        folded += letter;
        text.remove_prefix(length);
    }
    return folded;
}

bool EqualNoCase(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    if (a == b) return true;
    const bool hasPairs = textSettings.EncodingMode == EncodingModes::DoubleByte;
    const bool isUtf8 = textSettings.EncodingMode == EncodingModes::Utf8;
    for (size_t at = 0; at < a.size(); ++at) {
        bool isPair = hasPairs && IsPairAt(a, at);
        // A pair has to match byte for byte. After a mismatch, UTF-8 texts get a second chance by
        // whole characters, but only if both bytes are from the upper half.
        if (isPair ? a[at] != b[at] || a[at + 1] != b[at + 1] : FoldCase(a[at]) != FoldCase(b[at]))
            return isUtf8 && (a[at] & b[at] & 0x80) && FoldedUtf8(a) == FoldedUtf8(b);
        at += isPair;
    }
    return true;
}

std::string FoldedText(std::string_view text) {
    if (textSettings.EncodingMode == EncodingModes::Utf8) return FoldedUtf8(text);
    std::string folded(text);
    for (size_t at = 0; at < folded.size(); ++at) {
        // A trail byte may have the value of a letter, and folding it would make another character
        // of the pair.
        if (IsPairAt(folded, at)) {
            ++at;
        } else {
            folded[at] = FoldCase(folded[at]);
        }
    }
    return folded;
}
