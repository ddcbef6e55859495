// The seam between the two halves of the component: window/ speaks Windows, widget/ speaks Qt, and
// neither sees the other's headers. A "pane" is Scintilla's widget, a "popup" one of its call tips
// or completion lists. Both are widgets that no screen shows; the Windows half copies their
// pictures into windows of its own. Everything runs on the thread that made the first pane.
#pragma once

#include <cstddef>
#include <cstdint>

// What Scintilla tells its parent. Linux and 64-bit Windows lay it out alike.
struct PaneNotification {
    struct {
        void* window;
        uintptr_t id;
        unsigned code;
    } header;
    ptrdiff_t position;
    int character, modifiers, modificationType;
    const char* text;
    ptrdiff_t length, linesAdded;
    int message;
    uintptr_t first;
    intptr_t second;
    ptrdiff_t line;
    int foldLevelNow, foldLevelBefore, margin, listType, x, y, token;
    ptrdiff_t annotationLinesAdded;
    int updated, completionMethod;
};

struct Area {
    int x, y, width, height;
};
struct ScrollBar {
    bool wanted;
    int position, range, page;
};
// 32 bits a pixel, the top line first.
struct Picture {
    const void* pixels;
    int width, height;
};

enum Modifier { ShiftKey = 1, ControlKey = 2, AltKey = 4 };
enum class MouseAction { Press, Release, PressAgain, Move };
enum class MouseButton { None, Left, Right };

// What the widgets ask of Windows. "window" is what OpenPane got.
struct Desktop {
    void (*notify)(void* window, PaneNotification& notification);
    void (*command)(void* window, int code);
    void (*painted)(void* window, Area area);
    void (*takeFocus)(void* window);
    Area (*place)(void* window);  // the pane on the screen
    void (*showPopup)(void* window, void* widget, Area area);
    void (*hidePopup)(void* window, void* widget);
    void (*copy)(const uint16_t* text, int length, bool isRectangular);
    int (*paste)(uint16_t* text, int room, bool& isRectangular);  // answers the length there is
};

void StartWidgets(const Desktop& desktop, Area screen, int dotsPerInch);
void* OpenPane(void* window);
void ClosePane(void* pane);
intptr_t SendToPane(void* pane, unsigned message, uintptr_t first, intptr_t second);
bool PressKey(void* pane, int virtualKey, int modifiers);  // was it a command?
void TypeCharacter(void* pane, uint16_t unit);
void FocusPane(void* pane, bool hasFocus);
void ResizePane(void* pane, int width, int height);
void ReadScrollBars(void* pane, ScrollBar& horizontal, ScrollBar& vertical);
void ScrollPane(void* pane, bool vertically, int position);
bool ShowsTextCursor(void* pane);
// Draws text[from, to) on the page and answers where the next one starts. Without pixels it only
// measures.
ptrdiff_t FormatPage(void* pane, const Picture& page, int dotsPerInch, ptrdiff_t from,
                     ptrdiff_t to);

// For panes and popups alike.
void MoveMouse(void* widget, MouseAction action, int x, int y, MouseButton button, int modifiers);
void TurnWheel(void* widget, int x, int y, int delta);
Picture PictureOf(void* widget);

bool HaveWidgetsWork();
void LetWidgetsWork();  // timers and painting
