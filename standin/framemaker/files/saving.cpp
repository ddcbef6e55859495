/*
 * Saves and closes documents and books for the host's Save and Close calls. A save settles the
 * name and the format, asks the client, builds the bytes in memory and writes them to disk near
 * the end, so an earlier refusal leaves the file on disk untouched. Closing a changed file can ask
 * the user first, and then goes through the same Save. The client may close or change a file while
 * it is being asked, so the file is looked up again by its id after that.
 */
#include <algorithm>
#include <initializer_list>
#include <optional>

#include "base/strings.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/operation.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/shell/lifetime.h"
#include "standin/framemaker/structured/writing.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

bool IsBook(HostId file) {
    return HostTypeOf(file) == ObjectType::Book;
}

// An id counts when it has open contents. On null, CloseFile passes on the session's error, so the
// lookup has to leave the reason there.
Object* FindFile(HostId id) {
    return FindContents(id) ? SessionObjects().Find(id) : nullptr;
}

// ---- Save ----

// Of these the document stays what it was, under its own name.
bool IsExport(int32_t fileType) {
    return fileType == HostConstant::SaveFmtText || fileType == HostConstant::SaveFmtFilter ||
           fileType == HostConstant::SaveFmtPdf;
}

std::string Extension(const std::string& name) {
    // The last separator or point decides: "a.b/report" ends in a separator first and has no
    // extension, "a.b/report.xml" gives ".xml" with its point.
    const size_t point = name.find_last_of("\\/.");
    return point != name.npos && name[point] == '.' ? name.substr(point) : "";
}

bool HasExtension(const std::string& name, std::initializer_list<const char*> extensions) {
    const std::string own = Extension(name);
    return std::ranges::any_of(extensions, [&](const char* one) { return EqualNoCase(own, one); });
}

// What was asked for. Else a file stays what it was under names like its own, and other names say
// what it becomes.
int32_t FormatFor(const Object& file, const std::string& name, int32_t fileType) {
    // Any type but the binary one is an explicit wish and is taken as it stands.
    if (fileType != HostConstant::SaveFmtBinary) return fileType;
    const int32_t was = file.Int(DocSaveType);
    // An XML file "a.xml" saved as "b.XML" stays XML. Saved as "b.fm" it fails this test and
    // becomes binary below.
    if (was != fileType && EqualNoCase(Extension(name), Extension(file.Text(Name)))) return was;
    if (IsSgmlFileName(name)) return HostConstant::SaveFmtSgml;
    return IsXmlFileName(name) ? HostConstant::SaveFmtXml : HostConstant::SaveFmtBinary;
}

Notices SaveNotices(const Object& file, int32_t format) {
    using namespace Notification;
    // The bounds go by value, not by the numbers in the names: the constant ending in 100 has to
    // be the lower one.
    const bool isMif = format == HostConstant::SaveFmtInterchange ||
                       (format >= HostConstant::SaveFmtInterchange100 &&
                        format <= HostConstant::SaveFmtInterchange90);
    // Books have two pairs of notices, so a book that is saved as XML gets the plain pair.
    if (IsBook(file.id))
        return isMif ? Notices{NotePreSaveBookMIF, NotePostSaveBookMIF}
                     : Notices{NotePreSaveBook, NotePostSaveBook};
    if (isMif) return {NotePreSaveMIF, NotePostSaveMIF};
    if (format == HostConstant::SaveFmtXml) return {NotePreSaveXML, NotePostSaveXML};
    if (format == HostConstant::SaveFmtSgml) return {NotePreSaveSGML, NotePostSaveSGML};
    return {NotePreSaveDoc, NotePostSaveDoc};
}

// Both give nothing when the format can't hold what there is, and have told the reason.
std::optional<std::string> XmlToSave(Operation& save, HostId id) {
    if (!IsStructured(id)) {
        save.Refuse(HostErrors::BadOperation, SaveStatus::Unstructured);
        return {};
    }
    // An error in here can come from the client, who is told apart from an invalid result by
    // CanceledByClient.
    const WrittenXml xml =
        DocumentToXml(id, save.name, save.Text(SaveParameter::StructuredSaveApplication));
    if (xml.error) {
        save.Refuse(xml.error, xml.error == HostErrors::CanceledByClient
                                   ? SaveStatus::UserCanceledSave
                                   : SaveStatus::CancelSaveExportedFileInvalid);
        return {};
    }
    // Without leave to replace, the text is handed out if no file can be read under that name.
    // Otherwise the existing file is kept and the save refused.
    if (xml.mayReplace || !ReadWhole(save.name)) return xml.text;
    save.Refuse(HostErrors::SystemError, SaveStatus::FileNotWritable);
    return {};
}

