// Printing. There is no printer and no layout: a document that is printed to a file leaves its text
// there, and one that goes to a printer only the journal's line.
#include <optional>

#include "host/symbols/numbers.h"
#include "standin/framemaker/books/book_files.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Asks the client, writes, then tells it. Skip answers 0 like a success, but nothing is written
// and the second notice isn't sent.
int32_t Print(HostId file) {
    const Contents* contents = FindContents(file);
    if (!contents) return TheSession().error;
    const std::string name = contents->file.Text(Name);
    switch (AskClient(Notification::NotePrePrint, file, name)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    // The client may have closed or changed the file while it was asked, so it is looked up again,
    // and its print settings are read only now.
    contents = FindContents(file);
    if (!contents) return TheSession().error;
    const std::string target = contents->file.Text(PrintFileName);
    const bool isToFile = contents->file.Int(PrintToFile) && !target.empty();
    // The text is made for a printer too, so a book with missing files fails either way.
    const std::optional<std::string> text = PrintedText(file);
    if (!text) return Fail(HostErrors::MissingFile);
    if (isToFile && !WriteWhole(FullName(target, name), *text))
        return Fail(HostErrors::SystemError);
    TellClient(Notification::NotePostPrint, file, name);
    return 0;
}

}  // namespace

std::optional<std::string> PrintedText(HostId file) {
    // For anything but a book, the id must be that of an open file; Print has looked it up before.
    if (HostTypeOf(file) != ObjectType::Book) return PlainTextOf(*FindContents(file));
    std::string text;
    const BookFiles book(file);
    // One missing file fails the whole book instead of leaving a gap in its text. Components
    // without a document add nothing.
    if (book.Missing()) return std::nullopt;
    for (const BookFile& one : book.files)
        if (one.document) text += PlainTextOf(*FindContents(one.document));
    return text;
}

void ServePrinting(HostCallTable& calls) {
    calls.Print = Print;
}

}  // namespace framemaker
