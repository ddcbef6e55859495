// What the library knows of itself while it is loaded.
#pragma once

#include "include/zym_extension.h"

namespace corvak {

struct LibraryState {
    bool initialised = false;
    ZymObjectWinDll* hostLibrary = nullptr;  // how the engine knows this library
};
inline LibraryState library;

}  // namespace corvak
