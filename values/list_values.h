// What scripts do with the host's lists: put an item in, take one out, find one.
//
// Positions count from 0. The lists are changed in place; they own their items.
#pragma once

#include <algorithm>
#include <concepts>
#include <type_traits>

#include "base/strings.h"
#include "hostkit/record_copies.h"
#include "values/value_records.h"

// Takes the item over and puts it before the given position, or at the end when the list has no
// such position. False when memory was short: the list is as before, and the item still the
// caller's.
template <class Item>
bool AdoptIntoList(HostList<Item>& list, std::type_identity_t<Item> item, int32_t position = -1) {
    auto* items =
        static_cast<Item*>(HostReallocate(list.items, (size_t{list.count} + 1) * sizeof(Item)));
    if (!items) return false;
    list.items = items;
    const uint32_t place =
        position < 0 ? list.count : std::min(static_cast<uint32_t>(position), list.count);
    std::copy_backward(items + place, items + list.count, items + list.count + 1);
    items[place] = item;
    ++list.count;
    return true;
}

// The same with a copy of the item, which may stand in the list itself.
template <class Item>
bool InsertIntoList(HostList<Item>& list, std::type_identity_t<Item> item, int32_t position = -1) {
    if (MakeOwnCopy(item) && AdoptIntoList(list, item, position)) return true;
    FreeRecord(item);
    return false;
}

inline bool InsertIntoList(HostStringList& list, const char* text, int32_t position = -1) {
    return InsertIntoList(list, const_cast<char*>(text), position);
}

// False when the list has no such position.
template <class Item>
bool RemoveFromList(HostList<Item>& list, int32_t position) {
    if (position < 0 || static_cast<uint32_t>(position) >= list.count) return false;
    FreeRecord(list.items[position]);
    std::copy(list.items + position + 1, list.items + list.count, list.items + position);
    if (--list.count == 0) FreeRecord(list);
    return true;
}

// Do two items count as the same when one is looked for? A tab is known by its position, a font by
// its family, an attribute by its name.
bool IsSameItem(std::integral auto a, std::integral auto b) {
    return a == b;
}
inline bool IsSameItem(const char* a, const char* b) {
    return StrEqual(a, b);
}
inline bool IsSameItem(const HostPoint& a, const HostPoint& b) {
    return a.x == b.x && a.y == b.y;
}
inline bool IsSameItem(const HostTab& a, const HostTab& b) {
    return a.position == b.position;
}
inline bool IsSameItem(const HostFont& a, const HostFont& b) {
    return a.family == b.family;
}
inline bool IsSameItem(const HostCombinedFont& a, const HostCombinedFont& b) {
    return a.object == b.object;
}
template <class Named>
requires requires(Named item) {
    item.name;
}
bool IsSameItem(const Named& a, const Named& b) {
    return a.name && StrEqual(a.name, b.name);
}

// ---- Attributes in their plain and in their extended form ----

// These share the attribute's texts.
inline HostAttribute AttributeFromAttributeEx(const HostAttributeEx& attribute) {
    return {attribute.name, attribute.values, attribute.flags, attribute.allowed};
}
inline HostAttributeEx AttributeExFromAttribute(const HostAttribute& attribute) {
    return {attribute.name, attribute.values, {}, attribute.flags, attribute.allowed, 0};
}
