/*
 * Decodes and encodes single characters. FirstUtf8Character answers a malformed byte as a
 * character of length 1 with the byte's own value. IsUtf8 walks through a text with it and knows
 * such bytes by a value from 0x80 on, for which a proper sequence needs two bytes or more.
 */
#include "base/utf8.h"

namespace {

size_t SequenceLength(uint8_t lead) {
    return lead < 0xC0 || lead >= 0xF8 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
}

}  // namespace

Utf8Character FirstUtf8Character(std::string_view text) {
    // The text must not be empty.
    uint8_t lead = static_cast<uint8_t>(text[0]);
    size_t length = SequenceLength(lead);
    // The shift leaves the payload bits of the lead: for E2 82 AC, 0xE2 & 0x0F is 2, and six bits
    // from each following byte make 0x20AC.
    uint32_t code = length == 1 ? lead : lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if (i == text.size()) return {0, 0};
        uint8_t byte = static_cast<uint8_t>(text[i]);
        if ((byte & 0xC0) != 0x80) return {lead, 1};
        code = code << 6 | (byte & 0x3F);
    }
    // A longer sequence than the character needs is none.
    constexpr uint32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isCharacter = code >= Least[length] && code <= 0x10FFFF;
    return isCharacter ? Utf8Character{code, length} : Utf8Character{lead, 1};
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        const Utf8Character first = FirstUtf8Character(text);
        if (first.length == 0 || (first.length == 1 && first.code >= 0x80)) return false;
        text.remove_prefix(first.length);
    }
    return true;
}

void AppendUtf8(std::string& text, uint32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
        return;
    }
    int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr uint8_t Leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(Leads[following] | code >> 6 * following);
    while (following--) text += static_cast<char>(0x80 | (code >> 6 * following & 0x3F));
}
