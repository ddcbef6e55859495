/*
 * Lets Scintilla's Qt widget act for a window on the desktop. What it paints, its popups and its
 * clipboard go out through the functions in desktop, which must be set before the first pane is
 * made. Place, focus and closing come in from the window's side. Text passes between Qt's UTF-16
 * and the document's bytes by the pane's code page. A closed pane loses its window at once, but is
 * deleted only when the outermost call has ended.
 */
#include "standin/scintilla/widget/pane.h"

#include <QChildEvent>
#include <QFocusEvent>
#include <QMimeData>
#include <QPaintEvent>
#include <QScrollBar>
#include <utility>
#include <vector>

namespace {

int callDepth;
std::vector<QWidget*> closedPanes;

// Scintilla keeps its scroll positions in Qt's scroll bars, so they must exist; Windows shows them.
class InvisibleBar : public QScrollBar {
    QSize sizeHint() const override { return {0, 0}; }
};

}  // namespace

CallFromWindows::CallFromWindows() {
    ++callDepth;
}

CallFromWindows::~CallFromWindows() {
    // Calls nest when a handler of a notification sends another message: the depth goes 1, 2, 1,
    // 0, and a pane closed at 2 is still there for the call at 1. The list is emptied before the
    // deleting starts, so it keeps no pointer to a deleted pane.
    if (--callDepth == 0) qDeleteAll(std::exchange(closedPanes, {}));
}

bool CallFromWindows::IsOutermost() {
    return callDepth == 1;
}

const Desktop* Pane::desktop;

Pane::Pane(void* itsWindow) : window(itsWindow) {
    setFrameShape(NoFrame);
    replaceHorizontalScrollBar(new InvisibleBar);
    replaceVerticalScrollBar(new InvisibleBar);
    verticalScrollBar()->setSingleStep(1);
    TellOfText();
    TellOfMouse();
    TellOfLists();
    TellCommands();
    TakePlace();
    show();
}

// The handle is the widget's address, since popups have handles, too.
Pane& Pane::Of(void* handle) {
    return *static_cast<Pane*>(static_cast<QWidget*>(handle));
}

void Pane::TakePlace() {
    Area area = desktop->place(window);
    // A window may have no size; the widget still gets one dot each way.
    setGeometry(area.x, area.y, qMax(area.width, 1), qMax(area.height, 1));
}

void Pane::SetFocus(bool hasFocus) {
    QFocusEvent event(hasFocus ? QEvent::FocusIn : QEvent::FocusOut, Qt::OtherFocusReason);
    // The base class is named because the pane's own focus handlers do nothing.
    hasFocus ? QsciScintillaBase::focusInEvent(&event) : QsciScintillaBase::focusOutEvent(&event);
}

void Pane::Close() {
    // Without a window, paintEvent and eventFilter report nothing more, though the widget lives on
    // until it is deleted.
    window = nullptr;
    closedPanes.push_back(this);
}

void Pane::paintEvent(QPaintEvent* event) {
    QsciScintillaBase::paintEvent(event);
    QRect painted = event->rect();
    if (window)
        desktop->painted(window, {painted.x(), painted.y(), painted.width(), painted.height()});
}

// Call tips and lists are child windows of the pane.
void Pane::childEvent(QChildEvent* event) {
    // A child that is just being added may not be fully constructed, but whether it is a widget
    // can be asked already.
    if (event->added() && event->child()->isWidgetType()) event->child()->installEventFilter(this);
    QsciScintillaBase::childEvent(event);
}

bool Pane::eventFilter(QObject* object, QEvent* event) {
    auto* widget = qobject_cast<QWidget*>(object);
    if (!window || !widget || !widget->isWindow())
        return QsciScintillaBase::eventFilter(object, event);
    switch (event->type()) {
        case QEvent::Show:
        case QEvent::Move:
        case QEvent::Resize:
        case QEvent::Paint:
        case QEvent::UpdateRequest:
            // A popup may be moved or sized before it is shown; that must not open a window for
            // it.
            if (widget->isVisible()) {
                QRect place = widget->geometry();
                desktop->showPopup(window, widget,
                                   {place.x(), place.y(), place.width(), place.height()});
            }
            break;
        case QEvent::Hide:
        case QEvent::Destroy:
            desktop->hidePopup(window, widget);
            break;
        default:
            break;
    }
    // The popup itself still has to get the event.
    return false;
}

