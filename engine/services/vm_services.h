// What the engine asks of the second language's virtual machine, which comes later than the engine
// and may be missing. Until its binding fills the record there is no virtual machine.
#pragma once

#include <memory>

#include "values/zym_object.h"

class ZymObjectFactory;
struct HWND__;

struct VMServices {
    // A run's own object for the virtual machine, not connected yet.
    std::unique_ptr<ZymObjectInterface> (*newDefaultObject)(THRSTR* run) = [](THRSTR*) {
        return std::unique_ptr<ZymObjectInterface>();
    };
    HWND__* (*setMainWindow)(HWND__* window) = [](HWND__*) {
        return static_cast<HWND__*>(nullptr);
    };
    bool (*disconnect)() = [] { return false; };
    // Of the objects that scripts make with `New KyxVM`.
    ZymObjectFactory* (*newFactory)() = [] { return static_cast<ZymObjectFactory*>(nullptr); };
    void (*searchPathChanged)() = [] {};

    // The host's events, for scripts of the second language.
    void (*notify)(int32_t code, uint32_t document, const char* text,
                   int32_t parameter) = [](int32_t, uint32_t, const char*, int32_t) {};
    void (*sendMessage)(const char* text) = [](const char*) {};
    // False when none of them made the command.
    bool (*runCommand)(int32_t number) = [](int32_t) { return false; };
};
inline VMServices vmServices;

inline HWND__* SetVMMainWindowHandle(HWND__* window) {
    return vmServices.setMainWindow(window);
}
// True when there was a connection.
inline bool DisconnectFromVM() {
    return vmServices.disconnect();
}
