// Qt itself: a hidden display far larger than the desktop, its timers, and the pictures of its
// widgets.
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QBackingStore>
#include <QLoggingCategory>
#include <QPainter>
#include <QScreen>
#include <QScrollBar>

#include "standin/scintilla/widget/pane.h"

// Qt's hidden display is 800 x 800, and Scintilla crashes when it looks for the screen of a list
// that stands outside, as one beyond the desktop's edge does. This function of Qt's platform side
// makes it larger.
class QWindowSystemInterface {
  public:
    static void handleScreenGeometryChange(QScreen*, const QRect& whole, const QRect& available);
};

void StartWidgets(const Desktop& desktop, Area screen, int dotsPerInch) {
    Pane::desktop = &desktop;
    if (qApp) return;
    // The hidden display has no mouse to grab, and says so often.
    QLoggingCategory::setFilterRules("default.warning=false");
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_FONT_DPI", QByteArray::number(dotsPerInch));
    qputenv("QT_ACCESSIBILITY", "0");
    static int count = 1;
    static char name[] = "scintilla", *names[] = {name, nullptr};
    new QApplication(count, names);  // lives as long as the process
    constexpr int beyond = 100'000;  // on each side
    const QRect whole = QRect(screen.x, screen.y, screen.width, screen.height)
                            .adjusted(-beyond, -beyond, beyond, beyond);
    QWindowSystemInterface::handleScreenGeometryChange(qApp->primaryScreen(), whole, whole);
    qApp->processEvents();
}

void* OpenPane(void* window) {
    CallFromWindows call;
    return static_cast<QWidget*>(new Pane(window));
}

void ClosePane(void* pane) {
    CallFromWindows call;
    Pane::Of(pane).Close();
}

void FocusPane(void* pane, bool hasFocus) {
    CallFromWindows call;
    Pane::Of(pane).SetFocus(hasFocus);
}

void ResizePane(void* pane, int width, int height) {
    CallFromWindows call;
    Pane::Of(pane).resize(qMax(width, 1), qMax(height, 1));
}

void ReadScrollBars(void* handle, ScrollBar& horizontal, ScrollBar& vertical) {
    auto read = [](QScrollBar* bar, Qt::ScrollBarPolicy policy) {
        return ScrollBar{policy != Qt::ScrollBarAlwaysOff, bar->value(),
                         bar->maximum() + bar->pageStep(), bar->pageStep()};
    };
    Pane& pane = Pane::Of(handle);
    horizontal = read(pane.horizontalScrollBar(), pane.horizontalScrollBarPolicy());
    vertical = read(pane.verticalScrollBar(), pane.verticalScrollBarPolicy());
}

void ScrollPane(void* handle, bool vertically, int position) {
    CallFromWindows call;
    Pane& pane = Pane::Of(handle);
    (vertically ? pane.verticalScrollBar() : pane.horizontalScrollBar())->setValue(position);
}

bool ShowsTextCursor(void* pane) {
    return Pane::Of(pane).viewport()->cursor().shape() == Qt::IBeamCursor;
}

ptrdiff_t FormatPage(void* pane, const Picture& page, int dotsPerInch, ptrdiff_t from,
                     ptrdiff_t to) {
    CallFromWindows call;
    QImage image = page.pixels ? QImage(static_cast<uchar*>(const_cast<void*>(page.pixels)),
                                        page.width, page.height, QImage::Format_RGB32)
                               : QImage(1, 1, QImage::Format_RGB32);
    int dotsPerMeter = qRound(dotsPerInch / 0.0254);
    image.setDotsPerMeterX(dotsPerMeter);
    image.setDotsPerMeterY(dotsPerMeter);
    image.fill(Qt::white);
    QPainter painter(&image);
    return Pane::Of(pane).SendScintilla(QsciScintillaBase::SCI_FORMATRANGE, page.pixels != nullptr,
                                        &painter, QRect(0, 0, page.width, page.height), from, to);
}

Picture PictureOf(void* widget) {
    QBackingStore* store = static_cast<QWidget*>(widget)->backingStore();
    QPaintDevice* device = store ? store->paintDevice() : nullptr;
    if (!device || device->devType() != QInternal::Image) return {};
    auto* image = static_cast<QImage*>(device);
    return {image->constBits(), image->bytesPerLine() / 4, image->height()};
}

bool HaveWidgetsWork() {
    return QAbstractEventDispatcher::instance()->hasPendingEvents();
}

void LetWidgetsWork() {
    static bool working;
    if (working) return;  // called by a handler of a notification that came from painting
    CallFromWindows call;
    working = true;
    QApplication::processEvents();
    // Popups that were closed.
    if (CallFromWindows::IsOutermost())
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    working = false;
}
