// Updating a book: numbers go on from file to file, references show what they lead to, and lists
// and indexes are made anew.
#include <algorithm>
#include <iterator>

#include "host/symbols/numbers.h"
#include "standin/framemaker/books/book_files.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/books/generated_lists.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/documents/number_text.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/files/updating.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace HostConstant;

// ---- Numbers ----

// The numbers of the files of a book, each from those of the file before.
class Numbers {
  public:
    void Number(Object& component, Contents& contents) {
        Object& document = contents.file;
        for (size_t i = 0; i < std::size(fileNumbers); ++i) {
            const NumberProperties& row = fileNumbers[i];
            last_[i] = Next(component, document, row.method, row.number, last_[i], last_[i] + 1);
            if (component.Int(row.method) == NUMREADFROMFILE) continue;
            TakeOver(component, document, row.style);
            TakeOver(component, document, row.text);
        }
        if (component.Int(PageNumComputeMethod) != NUMREADFROMFILE)
            TakeOver(component, document, PageNumStyle);
        nextPage_ =
            Next(component, document, PageNumComputeMethod, FirstPageNum, nextPage_, nextPage_) +
            CountPages(contents);
        const bool goesOn = component.Int(PgfNumComputeMethod) == NUMCONTINUE;
        contents.firstNumbers = goesOn ? paragraphs_ : "";
        NumbersHaveChanged();
        paragraphs_ = LastNumbers(contents);
        RefreshVariables(document.id);
        MarkModified(document.id);
    }

  private:
    // How numbers look is the file's own matter until the book says otherwise.
    static void TakeOver(const Object& component, Object& document, HostProperty property) {
        if (const Value* value = component.Find(property)) document.Set(property, *value);
    }
    static int32_t Next(Object& component, Object& document, HostProperty method,
                        HostProperty number, int32_t same, int32_t next) {
        int32_t value = 0;
        switch (component.Int(method)) {
            case NUMCONTINUE:
                value = next;
                break;
            case NUMSAME:
                value = same;
                break;
            case NUMREADFROMFILE:
                value = document.Int(number);
                break;
            default:
                value = std::max(component.Int(number), 1);
        }
        component.Set(number, Value::Integer(value));
        document.Set(number, Value::Integer(value));
        return value;
    }

    int32_t last_[std::size(fileNumbers)] = {1, 0, 0, 0};
    int32_t nextPage_ = 1;
    std::string paragraphs_;
};

// ---- Lists ----

std::vector<const Contents*> Sources(const BookFiles& book) {
    std::vector<const Contents*> sources;
    for (const BookFile& file : book.files)
        if (file.document && !file.isGenerated) sources.push_back(FindContents(file.document));
    return sources;
}

// A new one looks like the first file of the book.
HostId MakeListFile(const std::vector<const Contents*>& sources) {
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    const HostId made = NewDocument(layout);
    constexpr uint32_t allFormats = 65535;
    if (!sources.empty()) Services().ImportFormats(made, sources[0]->file.id, allFormats);
    return made;
}

void Generate(HostId bookId, BookFile& file, const std::vector<const Contents*>& sources) {
    const Object& component = *FindContents(bookId)->Find(file.component);
    if (!file.document) {
        file.document = MakeListFile(sources);
        file.ours = std::make_unique<UnfinishedFile>(file.document);
        SessionObjects().Find(file.document)->Set(Name, Value::String(file.name));
    }
    Contents& contents = *FindContents(file.document);
    WriteList(contents, MakeList(*KindOfList(component), component, sources, contents));
}

// The files that were made stay open when the user wants to see them.
void ShowLists(BookFiles& book) {
    for (BookFile& file : book.files)
        if (file.isGenerated && file.ours) {
            file.ours->Finish();
            Show(file.document);
        }
}

void RefreshInlineLists(const BookFiles& book) {
    for (const BookFile& file : book.files)
        if (file.document && !file.isGenerated)
            RefreshInlineComponents(*FindContents(file.document));
}

// ---- Calls ----

struct Update {
    bool numbering = false;
    bool references = false;
    bool lists = false;
    bool inlineLists = false;
    bool makeVisible = false;
};

// 0, or the error. Nothing has changed when a file is missing.
int32_t UpdateFiles(HostId bookId, const Update& update, std::vector<int32_t>& status) {
    BookFiles book(bookId);
    if (const BookFile* missing = book.Missing()) {
        status.push_back(UpdateBookStatus::FileInBookNotOpened);
        TheSession().journal.Note("not opened: " + missing->name);
        return HostErrors::MissingFile;
    }
    const std::vector<const Contents*> sources = Sources(book);
    if (sources.empty()) status.push_back(UpdateBookStatus::NoNonGeneratedFilesInBook);
    Numbers numbers;
    if (update.numbering)
        for (const BookFile& file : book.files)
            if (file.document)
                numbers.Number(*FindContents(bookId)->Find(file.component),
                               *FindContents(file.document));
    if (update.references)
        for (const Contents* source : sources) {
            RefreshTextInsets(source->file.id);
            RefreshXRefsIn(source->file.id, Everywhere);
            MarkModified(source->file.id);
        }
    if (update.inlineLists) RefreshInlineLists(book);
    if (update.lists)
        for (BookFile& file : book.files)
            if (file.isGenerated) Generate(bookId, file, sources);
    const bool areSaved = book.Save();
    if (!areSaved) status.push_back(UpdateBookStatus::FileInBookNotSaved);
    if (update.lists && update.makeVisible) ShowLists(book);
    if (update.numbering && !book.files.empty()) MarkModified(bookId);
    return areSaved ? 0 : HostErrors::SystemError;
}

int32_t UpdateBook(HostId bookId, const HostPropValList& parameters, HostPropValList* returned) {
    using namespace UpdateBookParameter;
    if (!FindBook(bookId)) {
        *returned = MakeReturnList("", 0, {UpdateBookStatus::BadUpdateBookFileId});
        return TheSession().error;
    }
    auto isWanted = [&](uint32_t code) { return IntParameter(parameters, code) != 0; };
    std::vector<int32_t> status;
    const int32_t error = UpdateFiles(bookId,
                                      {.numbering = isWanted(UpdateBookNumbering),
                                       .references = isWanted(UpdateBookTextReferences),
                                       .lists = isWanted(UpdateBookGeneratedFiles),
                                       .inlineLists = isWanted(UpdateBookInlineComponents),
                                       .makeVisible = isWanted(MakeVisible)},
                                      status);
    *returned = MakeReturnList("", 0, status);
    return error ? Fail(error) : 0;
}

int32_t GenerateBookFiles(HostId bookId, bool, bool makeVisible) {
    if (!FindBook(bookId)) return TheSession().error;
    const std::string name = SessionObjects().Find(bookId)->Text(Name);
    switch (AskClient(Notification::NotePreGenerate, bookId, name)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    if (!FindBook(bookId)) return TheSession().error;
    std::vector<int32_t> status;
    const int32_t error = UpdateFiles(bookId, {.lists = true, .makeVisible = makeVisible}, status);
    TellClient(Notification::NotePostGenerate, bookId, name);
    return error ? Fail(error) : 0;
}

}  // namespace

void ServeBookUpdates(HostCallTable& calls) {
    calls.UpdateBook = UpdateBook;
    calls.GenerateBookFiles = GenerateBookFiles;
}

}  // namespace framemaker
