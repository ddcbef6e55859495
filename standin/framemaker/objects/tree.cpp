/*
 * Keeps the links between parents, siblings and children in step as objects come and go, and walks
 * them with parents first. Reading a link of a missing object gives 0, which also ends the loops,
 * and writing one does nothing. Uppermost objects have the parent 0, and the root object holds the
 * first of them.
 */
#include "standin/framemaker/objects/tree.h"

namespace framemaker {

HostId Tree::Link(HostId item, HostProperty link) const {
    Object* object = objects_.Find(item);
    return object && link ? object->Id(link) : 0;
}

void Tree::SetLink(HostId item, HostProperty link, HostId target) {
    Object* object = objects_.Find(item);
    if (object && link) object->Set(link, Value::Id(target));
}

HostId Tree::First(HostId parent) const {
    return parent ? Link(parent, links_.firstChild) : root_.Id(links_.firstInRoot);
}

HostId Tree::Last(HostId parent) const {
    // Without a lastChild link, and for the root, the siblings are walked from the first to the
    // end.
    if (parent && links_.lastChild) return Link(parent, links_.lastChild);
    HostId last = First(parent);
    while (HostId next = Link(last, links_.next)) last = next;
    return last;
}

void Tree::SetFirst(HostId parent, HostId child) {
    if (parent)
        SetLink(parent, links_.firstChild, child);
    else
        root_.Set(links_.firstInRoot, Value::Id(child));
}

void Tree::Insert(HostId parent, HostId previous, HostId item) {
    // Read before any link is written: with A and C in place, putting B after A finds C here. The
    // item must not be linked elsewhere, since its old neighbours aren't told.
    HostId next = previous ? Link(previous, links_.next) : First(parent);
    SetLink(item, links_.parent, parent);
    SetLink(item, links_.previous, previous);
    SetLink(item, links_.next, next);
    if (previous)
        SetLink(previous, links_.next, item);
    else
        SetFirst(parent, item);
    if (next)
        SetLink(next, links_.previous, item);
    else
        SetLink(parent, links_.lastChild, item);
}

void Tree::Remove(HostId item) {
    // The item must be in the tree: one without links would pass for the first in the root, whose
    // chain would then be emptied.
    HostId parent = Link(item, links_.parent);
    HostId previous = Link(item, links_.previous);
    HostId next = Link(item, links_.next);
    if (previous)
        SetLink(previous, links_.next, next);
    else
        SetFirst(parent, next);
    if (next)
        SetLink(next, links_.previous, previous);
    else
        SetLink(parent, links_.lastChild, previous);
    for (HostProperty link : {links_.parent, links_.previous, links_.next}) SetLink(item, link, 0);
}

bool Tree::IsWithin(HostId item, HostId ancestor) const {
    while (item && item != ancestor) item = Link(item, links_.parent);
    // An item lies within itself, and nothing lies within 0.
    return item != 0;
}

HostId Tree::NextInOrder(HostId item) const {
    // Starting from 0 gives the first object of all.
    if (HostId child = First(item)) return child;
    while (item && !Link(item, links_.next)) item = Link(item, links_.parent);
    return Link(item, links_.next);
}

HostId Tree::PreviousInOrder(HostId item) const {
    HostId previous = Link(item, links_.previous);
    if (!previous) return Link(item, links_.parent);
    while (HostId last = Last(previous)) previous = last;
    return previous;
}

}  // namespace framemaker
