#include "standin/framemaker/books/book_files.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/books/generated_lists.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

HostId FindOpenDocument(const std::string& name) {
    for (Object* open = SessionObjects().First(ObjectType::Doc); open;
         open = SessionObjects().Next(open->id))
        if (IsSameFile(open->Text(Name), name)) return open->id;
    return 0;
}

void Open(BookFile& file) {
    file.document = FindOpenDocument(file.name);
    if (file.document) return;
    const auto bytes = ReadWhole(file.name);
    file.document = bytes ? DocumentFromFile(file.name, *bytes, "") : 0;
    if (!file.document) return;
    file.ours = std::make_unique<UnfinishedFile>(file.document);
    SessionObjects().Find(file.document)->Set(Name, Value::String(file.name));
}

}  // namespace

BookFiles::BookFiles(HostId bookId) {
    const Object& book = *SessionObjects().Find(bookId);
    for (const Object* component : ComponentsInOrder(book)) {
        const int32_t type = component->Int(ComponentType);
        const bool isFolder = type == HostConstant::BKFOLDER || type == HostConstant::BKGROUP;
        if (isFolder || component->Int(ExcludeBookComponent) || component->Text(Name).empty())
            continue;
        BookFile& file = files.emplace_back();
        file.component = component->id;
        file.title = component->Text(Name);
        file.name = FullName(component->Text(Name), book.Text(Name));
        file.isGenerated = KindOfList(*component) != nullptr;
    }
    for (BookFile& file : files) Open(file);
}

bool BookFiles::Save() {
    bool areSaved = true;
    for (BookFile& file : files) {
        if (!file.ours || !file.document) continue;
        Object& document = *SessionObjects().Find(file.document);
        if (!document.Int(DocIsModified)) continue;
        if (WriteWhole(file.name, SavedText(document)))
            document.Set(DocIsModified, Value::Integer(0));
        else
            areSaved = false;
    }
    return areSaved;
}

// Lists that were never made are no loss.
const BookFile* BookFiles::Missing() const {
    auto missing = std::ranges::find_if(
        files, [](const BookFile& file) { return !file.document && !file.isGenerated; });
    return missing != files.end() ? &*missing : nullptr;
}

}  // namespace framemaker
