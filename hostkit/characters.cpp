#include "hostkit/characters.h"

#include <windows.h>

#include <string_view>

namespace {

// Letter i of one has letter i of the other as its counterpart.
constexpr std::string_view UpperLetters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZ"
    "\x80\x81\x82\x83\x84\x85\x86\xAE\xAF\xB3\xC3\xC5\xCB\xCC\xCD\xCE\xD7\xD9\xE5\xE6\xE7\xE8\xE9"
    "\xEA"
    "\xEB\xEC\xED\xEE\xEF\xF1\xF2\xF3\xF4\xFA";
constexpr std::string_view LowerLetters =
    "abcdefghijklmnopqrstuvwxyz"
    "\x8A\x8C\x8D\x8E\x96\x9A\x9F\xBE\xBF\xF0\xB2\xC6\x88\x8B\x9B\xCF\xCA\xD8\x89\x90\x87\x91\x8F"
    "\x92"
    "\x94\x95\x93\x97\x99\x98\x9C\x9E\x9D\xFE";
// Letters without a counterpart, and digits.
constexpr std::string_view Caseless = "0123456789\xA7\xB5\xBB\xBC\xC4\xFF";
static_assert(UpperLetters.size() == LowerLetters.size());

constexpr HostByteTable MakeMap(std::string_view from, std::string_view to) {
    HostByteTable table{};
    for (int i = 0; i < 256; ++i) table[i] = static_cast<uint8_t>(i);
    for (size_t i = 0; i < from.size(); ++i)
        table[static_cast<uint8_t>(from[i])] = static_cast<uint8_t>(to[i]);
    return table;
}

constexpr HostByteTable MakeClass() {
    HostByteTable table{};
    for (std::string_view members : {UpperLetters, LowerLetters, Caseless})
        for (char member : members) table[static_cast<uint8_t>(member)] = 1;
    return table;
}

struct ByteRange {
    uint8_t first;
    uint8_t last;
};
struct PairBytes {
    ByteRange lead[2];
    ByteRange trail[3];
};

// By encoding index; the code pages 932, 949, 950 and 936.
constexpr PairBytes Pairs[] = {
    {},
    {{{0x81, 0x9F}, {0xE0, 0xFC}}, {{0x40, 0x7E}, {0x80, 0xFC}}},
    {{{0x81, 0xFE}}, {{0x41, 0x5A}, {0x61, 0x7A}, {0x81, 0xFE}}},
    {{{0x81, 0xFE}}, {{0x40, 0x7E}, {0xA1, 0xFE}}},
    {{{0x81, 0xFE}}, {{0x40, 0x7E}, {0x80, 0xFE}}},
};

// The empty ranges at the end of a row hold only the byte 0, which is in no pair.
template <size_t Count>
bool IsInside(const ByteRange (&ranges)[Count], uint8_t byte) {
    for (ByteRange range : ranges)
        if (byte && byte >= range.first && byte <= range.last) return true;
    return false;
}

const PairBytes& PairsOf(int32_t encodingIndex) {
    return Pairs[encodingIndex >= 1 && encodingIndex <= 4 ? encodingIndex : 0];
}

constexpr uint32_t SmallSigma = 0x3C3, FinalSigma = 0x3C2;

uint32_t MapCode(uint32_t unicode, DWORD map) {
    if (unicode > 0xFFFF) return unicode;
    wchar_t from = static_cast<wchar_t>(unicode), to = from;
    LCMapStringEx(LOCALE_NAME_INVARIANT, map, &from, 1, &to, 1, nullptr, nullptr, 0);
    return to;
}

}  // namespace

constinit const HostByteTable HostUpperCase = MakeMap(LowerLetters, UpperLetters);
constinit const HostByteTable HostFoldCase = MakeMap(UpperLetters, LowerLetters);
constinit const HostByteTable HostLetterOrDigit = MakeClass();

bool HostIsLeadByte(int32_t encodingIndex, uint8_t byte) {
    return IsInside(PairsOf(encodingIndex).lead, byte);
}
bool HostIsTrailByte(int32_t encodingIndex, uint8_t byte) {
    return IsInside(PairsOf(encodingIndex).trail, byte);
}

uint32_t HostUpperCaseCode(uint32_t unicode) {
    return MapCode(unicode == FinalSigma ? SmallSigma : unicode, LCMAP_UPPERCASE);
}
uint32_t HostLowerCaseCode(uint32_t unicode) {
    return MapCode(unicode, LCMAP_LOWERCASE);
}
uint32_t HostFoldCaseCode(uint32_t unicode) {
    return unicode == FinalSigma ? SmallSigma : HostLowerCaseCode(unicode);
}

bool HostIsLetterOrDigitCode(uint32_t unicode) {
    // Beyond the first plane stand ideographs, from the third on, and much that is no letter.
    if (unicode > 0xFFFF) return unicode >= 0x20000;
    return IsCharAlphaNumericW(static_cast<wchar_t>(unicode));
}
