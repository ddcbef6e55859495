/*
 * Gives each test two panes in one frame, which keeps the notifications and commands they send for
 * the tests to check.
 */
#pragma once

#include <gtest/gtest.h>

#include "tests/unit/support/bare_pane.h"

class ScintillaTest : public testing::Test {
  protected:
    bool HasHeard(uint32_t notification) { return frame.Count(notification) > 0; }
    int SelectionLength() { return int(left(SCI_GETSELECTIONEND) - left(SCI_GETSELECTIONSTART)); }
    void SetLines(int count);

    /* Stands before the panes because members are made in this order and both panes are added to
       it. */
    PaneFrame frame;
    BarePane right{frame.AddPane(505, 2)}, left{frame.AddPane(0, 1)};
};
