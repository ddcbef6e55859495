// The two panes of the editor's window, and the ways to send them messages of the editing
// component. The editor pane shows the current buffer, the output pane what runs and tools say.
//
// Everything here belongs to the thread of the user interface. Another thread may only use
// `SendAsWindowMessage`.
#pragma once

#include <concepts>
#include <cstdint>

#include "editor/core/scintilla.h"

struct HWND__;

class Pane {
  public:
    void Attach(HWND__* window);  // a window of the editing component
    void Detach() { *this = {}; }
    bool Exists() const { return function_; }
    HWND__* Window() const { return window_; }
    bool HasFocus() const;

    intptr_t Send(uint32_t message, uintptr_t first = 0, intptr_t second = 0) const;
    template <std::same_as<const char*> Text>
    intptr_t Send(uint32_t message, uintptr_t first, Text text) const {
        return Send(message, first, reinterpret_cast<intptr_t>(text));
    }
    // From any thread.
    intptr_t SendAsWindowMessage(uint32_t message, uintptr_t first = 0, intptr_t second = 0) const;

  private:
    void KeepInside(uint32_t message, uintptr_t& first, intptr_t& second) const;

    HWND__* window_ = nullptr;
    ScintillaDirectFunction function_ = nullptr;
    void* instance_ = nullptr;
};

// Undo takes back at once what changes the pane's text while this stands.
class UndoGroup {
  public:
    explicit UndoGroup(const Pane& pane) : pane_(pane) { pane_.Send(SCI_BEGINUNDOACTION); }
    UndoGroup(const UndoGroup&) = delete;
    UndoGroup& operator=(const UndoGroup&) = delete;
    ~UndoGroup() { pane_.Send(SCI_ENDUNDOACTION); }

  private:
    const Pane& pane_;
};

class Panes {
  public:
    Pane editor, output;

    const Pane& Focused() const { return output.HasFocus() ? output : editor; }
    // IDM_SRCWIN or IDM_RUNWIN; any other number means the focused one.
    const Pane& ById(int32_t id) const;
    const Pane& OfWindow(HWND__* window) const {
        return window == output.Window() ? output : editor;
    }
};
