// The library's way to the engine: the three tables of functions that it was handed.
//
// A table or an entry can be absent. Nothing happens then, and the caller gets 0, null or what is
// said beside the function. Everything here runs on the thread of FrameMaker's windows.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "include/zym_extension.h"

namespace corvak {

using extension::DPKTSTR;

struct EngineCallbacks {
    const extension::HostMemoryCallbacks* memory = nullptr;
    const extension::PacketCallbacks* packets = nullptr;
    const extension::SessionCallbacks* session = nullptr;
};
inline EngineCallbacks engine;

// Calls an entry: `Ask(engine.packets, &extension::PacketCallbacks::PacketApiNewPacket)`.
template <class Table, class Answer, class... Parameters, class... Arguments>
Answer Ask(const Table* table, Answer (*Table::*entry)(Parameters...), Arguments... arguments) {
    if (!table || !(table->*entry)) return Answer();
    return (table->*entry)(arguments...);
}

// Whose call the library is serving. Values are made for that run, and new objects begin with both.
struct CallContext {
    THRSTR* run = nullptr;
    ZymScript* script = nullptr;
};
inline CallContext callContext;

class CallScope {
  public:
    CallScope(THRSTR* run, ZymScript* script) : former_(callContext) {
        callContext = {run, script};
    }
    ~CallScope() { callContext = former_; }
    CallScope(const CallScope&) = delete;
    CallScope& operator=(const CallScope&) = delete;

  private:
    CallContext former_;
};

// ---- Values ----

DPKTSTR* NewHostPacket();
// Null, and an error, when the value has no form of that type. The value itself stays as it is; the
// answer is a cell of its own.
DPKTSTR* ConvertHostValue(uint32_t type, DPKTSTR* cell, int32_t* error);
int32_t ReleaseHostValue(DPKTSTR* cell);  // 1 without the engine
DPKTSTR* CopyHostValue(DPKTSTR* cell);
// For EOBJmarkChildren: the value, or the object, is still needed.
void MarkHostValue(DPKTSTR* cell);
void MarkHostObject(ZymObjectInterface* handle);

// ---- The session ----

void HostPrintText(const std::string& text);  // on the console
// Returns what was. While it is set, the run's Debug statements don't stop in the debugger.
int32_t SwapRunStateFlag(THRSTR* run, int32_t suppress);
// The code of the encoding that texts of scripts have: 16 for UTF-8; 3, the Windows code page,
// without the engine.
uint32_t GetSessionEncoding();

// ---- Texts for Windows ----

// ASCII is the same in every encoding, and most texts are nothing else.
template <class Text>
bool IsPlain(const Text& text) {
    return std::all_of(text.begin(), text.end(), [](auto character) {
        return static_cast<std::make_unsigned_t<decltype(character)>>(character) < 0x80;
    });
}
// With the run's own encoding. What scripts in UTF-8 have from old files may be in the Windows code
// page.
std::wstring TextToWide(const std::string& text);
std::string TextFromWide(std::wstring_view text);
// For what scripts have always got in the Windows code page: UTF-8 is UTF-8, every other text is
// taken as it stands.
std::wstring SystemTextToWide(const std::string& text);
std::string SystemTextFromWide(std::wstring_view text);
// Does a text reach Windows with all its letters? What a script has read from a file in another
// encoding is no UTF-8, and Windows would put a question mark in place of each such letter.
bool ReachesWindowsWhole(const std::string& text);
inline constexpr const char* notUtf8Message =
    "This text isn't valid UTF-8; ConvertText of eStr converts it";

// Ignoring case, in the encoding of scripts.
bool EqualTextsNoCase(const std::string& a, const std::string& b);

// ---- The host's blocks and lists, for what crosses to the engine ----

char* NewHostText(std::string_view text);  // null without memory
HostStringList NewHostStrings(const std::vector<std::string>& texts);

}  // namespace corvak
