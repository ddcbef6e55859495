// What an extension can ask of the editor. `ZedOVOved` answers it (extension_services.cpp).
#pragma once

#include <cstdint>
#include <string>

struct HINSTANCE__;

class ExtensionAPI {
  public:
    virtual ~ExtensionAPI() = default;

    // ---- Texts. Pane 1 is the editor pane, any other number the output pane. ----
    virtual intptr_t PaneSend(int32_t pane, uint32_t message, uintptr_t first = 0,
                              intptr_t second = 0) = 0;
    virtual std::string PaneRange(int32_t pane, int32_t start, int32_t end) = 0;
    virtual void PaneRemove(int32_t pane, int32_t start, int32_t end) = 0;
    virtual void PaneInsert(int32_t pane, int32_t position, const std::string& text) = 0;
    // At the end of the output pane, which is shown.
    virtual void AppendTrace(const std::string& text) = 0;

    // ---- Settings. What changes is applied when the next tool has run. ----
    virtual std::string ReadProperty(const std::string& key) = 0;  // expanded
    virtual void ChangeProperty(const std::string& key, const std::string& value) = 0;
    virtual void RemoveProperty(const std::string& key) = 0;

    // ---- The editor ----
    // The library with the editor's resources; windows of an extension belong to it.
    virtual HINSTANCE__* GetInstanceHandle() = 0;
    virtual void QuitEditor() = 0;
    // Each line is a director command (shell/command_line.h).
    virtual void PerformActions(const std::string& text) = 0;
    virtual void RunMenuCommand(int32_t command) = 0;
};