std::optional<std::string> BytesToSave(Operation& save, const Object& file, int32_t format) {
    if (format == HostConstant::SaveFmtXml) return XmlToSave(save, file.id);
    // Goes by the type that was asked for, not by the format. A text document saved again with the
    // binary type has the text format, yet is no export.
    const bool isExport = IsExport(save.Number(SaveParameter::FileType));
    std::optional<std::string> bytes;
    if (format == HostConstant::SaveFmtText && !IsBook(file.id)) {
        // An export may lose what plain text can't hold. A plain save may not: with more than mere
        // text in the document the bytes stay empty, and the save is refused.
        if (isExport || IsMereText(*file.contents)) bytes = TextFileOf(*file.contents);
    } else if (isExport) {
        bytes = PrintedText(file.id);
    } else if (format != HostConstant::SaveFmtSgml) {
        // Binary and interchange formats share this one text. The name is passed since paths in it
        // are written as seen from there.
        bytes = SavedText(file, save.name);
    }
    // Only a chapter that isn't there keeps a file from being printed.
    if (!bytes)
        save.Refuse(isExport ? HostErrors::MissingFile : HostErrors::BadOperation,
                    SaveStatus::CancelSaveExportedFileInvalid);
    return bytes;
}

HostId SaveFile(Operation& save, HostId id, std::string name) {
    Object* file = FindFile(id);
    if (!file) return save.Refuse(HostErrors::BadDocId, SaveStatus::BadFileId);
    // Both parameters must ask for the dialog. A name given by the caller is then the proposal,
    // and otherwise the file's present name is.
    if (save.Number(SaveParameter::SaveMode) == HostConstant::ModeSaveAs &&
        save.Number(SaveParameter::SaveAsModeName) == HostConstant::SaveAsNameAskUser) {
        name = ChooseFileName("Save Document", name.empty() ? file->Text(Name) : name,
                              HostConstant::ChooseSave);
        if (name.empty()) return save.Refuse(HostErrors::Canceled, SaveStatus::UserCanceledSave);
    }
    if (name.empty()) return save.Refuse(HostErrors::BadSaveFileName, SaveStatus::BadSaveFileName);
    save.name = FullName(name);

    // Saving over itself is allowed, so finding the same id is no conflict.
    const HostId open = FindOpenFile(save.name);  // with changes that would be lost
    if (open && open != id)
        return save.Refuse(HostErrors::SystemError, SaveStatus::CancelSaveFileIsInUse);
    const int32_t fileType = save.Number(SaveParameter::FileType);
    if (fileType == HostConstant::SaveFmtFilter &&
        !HasExportFilter(save.Text(SaveParameter::SaveFileTypeHint)))
        return save.Refuse(HostErrors::BadFilterType, SaveStatus::InvalidSaveFilter);
    // This format picks the notices and nothing else. The one to write is worked out again after
    // the client has been asked, who may have changed the file's name or save type.
    const Notices notices = SaveNotices(*file, FormatFor(*file, save.name, fileType));
    switch (save.Ask(notices, id)) {
        case Verdict::Cancelled:
            return save.Refuse(HostErrors::CanceledByClient, SaveStatus::UserCanceledSave);
        // Counts as success although nothing was written: name, format and modified flag stay, and
        // no second notice is sent.
        case Verdict::Skip:
            return id;
        case Verdict::GoOn:
            break;
    }
    file = FindFile(id);
    if (!file) return save.Refuse(HostErrors::BadDocId, SaveStatus::BadFileId);
    const int32_t format = FormatFor(*file, save.name, fileType);
    const std::optional<std::string> bytes = BytesToSave(save, *file, format);
    // BytesToSave has already put the reason into the operation.
    if (!bytes) return 0;
    // Writing XML can involve the client too, so the pointer from before is not used again.
    file = FindFile(id);
    if (!file) return save.Refuse(HostErrors::BadDocId, SaveStatus::BadFileId);
    // Name, format and flag change after this has succeeded. A failed write leaves the document
    // modified and under its old name.
    if (!WriteWhole(save.name, *bytes))
        return save.Refuse(HostErrors::SystemError, SaveStatus::FileNotWritable);
    if (IsExport(fileType)) {
        save.status.push_back(SaveStatus::FileWasExported);
    } else {
        file->Set(Name, Value::String(save.name));
        SetSaveFormat(*file, format);
        file->Set(IsBook(id) ? BookIsModified : DocIsModified, Value::Integer(0));
    }
    // Comes last, so the client finds the new name and the cleared flag.
    save.Tell(notices, id);
    return id;
}

