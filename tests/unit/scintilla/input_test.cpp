// Keys, the mouse, scroll bars and the clipboard reach the component.
#include "tests/unit/scintilla/pane_fixture.h"

void ScintillaTest::SetLines(int count) {
    std::string text;
    for (int i = 0; i < count; ++i)
        text += "Local value" + std::to_string(i) + "(" + std::to_string(i * 7) + ") 'a comment\n";
    left(SCI_SETTEXT, 0, text);
    Settle();
}

TEST_F(ScintillaTest, Keys) {
    PressKeys({'A'});
    PressKeys({VK_SHIFT, 'D'});
    // The last character is a surrogate pair, two units of UTF-16, but must count as one. With
    // "a", "D" and the two before it that makes the 5 notifications below.
    Type(u"\u00e9\u20ac\U0001F600");
    EXPECT_EQ(left.Text(), "aD\u00e9\u20ac\U0001F600");
    EXPECT_EQ(frame.Count(SCN_CHARADDED), 5);
    // Takes away the whole emoji, all four bytes of its UTF-8, and not a part of it.
    PressKeys({VK_BACK});
    PressKeys({VK_HOME});
    PressKeys({VK_TAB});
    PressKeys({VK_END});
    PressKeys({VK_RETURN});
    PressKeys({'X'});
    EXPECT_EQ(left.MarkedText(), "\taD\u00e9\u20ac\nx|");
    PressKeys({VK_UP});
    PressKeys({VK_SHIFT, VK_RIGHT});
    EXPECT_EQ(left.MarkedText(), "[\t]aD\u00e9\u20ac\nx");
    PressKeys({VK_CONTROL, 'A'});
    PressKeys({VK_DELETE});
    EXPECT_EQ(left.Text(), "");
    // One undo brings back everything, because the deletion of the selection was one step.
    PressKeys({VK_CONTROL, 'Z'});
    PressKeys({VK_CONTROL, 'G'});  // no command: it types nothing either
    EXPECT_EQ(left.Text(), "\taD\u00e9\u20ac\nx");
}

TEST_F(ScintillaTest, ScrollBars) {
    SetLines(300);
    SendMessageW(left.window, WM_VSCROLL, SB_PAGEDOWN, 0);
    const intptr_t first = left(SCI_GETFIRSTVISIBLELINE);
    EXPECT_GT(first, 10);
    SCROLLINFO info{sizeof info, SIF_ALL, 0, 0, 0, 0, 0};
    // The comma fills the record again at each try, because the scroll bar may follow the text
    // later.
    EXPECT_TRUE(
        Until([&] { return GetScrollInfo(left.window, SB_VERT, &info), info.nPos == first; }));
    EXPECT_GE(info.nMax, 299);
    SendMessageW(left.window, WM_VSCROLL, SB_TOP, 0);
    RECT inside;
    GetClientRect(left.window, &inside);
    // To the right of the client area, so the click lands on the scroll bar and not in the text.
    Click(left.window, inside.right + 8, inside.bottom - 6);  // the arrow at the lower end
    EXPECT_EQ(left(SCI_GETFIRSTVISIBLELINE), 1);
    // The wheel works on the window under the pointer, so the pointer goes there first.
    PointAt(left.window, 100, 60);
    // -120 is one notch towards the user and moves three lines: from 1 to 4.
    mouse_event(MOUSEEVENTF_WHEEL, 0, 0, DWORD(-120), 0);
    EXPECT_TRUE(Until([&] { return left(SCI_GETFIRSTVISIBLELINE) == 4; }));
    // Makes the contents wider than the pane, or there would be nothing to scroll sideways.
    left(SCI_SETSCROLLWIDTH, 2000);
    Settle();
    SendMessageW(left.window, WM_HSCROLL, SB_PAGEDOWN, 0);
    EXPECT_GT(left(SCI_GETXOFFSET), 100);
    const intptr_t shown = left(SCI_LINESONSCREEN);
    MoveWindow(left.window, 0, 0, 500, 300, TRUE);
    EXPECT_LT(left(SCI_LINESONSCREEN), shown);
}

TEST_F(ScintillaTest, MouseAndFocus) {
    SetLines(30);
    // The other pane has the focus first, so the click on the left one has to move it.
    SetFocus(right.window);
    EXPECT_TRUE(right(SCI_GETFOCUS) && !left(SCI_GETFOCUS));
    EXPECT_TRUE(frame.CountCommands(SCEN_SETFOCUS) && frame.CountCommands(SCEN_KILLFOCUS));
    Click(left.window, 100, 40);
    EXPECT_TRUE(GetFocus() == left.window && left(SCI_GETFOCUS));
    // Lines count from 0, so this is the third line.
    EXPECT_EQ(left(SCI_LINEFROMPOSITION, left(SCI_GETCURRENTPOS)), 2);
    PointAt(left.window, 60, 25);
    PressButton(MOUSEEVENTF_LEFTDOWN);
    PointAt(left.window, 160, 90);
    PressButton(MOUSEEVENTF_LEFTUP);
    EXPECT_GT(SelectionLength(), 60);
    DoubleClick(left.window, 40, 8);
    EXPECT_EQ(frame.Count(SCN_DOUBLECLICK), 1);
    // The double click selects the word "Local", which has five letters.
    EXPECT_EQ(SelectionLength(), 5);

    // The margin has to have a width and be sensitive, or the click at x = 8 would not be reported
    // as a margin click.
    left(SCI_SETMARGINWIDTHN, 1, 16);
    left(SCI_SETMARGINSENSITIVEN, 1, 1);
    frame.Forget();
    Click(left.window, 8, 20);
    ASSERT_EQ(frame.Count(SCN_MARGINCLICK), 1);
    EXPECT_EQ(frame.heard.back().nmhdr.hwndFrom, left.window);
    // The number given to AddPane for the left pane.
    EXPECT_EQ(frame.heard.back().nmhdr.idFrom, 1u);
    PointAt(left.window, 60, 8);
    PressButton(MOUSEEVENTF_RIGHTDOWN);
    PressButton(MOUSEEVENTF_RIGHTUP);
    EXPECT_EQ(frame.CountCommands(WM_CONTEXTMENU), 1);
}

