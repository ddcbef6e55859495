#include "standin/framemaker/files/opening.h"

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/operation.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/files/updating.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/structured/reading.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

Notices NoticesOf(FileKind kind, const std::string& name) {
    using namespace Notification;
    const bool isMif = IsMifFileName(name);
    if (kind == FileKind::Book)
        return isMif ? Notices{NotePreOpenBookMIF, NotePostOpenBookMIF}
                     : Notices{NotePreOpenBook, NotePostOpenBook};
    if (kind == FileKind::Xml) return {NotePreOpenXML, NotePostOpenXML};
    if (isMif) return {NotePreOpenMIF, NotePostOpenMIF};
    if (IsSgmlFileName(name)) return {NotePreOpenSGML, NotePostOpenSGML};
    return {NotePreOpenDoc, NotePostOpenDoc};
}

HostProperty ModifiedFlag(const Object& file) {
    return file.Type() == ObjectType::Book ? BookIsModified : DocIsModified;
}

HostId MakeTextDocument(std::string_view bytes) {
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    HostId id = NewDocument(layout);
    UnfinishedFile unfinished(id);
    Object& document = *SessionObjects().Find(id);
    document.Set(DocIsModified, Value::Integer(1));  // or the client hears of a first change
    Services().AddText(id, document.contents->selection.text.begin, TextFromFile(bytes).c_str());
    KeepTextForm(*document.contents, bytes);
    return unfinished.Finish();
}

HostId MakeSaved(const std::string& name, std::string_view bytes) {
    Object& file = OpenNew(TypeOfSaved(bytes), false);
    UnfinishedFile unfinished(file.id);
    if (ReadSaved(bytes, file, name)) return unfinished.Finish();
    Fail(HostErrors::BadFileType);
    return 0;
}

// ---- Open ----

// What can be chosen for new documents beside a template. The dialog puts a folder before it.
int32_t WishFor(const std::string& name) {
    std::string answer = name.substr(name.find_last_of("\\/") + 1);
    if (answer == "custom") return HostErrors::WantsCustom;
    if (answer == "portrait") return HostErrors::WantsPortrait;
    return answer == "landscape" ? HostErrors::WantsLandscape : 0;
}

bool IsDisallowed(const Operation& open, FileKind kind) {
    switch (kind) {
        case FileKind::Document:
            return open.Number(OpenParameter::DisallowDoc);
        case FileKind::Book:
            return open.Number(OpenParameter::DisallowBookDoc);
        case FileKind::Xml:
            return open.Number(OpenParameter::DisallowXml);
        case FileKind::Text:
            return open.Number(OpenParameter::DisallowPlainText);
        case FileKind::Other:
            return false;
    }
    return false;
}

// Whether all pictures and texts that were imported by reference are there.
bool HasImportedFiles(const Contents& contents, const std::string& name) {
    constexpr std::pair<HostObjectType, HostProperty> references[] = {
        {ObjectType::Inset, InsetFile},
        {ObjectType::TiFlow, TiFile},
        {ObjectType::TiText, TiFile},
        {ObjectType::TiTextTable, TiFile}};
    for (auto [type, property] : references)
        for (const Object* one = contents.First(type); one; one = contents.Next(one->id))
            if (const std::string file = one->Text(property);
                !file.empty() && !IsFile(FullName(file, name)))
                return false;
    return true;
}

// False when a missing file is a reason not to open it.
bool CheckReferences(Operation& open, HostId document) {
    const Contents& contents = *FindContents(document);
    if (!HasImportedFiles(contents, open.name)) {
        if (open.Number(OpenParameter::RefFileNotFound) == HostConstant::DoCancel) return false;
        open.status.push_back(OpenStatus::ReferencedFilesWerentFound);
    }
    const int32_t error = TheSession().error;
    if (open.Number(OpenParameter::UpdateXRefs) == HostConstant::DoYes) {
        if (RefreshXRefsIn(document, Everywhere))
            open.status.push_back(OpenStatus::UnresolvedXRefs);
        MarkModified(document);
    }
    if (open.Number(OpenParameter::UpdateTextReferences) == HostConstant::DoYes &&
        RefreshTextInsets(document))
        open.status.push_back(OpenStatus::UnresolvedTextInsets);
    TheSession().error = error;  // it is opened all the same
    return true;
}

