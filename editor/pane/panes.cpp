#include "editor/pane/panes.h"

#include "core/windows_api.h"
#include "editor/settings/command_names.h"

void Pane::Attach(HWND window) {
    window_ = window;
    function_ = reinterpret_cast<ScintillaDirectFunction>(
        SendMessageA(window, SCI_GETDIRECTFUNCTION, 0, 0));
    instance_ = reinterpret_cast<void*>(SendMessageA(window, SCI_GETDIRECTPOINTER, 0, 0));
}

bool Pane::HasFocus() const {
    return window_ && GetFocus() == window_;
}

intptr_t Pane::Send(uint32_t message, uintptr_t first, intptr_t second) const {
    return function_ ? function_(instance_, message, first, second) : 0;
}

intptr_t Pane::SendAsWindowMessage(uint32_t message, uintptr_t first, intptr_t second) const {
    return SendMessageA(window_, message, first, second);
}

const Pane& Panes::ById(int32_t id) const {
    if (id == IDM_SRCWIN) return editor;
    if (id == IDM_RUNWIN) return output;
    return Focused();
}
