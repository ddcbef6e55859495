// Keys, characters and the mouse, as Windows tells them.
#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWheelEvent>
#include <utility>

#include "standin/scintilla/widget/pane.h"

namespace {

Qt::KeyboardModifiers QtModifiers(int modifiers) {
    Qt::KeyboardModifiers all;
    all.setFlag(Qt::ShiftModifier, modifiers & ShiftKey);
    all.setFlag(Qt::ControlModifier, modifiers & ControlKey);
    all.setFlag(Qt::AltModifier, modifiers & AltKey);
    return all;
}

Qt::MouseButton QtButton(MouseButton button) {
    switch (button) {
        case MouseButton::Left:
            return Qt::LeftButton;
        case MouseButton::Right:
            return Qt::RightButton;
        default:
            return Qt::NoButton;
    }
}

// A virtual key of Windows and what stands for it in Qt; 0 when Scintilla knows no such key.
int QtKey(int virtualKey) {
    static constexpr struct {
        int windows, qt;
    } keys[] = {
        {0x08, Qt::Key_Backspace},
        {0x09, Qt::Key_Tab},
        {0x0d, Qt::Key_Return},
        {0x1b, Qt::Key_Escape},
        {0x21, Qt::Key_PageUp},
        {0x22, Qt::Key_PageDown},
        {0x23, Qt::Key_End},
        {0x24, Qt::Key_Home},
        {0x25, Qt::Key_Left},
        {0x26, Qt::Key_Up},
        {0x27, Qt::Key_Right},
        {0x28, Qt::Key_Down},
        {0x2d, Qt::Key_Insert},
        {0x2e, Qt::Key_Delete},
        {0xbf, '/'},
        {0xc0, '`'},
        {0xdb, '['},
        {0xdc, '\\'},
        {0xdd, ']'},
    };
    if (virtualKey >= '0' && virtualKey <= '9') return virtualKey;
    if (virtualKey >= 'A' && virtualKey <= 'Z') return virtualKey;
    for (auto& key : keys)
        if (key.windows == virtualKey) return key.qt;
    return 0;
}

// Keys of the number pad have no way through Qt; these are their usual commands.
int NumberPadCommand(int virtualKey) {
    switch (virtualKey) {
        case 0x6b:
            return QsciScintillaBase::SCI_ZOOMIN;
        case 0x6d:
            return QsciScintillaBase::SCI_ZOOMOUT;
        case 0x6f:
            return QsciScintillaBase::SCI_SETZOOM;
        default:
            return 0;
    }
}

}  // namespace

bool PressKey(void* handle, int virtualKey, int modifiers) {
    CallFromWindows call;
    Pane& pane = Pane::Of(handle);
    int command = modifiers == ControlKey ? NumberPadCommand(virtualKey) : 0;
    if (command) return pane.SendScintilla(command), true;
    int key = QtKey(virtualKey);
    if (!key) return false;
    QKeyEvent event(QEvent::KeyPress, key, QtModifiers(modifiers));
    event.ignore();
    pane.keyPressEvent(&event);
    return event.isAccepted();
}

void TypeCharacter(void* handle, uint16_t unit) {
    CallFromWindows call;
    Pane& pane = Pane::Of(handle);
    pane.halfCharacter += QChar(unit);
    if (QChar::isHighSurrogate(unit)) return;
    const QString text = std::exchange(pane.halfCharacter, {});
    const AsLatin1 codePage(CodecOf(pane.SendScintilla(Pane::SCI_GETCODEPAGE)));
    if (text.size() == 1) {
        QKeyEvent event(QEvent::KeyPress, 0, Qt::NoModifier, text);
        pane.keyPressEvent(&event);
    } else {  // no key types it, an input method does
        QInputMethodEvent event;
        event.setCommitString(text);
        pane.inputMethodEvent(&event);
    }
}

void MoveMouse(void* handle, MouseAction action, int x, int y, MouseButton button, int modifiers) {
    static QPointer<QWidget> pressed;  // it gets everything until the button is up
    static constexpr QEvent::Type types[] = {QEvent::MouseButtonPress, QEvent::MouseButtonRelease,
                                             QEvent::MouseButtonDblClick, QEvent::MouseMove};
    CallFromWindows call;
    auto* top = static_cast<QWidget*>(handle);
    auto* pane = dynamic_cast<Pane*>(top);
    if (pane) {
        pane->modifiers = modifiers;
        // Qt on Linux selects rectangles with Ctrl, Windows with Alt.
        modifiers = (modifiers & ShiftKey) | (modifiers & AltKey ? ControlKey : 0);
    }
    QWidget* target = pane ? pane->viewport() : pressed ? pressed.data() : top->childAt(x, y);
    if (!target) target = top;
    if (action == MouseAction::Press) pressed = target;
    if (action == MouseAction::Release) pressed = nullptr;
    QPoint at(x, y);
    QMouseEvent event(types[int(action)], target->mapFrom(top, at), top->mapToGlobal(at),
                      action == MouseAction::Move ? Qt::NoButton : QtButton(button),
                      action == MouseAction::Release ? Qt::NoButton : QtButton(button),
                      QtModifiers(modifiers));
    QApplication::sendEvent(target, &event);
}

void TurnWheel(void* handle, int x, int y, int delta) {
    CallFromWindows call;
    auto* top = static_cast<QWidget*>(handle);
    QWidget* target = top->childAt(x, y) ? top->childAt(x, y) : top;
    QPoint at(x, y);
    QWheelEvent event(target->mapFrom(top, at), top->mapToGlobal(at), {}, QPoint(0, delta),
                      Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(target, &event);
}
