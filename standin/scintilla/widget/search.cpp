// On Linux Scintilla knows the cases of ASCII letters only. Others are looked for line by line;
// what stands in a line, in whatever case, is a text that Scintilla finds.
#include <algorithm>

#include "standin/scintilla/widget/pane.h"

// Qt finds candidates without regard to case, and Scintilla confirms them under its own search
// flags. After a match the target is the match; after a failure it is again what the caller had
// set.
long Pane::SearchInTarget(const QByteArray& what) {
    const long from = SendScintilla(SCI_GETTARGETSTART), to = SendScintilla(SCI_GETTARGETEND);
    const QString wanted = Decode(what);
    const bool isAscii = std::all_of(what.begin(), what.end(), [](char byte) { return byte >= 0; });
    const bool isLine = !what.contains('\n') && !what.contains('\r') && Encode(wanted) == what;
    // Scintilla can do these alone: ASCII, exact case and regular expressions. Text with line
    // breaks can't be found line by line, nor can bytes that don't decode cleanly.
    if (isAscii || !isLine ||
        SendScintilla(SCI_GETSEARCHFLAGS) & (SCFIND_MATCHCASE | SCFIND_REGEXP))
        return SearchBetween(from, to, what);

    const int step = from <= to ? 1 : -1;
    // One line beyond the target's end, so that the end's own line is searched, too. A start
    // behind the end means searching backwards.
    const long last = SendScintilla(SCI_LINEFROMPOSITION, to) + step;
    for (long line = SendScintilla(SCI_LINEFROMPOSITION, from); line != last; line += step) {
        const long begin = std::max(SendScintilla(SCI_POSITIONFROMLINE, line), std::min(from, to));
        const long end = std::min(SendScintilla(SCI_GETLINEENDPOSITION, line), std::max(from, to));
        if (begin >= end) continue;
        const QString text = Decode(TextBetween(begin, end));
        int place = step > 0 ? -1 : text.size();
        // Backwards the loop must stop at place 0, since lastIndexOf takes -1 for the end of the
        // text.
        while (step > 0 || place > 0) {
            place = step > 0 ? text.indexOf(wanted, place + 1, Qt::CaseInsensitive)
                             : text.lastIndexOf(wanted, place - 1, Qt::CaseInsensitive);
            if (place < 0) break;
            // Places count UTF-16 units, positions count bytes: in UTF-8, a match behind one "ä"
            // has place 1, but position begin + 2.
            const QByteArray found = Encode(text.mid(place, wanted.size()));
            const long position = begin + Encode(text.left(place)).size();
            // It may be no whole word.
            if (SearchBetween(position, position + found.size(), found) >= 0) return position;
        }
    }
    // The tries have moved the target.
    SendScintilla(SCI_SETTARGETRANGE, from, to);
    return -1;
}

long Pane::SearchBetween(long from, long to, const QByteArray& what) {
    SendScintilla(SCI_SETTARGETSTART, from);
    SendScintilla(SCI_SETTARGETEND, to);
    return SendScintilla(SCI_SEARCHINTARGET, what.size(), what.constData());
}
