// No C++ exception leaves the library. Whatever is called from outside, exports and window
// procedures, does its work inside of this:
//
//     return Guarded([&] { return object.Run(method, arguments, result); });
#pragma once

#include <cstdint>
#include <new>

#include "base/status.h"

namespace corvak {

// A shortage of memory is answered as such.
template <class Function>
int32_t Guarded(Function function) {
    try {
        return function();
    } catch (const std::bad_alloc&) {
        return Status::MemoryFailure;
    } catch (...) {
        return Status::InternalError;
    }
}

}  // namespace corvak
