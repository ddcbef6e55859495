// What the component tells and shows, and that windows may come and go at any time.
#include <algorithm>

#include "tests/unit/scintilla/pane_fixture.h"

TEST_F(ScintillaTest, HandlersMayEdit) {
    frame.onNotification = [&](const SCNotification& heard) {
        // Inserting at the caret leaves the caret in front of the new text, which gives "(|)".
        // Inserted text is not typed text, so ")" does not call for another character
        // notification.
        if (heard.nmhdr.code == SCN_CHARADDED && heard.ch == '(')
            left(SCI_INSERTTEXT, left(SCI_GETCURRENTPOS), ")");
        if (heard.nmhdr.code == SCN_UPDATEUI) left(SCI_BRACEHIGHLIGHT, 0, 1);
    };
    left(SCI_SETTEXT, 0, "one\n");
    // The save point comes after the text is set, so the typing below leaves it and both
    // notifications can be checked.
    left(SCI_SETSAVEPOINT);
    EXPECT_TRUE(HasHeard(SCN_SAVEPOINTREACHED));
    left(SCI_GOTOPOS, 4);
    Type(u"(");
    EXPECT_EQ(left.MarkedText(), "one\n(|)");
    for (uint32_t code : {SCN_SAVEPOINTLEFT, SCN_MODIFIED, SCN_UPDATEUI, SCN_STYLENEEDED})
        EXPECT_TRUE(HasHeard(code)) << code;
    // SCEN_CHANGE arrives as a WM_COMMAND and not as a WM_NOTIFY, so it is counted apart from the
    // others.
    EXPECT_TRUE(frame.CountCommands(SCEN_CHANGE));
}

// As when a file is read again. The text that goes is told by its length alone then.
TEST_F(ScintillaTest, DeletesWithoutUndo) {
    left(SCI_SETCODEPAGE, 0);
    left(SCI_SETTEXT, 0, "old text");
    left(SCI_SETUNDOCOLLECTION, 0);
    left(SCI_CLEARALL);
    left(SCI_SETTEXT, 0, "new");
    left(SCI_SETUNDOCOLLECTION, 1);
    EXPECT_EQ(left.Text(), "new");
}

TEST_F(ScintillaTest, HandlersMayDestroyThePane) {
    // Two moments at which the component is still busy with the window: after a typed character
    // and after painting. A new pane is made for each, as the handler destroys it.
    for (uint32_t code : {SCN_CHARADDED, SCN_PAINTED}) {
        HWND third = frame.AddPane(200, 3);
        BarePane{third}(SCI_SETTEXT, 0, "x");
        frame.onNotification = [&](const SCNotification& heard) {
            // The other two panes notify the same frame, so the sender has to be compared too.
            if (heard.nmhdr.hwndFrom == third && heard.nmhdr.code == code) DestroyWindow(third);
        };
        SetFocus(third);
        if (code == SCN_CHARADDED) Type(u"x");
        // Painting happens by itself, without a key, so the test waits for the window to go.
        EXPECT_TRUE(Until([&] { return !IsWindow(third); })) << code;
    }
}

TEST_F(ScintillaTest, CallTips) {
    left.SetText("\n\nMsgB|");
    // The tip belongs to position 6, behind two line ends and the four letters of "MsgB".
    left(SCI_CALLTIPSHOW, 6, "\001 1 of 2 \002 MsgBox(text, title)\nShows a message");
    HWND tip = ShownPopup();
    ASSERT_TRUE(tip);
    // This point is on the first arrow, which is reported as position 1 below.
    Click(tip, 8, 8);
    auto click = std::find_if(frame.heard.begin(), frame.heard.end(),
                              [](auto& each) { return each.nmhdr.code == SCN_CALLTIPCLICK; });
    ASSERT_NE(click, frame.heard.end());
    EXPECT_EQ(click->position, 1);
    left(SCI_CALLTIPCANCEL);
    EXPECT_FALSE(ShownPopup());
}

