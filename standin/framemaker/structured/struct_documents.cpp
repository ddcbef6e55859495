// The documents and files of an import or an export, and its settings.
#include "base/strings.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/ids.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/struct_calls.h"

namespace framemaker {

namespace {

using namespace StructApiError;

// ---- Documents ----

template <bool isReading>
HostId GetDocument(uint64_t) {
    const Conversion* conversion = Conversion::Current(isReading);
    return conversion ? conversion->document : 0;
}
constexpr auto GetReadCVDoc = GetDocument<true>;

// The import fills its own document from begin to end.
int32_t SetReadCVDoc(uint64_t handle, HostId document) {
    return document == GetReadCVDoc(handle) ? 0 : FailStruct(InvalidValue);
}
HostId GetCVFlow(uint64_t handle) {
    const Object* document = SessionObjects().Find(GetReadCVDoc(handle));
    return document ? document->Id(PropertyCode::MainFlowInDoc) : 0;
}
int32_t SetCVFlow(uint64_t handle, HostId flow) {
    return flow == GetCVFlow(handle) ? 0 : FailStruct(InvalidValue);
}
// XML files become documents here, never books.
HostId GetReadCVBook(uint64_t) {
    return 0;
}
int32_t SetReadCVBook(uint64_t, HostId book) {
    return book ? FailStruct(InvalidValue) : 0;
}
HostId GetTemplateDoc() {
    return 0;
}

const Conversion* AnyCurrent() {
    const Conversion* reading = Conversion::Current(true);
    return reading ? reading : Conversion::Current(false);
}
HostId GetMainDocBook() {
    const Conversion* conversion = AnyCurrent();
    return conversion ? conversion->document : 0;
}
HostFilePath* GetStructuredDocFilePath() {
    const Conversion* conversion = AnyCurrent();
    return conversion ? PathOf(conversion->file) : nullptr;
}
HostFilePath* GetExtEntityFilePath(const char* name) {
    const Conversion* conversion = Conversion::Current(true);
    const SourceEntity* entity =
        conversion && name ? conversion->declarations.FindEntity(name) : nullptr;
    if (!entity || !entity->isExternal) return nullptr;
    return PathOf(FullName(entity->systemId, entity->declaredIn));
}
// An application consists of nothing but its name.
HostFilePath* GetRulesDocFilePath() {
    return nullptr;
}

void GetCurrInputLoc(int32_t* line, HostFilePath** path) {
    const Conversion* conversion = Conversion::Current(true);
    *line = conversion ? conversion->line : 0;
    *path = conversion ? PathOf(conversion->file) : nullptr;
}

void LogMessage(const StructMsgLocation* location, const char* text) {
    constexpr int32_t file = 1, line = 3, element = 2;
    std::string place;
    HostSetFileNameEncoding(TextEncoding());
    if (location->place == file && location->file)
        place = HostTextFromPath(reinterpret_cast<const HostFilePath*>(location->file)).get();
    else if (const Object* document = SessionObjects().Find(static_cast<HostId>(location->file)))
        place = document->Text(PropertyCode::Name);
    if (location->detail == line) place += ':' + std::to_string(location->position);
    if (location->detail == element && location->position)
        place += (place.empty() ? "" : " ") + IdText(static_cast<HostId>(location->position));
    LogConversion(place, Text(text));
}

// ---- Settings ----

HostReadSettings GetReadSettings() {
    const Conversion* conversion = Conversion::Current(true);
    if (!conversion) return {};
    HostReadSettings settings = conversion->readSettings;
    settings.tableRulingStyle = StrDup(conversion->tableRulingStyle);
    return settings;
}
void SetReadSettings(const HostReadSettings* settings) {
    Conversion* conversion = Conversion::Current(true);
    if (!conversion) return;
    conversion->readSettings = *settings;
    conversion->tableRulingStyle = Text(settings->tableRulingStyle);
}
void FreeReadSettings(HostReadSettings* settings) {
    HostFree(settings->tableRulingStyle);
    *settings = {};
}

HostWriteSettings GetWriteSettings() {
    const Conversion* conversion = Conversion::Current(false);
    if (!conversion) return {};
    HostWriteSettings settings = conversion->writeSettings;
    settings.docTypeSysId = StrDup(conversion->docTypeSysId);
    settings.docTypePubId = StrDup(conversion->docTypePubId);
    return settings;
}
void SetWriteSettings(const HostWriteSettings* settings) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion) return;
    conversion->writeSettings = *settings;
    conversion->docTypeSysId = Text(settings->docTypeSysId);
    conversion->docTypePubId = Text(settings->docTypePubId);
}
void FreeWriteSettings(HostWriteSettings* settings) {
    HostFree(settings->docTypeSysId);
    HostFree(settings->docTypePubId);
    *settings = {};
}

}  // namespace

void ServeConversions(StructCalls& calls) {
    calls.GetTemplateDoc = GetTemplateDoc;
    calls.GetExtEntityFilePath = GetExtEntityFilePath;
    calls.GetReadCVBook = GetReadCVBook;
    calls.SetReadCVBook = SetReadCVBook;
    calls.GetReadCVDoc = GetReadCVDoc;
    calls.SetReadCVDoc = SetReadCVDoc;
    calls.GetCVFlow = GetCVFlow;
    calls.SetCVFlow = SetCVFlow;
    calls.GetReadSettings = GetReadSettings;
    calls.SetReadSettings = SetReadSettings;
    calls.FreeReadSettings = FreeReadSettings;
    calls.GetWriteCVDoc = GetDocument<false>;
    calls.GetWriteSettings = GetWriteSettings;
    calls.SetWriteSettings = SetWriteSettings;
    calls.FreeWriteSettings = FreeWriteSettings;
    calls.GetStructuredDocFilePath = GetStructuredDocFilePath;
    calls.GetMainDocBook = GetMainDocBook;
    calls.LogMessage = LogMessage;
    calls.GetRulesDocFilePath = GetRulesDocFilePath;
    calls.GetImportTemplateFilePath = GetRulesDocFilePath;
    calls.GetExportDtdFilePath = GetRulesDocFilePath;
    calls.GetExportSchemaFilePath = GetRulesDocFilePath;
    calls.GetStructuredDeclarationFilePath = GetRulesDocFilePath;
    calls.GetCurrInputLoc = GetCurrInputLoc;
}

}  // namespace framemaker
