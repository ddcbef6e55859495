#include "base/expat.h"

#include "base/libraries.h"
#include "base/windows_api.h"

namespace {

struct Loaded : ExpatLibrary {
    Loaded() : ExpatLibrary{} {
        HMODULE library = LoadComponent(L"libexpat.dll");
        if (!library) return;
        isWhole = true;
#define LOAD(name)                                                                               \
    this->name = reinterpret_cast<decltype(&XML_##name)>(GetProcAddress(library, "XML_" #name)); \
    isWhole &= this->name != nullptr;
        EXPAT_FUNCTIONS(LOAD)
#undef LOAD
    }
    bool isWhole = false;
};

}  // namespace

const ExpatLibrary* LoadExpat() {
    static const Loaded library;
    return library.isWhole ? &library : nullptr;
}
