#include "core/named_arguments.h"

#include <algorithm>
#include <new>

#include "core/strings.h"

NamedArgList::NamedArgList(int32_t entries)
    : count(0),
      items(entries > 0 ? static_cast<NamedArg*>(AllocZeroedArray(entries, sizeof(NamedArg)))
                        : nullptr),
      guards_(items ? new (std::nothrow) PacketGuard[entries] : nullptr) {
    if (guards_) count = entries;
}

void NamedArgList::Set(int32_t index, const char* name, DPKTSTR* value) {
    NamedArg& entry = items[index];
    FreeMemory(entry.name);
    entry = {StrDup(name), value};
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
