// What values know of a script: it is shared, goes with its last holder, and leaves the links to it
// empty.
#pragma once

#include "core/link.h"
#include "core/lists.h"

class ZymScript;

class SharedScript : public ENamedDoubleListObject {
  public:
    void Hold() { ++holders_; }
    void LetGo() {
        if (--holders_ == 0) delete this;
    }
    LinkRecord* HoldLink() { return links_.HoldLink(this); }

    // ZymScript derives from this class alone, so both stand at one address.
    static SharedScript* Of(ZymScript* script) { return reinterpret_cast<SharedScript*>(script); }

  private:
    uint32_t holders_ = 0;
    LinkTarget<SharedScript> links_;
};
