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
void MakeListFile(BookFile& list, const std::vector<const Contents*>& sources) {
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    list.document = NewDocument(layout);
    list.ours = std::make_unique<UnfinishedFile>(list.document);
    SessionObjects().Find(list.document)->Set(Name, Value::String(list.name));
    constexpr uint32_t allFormats = 65535;
    if (!sources.empty()) Services().ImportFormats(list.document, sources[0]->file.id, allFormats);
}

// Those that the user wants to have made anew. Their pages count, so they are there from now on.
std::vector<BookFile*> OpenLists(HostId bookId, BookFiles& book,
                                 const std::vector<const Contents*>& sources) {
    std::vector<BookFile*> lists;
    for (BookFile& file : book.files) {
        if (!file.isGenerated || !FindContents(bookId)->Find(file.component)->Int(GenerateInclude))
            continue;
        if (!file.document) MakeListFile(file, sources);
        lists.push_back(&file);
    }
    return lists;
}

void Generate(const Object& component, const BookFile& list,
              const std::vector<const Contents*>& sources) {
    Contents& contents = *FindContents(list.document);
    WriteList(contents, MakeList(*KindOfList(component), component, sources, contents));
}

// They stay open when the user wants to see them.
void ShowLists(const std::vector<BookFile*>& lists) {
    for (BookFile* list : lists)
        if (list->ours) {
            list->ours->Finish();
            Show(list->document);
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
    bool insets = false;
    bool xrefs = false;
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
    std::vector<BookFile*> lists;
    if (update.lists) lists = OpenLists(bookId, book, sources);
    Numbers numbers;
    if (update.numbering)
        for (const BookFile& file : book.files)
            if (file.document)
                numbers.Number(*FindContents(bookId)->Find(file.component),
                               *FindContents(file.document));
    for (const Contents* source : sources) {
        if (update.insets) RefreshTextInsets(source->file.id);
        if (!update.xrefs) continue;
        RefreshXRefsIn(source->file.id, Everywhere);
        MarkModified(source->file.id);
    }
    if (update.inlineLists) RefreshInlineLists(book);
    for (const BookFile* list : lists)
        Generate(*FindContents(bookId)->Find(list->component), *list, sources);
    const bool areSaved = book.Save();
    if (!areSaved) status.push_back(UpdateBookStatus::FileInBookNotSaved);
    if (update.makeVisible) ShowLists(lists);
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
                                       .insets = isWanted(UpdateBookTextReferences),
                                       .xrefs = isWanted(UpdateBookXRefs),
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
