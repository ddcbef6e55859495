// The editor without its window, but with two real panes.
#pragma once

#include <gtest/gtest.h>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_lexer.h"
#include "editor/settings/command_names.h"
#include "editor/tools/command_queue.h"
#include "tests/unit/support/bare_pane.h"
#include "tests/unit/support/test_folder.h"

class EditorWithPanes : public TestFolder, public ZedOVOved {
  protected:
    EditorWithPanes() : ZedOVOved(folder_.string(), folder_.string()) {
        panes.editor.Attach(text.window);
        panes.output.Attach(output.window);
        frame.onNotification = [this](const SCNotification& told) {
            if (told.nmhdr.code == SCN_STYLENEEDED && told.nmhdr.hwndFrom == text.window)
                lexer->StyleNeeded(panes.editor, static_cast<int>(told.position));
        };
    }
    ~EditorWithPanes() override { commands->AbortExecution(); }

    void DispatchMenuCommand(int32_t command) override {
        if (command == IDM_FINISHEDEXECUTE) commands->FinishExecution();
    }

    PaneFrame frame;
    BarePane text{frame.AddPane(0, 1)}, output{frame.AddPane(505, 2)};
};
