#include "standin/framemaker/books/book_files.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/books/generated_lists.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/parameter_lists.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

void Open(BookFile& file) {
    const HostId open = FindOpenFile(file.name);
    if (HostTypeOf(open) == ObjectType::Doc) file.document = open;
    if (file.document) return;
    const auto bytes = ReadWhole(file.name);
    file.isMade = bytes.has_value();
    const FileKind kind = bytes ? KindOfFile(file.name, *bytes) : FileKind::Other;
    file.isText = kind == FileKind::Text;
    const bool isSource = file.isText && !file.isGenerated;
    if (kind == FileKind::Document || kind == FileKind::Xml || isSource)
        file.document = DocumentFromFile(file.name, *bytes, "");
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
        file.place = NameSeenFrom(book.Text(Name), file.name);
        file.isGenerated = KindOfList(*component) != nullptr;
    }
    for (BookFile& file : files) Open(file);
}

bool BookFiles::Save() {
    bool areSaved = true;
    for (BookFile& file : files) {
        if (!file.ours || !file.document || file.isText) continue;
        const Object* document = SessionObjects().Find(file.document);
        if (!document || !document->Int(DocIsModified)) continue;
        OwnedRecord<HostPropValList> parameters(MakeParameterList(1)), returned;
        AppendParameter(parameters.record, SaveParameter::DontNotifyAPIClients, Value::Integer(1));
        if (!Services().Save(file.document, file.name.c_str(), parameters.record, &returned.record))
            areSaved = false;
    }
    return areSaved;
}

// Lists that were never made are no loss. What stands under the name of a list and isn't one is.
const BookFile* BookFiles::Missing() const {
    auto missing = std::ranges::find_if(files, [](const BookFile& file) {
        return !file.document && (file.isMade || !file.isGenerated);
    });
    return missing != files.end() ? &*missing : nullptr;
}

}  // namespace framemaker
