/*
 * Passes requests on to the engine's three tables, mostly through Ask, which turns an absent table
 * or entry into zero or null. ReleaseHostValue, GetSessionEncoding and EqualTextsNoCase test the
 * tables themselves because their answer then is something else. Texts for Windows take a short
 * way when they are ASCII, then go through the engine with the run in callContext, and fall back
 * to the Windows code page when it answers null. So the CallScope that is open decides whose run a
 * conversion uses.
 */
#include "corvak/iface/callbacks.h"

#include <cstring>

#include "base/utf8.h"
#include "base/windows_text.h"
#include "hostkit/encodings.h"

namespace corvak {

using extension::HostMemoryCallbacks;
using extension::PacketCallbacks;
using extension::SessionCallbacks;

// ---- Values ----

DPKTSTR* NewHostPacket() {
    return Ask(engine.packets, &PacketCallbacks::PacketApiNewPacket);
}

// Without the engine the answer is null while the error stays 0, so callers must look at the cell
// and not only at the error.
DPKTSTR* ConvertHostValue(uint32_t type, DPKTSTR* cell, int32_t* error) {
    *error = 0;
    return Ask(engine.packets, &PacketCallbacks::PacketApiConvert, callContext.run, type, cell,
               error, static_cast<int32_t>(extension::ZymNewCell));
}

int32_t ReleaseHostValue(DPKTSTR* cell) {
    if (!engine.packets || !engine.packets->PacketApiFreeValue) return 1;
    return engine.packets->PacketApiFreeValue(cell);
}

DPKTSTR* CopyHostValue(DPKTSTR* cell) {
    return Ask(engine.packets, &PacketCallbacks::PacketApiCopyValue, cell);
}

void MarkHostValue(DPKTSTR* cell) {
    Ask(engine.packets, &PacketCallbacks::PacketApiMarkValue, cell);
}

void MarkHostObject(ZymObjectInterface* handle) {
    Ask(engine.packets, &PacketCallbacks::PacketApiMarkObject, handle);
}

// ---- The session ----

void HostPrintText(const std::string& text) {
    Ask(engine.session, &SessionCallbacks::SessionApiPrint, text.c_str());
}

int32_t SwapRunStateFlag(THRSTR* run, int32_t suppress) {
    return Ask(engine.session, &SessionCallbacks::SessionApiSwapDebugSuppress, run, suppress);
}

uint32_t GetSessionEncoding() {
    if (!engine.session || !engine.session->SessionApiConversionEncoding) return HostEncoding::Ansi;
    return engine.session->SessionApiConversionEncoding(callContext.run);
}

// ---- Texts for Windows ----

template <class Block>
static void FreeHostBlock(Block* block) {
    Ask(engine.memory, &HostMemoryCallbacks::HostMemFree, static_cast<void*>(block));
}

// Plain text is widened byte by byte and never reaches the engine.
std::wstring TextToWide(const std::string& text) {
    if (IsPlain(text)) return {text.begin(), text.end()};
    // The second pass ends only because ReadAsUtf8 is expected to give plain text or valid UTF-8;
    // anything else would come back to this line again.
    if (!IsUtf8(text) && GetSessionEncoding() == HostEncoding::Utf8)
        return TextToWide(ReadAsUtf8(text));
    uint16_t* wide =
        Ask(engine.session, &SessionCallbacks::SessionApiToWide, callContext.run, text.c_str());
    if (!wide) return CodePageToWide(text);
    // Copied up to the first zero, and before the engine's block is freed, since the pointer is of
    // no use afterwards.
    std::wstring copy(reinterpret_cast<const wchar_t*>(wide));
    FreeHostBlock(wide);
    return copy;
}

std::string TextFromWide(std::wstring_view text) {
    if (IsPlain(text)) return {text.begin(), text.end()};
    // A view needn't end in a zero, but the engine gets only a pointer, so an ended copy has to
    // live through the call.
    const std::wstring ended(text);
    char* narrow = Ask(engine.session, &SessionCallbacks::SessionApiFromWide, callContext.run,
                       reinterpret_cast<const uint16_t*>(ended.c_str()));
    if (!narrow) return WideToCodePage(text);
    std::string copy(narrow);
    FreeHostBlock(narrow);
    return copy;
}

std::wstring SystemTextToWide(const std::string& text) {
    // The encoding is asked for only when the text has a character of 0x80 or more.
    const bool isUtf8 = IsPlain(text) || GetSessionEncoding() == HostEncoding::Utf8;
    return isUtf8 ? TextToWide(text) : CodePageToWide(text);
}

std::string SystemTextFromWide(std::wstring_view text) {
    const bool isUtf8 = IsPlain(text) || GetSessionEncoding() == HostEncoding::Utf8;
    return isUtf8 ? TextFromWide(text) : WideToCodePage(text);
}

// In a UTF-8 session the text goes to wide and back. A lone byte 0xE4 isn't valid UTF-8, so it
// can't come back the same and the answer is false.
bool ReachesWindowsWhole(const std::string& text) {
    return IsPlain(text) || GetSessionEncoding() != HostEncoding::Utf8 ||
           TextFromWide(TextToWide(text)) == text;
}

bool EqualTextsNoCase(const std::string& a, const std::string& b) {
    if (!engine.session || !engine.session->SessionApiTextEqualsNoCase)
        return _stricmp(a.c_str(), b.c_str()) == 0;
    return engine.session->SessionApiTextEqualsNoCase(a.c_str(), b.c_str(), 0);
}

// ---- The host's blocks and lists ----

char* NewHostText(std::string_view text) {
    char* copy = Ask(engine.memory, &HostMemoryCallbacks::HostMemNewString,
                     static_cast<uint32_t>(text.size()));
    // Copied by length, so zeros inside the text are kept.
    if (copy) std::memcpy(copy, text.data(), text.size());
    return copy;
}

HostStringList NewHostStrings(const std::vector<std::string>& texts) {
    HostStringList list{};
    const auto count = static_cast<int32_t>(texts.size());
    // The items are filled only when the engine reports a list. A single item can still be null
    // when its own text got no memory.
    if (Ask(engine.memory, &HostMemoryCallbacks::HostMemNewStringList, count, &list))
        for (size_t i = 0; i < texts.size(); ++i) list.items[i] = NewHostText(texts[i]);
    return list;
}

}  // namespace corvak
