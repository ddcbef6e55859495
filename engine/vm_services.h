// What the engine asks of the second language's virtual machine, which comes later than the engine
// and may be missing. Until its binding fills the record there is no virtual machine.
#pragma once

#include <memory>

#include "core/zym_object.h"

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
};
inline VMServices vmServices;

inline HWND__* SetVMMainWindowHandle(HWND__* window) {
    return vmServices.setMainWindow(window);
}
// True when there was a connection.
inline bool DisconnectFromVM() {
    return vmServices.disconnect();
}