QByteArray Pane::Encode(const QString& text) const {
    const long codePage = SendScintilla(SCI_GETCODEPAGE);
    const QTextCodec* codec = CodecOf(codePage);
    return codec                    ? codec->fromUnicode(text)
           : codePage == SC_CP_UTF8 ? text.toUtf8()
                                    : text.toLatin1();
}
QString Pane::Decode(const QByteArray& bytes) const {
    const long codePage = SendScintilla(SCI_GETCODEPAGE);
    const QTextCodec* codec = CodecOf(codePage);
    return codec                    ? codec->toUnicode(bytes)
           : codePage == SC_CP_UTF8 ? QString::fromUtf8(bytes)
                                    : QString::fromLatin1(bytes);
}

// On Linux Scintilla knows the cases of ASCII letters only, and finds them in the second bytes of
// Japanese ones, too. What it has done is put right.
void Pane::ChangeCase(unsigned message) {
    struct Range {
        long begin, end;
        QByteArray text;
    };
    std::vector<Range> ranges;
    // The old text must be noted before Scintilla works on it, since a spoiled second byte no
    // longer tells what it was.
    for (long i = 0; i < SendScintilla(SCI_GETSELECTIONS); ++i) {
        const long begin = SendScintilla(SCI_GETSELECTIONNSTART, i);
        const long end = SendScintilla(SCI_GETSELECTIONNEND, i);
        ranges.push_back({begin, end, TextBetween(begin, end)});
    }
    // One undo takes back Scintilla's change and the correction together.
    SendScintilla(SCI_BEGINUNDOACTION);
    SendScintilla(message);
    // Counted down, because a replacement of another length moves the text behind it, while a
    // range that stands before it keeps the positions noted.
    for (size_t i = ranges.size(); i-- > 0;) {
        const auto& [begin, end, old] = ranges[i];
        const QByteArray text = InOtherCase(old, message == SCI_UPPERCASE);
        // Scintilla got it right, so text and selection stay as they are.
        if (text == TextBetween(begin, end)) continue;
        const bool isCaretFirst = SendScintilla(SCI_GETSELECTIONNCARET, i) == begin;
        SendScintilla(SCI_SETTARGETRANGE, begin, end);
        SendScintilla(SCI_REPLACETARGET, text.size(), text.constData());
        const long newEnd = begin + text.size();
        // The selection goes around the new text with the caret at the same end as before. With
        // begin 10 and 4 new bytes, anchor and caret become 10 and 14, or 14 and 10 if the caret
        // came first.
        SendScintilla(SCI_SETSELECTIONNANCHOR, i, isCaretFirst ? newEnd : begin);
        SendScintilla(SCI_SETSELECTIONNCARET, i, isCaretFirst ? begin : newEnd);
    }
    SendScintilla(SCI_ENDUNDOACTION);
}

QByteArray Pane::TextBetween(long begin, long end) const {
    const long text = SendScintilla(SCI_GETRANGEPOINTER, begin, end - begin);
    // This copies the bytes, as Scintilla's pointer doesn't outlast a change of the text.
    return {reinterpret_cast<const char*>(text), int(end - begin)};
}

// Letters whose other case the code page lacks stay, as does what is no text.
QByteArray Pane::InOtherCase(const QByteArray& old, bool isUpper) const {
    const QString text = Decode(old);
    // Bytes that don't survive decoding and encoding are no text in this code page.
    if (Encode(text) != old) return old;
    QByteArray changed;
    for (const uint letter : text.toUcs4()) {
        const uint other = isUpper ? QChar::toUpper(letter) : QChar::toLower(letter);
        const QByteArray bytes = Encode(QString::fromUcs4(&other, 1));
        // A letter that the code page lacks is encoded as a question mark; the old letter is taken
        // then. A real question mark has no other case and comes out the same.
        changed += bytes != "?" ? bytes : Encode(QString::fromUcs4(&letter, 1));
    }
    return changed;
}

QByteArray Pane::fromMimeData(const QMimeData*, bool& isRectangular) const {
    // The first call has no buffer and only tells the length; the second fills a string of that
    // length.
    QString text(desktop->paste(nullptr, 0, isRectangular), QChar());
    desktop->paste(reinterpret_cast<uint16_t*>(text.data()), text.size(), isRectangular);
    return Encode(text);
}

QMimeData* Pane::toMimeData(const QByteArray& bytes, bool isRectangular) const {
    const QString text = Decode(bytes);
    // Windows' clipboard is filled here, as a side effect; the returned data is for Qt.
    desktop->copy(text.utf16(), text.size(), isRectangular);
    return QsciScintillaBase::toMimeData(bytes, isRectangular);
}
