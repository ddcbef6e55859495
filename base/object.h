// The root of the engine's class tree.
#pragma once

#include <cstdint>

class EObject {
  public:
    virtual ~EObject() = default;
    virtual int32_t GetKind() { return 0; }
};
