// Containers of the checking heap itself. Their memory comes from the system's heap.
#pragma once

#include <windows.h>

#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

// The heap's own tables grow while it serves an allocation, so their memory goes past `new`.
template <class Item>
struct SystemAllocator {
    using value_type = Item;
    SystemAllocator() = default;
    // Containers allocate nodes, not plain items, and convert the allocator to the node's type
    // with this.
    template <class Other>
    SystemAllocator(const SystemAllocator<Other>&) {}
    Item* allocate(size_t count) {
        return static_cast<Item*>(HeapAlloc(GetProcessHeap(), 0, count * sizeof(Item)));
    }
    void deallocate(Item* items, size_t) { HeapFree(GetProcessHeap(), 0, items); }
    // All take from the one process heap, so any of them may free what another allocated.
    bool operator==(const SystemAllocator&) const { return true; }
};
template <class Item>
using SystemVector = std::vector<Item, SystemAllocator<Item>>;

template <class Key, class Value>
using SystemMap = std::unordered_map<Key, Value, std::hash<Key>, std::equal_to<>,
                                     SystemAllocator<std::pair<const Key, Value>>>;
template <class Key, class Hash>
using SystemSet = std::unordered_set<Key, Hash, std::equal_to<>, SystemAllocator<Key>>;
