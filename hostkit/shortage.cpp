#include "hostkit/shortage.h"

#include <windows.h>

#include <cstddef>
#include <new>
#include <utility>

// Where this module's calls of `malloc` lead. GNU's linker leaves the place writable, others don't.
extern "C" void* (*__imp_malloc)(size_t size);
static void* (*realMalloc)(size_t size);

static void* RefuseOnce(size_t) {
    __imp_malloc = realMalloc;
    return nullptr;
}

static void Throw() {
    try {
        throw std::bad_alloc();
    } catch (const std::bad_alloc&) {
    }
}

void PrepareForShortage() {
    if (IsDebuggerPresent()) return;  // under Wine gdb lets no exception pass
    Throw();
    // The next exception finds no memory, and takes the emergency memory.
    realMalloc = std::exchange(__imp_malloc, RefuseOnce);
    Throw();
}
