#include "base/text_block.h"

#include <algorithm>
#include <cstring>
#include <new>

#include "base/text.h"
#include "base/text_settings.h"

TextBlock* TextBlock::New(size_t length, size_t room) {
    if (room > Longest) throw std::bad_alloc();
    // Small blocks come in steps of 16 bytes: the text gets the whole of its own.
    const size_t size = (sizeof(TextBlock) + room + 16) & ~size_t{15};
    void* memory = HostTakeSmall(size);
    if (!memory) throw std::bad_alloc();
    auto* text = new (memory) TextBlock;
    text->length = static_cast<uint32_t>(length);
    text->room = static_cast<uint32_t>(size - sizeof(TextBlock) - 1);
    text->Characters()[length] = 0;
    return text;
}

// Scripts take texts apart by their characters, so those of one byte are made once. They are held
// here, too: whoever changes one gets another block.
static TextBlock* HoldCharacter(char character) {
    struct Room {
        alignas(TextBlock) unsigned char bytes[sizeof(TextBlock) + 2];
        bool isMade;
    };
    static Room rooms[256];
    Room& room = rooms[static_cast<unsigned char>(character)];
    auto* text = reinterpret_cast<TextBlock*>(room.bytes);
    if (!room.isMade) {
        text = new (room.bytes) TextBlock;
        text->length = text->room = 1;
        text->Characters()[0] = character;
        room.isMade = true;
    }
    ++text->holders;
    return text;
}

TextBlock* TextBlock::New(std::string_view text) {
    if (text.size() == 1) return HoldCharacter(text[0]);
    TextBlock* block = New(text.size(), text.size());
    CopyText(text, block->Characters());
    return block;
}

void TextBlock::Free(TextBlock* text) {
    HostGiveSmall(text, sizeof(TextBlock) + text->room + 1);
}

static int32_t CurrentEncoding() {
    return textSettings.EncodingMode << 8 | textSettings.HostEncodingIndex;
}

void TextBlock::CheckEncoding() {
    if (encoding_ == CurrentEncoding()) return;
    encoding_ = CurrentEncoding();
    characters_ = -1;
    knownCharacter_ = 0;
    knownByte_ = 0;
}

// Messages that scripts get may have zeros in them, each of which is a character here.
static const char* NextIn(const char* p) {
    return p + std::max(GetCharByteLength(p), 1u);
}

// The characters between two bytes; -1 when the last one goes on beyond the end.
static int32_t CountBetween(const char* from, const char* to) {
    int32_t count = 0;
    for (; from < to; from = NextIn(from)) ++count;
    return from == to ? count : -1;
}

int32_t TextBlock::CountCharacters() {
    if (!textSettings.IsMultiByte()) return static_cast<int32_t>(length);
    CheckEncoding();
    const char* const text = Characters();
    if (characters_ < 0)
        characters_ = knownCharacter_ + CountBetween(text + knownByte_, text + length);
    return characters_;
}

const char* TextBlock::FindCharacter(int32_t n) {
    if (n < 0 || n >= CountCharacters()) return nullptr;
    const char* text = Characters();
    if (!textSettings.IsMultiByte()) return text + n;
    if (n < knownCharacter_ / 2) knownCharacter_ = 0, knownByte_ = 0;
    const char* p = text + knownByte_;
    int32_t at = knownCharacter_;
    for (; at > n; --at) p = GetPrevChar(p, text);
    for (; at < n; ++at) p = NextIn(p);
    knownCharacter_ = n;
    knownByte_ = static_cast<uint32_t>(p - text);
    return p < text + length ? p : nullptr;
}

void TextBlock::Replace(uint32_t at, uint32_t removed, std::span<const std::string_view> pieces) {
    size_t added = 0;
    for (const std::string_view piece : pieces) added += piece.size();
    char* const text = Characters();

    // The character before may go on in what follows it from now on.
    const bool isCounted = textSettings.IsMultiByte() && encoding_ == CurrentEncoding();
    const char* before = at && isCounted ? GetPrevChar(text + at, text) : text;
    const int32_t former = isCounted ? CountBetween(before, text + at + removed) : 0;
    if (isCounted && knownByte_ && knownByte_ == at) {
        knownByte_ = static_cast<uint32_t>(before - text);
        --knownCharacter_;
    } else if (isCounted && knownByte_ > at) {
        knownByte_ = 0;
        knownCharacter_ = 0;
    }

    char* place = text + at;
    const size_t rest = length - at - removed;
    if (rest && added != removed) std::memmove(place + added, place + removed, rest);
    for (const std::string_view piece : pieces) place = CopyText(piece, place);
    length = static_cast<uint32_t>(length - removed + added);
    text[length] = 0;

    if (!isCounted) return;
    const int32_t now = CountBetween(before, place);
    characters_ = characters_ < 0 || former < 0 || now < 0 ? -1 : characters_ + now - former;
}
