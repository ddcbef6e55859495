#include "base/guarded.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/client/options_file.h"
#include "engine/client/script_requests.h"
#include "engine/language/report_output.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "hostkit/record_copies.h"
#include "include/zym_client.h"

template <class Run>
static int32_t RunForCaller(Run run) {
    return engineState ? GuardedStatus(run) : Status::MemoryFailure;
}

int32_t ZYMrunfilescript(const char* path, HostPropValList* arguments) {
    return RunForCaller([=] {
        return RunScriptFile(
            path,
            {.runName = "StandardScript", .runMode = RunMode::Ordinary, .callerValues = arguments});
    });
}
int32_t ZYMrunmemscript(const char* text, HostPropValList* arguments) {
    return RunForCaller([=] {
        return RunScriptMemory(
            text,
            {.runName = "MemScriptExt", .runMode = RunMode::Ordinary, .callerValues = arguments});
    });
}
uint32_t ZYMreportederrors() {
    return reportedErrors;
}
char* ZYMfindoption(const char* name) {
    return Guarded<char*>(nullptr, [=] { return StrDup(FindNearestOption(name)); });
}

void* ZYMalloc(uint32_t size) {
    return HostAllocate(size);
}
void* ZYMcalloc(uint32_t count, uint32_t size) {
    return HostAllocateZeroed(count, size);
}
void ZYMfree(void* block) {
    HostFree(block);
}
char* ZYMstrCopyString(const char* text) {
    return StrDup(text);
}
char* ZYMstrNew(uint32_t length) {
    return AllocString(length);
}
HostPropValList ZYMallocatePropVals(uint32_t count) {
    auto* items = static_cast<HostPropVal*>(HostAllocateZeroed(count, sizeof(HostPropVal)));
    return {items ? count : 0, items};
}
void ZYMdeallocatePropVals(HostPropValList* list) {
    if (list) FreeRecord(*list);
}
