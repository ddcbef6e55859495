// Scintilla's widget. It lives in Qt's hidden display and believes that it has a place on the
// desktop; the pane's window tells it where.
#pragma once

#include <Qsci/qsciscintillabase.h>

#include <QString>
#include <QTextCodec>

#include "standin/scintilla/seam.h"

// While a call from Windows is under way, closed panes stay: a handler of a notification may
// destroy the window that Scintilla is still at work for.
class CallFromWindows {
  public:
    CallFromWindows();
    ~CallFromWindows();
    CallFromWindows(const CallFromWindows&) = delete;
    static bool IsOutermost();
};

// What Scintilla's widget takes for Latin-1 while this lives.
class AsLatin1 {
  public:
    explicit AsLatin1(const QTextCodec* codec);
    ~AsLatin1();
    AsLatin1(const AsLatin1&) = delete;
};
// Of a code page whose characters may have two bytes; null for others.
const QTextCodec* CodecOf(long codePage);

class Pane : public QsciScintillaBase {
  public:
    static const Desktop* desktop;

    explicit Pane(void* window);
    static Pane& Of(void* handle);

    // Popups stand where the pane stands, so it must know its place before one opens.
    void TakePlace();
    void SetFocus(bool hasFocus);
    void Close();

    // In the pane's code page.
    QByteArray Encode(const QString& text) const;
    QString Decode(const QByteArray& bytes) const;
    void ChangeCase(unsigned message);
    long SearchInTarget(const QByteArray& what);

    using QsciScintillaBase::inputMethodEvent;
    using QsciScintillaBase::keyPressEvent;

    void* window;
    int modifiers = 0;      // at the last click
    QString halfCharacter;  // the first unit of a surrogate pair
    int imageWidth = 0, imageHeight = 0;

  protected:
    // The focus is Windows' affair: Qt would take it away for every popup.
    void focusInEvent(QFocusEvent*) override {}
    void focusOutEvent(QFocusEvent*) override {}
    void paintEvent(QPaintEvent* event) override;
    void childEvent(QChildEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

    // The clipboard is Windows' own.
    bool canInsertFromMimeData(const QMimeData*) const override { return true; }
    QByteArray fromMimeData(const QMimeData*, bool& isRectangular) const override;
    QMimeData* toMimeData(const QByteArray& bytes, bool isRectangular) const override;

  private:
    QByteArray TextBetween(long begin, long end) const;
    long SearchBetween(long from, long to, const QByteArray& what);
    QByteArray InOtherCase(const QByteArray& old, bool isUpper) const;
    void Tell(unsigned code, PaneNotification notification = {});
    void TellOfText();
    void TellOfMouse();
    void TellOfLists();
    void TellCommands();
};
