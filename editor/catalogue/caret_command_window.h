// Shows how the editor reads the statement at the caret, and selects it there.
#pragma once

#include "editor/catalogue/tool_window.h"

class CaretCommandWindow : public ToolWindow {
  public:
    explicit CaretCommandWindow(ZedOVOved& editor);

  private:
    void Initialise() override { Refresh(); }
    void Resize(int32_t width, int32_t height) override;
    void Command(int32_t id) override;
    void Refresh();
};
