#include "engine/client/struct_events.h"

#include "base/guarded.h"
#include "base/text.h"
#include "base/windows_api.h"
#include "engine/client/event_delivery.h"
#include "engine/client/installed_scripts.h"
#include "host/operations/struct_functions.h"
#include "hostkit/calls.h"

namespace {

THRSTR* FindRun(const char* scriptName) {
    return FindInstalledRun(HeapText(DupConvertedFromHost(scriptName)).get());
}

// Reading and writing differ in names alone.
struct Direction {
    const char* procedure;
    const char* title;
    const char* variable;
    Value (*makeObject)(uint64_t object);
    StructEventContext THRSTR::*context;
    int32_t (*defaultProcessing)(uint64_t event, uint64_t object);
};

constexpr Direction Reading = {
    "StructReadEvent",
    "ReadEvent Event(StructReadEvent)",
    "pvSrObject",
    [](uint64_t object) { return Value::Adopt<DataType::StructReadObject>(object); },
    &THRSTR::structRead,
    [](uint64_t event, uint64_t object) { return StructApiDefaultReadEvent(event, object); }};
constexpr Direction Writing = {
    "StructWriteEvent",
    "WriteEvent Event(StructWriteEvent)",
    "pvSwObject",
    [](uint64_t object) { return Value::Adopt<DataType::StructWriteObject>(object); },
    &THRSTR::structWrite,
    [](uint64_t event, uint64_t object) { return StructApiDefaultWriteEvent(event, object); }};

// `Return Cancel` ends the import or export.
int32_t RunStructEvent(const Direction& direction, const char* scriptName, uint64_t event,
                       uint64_t object) {
    THRSTR* run = FindRun(scriptName);
    if (!run || !run->mainScript->FindProc(direction.procedure))
        return direction.defaultProcessing(event, object);
    const ResidentHold hold(run);
    const Scoped context(run->*direction.context, {event, object, 0});
    DeliverForHost(*run,
                   {direction.procedure, direction.title,
                    EventVariables().Add(direction.variable, direction.makeObject(object)).Take()});
    return (run->*direction.context).result;
}

}  // namespace

int32_t StructReadEvent(const char* scriptName, uint64_t event, uint64_t object) {
    return RunStructEvent(Reading, scriptName, event, object);
}

int32_t StructWriteEvent(const char* scriptName, uint64_t event, uint64_t object) {
    return RunStructEvent(Writing, scriptName, event, object);
}

// ---- Entities ----

HeapText StructEntityHandler(const char* scriptName, const char* entityName, const char* scope,
                             const char* fileName) {
    THRSTR* run = FindRun(scriptName);
    if (!run) return nullptr;
    const Value result =
        DeliverForValue(*run, {"StructEntityHandler", "EntityHandler Event(StructEntityHandler)",
                               EventVariables()
                                   .Text("pvEntityName", TextFor(*run, View(entityName)))
                                   .Text("pvEntityScope", View(scope))
                                   .Text("pvFileName", TextFor(*run, View(fileName)))
                                   .Take()});
    if (!result.Is(DataType::String)) return nullptr;
    return HeapText(run->GetPlatformEncodingMode() ? DupConvertedToHost(result.Characters())
                                                   : StrDup(result.AsText()));
}

// ---- The table ----

namespace {

template <auto Event>
int32_t EventCallback(const char* scriptName, uint64_t event, uint64_t object) {
    return GuardedStatus([=] { return Event(scriptName, event, object); });
}
// Null leaves the entity its file.
char* EntityCallback(const char* scriptName, const char* entityName, int32_t isGeneral,
                     const char* fileName) {
    return Guarded<char*>(nullptr, [=] {
        HeapText named = StructEntityHandler(scriptName, entityName,
                                             isGeneral == 1 ? "General" : "Parameter", fileName);
        return StrEqualNoCase(named.get(), fileName) ? nullptr : named.release();
    });
}

struct CallbackTable {
    int32_t version = 1;
    int32_t count = 4;
    decltype(&StructReadEvent) readEvent = EventCallback<StructReadEvent>;
    decltype(&StructWriteEvent) writeEvent = EventCallback<StructWriteEvent>;
    decltype(&EntityCallback) entity = EntityCallback;
    void (*freeText)(void* text) = FreeMemory;
};

// Memory below 2 GB, so that the address stays the same as a signed number of 32 bits.
void* AllocateLowMemory(size_t size) {
    constexpr uintptr_t Step = 0x10000;
    for (uintptr_t address = 0x10000000; address < 0x7FFF0000; address += Step)
        if (void* memory = VirtualAlloc(reinterpret_cast<void*>(address), size,
                                        MEM_RESERVE | MEM_COMMIT, PAGE_READWRITE))
            return memory;
    return nullptr;
}

}  // namespace

int32_t GetStructCallbackTable() {
    // Clients keep the address as long as the process lives.
    static void* const table = AllocateLowMemory(sizeof(CallbackTable));
    if (table) new (table) CallbackTable;
    return static_cast<int32_t>(reinterpret_cast<uintptr_t>(table));
}
