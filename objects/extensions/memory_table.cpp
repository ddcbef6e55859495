#include "base/strings.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/safe_entry.h"

// 1 for a list with entries.
template <auto make>
static constexpr auto NewList = []<class List>(int32_t count, List* list) {
    if (!list) return 0;
    make(count, list);
    return list->items ? 1 : 0;
};

template <auto copy>
static constexpr auto CopyList = []<class List>(List* to, const List* from) {
    if (to) copy(to, from);
    return to;
};

static extension::HostMemoryCallbacks MakeTable() {
    extension::HostMemoryCallbacks table{1, 14};
    table.HostMemNewString = Entry<[](uint32_t length) { return AllocString(length); }>;
    table.HostMemAlloc = Entry<[](uint32_t size) { return AllocMemory(size); }>;
    table.HostMemCalloc =
        Entry<[](uint32_t count, uint32_t size) { return AllocZeroedArray(count, size); }>;
    table.HostMemFree = Entry<[](void* block) {
        FreeMemory(block);
        return 0;
    }>;
    table.HostMemCopyString = Entry<[](const char* text) { return StrDup(text); }>;
    table.HostMemNewStringList = Entry<NewList<NewHostStringList>>;
    table.HostMemFreeStringList = Entry<FreeHostStringList>;
    table.HostMemCopyStringList = Entry<CopyList<CopyHostStringList>>;
    table.HostMemNewIntList = Entry<NewList<NewHostIntList>>;
    table.HostMemFreeIntList = Entry<FreeHostIntList>;
    table.HostMemCopyIntList = Entry<CopyList<CopyHostIntList>>;
    table.HostMemNewUIntList = Entry<NewList<NewHostUIntList>>;
    table.HostMemFreeUIntList = Entry<FreeHostUIntList>;
    table.HostMemCopyUIntList = Entry<CopyList<CopyHostUIntList>>;
    return table;
}

const extension::HostMemoryCallbacks& HostMemoryTable() {
    static const extension::HostMemoryCallbacks table = MakeTable();
    return table;
}