HostId OpenFile(Operation& open, const std::string& given) {
    const bool isNew = open.Number(OpenParameter::NewDoc) != 0;
    const bool isVisible = open.Number(OpenParameter::MakeVisible) != 0;
    std::string name = given;
    if (open.Number(OpenParameter::ShowBrowser)) {
        name = isNew ? ChooseFileName("New: a template, or portrait, landscape or custom", given,
                                      HostConstant::ChooseSelect)
                     : ChooseFileName("Open", given, HostConstant::ChooseOpen);
        if (name.empty()) return open.Refuse(HostErrors::Canceled, OpenStatus::CancelFileBrowser);
        if (int32_t wish = isNew ? WishFor(name) : 0) return Fail(wish), 0;
    }
    open.name = FullName(name);

    if (HostId id = isNew ? 0 : FindOpenFile(open.name)) {
        open.status.push_back(OpenStatus::FileAlreadyOpenThisSession);
        if (isVisible) Show(id);
        return id;
    }
    auto bytes = ReadWhole(open.name);
    if (!bytes) return open.Refuse(HostErrors::MissingFile, OpenStatus::FileNotReadable);
    FileKind kind = KindOfFile(open.name, *bytes);
    if (kind == FileKind::Other)
        return open.Refuse(HostErrors::BadFileType, OpenStatus::BadFileType);
    if (IsDisallowed(open, kind))
        return open.Refuse(HostErrors::BadFileType, OpenStatus::DisallowedType);
    const Notices notices = NoticesOf(kind, open.name);
    switch (open.Ask(notices, 0)) {
        case Verdict::Cancelled:
            return open.Refuse(HostErrors::CanceledByClient, OpenStatus::UserCanceled);
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    HostId id =
        DocumentFromFile(open.name, *bytes, open.Text(OpenParameter::StructuredOpenApplication));
    if (!id) {
        const int32_t error = TheSession().error;
        return open.Refuse(error, error == HostErrors::CanceledByClient ? OpenStatus::UserCanceled
                                  : kind == FileKind::Xml               ? OpenStatus::BadFileType
                                                          : OpenStatus::ChecksumDamage);
    }
    UnfinishedFile unfinished(id);
    if (kind == FileKind::Text) open.status.push_back(OpenStatus::FileIsText);
    SessionObjects().Find(id)->Set(Name, Value::String(open.name));
    if (!CheckReferences(open, id))
        return open.Refuse(HostErrors::Canceled, OpenStatus::CancelReferencedFilesNotFound);
    if (isNew) SessionObjects().Find(id)->Set(Name, Value::String(""));
    if (isVisible) Show(id);
    open.result = open.Returned();
    unfinished.Finish();
    open.Tell(notices, id);
    return id;
}

HostId Open(const char* file, const HostPropValList& parameters, HostPropValList* returned) {
    Operation open(parameters);
    HostId id = OpenFile(open, file ? file : "");
    *returned = open.result.items ? open.result : open.Returned();
    return id;
}

}  // namespace

HostId FindOpenFile(const std::string& name) {
    for (HostObjectType type : {ObjectType::Doc, ObjectType::Book})
        for (Object* file = SessionObjects().First(type); file;
             file = SessionObjects().Next(file->id))
            if (IsSameFile(file->Text(Name), name)) return file->id;
    return 0;
}

std::string ChooseFileName(const char* title, const std::string& initial, int32_t mode) {
    size_t folder = initial.find_last_of("\\/");
    std::string name = initial.substr(folder == std::string::npos ? 0 : folder + 1);
    std::string directory = folder == std::string::npos ? SessionObject().Text(FMCurrentDir)
                                                        : initial.substr(0, folder);
    char* path = nullptr;
    int32_t error = TheSession().error;
    Services().ChooseFile(&path, title, directory.c_str(), name.c_str(), mode, nullptr, nullptr);
    TheSession().error = error;
    std::string chosen = path ? path : "";
    HostFree(path);
    return chosen;
}

FileKind KindOfFile(const std::string& name, std::string_view bytes) {
    HostObjectType type = TypeOfSaved(bytes);
    if (type == ObjectType::Book) return FileKind::Book;
    const bool hasDeclaration = FileToUtf8(bytes.substr(0, 64)).starts_with("<?xml");
    if (IsXmlFileName(name) || hasDeclaration) return FileKind::Xml;
    if (type == ObjectType::Doc) return FileKind::Document;
    return IsText(bytes) ? FileKind::Text : FileKind::Other;
}

HostId DocumentFromFile(const std::string& name, std::string_view bytes,
                        const std::string& application) {
    const bool isXml = !TypeOfSaved(bytes) && KindOfFile(name, bytes) == FileKind::Xml;
    HostId id = isXml                ? DocumentFromXml(name, bytes, application)
                : TypeOfSaved(bytes) ? MakeSaved(name, bytes)
                                     : MakeTextDocument(bytes);
    if (!id) return 0;
    UnfinishedFile unfinished(id);
    Object& file = *SessionObjects().Find(id);
    SetSaveFormat(file, isXml                     ? HostConstant::SaveFmtXml
                        : file.contents->textForm ? HostConstant::SaveFmtText
                        : IsMifFileName(name)     ? HostConstant::SaveFmtInterchange
                                                  : HostConstant::SaveFmtBinary);
    file.Set(ModifiedFlag(file), Value::Integer(0));
    file.Set(IsOnScreen, Value::Integer(0));
    if (const TextObject* flow = FindTextObject(*file.contents, file.Id(MainFlowInDoc))) {
        const HostTextLocation start{flow->first->id, 0};
        file.contents->selection.text = {start, start};
    }
    return unfinished.Finish();
}

void ServeOpening(HostCallTable& calls) {
    calls.Open = Open;
}

}  // namespace framemaker