TEST_F(ScintillaTest, CompletionLists) {
    left.SetText("MsgB|");
    // 4 is the number of letters typed already. They are part of the word chosen, so the result is
    // "MsgBell" and not "MsgBMsgBell".
    left(SCI_AUTOCSHOW, 4, "MsgBar MsgBell MsgBox MsgZoo");
    EXPECT_TRUE(ShownPopup());
    // The list must not take the focus, since the keys pressed next have to go through the pane.
    EXPECT_EQ(GetFocus(), left.window);
    PressKeys({VK_DOWN});
    PressKeys({VK_RETURN});
    EXPECT_EQ(left.Text(), "MsgBell");
    EXPECT_TRUE(HasHeard(SCN_AUTOCSELECTION) && HasHeard(SCN_AUTOCCOMPLETED));
    EXPECT_FALSE(ShownPopup());

    right.SetText("a line that ends far on the right of the screen, Msg|");
    // The 3 is the caller's own number for the list. The choice from a user list is reported and
    // the component does not insert it.
    right(SCI_USERLISTSHOW, 3, "MsgBar MsgBox");
    HWND list = ShownPopup();
    ASSERT_TRUE(list);
    RECT place;
    GetWindowRect(list, &place);
    // Screen coordinates: the right pane begins at 505 in its frame and the long line puts the
    // caret far beyond that.
    EXPECT_GT(place.left, 900);  // at the caret
    DoubleClick(list, 20, 28);
    ASSERT_TRUE(HasHeard(SCN_USERLISTSELECTION));
    EXPECT_FALSE(ShownPopup());

    // The window may stand beyond the edge of the desktop.
    SetWindowPos(frame.window, nullptr, 3000, 3000, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    right(SCI_USERLISTSHOW, 3, "MsgBar MsgBox");
    EXPECT_TRUE(ShownPopup());
}

TEST_F(ScintillaTest, Records) {
    left(SCI_SETTEXT, 0, "one two three");
    // Three characters and the zero that the component writes behind them.
    char text[4];
    ScintillaTextRange range{4, 7, text};
    left(SCI_GETTEXTRANGE, 0, reinterpret_cast<intptr_t>(&range));
    EXPECT_STREQ(text, "two");
    // The fields stand in the order the component reads them: the range to search, the text, and
    // the range found, which it fills in.
    struct {
        int32_t from, to;
        const char* text;
        int32_t foundFrom, foundTo;
    } search{0, 13, "three", 0, 0};
    // "three" begins behind "one " and "two ", at 4 + 4 = 8, and ends at 8 + 5 = 13.
    EXPECT_EQ(left(SCI_FINDTEXT, 0, reinterpret_cast<intptr_t>(&search)), 8);
    EXPECT_EQ(search.foundTo, 13);
}

TEST_F(ScintillaTest, PanesShareADocument) {
    right(SCI_SETDOCPOINTER, 0, left(SCI_GETDOCPOINTER));
    left(SCI_SETTEXT, 0, "shared");
    EXPECT_EQ(right.Text(), "shared");
    // Without a pointer the pane gets a new, empty document of its own.
    right(SCI_SETDOCPOINTER);
    EXPECT_EQ(right.Text(), "");
}

TEST_F(ScintillaTest, PagesForPrinters) {
    std::string text;
    for (int i = 0; i < 100; ++i) text += "line " + std::to_string(i) + "\n";
    left(SCI_SETTEXT, 0, text);
    constexpr int width = 800, height = 1000;
    // A negative height puts the first row at the top. With 32 bits a pixel the rows need no
    // padding, so the pixels can be counted as one run of width * height numbers.
    BITMAPINFO info{{sizeof(BITMAPINFOHEADER), width, -height, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    uint32_t* pixels;
    HDC device = CreateCompatibleDC(nullptr);
    HBITMAP page = CreateDIBSection(device, &info, DIB_RGB_COLORS,
                                    reinterpret_cast<void**>(&pixels), nullptr, 0);
    SelectObject(device, page);
    // Laid out as SCI_FORMATRANGE expects it: the device drawn on, the device measured for, the
    // area for text, the whole page, and the range of characters.
    struct {
        HDC device, target;
        RECT area, page;
        LONG from, to;
    } range{device, device, {50, 50, 750, 950}, {0, 0, width, height}, 0, LONG(text.size())};
    int pages = 0;
    // A call draws one page and returns where the next one begins. The limit of 10 ends the loop
    // if the position should stop moving.
    for (; range.from < range.to && pages < 10; ++pages)
        range.from = LONG(left(SCI_FORMATRANGE, 1, reinterpret_cast<intptr_t>(&range)));
    EXPECT_EQ(range.from, range.to);
    EXPECT_EQ(pages, 2);
    // GDI may hold drawing back in a batch, so it has to be flushed before the pixels are read
    // directly.
    GdiFlush();
    EXPECT_GT(std::count(pixels, pixels + width * height, 0u), 100);
    // The bitmap is still selected into the device, and a selected bitmap cannot be deleted, so
    // the device goes first.
    DeleteDC(device);
    DeleteObject(page);
}

// With a display the pane is seen; without one Windows keeps no pixels.
TEST_F(ScintillaTest, PaintsWhatDirectCallsChange) {
    if (!GetEnvironmentVariableW(L"DISPLAY", nullptr, 0)) return;
    auto darkDots = [&] {
        HDC device = GetDC(left.window);
        int dark = 0;
        // Looks at the upper left 100 by 30 points and takes a point as dark if its red part is
        // below 90. A point that cannot be read gives CLR_INVALID, whose red part is 255, so it
        // does not count.
        for (int i = 0; i < 3000; ++i) dark += GetRValue(GetPixel(device, i % 100, i / 100)) < 90;
        ReleaseDC(left.window, device);
        return dark;
    };
    Settle();
    // What is dark already is taken first, and the text then has to add more than 100 points to
    // it.
    const int before = darkDots();
    left(SCI_SETTEXT, 0, "MMMMMMMMMM\nMMMMMMMMMM");
    EXPECT_TRUE(Until([&] { return darkDots() > before + 100; }));
}
