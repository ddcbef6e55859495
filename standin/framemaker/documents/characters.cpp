/*
 * Counts and steps through characters in the encoding that the session names for dialogs.
 * EncodingIndex looks that encoding up anew on each call, and CharacterSize tells how many bytes
 * the next character takes. The counting functions strip one character at a time until the text or
 * the count runs out. UnicodeOf goes by way of wide text, and its result is then made as long as
 * CountCharacters says.
 */
#include "standin/framemaker/documents/characters.h"

#include <algorithm>

#include "base/text.h"
#include "host/symbols/numbers.h"
#include "hostkit/characters.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

namespace {

constexpr int32_t utf8Index = 5;

// 0 one byte a character, 1 to 4 pairs, 5 UTF-8.
int32_t EncodingIndex() {
    const Value* name = SessionObject().Find(PropertyCode::DialogEncodingName);
    const char* text = name ? name->Record().text : nullptr;
    return text ? std::max(HostFindEncoding(text), 0) : 0;
}

// The text must not be empty. A lead byte without its trail byte counts as a character of its own,
// so that broken text is still walked to its end.
size_t CharacterSize(int32_t encoding, std::string_view text) {
    size_t size = 1;
    if (encoding == utf8Index)
        while (size < text.size() && (text[size] & 0xC0) == 0x80) ++size;
    else if (text.size() > 1 && HostIsLeadByte(encoding, static_cast<uint8_t>(text[0])) &&
             HostIsTrailByte(encoding, static_cast<uint8_t>(text[1])))
        size = 2;
    return size;
}

}  // namespace

uint32_t TextEncoding() {
    return GetConversionEncoding(EncodingIndex());
}

int32_t CountCharacters(std::string_view text) {
    int32_t encoding = EncodingIndex();
    if (!encoding) return static_cast<int32_t>(text.size());
    int32_t count = 0;
    for (; !text.empty(); ++count) text.remove_prefix(CharacterSize(encoding, text));
    return count;
}

size_t BytesOfCharacters(std::string_view text, int32_t count) {
    int32_t encoding = EncodingIndex();
    if (!encoding) return std::min<size_t>(count, text.size());
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) rest.remove_prefix(CharacterSize(encoding, rest));
    return text.size() - rest.size();
}

std::u32string UnicodeOf(std::string_view text) {
    std::u32string codes;
    for (wchar_t unit : HostTextToWide(text, TextEncoding())) {
        bool isSecondOfPair = unit >= 0xDC00 && unit < 0xE000 && !codes.empty();
        // Units D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
        if (isSecondOfPair)
            codes.back() = 0x10000 + ((codes.back() - 0xD800) << 10) + (unit - 0xDC00);
        else
            codes += unit;
    }
    codes.resize(CountCharacters(text), U'\uFFFD');  // where the text isn't valid
    return codes;
}

}  // namespace framemaker
