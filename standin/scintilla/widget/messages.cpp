// Scintilla's messages, and those whose arguments mean something else on Windows.
#include <QImage>
#include <QPixmap>
#include <cstring>

#include "standin/scintilla/widget/pane.h"

namespace {

using Messages = QsciScintillaBase;

// Windows' C long has 4 bytes, Linux' has 8.
struct WindowsTextRange {
    int32_t from, to;
    char* text;
};
struct WindowsSearch {
    int32_t from, to;
    const char* text;
    int32_t foundFrom, foundTo;
};
struct OwnTextRange {
    long from, to;
    char* text;
};
struct OwnSearch {
    long from, to;
    const char* text;
    long foundFrom, foundTo;
};

long ReadTextRange(Pane& pane, const WindowsTextRange& asked) {
    OwnTextRange own{asked.from, asked.to, asked.text};
    return pane.SendScintilla(Messages::SCI_GETTEXTRANGE, 0UL, static_cast<void*>(&own));
}

long FindText(Pane& pane, uintptr_t flags, WindowsSearch& asked) {
    OwnSearch own{asked.from, asked.to, asked.text, 0, 0};
    long position = pane.SendScintilla(Messages::SCI_FINDTEXT, flags, static_cast<void*>(&own));
    if (position >= 0) {
        asked.foundFrom = int32_t(own.foundFrom);
        asked.foundTo = int32_t(own.foundTo);
    }
    return position;
}

// A picture is the text of an XPM file, or an array of its lines.
QPixmap PictureFromXpm(const char* text) {
    if (std::strncmp(text, "/* XPM */", 9) != 0)
        return QPixmap(reinterpret_cast<const char* const*>(text));
    QPixmap picture;
    picture.loadFromData(reinterpret_cast<const uchar*>(text), uint(std::strlen(text)), "XPM");
    return picture;
}

QImage PictureFromPixels(const Pane& pane, const uchar* pixels) {
    return QImage(pixels, pane.imageWidth, pane.imageHeight, QImage::Format_RGBA8888)
        .convertToFormat(QImage::Format_ARGB32);
}

}  // namespace

intptr_t SendToPane(void* handle, unsigned message, uintptr_t first, intptr_t second) {
    CallFromWindows call;
    Pane& pane = Pane::Of(handle);
    switch (message) {
        case Messages::SCI_GETTEXTRANGE:
            return ReadTextRange(pane, *reinterpret_cast<WindowsTextRange*>(second));
        case Messages::SCI_FINDTEXT:
            return FindText(pane, first, *reinterpret_cast<WindowsSearch*>(second));
        case Messages::SCI_MARKERDEFINEPIXMAP:
        case Messages::SCI_REGISTERIMAGE:
            return pane.SendScintilla(message, first,
                                      PictureFromXpm(reinterpret_cast<const char*>(second)));
        case Messages::SCI_RGBAIMAGESETWIDTH:
            pane.imageWidth = int(first);
            break;
        case Messages::SCI_RGBAIMAGESETHEIGHT:
            pane.imageHeight = int(first);
            break;
        case Messages::SCI_MARKERDEFINERGBAIMAGE:
        case Messages::SCI_REGISTERRGBAIMAGE:
            return pane.SendScintilla(
                message, first, PictureFromPixels(pane, reinterpret_cast<const uchar*>(second)));
        case Messages::SCI_UPPERCASE:
        case Messages::SCI_LOWERCASE:
            pane.ChangeCase(message);
            return 0;
        case Messages::SCI_SEARCHINTARGET:
            return pane.SearchInTarget({reinterpret_cast<const char*>(second), int(first)});
        case Messages::SCI_GRABFOCUS:
            Pane::desktop->takeFocus(pane.window);
            return 0;
        case Messages::SCI_AUTOCSHOW:
        case Messages::SCI_USERLISTSHOW:
        case Messages::SCI_CALLTIPSHOW:
            pane.TakePlace();
            break;
        default:
            break;
    }
    return pane.SendScintilla(message, first, reinterpret_cast<void*>(second));
}