TEST_F(ScintillaTest, Dwelling) {
    SetLines(30);
    left(SCI_SETMOUSEDWELLTIME, 100);
    PointAt(left.window, 60, 8);
    // After this the pointer rests, which starts the dwelling; the next move ends it.
    PointAt(left.window, 70, 8);
    EXPECT_TRUE(Until([&] { return HasHeard(SCN_DWELLSTART); }));
    PointAt(left.window, 90, 30);
    EXPECT_TRUE(Until([&] { return HasHeard(SCN_DWELLEND); }));
}

TEST_F(ScintillaTest, CasesAndCodePages) {
    const struct {
        int codePage;
        const char *text, *upper, *lower;
    } cases[] = {
        {65001, "x[a\u00e9\u03a9\u00df]", "x[A\u00c9\u03a9\u00df]", "x[a\u00e9\u03c9\u00df]"},
        {0, "x[a\xe9\xc4\xb5]", "x[A\xc9\xc4\xb5]", "x[a\xe9\xe4\xb5]"},
        {932, "x[a\x83\x41]", "x[A\x83\x41]", "x[a\x83\x41]"},
    };
    for (const auto& [codePage, marked, upper, lower] : cases) {
        left(SCI_SETCODEPAGE, codePage);
        left.SetText(marked);
        left(SCI_UPPERCASE);
        EXPECT_EQ(left.MarkedText(), upper) << codePage;
        const std::string text = left.Text();
        left(SCI_LOWERCASE);
        EXPECT_EQ(left.MarkedText(), lower) << codePage;
        // Cuts off "x[" in front and "]" behind. For code page 932 "x[A\x83\x41]" has 6 bytes, so
        // 6 - 3 = 3 are left.
        const std::string word(upper + 2, strlen(upper) - 3);
        for (const bool backwards : {false, true}) {
            // A target whose start lies behind its end is searched backwards. Both ways must find
            // the word at 1, behind the "x". The text is in lower case by now and the word is not,
            // so the search ignores case.
            left(SCI_SETTARGETSTART, backwards ? left(SCI_GETLENGTH) : 0);
            left(SCI_SETTARGETEND, backwards ? 0 : left(SCI_GETLENGTH));
            EXPECT_EQ(left(SCI_SEARCHINTARGET, word.size(), word), 1) << codePage;
            EXPECT_EQ(left(SCI_GETTARGETEND), 1 + static_cast<int>(word.size())) << codePage;
        }
        // Undoes the lower case alone, which gives the text kept before it.
        left(SCI_UNDO);
        EXPECT_EQ(left.Text(), text) << codePage;
    }
    left.SetText("|");
    // The pane still has code page 932 from the last case, so the character is stored as two
    // bytes.
    Type(u"\u30A2");
    EXPECT_EQ(left.Text(), "\x83\x41");
    PressKeys({VK_CONTROL, 'A'});
    PressKeys({VK_CONTROL, 'C'});
    // The first paste replaces the selection and the second adds to it, which leaves the character
    // twice.
    PressKeys({VK_CONTROL, 'V'});
    PressKeys({VK_CONTROL, 'V'});
    EXPECT_EQ(left.Text(), "\x83\x41\x83\x41");
}

// The clipboard is the desktop's, so a text arrives where other programs find it.
TEST_F(ScintillaTest, Clipboard) {
    left.SetText("[Gr\u00fc\u00dfe]");
    PressKeys({VK_CONTROL, 'C'});
    ASSERT_TRUE(OpenClipboard(nullptr));
    // The memory stays the clipboard's, so it is unlocked below but not freed.
    HANDLE memory = GetClipboardData(CF_UNICODETEXT);
    ASSERT_TRUE(memory);
    EXPECT_STREQ(static_cast<wchar_t*>(GlobalLock(memory)), L"Gr\u00fc\u00dfe");
    GlobalUnlock(memory);
    // Leaves nothing to paste, so that the pane has to say so.
    EmptyClipboard();
    CloseClipboard();
    EXPECT_FALSE(left(SCI_CANPASTE));

    right.SetText("[\u20ac]");
    right(SCI_COPY);
    SetFocus(left.window);
    EXPECT_TRUE(left(SCI_CANPASTE));
    PressKeys({VK_CONTROL, 'V'});
    EXPECT_EQ(left.Text(), "\u20ac");

    left(SCI_SETCODEPAGE, 0);
    left.SetText("|");
    PressKeys({VK_CONTROL, 'V'});
    // Windows sends characters that have no key of their own in this way. Both they and the pasted
    // ones have to arrive as the byte 80.
    SendMessageW(left.window, WM_KEYDOWN, VK_PACKET, 0);
    SendMessageW(left.window, WM_CHAR, L'\u20ac', 0);
    EXPECT_EQ(left.Text(), "\x80\x80");
}
