// A script of 50,000 lines is edited like a short one.
#include "editor/pane/completion.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "tests/unit/pane/editor_fixture.h"
#include "tests/unit/support/cpu_time.h"

TEST_F(PaneTest, LongScripts) {
    std::string text;
    for (int i = 0; i < 12500; ++i)
        text += "If vA" + std::to_string(i) + " = one // one\n  vB = (one + 1);\n  one;\nEndIf\n";
    pane(SCI_SETTEXT, 0, text);
    pane(SCI_COLOURISE, 0, -1);
    pane(SCI_GOTOPOS, text.size());
    constexpr int Keys = 100;
    double start = CpuSeconds();
    for (int i = 0; i < Keys; ++i) {
        SendMessageW(pane.window, WM_KEYDOWN, 'X', 0);
        SendMessageW(pane.window, WM_CHAR, 'x', 0);
        StartWordCompletion(editor, true);
    }
    EXPECT_LT(CpuSeconds() - start, Keys * 0.002 + CpuTick);

    *editor.find = {.what = "one", .replacement = "three"};
    start = CpuSeconds();
    EXPECT_EQ(ReplaceAllInRange(editor, false), 50000);
    EXPECT_LT(CpuSeconds() - start, 2);
}
