// One line for each of Scintilla's signals: its number and the fields of the notification it fills.
#include "standin/scintilla/widget/pane.h"

using Signals = QsciScintillaBase;

void Pane::Tell(unsigned code, PaneNotification notification) {
    notification.header.code = code;
    if (window) desktop->notify(window, notification);
}

void Pane::TellOfText() {
    auto plain = [this](auto signal, unsigned code) {
        connect(this, signal, [=, this] { Tell(code); });
    };
    plain(&Signals::SCN_SAVEPOINTREACHED, 2002);
    plain(&Signals::SCN_SAVEPOINTLEFT, 2003);
    plain(&Signals::SCN_MODIFYATTEMPTRO, 2004);
    plain(&Signals::SCN_PAINTED, 2013);
    plain(&Signals::SCN_ZOOM, 2018);
    plain(&Signals::SCN_AUTOCCANCELLED, 2025);
    plain(&Signals::SCN_AUTOCCHARDELETED, 2026);
    plain(&Signals::SCN_FOCUSIN, 2028);
    plain(&Signals::SCN_FOCUSOUT, 2029);

    auto number = [this](auto signal, unsigned code, auto field) {
        connect(this, signal, [=, this](int value) {
            PaneNotification notification{};
            notification.*field = value;
            Tell(code, notification);
        });
    };
    number(&Signals::SCN_STYLENEEDED, 2000, &PaneNotification::position);
    number(&Signals::SCN_CHARADDED, 2001, &PaneNotification::character);
    number(&Signals::SCN_UPDATEUI, 2007, &PaneNotification::updated);
    number(&Signals::SCN_CALLTIPCLICK, 2021, &PaneNotification::position);

    connect(this, &Signals::SCN_NEEDSHOWN, [=, this](int position, int length) {
        Tell(2011, {.position = position, .length = length});
    });
    connect(this, &Signals::SCN_MACRORECORD,
            [=, this](unsigned message, unsigned long first, void* text) {
                Tell(2009, {.message = int(message),
                            .first = first,
                            .second = reinterpret_cast<intptr_t>(text)});
            });
    connect(
        this, &Signals::SCN_MODIFIED,
        [=, this](int position, int type, const char* text, int length, int linesAdded, int line,
                  int levelNow, int levelBefore, int token, int annotationLinesAdded) {
            Tell(2008, {.position = position,
                        .modificationType = type,
                        .text = text,
                        .length = length,
                        .linesAdded = linesAdded,
                        .line = line,
                        .foldLevelNow = levelNow,
                        .foldLevelBefore = levelBefore,
                        .token = token,
                        .annotationLinesAdded = annotationLinesAdded});
        });
}

// Qt on Linux reports other modifiers than Windows would; the true ones are kept from the click.
void Pane::TellOfMouse() {
    auto click = [this](auto signal, unsigned code) {
        connect(this, signal, [=, this](int position, int) {
            Tell(code, {.position = position, .modifiers = modifiers});
        });
    };
    click(&Signals::SCN_HOTSPOTCLICK, 2019);
    click(&Signals::SCN_HOTSPOTDOUBLECLICK, 2020);
    click(&Signals::SCN_INDICATORCLICK, 2023);
    click(&Signals::SCN_INDICATORRELEASE, 2024);
    click(&Signals::SCN_HOTSPOTRELEASECLICK, 2027);

    auto margin = [this](auto signal, unsigned code) {
        connect(this, signal, [=, this](int position, int, int which) {
            Tell(code, {.position = position, .modifiers = modifiers, .margin = which});
        });
    };
    margin(&Signals::SCN_MARGINCLICK, 2010);
    margin(&Signals::SCN_MARGINRIGHTCLICK, 2031);

    auto dwell = [this](auto signal, unsigned code) {
        connect(this, signal, [=, this](int position, int x, int y) {
            Tell(code, {.position = position, .x = x, .y = y});
        });
    };
    dwell(&Signals::SCN_DWELLSTART, 2016);
    dwell(&Signals::SCN_DWELLEND, 2017);

    connect(this, &Signals::SCN_DOUBLECLICK, [=, this](int position, int line, int) {
        Tell(2006, {.position = position, .modifiers = modifiers, .line = line});
    });
}

void Pane::TellOfLists() {
    // The message's two arguments are where older programs look for the list and the position.
    auto chosen = [this](unsigned code, const char* text, int position, int character, int method,
                         int list) {
        Tell(code, {.position = position,
                    .character = character,
                    .text = text,
                    .first = uintptr_t(list),
                    .second = position,
                    .listType = list,
                    .completionMethod = method});
    };
    connect(this, &Signals::SCN_AUTOCCOMPLETED,
            [=, this](const char* text, int position, int character, int method) {
                chosen(2030, text, position, character, method, 0);
            });
    connect(this, qOverload<const char*, int, int, int>(&Signals::SCN_AUTOCSELECTION),
            [=, this](const char* text, int position, int character, int method) {
                chosen(2022, text, position, character, method, 0);
            });
    connect(this, &Signals::SCN_AUTOCSELECTIONCHANGE,
            [=, this](const char* text, int list, int position) {
                chosen(2032, text, position, 0, 0, list);
            });
    connect(this, qOverload<const char*, int, int, int, int>(&Signals::SCN_USERLISTSELECTION),
            [=, this](const char* text, int list, int character, int method, int position) {
                chosen(2014, text, position, character, method, list);
            });
}

void Pane::TellCommands() {
    auto command = [this](auto signal, int code) {
        connect(this, signal, [=, this] {
            if (window) desktop->command(window, code);
        });
    };
    command(&Signals::SCEN_CHANGE, 768);
    command(&Signals::SCN_FOCUSIN, 512);
    command(&Signals::SCN_FOCUSOUT, 256);
}
