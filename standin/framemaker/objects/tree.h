// Trees of objects, such as the elements of a flow or the components of a book. The links are
// stored as the properties in which clients read them, so every step takes the same short time.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

// The properties that hold the links. 0 for one that the objects lack.
struct TreeLinks {
    HostProperty parent;
    HostProperty firstChild;
    HostProperty lastChild;
    HostProperty next;
    HostProperty previous;
    // The root holds the uppermost objects, which have no parent.
    HostProperty firstInRoot;
};

class Tree {
  public:
    Tree(ObjectSpace& objects, Object& root, const TreeLinks& links)
        : objects_(objects), root_(root), links_(links) {}

    HostId First(HostId parent) const;
    HostId Last(HostId parent) const;
    HostId Next(HostId item) const { return Link(item, links_.next); }
    // After `previous`, or first. A parent of 0 is the root.
    void Insert(HostId parent, HostId previous, HostId item);
    // With all that is below it.
    void Remove(HostId item);
    bool IsWithin(HostId item, HostId ancestor) const;

    // Parents before their children.
    HostId NextInOrder(HostId item) const;
    HostId PreviousInOrder(HostId item) const;

  private:
    HostId Link(HostId item, HostProperty link) const;
    void SetLink(HostId item, HostProperty link, HostId target);
    void SetFirst(HostId parent, HostId child);

    ObjectSpace& objects_;
    Object& root_;
    TreeLinks links_;
};

}  // namespace framemaker
