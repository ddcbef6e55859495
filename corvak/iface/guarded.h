// Window procedures and whatever else is called from outside do their work inside of this
// (base/guarded.h):
//
//     return Guarded([&] { return object.Run(method, arguments, result); });
#pragma once

#include "base/guarded.h"

namespace corvak {

template <class Function>
int32_t Guarded(Function function) {
    return GuardedStatus(function);
}

}  // namespace corvak