HostId Save(HostId document, const char* file, const HostPropValList& parameters,
            HostPropValList* returned) {
    // A null name counts as empty, which is refused unless the user is asked for one. The caller's
    // list is filled on failure as well, so it must be there.
    Operation save(parameters);
    HostId saved = SaveFile(save, document, file ? file : "");
    *returned = save.Returned();
    return saved;
}

// ---- Close ----

// As the user saves it, who is asked for the name of an untitled one.
bool SaveByUser(const Object& file) {
    OwnedRecord<HostPropValList> parameters(Services().GetSaveDefaults());
    OwnedRecord<HostPropValList> returned;
    std::string name = file.Text(Name);
    // A cancelled dialog leaves the name empty. The result is then false, and CloseFile keeps the
    // file open.
    if (name.empty()) name = ChooseFileName("Save Document", "", HostConstant::ChooseSave);
    return !name.empty() && Save(file.id, name.c_str(), parameters.record, &returned.record) != 0;
}

// 0, or why it stays open.
int32_t CloseFile(HostId id, bool dropChanges) {
    using namespace Notification;
    Object* file = FindFile(id);
    if (!file) return TheSession().error;
    // Dropping changes skips this question but not the notices to the client further down.
    if (!dropChanges && file->Int(IsBook(id) ? BookIsModified : DocIsModified)) {
        const std::string name = file->Text(Name);
        auto answer = framemaker::Ask(
            {.dialog = Dialog::Close,
             .text = "Save changes to " + (name.empty() ? "the new document" : name) + "?"});
        // With no answer, or an answer other than "yes", the file goes on to be closed unsaved. A
        // save that fails keeps it open.
        if (answer && answer->cancelled) return Fail(HostErrors::Canceled);
        if (answer && EqualNoCase(answer->text, "yes") && !SaveByUser(*file))
            return Fail(HostErrors::Canceled);
    }
    file = SessionObjects().Find(id);
    if (!file) return 0;  // the client, who heard of the save, has closed it
    // Copied now, since the object is gone when the last notice needs it, and read after the save,
    // which may have given a new name.
    const std::string name = file->Text(Name);
    switch (AskClient(IsBook(id) ? NotePreQuitBook : NotePreQuitDoc, id, name)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        // The file may still be open, but this is no error, so CloseAllDocuments goes on to the
        // next one.
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    // The client may have closed the file while being asked. Closing it twice is avoided here.
    if (!SessionObjects().Find(id)) return 0;
    CloseAndForget(id);
    // The object no longer exists at this point, so its type has to come from the id alone.
    TellClient(IsBook(id) ? NotePostQuitBook : NotePostQuitDoc, id, name);
    return 0;
}

int32_t Close(HostId document, bool dropChanges) {
    // An id of 0 stands for the whole session.
    return document ? CloseFile(document, dropChanges) : QuitSession(dropChanges);
}

}  // namespace

bool IsXmlFileName(const std::string& name) {
    return HasExtension(name, {".xml", ".dita", ".ditamap"});
}

bool IsSgmlFileName(const std::string& name) {
    return HasExtension(name, {".sgm", ".sgml"});
}

bool IsMifFileName(const std::string& name) {
    return HasExtension(name, {".mif"});
}

void SetSaveFormat(Object& file, int32_t format) {
    if (file.Int(DocSaveType) != format) file.Set(DocSaveType, Value::Integer(format));
}

int32_t CloseAllDocuments(bool dropChanges) {
    // The ids are gathered first, because closing takes objects out of the list that is being
    // walked.
    std::vector<HostId> open;
    for (HostObjectType type : {ObjectType::Doc, ObjectType::Book})
        for (Object* file = SessionObjects().First(type); file;
             file = SessionObjects().Next(file->id))
            open.push_back(file->id);
    // Closing one file can make the client close others, so each id is checked again. The first
    // error ends the loop, and files closed before it stay closed.
    for (HostId id : open)
        if (SessionObjects().Find(id))
            if (int32_t error = CloseFile(id, dropChanges)) return error;
    return 0;
}

void ServeSaving(HostCallTable& calls) {
    calls.Save = Save;
    calls.Close = Close;
}

}  // namespace framemaker
