// Scintilla tells screen readers of every change, and counts the characters before it for them: at
// the end of a long text each change took milliseconds. This display has no readers. The library
// finds its own function here first, since this module was loaded before it.
#include <Qsci/qsciscintillabase.h>

long QsciScintillaBase::SendScintilla(unsigned int message, unsigned long first,
                                      long second) const {
    if (message == SCI_COUNTCHARACTERS) return 0;
    return SendScintilla(message, first, reinterpret_cast<void*>(second));
}
