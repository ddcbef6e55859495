// What the virtual machine's library kyx64.dll and its client agree on: the records that they hand
// each other, the status codes, and the library's table of functions.
//
// Texts are UTF-16 and end with a NUL. Each side frees what it made, no C++ exception passes from
// one to the other, and all calls are made on the host's user-interface thread.
#pragma once

#include <cstddef>
#include <cstdint>

using KyxInstance = uint64_t;  // one running machine
using KyxHandle = uint64_t;    // a value, an object or a class of an instance; 0 is none
using KyxSymbol = uint16_t;    // a name, for quick comparisons of classes

namespace KyxStatus {
#define KYX_STATUS(code, name) inline constexpr int32_t name = code;
#include "vm/library/statuses.inc"
#undef KYX_STATUS
// How a script ended. These have no names in messages.
inline constexpr int32_t UserCancel = 2501;
inline constexpr int32_t ExitProgram = 2502;
inline constexpr int32_t Exception = 2503;
}  // namespace KyxStatus

// ---- Records ----

// A call of a native function. It answers a status; `result` is 0 when it gives none.
struct KYxCallFrameT {
    KyxInstance instance;
    KyxHandle arguments;
    KyxHandle self;
    int32_t argumentCount;
    int32_t tag;  // given when the function was registered
    KyxHandle result;
};
using KyxNative = int32_t (*)(KYxCallFrameT* frame);

// A question for a member of a class or of its instances. Found: the status is 0 and the last three
// fields are set.
struct KYxResolveFrameT {
    KyxInstance instance;
    uint64_t reserved;
    const char16_t* name;
    int32_t found;
    int32_t handlerFlags;
    KyxHandle handler;
};
using KyxResolver = int32_t (*)(KYxResolveFrameT* frame);
namespace KyxHandlerFlags {
inline constexpr int32_t Value = 1;       // the handler is the member's value
inline constexpr int32_t Accessor = 257;  // it is called: without an argument to read
}  // namespace KyxHandlerFlags

struct KYxHandlerRecT {
    int32_t first = 1;
    int32_t second = 2;
    KyxResolver instanceMembers = nullptr;
    KyxResolver classMembers = nullptr;
};

// What the library asks of its host. The texts without char16_t are 8-bit, the folders may be null.
struct KyxHostBlock {
    int32_t first;
    int32_t second;
    void (*output)(void*, const char16_t* text);
    void (*errorOutput)(void*, const char16_t* text);
    int32_t (*isCancelled)();
    void (*promptCharacter)(void*, const char16_t* prompt, char16_t* answer, int32_t capacity);
    void (*promptText)(void*, const char16_t* prompt, char16_t* answer, int32_t capacity);
    void* unused1;
    const char* clientFolder;  // ends with a backslash
    void* unused2;
    void* unused3;
    const char* searchPath;
    const char* userFolder;
    const char* userVersionFolder;
    const char* sharedFolder;
    const char* sharedVersionFolder;
};

// ---- The table ----

inline constexpr size_t KyxTableLength = 70;
using KYxFuncTableT = const void* const*;
// The library's one export.
using KyxInitialize = KYxFuncTableT (*)(int32_t* status);
inline constexpr char KyxInitializeName[] = "KYXF_Initialize";

enum class KyxForm { A, B, C };

// The type of an entry's function, made from its row.
template <KyxForm form, class Signature>
struct KyxFunctionType {
    using Type = Signature*;
};
template <class Result, class... Parameters>
struct KyxFunctionType<KyxForm::A, Result(Parameters...)> {
    using Type = Result (*)(Parameters..., int32_t* status);
};
