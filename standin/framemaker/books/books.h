// Books: their components, which stand in a tree of files and folders.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct Component : Object {
    using Object::Object;
    void Detach(HostId book, std::vector<HostId>& doomed) override;
};

// Null, with the error word set, when it is no open book.
Object* FindBook(HostId id);

// Folders come before what is in them.
std::vector<const Object*> ComponentsInOrder(const Object& book);

// After `previous`, or first. 0, with the error word set, when that can't be.
HostId NewComponent(HostId book, HostId previous);

}  // namespace framemaker
