#include "core/named_arguments.h"

#include <algorithm>
#include <new>

#include "core/strings.h"

NamedArgList::NamedArgList(int32_t entries) : count(0), items(nullptr) {
    if (entries < 1) return;
    guards_ = std::make_unique<PacketGuard[]>(entries);
    items = static_cast<NamedArg*>(AllocZeroedArray(entries, sizeof(NamedArg)));
    if (!items) throw std::bad_alloc();
    count = entries;
}

void NamedArgList::Set(int32_t index, const char* name, DPKTSTR* value) {
    NamedArg& entry = items[index];
    char* copy = StrDup(name);
    if (name && !copy) throw std::bad_alloc();
    FreeMemory(entry.name);
    entry = {copy, value};
    guards_[index].Reset(value);
}

DPKTSTR* NamedArgList::Take(int32_t index) {
    DPKTSTR* value = std::exchange(items[index].value, nullptr);
    guards_[index].HandOver();
    return value;
}

void NamedArgList::Clear() {
    for (int32_t i = 0; i < count; ++i) {
        FreeMemory(items[i].name);
        ReleaseDataPacket(items[i].value);
    }
    guards_.reset();
    FreeMemory(std::exchange(items, nullptr));
    count = 0;
}
