#include "base/libraries.h"

#include <string>

#include "base/encodings.h"
#include "base/program_info.h"
#include "base/windows_api.h"

HINSTANCE__* LoadSystemLibrary(const wchar_t* name) {
    return LoadLibraryExW(name, nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32);
}

HINSTANCE__* LoadComponent(const wchar_t* name) {
    if (!programInfo.engineDirectory.empty()) {
        const std::wstring own = TextToWide(programInfo.engineDirectory.c_str()) + name;
        // What it needs in turn may stand beside it.
        if (HMODULE library =
                LoadLibraryExW(own.c_str(), nullptr,
                               LOAD_LIBRARY_SEARCH_DLL_LOAD_DIR | LOAD_LIBRARY_SEARCH_DEFAULT_DIRS))
            return library;
    }
    return LoadLibraryExW(name, nullptr, LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
}
