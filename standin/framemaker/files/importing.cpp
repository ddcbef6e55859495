// Files that become a part of a document, and objects that become files.
#include <algorithm>

#include "base/strings.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/operation.h"
#include "standin/framemaker/files/picture_size.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/files/text_of_file.h"
#include "standin/framemaker/files/text_table.h"
#include "standin/framemaker/ids.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// ---- Import ----

bool IsDisallowed(const Operation& import, FileKind kind) {
    switch (kind) {
        case FileKind::Document:
            return import.Number(ImportParameter::DisallowDoc);
        case FileKind::Book:
            return true;
        case FileKind::Xml:
            return import.Number(ImportParameter::DisallowXml);
        case FileKind::Text:
            return import.Number(ImportParameter::DisallowPlainText);
        case FileKind::Other:
            return import.Number(ImportParameter::DisallowGraphicTypes);
    }
    return false;
}

int32_t StatusOf(FileKind kind) {
    switch (kind) {
        case FileKind::Document:
            return ImportStatus::ImportedMakerDoc;
        case FileKind::Xml:
            return ImportStatus::ImportedXmlDoc;
        case FileKind::Text:
            return ImportStatus::ImportedText;
        default:
            return ImportStatus::ImportedGraphicFile;
    }
}

// What is inserted between its begin and its end is its text, which only its file can change.
Anchored& AddTextInset(const Operation& import, Contents& contents, HostObjectType type,
                       HostTextLocation location) {
    auto& inset = static_cast<Anchored&>(contents.Add(MakeObject(contents.NextId(type))));
    inset.Set(Name, Value::String(import.Text(ImportParameter::TextInsetName)));
    inset.Set(ImportHint, Value::String(import.Text(ImportParameter::FileTypeHint)));
    inset.Set(TiFile, Value::String(import.name));
    inset.Set(TiLocked, Value::Integer(1));
    inset.Set(TiAutomaticUpdate, Value::Integer(!import.Number(ImportParameter::ManualUpdate)));
    if (type == ObjectType::TiFlow) {
        std::string tag = import.Text(ImportParameter::ImportFlowTag);
        inset.Set(TiFlowName, Value::String(tag));
        inset.Set(TiMainFlow, Value::Integer(tag.empty()));
    }
    Anchor(contents, inset, location);
    return inset;
}

HostId AddGraphicFile(const Operation& import, HostId document, HostTextLocation location,
                      const std::string& bytes) {
    HostId frame = Services().NewAnchoredObject(document, ObjectType::AFrame, location);
    if (!frame) return 0;
    HostId id = Services().NewGraphicObject(document, ObjectType::Inset, frame);
    Object& inset = *FindObject(document, id);
    if (import.Number(ImportParameter::HowToImport) == HostConstant::DoByRef)
        inset.Set(InsetFile, Value::String(import.name));
    inset.Set(ImportHint, Value::String(import.Text(ImportParameter::FileTypeHint)));
    const int32_t dpi = import.Number(ImportParameter::GraphicDpi);
    inset.Set(InsetDpi, Value::Integer(dpi));
    TakeSizeOfPicture(*FindContents(document), inset, bytes, dpi);
    return id;
}

// The object that was made; 0 when a text was copied, or when the error word is set.
HostId Insert(Operation& import, HostId document, HostTextLocation location, FileKind kind,
              const std::string& bytes) {
    auto refuse = [&](int32_t code) { return import.Refuse(TheSession().error, code); };
    Contents* contents = FindContents(document);
    if (!contents) return refuse(ImportStatus::BadEnclosingDocId);
    const bool isSaved = TypeOfSaved(bytes) != 0 || kind == FileKind::Xml;
    const HostObjectType type = kind == FileKind::Other ? ObjectType::AFrame
                                : isSaved               ? ObjectType::TiFlow
                                                        : ObjectType::TiText;
    if (!CanAnchor(*contents, type, location)) return refuse(ImportStatus::InsertionPointNotInText);
    import.status.push_back(StatusOf(kind));
    if (kind == FileKind::Other) return AddGraphicFile(import, document, location, bytes);

    const int32_t how = import.Number(ImportParameter::HowToImport);
    if (kind == FileKind::Text && how == HostConstant::DoImportAsTable) {
        import.status = {ImportStatus::ImportedTextTable};
        const HostId table = MakeTableOf(import, document, location, TextFromFile(bytes));
        return table ? table : refuse(ImportStatus::BadImportScriptValue);
    }
    const bool isMainFlow = import.Number(ImportParameter::UseMainFlow) != 0;
    const TextOfFile text(
        {import.name, isMainFlow ? "" : import.Text(ImportParameter::ImportFlowTag),
         import.Text(ImportParameter::StructuredImportApplication)},
        bytes);
    if (text.Error())
        return import.Refuse(text.Error(), text.Error() == HostErrors::NoSuchFlow
                                               ? ImportStatus::NoFlowWithSpecifiedName
                                               : ImportStatus::BadImportFileType);
    HostId inset = 0;
    if (how == HostConstant::DoByRef) {
        Anchored& made = AddTextInset(import, *contents, type, location);
        inset = made.id;
        location = LocationOf(made);
        ++location.offset;
    } else {
        import.status.push_back(ImportStatus::ImportedByCopy);
    }
    const LocksOff filling;
    text.PutInto(*contents, location);
    return inset;
}

