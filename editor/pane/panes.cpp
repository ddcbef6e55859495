#include "editor/pane/panes.h"

#include <algorithm>

#include "core/windows_api.h"
#include "editor/settings/command_names.h"

namespace {

ScintillaDirectFunction directFunction;  // one for all panes

}  // namespace

intptr_t Scintilla_DirectFunction(void* pane, uint32_t message, uintptr_t first, intptr_t second) {
    return directFunction ? directFunction(pane, message, first, second) : 0;
}

void Pane::Attach(HWND window) {
    window_ = window;
    function_ = reinterpret_cast<ScintillaDirectFunction>(
        SendMessageA(window, SCI_GETDIRECTFUNCTION, 0, 0));
    instance_ = reinterpret_cast<void*>(SendMessageA(window, SCI_GETDIRECTPOINTER, 0, 0));
    directFunction = function_;
}

bool Pane::HasFocus() const {
    return window_ && GetFocus() == window_;
}

// The component may end the program when it is to look at or change what lies outside of the text.
void Pane::KeepInside(uint32_t message, uintptr_t& first, intptr_t& second) const {
    const auto length = [&] { return function_(instance_, SCI_GETLENGTH, 0, 0); };
    const auto clamp = [](auto& argument, intptr_t most) {
        argument = std::clamp<intptr_t>(argument, 0, std::max<intptr_t>(most, 0));
    };
    switch (message) {
        case SCI_INSERTTEXT:
            if (static_cast<intptr_t>(first) != -1) clamp(first, length());  // -1: at the caret
            break;
        case SCI_SETTARGETSTART:
        case SCI_SETTARGETEND:
        case SCI_STARTSTYLING:
            clamp(first, length());
            break;
        case SCI_SETTARGETRANGE:
            clamp(first, length());
            clamp(second, length());
            break;
        case SCI_DELETERANGE:
        case SCI_INDICATORFILLRANGE:
        case SCI_INDICATORCLEARRANGE:
            clamp(first, length());
            clamp(second, length() - static_cast<intptr_t>(first));
            break;
        case SCI_SETSTYLING:
        case SCI_SETSTYLINGEX:
            clamp(first, length() - function_(instance_, SCI_GETENDSTYLED, 0, 0));
            break;
        case SCI_ENSUREVISIBLE:
        case SCI_ENSUREVISIBLEENFORCEPOLICY:
            clamp(first, function_(instance_, SCI_GETLINECOUNT, 0, 0) - 1);
            break;
        default:
            break;
    }
}

intptr_t Pane::Send(uint32_t message, uintptr_t first, intptr_t second) const {
    if (!function_) return 0;
    // It would try for ever to replace a line end that it may not.
    if (message == SCI_CONVERTEOLS && function_(instance_, SCI_GETREADONLY, 0, 0)) return 0;
    KeepInside(message, first, second);
    return function_(instance_, message, first, second);
}

intptr_t Pane::SendAsWindowMessage(uint32_t message, uintptr_t first, intptr_t second) const {
    return SendMessageA(window_, message, first, second);
}

const Pane& Panes::ById(int32_t id) const {
    if (id == IDM_SRCWIN) return editor;
    if (id == IDM_RUNWIN) return output;
    return Focused();
}
