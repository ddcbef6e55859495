// A window that stays open beside the editor, can be resized, and is where the user left it when it
// opens again. Its controls come from a dialog template.
#pragma once

#include <cstdint>

struct HINSTANCE__;
struct HWND__;
struct tagMSG;
class ZedOVOved;

class ToolWindow {
  public:
    ToolWindow(ZedOVOved& editor, int32_t dialog, const char* placementName)
        : editor_(editor), dialog_(dialog), placementName_(placementName) {}
    ToolWindow(const ToolWindow&) = delete;
    ToolWindow& operator=(const ToolWindow&) = delete;
    virtual ~ToolWindow() { Close(); }

    void Show(HINSTANCE__* resources, HWND__* owner);
    void Close();
    // A queued message: true when the window took it.
    bool Route(tagMSG* message) const;
    // Null while it is closed.
    HWND__* Window() const { return window_; }

  protected:
    virtual void Initialise() = 0;
    virtual void Finish() {}  // the controls are still there
    virtual void Resize(int32_t width, int32_t height) = 0;
    virtual void Command(int32_t id) = 0;
    // `notification` is the record that came with it.
    virtual void Notify(int32_t /*control*/, uint32_t /*code*/, intptr_t /*notification*/) {}

    HWND__* Item(int32_t id) const;
    void MoveItem(int32_t id, int32_t x, int32_t y, int32_t width, int32_t height) const;
    int32_t ItemHeight(int32_t id) const;

    ZedOVOved& editor_;

  private:
    static intptr_t __stdcall Procedure(HWND__* window, uint32_t message, uintptr_t first,
                                        intptr_t second);
    intptr_t Handle(uint32_t message, uintptr_t first, intptr_t second);
    void Open();
    void FinishAndKeepPlace();

    const int32_t dialog_;
    const char* const placementName_;
    HINSTANCE__* resources_ = nullptr;
    HWND__* owner_ = nullptr;
    HWND__* window_ = nullptr;
};
