// The table of functions that clients call during structured import and export, and those for
// errors, memory and lists.
#include <array>
#include <new>

#include "base/strings.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/struct_calls.h"

namespace framemaker {

namespace {

int32_t GetErrorCode() {
    return StructError();
}
void SetErrorCode(int32_t code) {
    StructError() = code;
}

void FreeString(char* text) {
    HostFree(text);
}
void FreeReadCVAttr(HostAttributeEx* attribute) {
    FreeRecord(*attribute);
}
void FreeReadCVAttrList(HostAttributeExList* attributes) {
    FreeRecord(*attributes);
}
void FreeFilePath(HostFilePath* path) {
    HostFree(path);
}
char* DupString(const char* text) {
    return text ? StrDup(text) : nullptr;
}
void* Alloc(uint32_t size, uint32_t) {
    return HostAllocateZeroed(size, 1);
}

HostStructStrings* NewStringList(int32_t) {
    return new HostStructStrings;
}
void FreeStringList(HostStructStrings* list) {
    delete list;
}
void AppendString(HostStructStrings* list, const char* text) {
    if (list) list->texts.push_back(Text(text));
}
int32_t StringListCount(const HostStructStrings* list) {
    return list ? static_cast<int32_t>(list->texts.size()) : 0;
}
const char* StringListItem(const HostStructStrings* list, int32_t index) {
    const bool isThere = index >= 0 && index < StringListCount(list);
    return isThere ? list->texts[index].c_str() : nullptr;
}

void ServeMemory(StructCalls& calls) {
    calls.GetErrorCode = GetErrorCode;
    calls.SetErrorCode = SetErrorCode;
    calls.FreeString = FreeString;
    calls.FreeReadCVAttr = FreeReadCVAttr;
    calls.FreeReadCVAttrList = FreeReadCVAttrList;
    calls.FreeFilePath = FreeFilePath;
    calls.DupRecordString = DupString;
    calls.Alloc = Alloc;
    calls.DupString = DupString;
    calls.NewStringList = NewStringList;
    calls.FreeStringList = FreeStringList;
    calls.AppendString = AppendString;
    calls.StringListCount = StringListCount;
    calls.StringListItem = StringListItem;
}

template <auto function>
struct Guarded;
// No exception crosses the border between host and client.
template <class Result, class... Parameters, Result (*StructCalls::*function)(Parameters...)>
struct Guarded<function> {
    static Result Call(Parameters... parameters) {
        try {
            return (ServedStructCalls().*function)(parameters...);
        } catch (const std::bad_alloc&) {
            FailStruct(StructApiError::NotEnoughMemory);
            return Result();
        }
    }
};

using StructFunction = void (*)();

}  // namespace

const StructCalls& ServedStructCalls() {
    static const StructCalls served = [] {
        StructCalls calls;
        ServeMemory(calls);
        ServeConversionAttributes(calls);
        ServeConversionFields(calls);
        ServeConversionObjects(calls);
        ServeConversions(calls);
        ServeVocabulary(calls);
        ServeWriting(calls);
        return calls;
    }();
    return served;
}

const void* StructFunctionTable() {
    static const auto table = [] {
        // Slots without a row are functions that no client calls.
        std::array<StructFunction, 269> made;
        made.fill(reinterpret_cast<StructFunction>(+[]() -> int64_t { return 0; }));
#define STRUCT_CALL(slot, result, name, ...) \
    made[slot] = reinterpret_cast<StructFunction>(Guarded<&StructCalls::name>::Call);
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
        return made;
    }();
    return table.data();
}

}  // namespace framemaker
