/*
 * Edits a heap text in place and remembers its character count and one character's position, so
 * that walking and editing need not begin at the first byte. Replace makes room, moves the rest
 * and corrects the count by what changed around the place. When the encoding settings change, the
 * remembered values are dropped and found anew on demand.
 */
#include "core/growing_text.h"

#include <algorithm>
#include <cstring>

#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "hostkit/kit.h"

static int32_t CurrentEncoding() {
    return textSettings.EncodingMode << 8 | textSettings.HostEncodingIndex;
}

void GrowingText::Measure() {
    length = room = StrLength(text);
    ForgetCharacters();
}

void GrowingText::ForgetCharacters() {
    characters = -1;
    knownCharacter = 0;
    knownByte = 0;
    encoding = CurrentEncoding();
}

void GrowingText::CheckEncoding() {
    if (encoding != CurrentEncoding()) ForgetCharacters();
}

int32_t GrowingText::CountCharacters() {
    if (!textSettings.IsMultiByte()) return static_cast<int32_t>(length);
    CheckEncoding();
    if (characters < 0) characters = knownCharacter + CountChars(text ? text + knownByte : nullptr);
    return characters;
}

const char* GrowingText::FindCharacter(int32_t n) {
    if (n < 0 || n >= CountCharacters()) return nullptr;
    if (!textSettings.IsMultiByte()) return text + n;
    // Begins at the start when that is nearer: from known character 40, n = 10 starts at 0, while
    // n = 30 walks back.
    if (n < knownCharacter / 2) knownCharacter = 0, knownByte = 0;
    const char* p = text + knownByte;
    int32_t at = knownCharacter;
    for (; at > n; --at) p = GetPrevChar(p, text);
    for (; at < n; ++at) p = GetNextChar(p);
    knownCharacter = n;
    knownByte = static_cast<uint32_t>(p - text);
    return *p ? p : nullptr;
}

// The characters between two bytes; -1 when the last one goes on beyond the end.
static int32_t CountBetween(const char* from, const char* to) {
    int32_t count = 0;
    for (; from < to; from = GetNextChar(from)) ++count;
    return from == to ? count : -1;
}

int32_t GrowingText::MakeRoom(size_t newLength) {
    if (newLength >= INT32_MAX) return Status::MemoryFailure;
    // A null text needs memory even for length 0, because Replace writes the ending null.
    if (newLength <= room && text) return 0;
    // A new length of 100 gives room for 166, so that repeated appending seldom reallocates.
    const size_t newRoom = std::min<size_t>(newLength + newLength / 2 + 16, INT32_MAX);
    auto* larger = static_cast<char*>(HostReallocate(text, newRoom + 1));
    if (!larger) return Status::MemoryFailure;
    text = larger;
    room = static_cast<uint32_t>(newRoom);
    return 0;
}

int32_t GrowingText::Replace(uint32_t at, uint32_t removed,
                             std::span<const std::string_view> pieces) {
    size_t added = 0;
    for (const std::string_view piece : pieces) added += piece.size();
    if (const int32_t error = MakeRoom(length - removed + added)) return error;

    // The character before may go on in what follows it from now on.
    const bool isMultiByte = textSettings.IsMultiByte();
    const char* before = at && isMultiByte ? GetPrevChar(text + at, text) : text;
    CheckEncoding();
    const int32_t former = isMultiByte ? CountBetween(before, text + at + removed) : 0;
    // The known character begins where the change does, so it moves to the one before, whose first
    // byte stays in place.
    if (knownByte && knownByte == at) {
        knownByte = static_cast<uint32_t>(before - text);
        --knownCharacter;
    } else if (knownByte > at) {
        knownByte = 0;
        knownCharacter = 0;
    }

    char* place = text + at;
    std::memmove(place + added, place + removed, length - at - removed);
    for (const std::string_view piece : pieces)
        place = std::copy(piece.begin(), piece.end(), place);
    length = static_cast<uint32_t>(length - removed + added);
    text[length] = 0;

    const int32_t now = isMultiByte ? CountBetween(before, place) : 0;
    // Ten characters, of which the stretch held 3 and now holds 4, become 11. An unknown count, or
    // a stretch that ends within a character, means counting again later.
    characters = characters < 0 || former < 0 || now < 0 ? -1 : characters + now - former;
    return 0;
}