HostId ImportFile(Operation& import, HostId document, HostTextLocation location, std::string name) {
    constexpr Notices notices{Notification::NotePreImport, Notification::NotePostImport};
    if (!FindContents(document))
        return import.Refuse(TheSession().error, ImportStatus::BadEnclosingDocId);
    if (import.Number(ImportParameter::ShowBrowser)) {
        name = ChooseFileName("Import", name, HostConstant::ChooseOpen);
        if (name.empty())
            return import.Refuse(HostErrors::Canceled, ImportStatus::CancelImportBrowser);
    }
    import.name = FullName(name);
    auto bytes = ReadWhole(import.name);
    if (!bytes) return import.Refuse(HostErrors::MissingFile, ImportStatus::ImportFileNotReadable);
    // A drawing in XML is a picture, too.
    const bool isDrawing =
        EqualNoCase(import.name.substr(import.name.find_last_of('.') + 1), "svg");
    const FileKind kind = isDrawing ? FileKind::Other : KindOfFile(import.name, *bytes);
    if (IsDisallowed(import, kind))
        return import.Refuse(HostErrors::BadFileType, ImportStatus::DisallowedImportType);
    switch (import.Ask(notices, document)) {
        case Verdict::Cancelled:
            return import.Refuse(HostErrors::CanceledByClient, ImportStatus::UserCanceledImport);
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    HostId made = Insert(import, document, location, kind, *bytes);
    if (import.error) return 0;
    MarkModified(document);
    import.Tell(notices, document);
    return made;
}

HostId Import(HostId document, HostTextLocation location, const char* file,
              const HostPropValList& parameters, HostPropValList* returned) {
    Operation import(parameters);
    HostId made = ImportFile(import, document, location, file ? file : "");
    *returned = import.Returned();
    return made;
}

// ---- Export ----

// The host draws nothing: the file names what would be in it.
void ExportFile(Operation& exported, HostId document, HostId object, const std::string& name) {
    constexpr Notices notices{Notification::NotePreExport, Notification::NotePostExport};
    auto refuse = [&](int32_t error, int32_t code) { exported.Refuse(error, code); };
    if (!FindObject(document, object))
        return refuse(TheSession().error, ExportStatus::BadExportObjectId);
    if (name.empty()) return refuse(HostErrors::BadSaveFileName, ExportStatus::BadExportFileName);
    if (!HasExportFilter(exported.Text(ExportParameter::ExportFileTypeHint)))
        return refuse(HostErrors::BadFilterType, ExportStatus::InvalidExportFilter);
    exported.name = FullName(name);
    switch (exported.Ask(notices, document)) {
        case Verdict::Cancelled:
            return refuse(HostErrors::CanceledByClient, ExportStatus::ApiClientCanceledExport);
        case Verdict::Skip:
            return;
        case Verdict::GoOn:
            break;
    }
    if (!WriteWhole(exported.name, IdText(object) + "\r\n"))
        return refuse(HostErrors::SystemError, ExportStatus::ExportFileNotWritable);
    exported.Tell(notices, document);
}

int32_t Export(HostId document, HostId object, const char* file, const HostPropValList& parameters,
               HostPropValList* returned) {
    Operation exported(parameters);
    ExportFile(exported, document, object, file ? file : "");
    *returned = exported.Returned();
    return exported.error;
}

}  // namespace

bool HasExportFilter(const std::string& hint) {
    const auto formatOf = [](std::string_view filter) {
        return filter.size() < 12 ? "" : filter.substr(8, 4);
    };
    const HostStringList& filters = SessionObject().Find(ExportFilters)->Record().strings;
    return std::any_of(filters.items, filters.items + filters.count, [&](const char* filter) {
        return !formatOf(hint).empty() && EqualNoCase(formatOf(filter), formatOf(hint));
    });
}

void ServeImporting(HostCallTable& calls) {
    calls.Import = Import;
    calls.Export = Export;
}

}  // namespace framemaker
