// Chains through all objects of several types, one type after the other.
#pragma once

#include <algorithm>
#include <span>

#include "standin/framemaker/objects/object.h"

namespace framemaker {

using ObjectTypes = std::span<const HostObjectType>;

inline Object* FirstOfTypes(const ObjectSpace& objects, ObjectTypes types) {
    for (HostObjectType type : types)
        if (Object* first = objects.First(type)) return first;
    return nullptr;
}

inline Object* NextOfTypes(const ObjectSpace& objects, ObjectTypes types, const Object& object) {
    if (Object* next = objects.Next(object.id)) return next;
    auto own = std::ranges::find(types, object.Type());
    return FirstOfTypes(objects, {own + 1, types.end()});
}

}  // namespace framemaker
