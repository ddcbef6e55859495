// Goes along a chain of objects while a script does with them what it likes. What the script adds
// behind the object at hand comes, too; what it deletes doesn't end the walk.
#pragma once

#include <vector>

#include "hostkit/calls.h"
#include "values/value.h"

class ObjectWalk {
  public:
    // The property `first` of the holder leads to the first object. `next` leads from each to the
    // one behind, and is read together with `document`.
    ObjectWalk(IdValue holder, HostId document, HostProperty first, HostProperty next)
        : holder_(holder), document_(document), first_(first), next_(next) {}

    // To the first object, then from one to the next. The result is the host's error when there is
    // no telling which one that is.
    int32_t MoveToNext();
    // 0 before the first object and behind the last one.
    HostId Object() const { return object_; }

  private:
    HostId GetFirst() const { return HostGetId(holder_.document, holder_.object, first_); }
    HostId FindNext();

    IdValue holder_;
    HostId document_;
    HostProperty first_, next_;
    HostId object_ = 0;
    HostId following_ = 0;  // the next one as it was before the script got the object
    std::vector<HostId> passed_;
    bool started_ = false;
};
