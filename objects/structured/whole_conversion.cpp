// eSrw
#include "engine/state/file_channels.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "objects/structured/method_calls.h"
#include "objects/structured/struct_objects.h"

namespace {

using namespace StructMethods;

int32_t ClearErrorCode() {
    const int32_t code = StructApiGetErrorCode();
    StructApiSetErrorCode(0);
    return code;
}
const char* GetErrorMsg(std::optional<int32_t> code) {
    return StructApiErrorText(code ? *code : StructApiGetErrorCode());
}

Value GetCurReadConvObjOfType(std::optional<int32_t> type) {
    return ConversionObject<DataType::StructReadObject>(
        type ? StructApiGetCurReadConvObjOfType(*type) : StructApiGetCurReadConvObj());
}
Value GetCurWriteConvObjOfType(std::optional<int32_t> type) {
    return ConversionObject<DataType::StructWriteObject>(
        type ? StructApiGetCurWriteConvObjOfType(*type) : StructApiGetCurWriteConvObj());
}

// The bytes are UTF-8 now: they stay as they are.
Value ConvertTextToUTF8(const char* text) {
    const StructOwned<char> converted(StructApiConvertTextToUTF8(text));
    return converted ? Value(converted.get()) : Value();
}

// These methods have nothing to tell, and scripts may call them.
void DoNothing() {}

// ---- Tables ----

template <auto function>
auto OfObject(IdValue object) {
    return function(object.document, object.object);
}

int32_t AddTableRows(IdValue row, std::optional<int32_t> place, std::optional<int32_t> count) {
    const bool isPlace = place && *place >= HostConstant::Body && *place <= HostConstant::Below;
    return StructApiAddTableRows(row.document, row.object, isPlace ? *place : HostConstant::Below,
                                 std::max(count.value_or(1), 1));
}

// ---- The log ----

// An element of a document, or a file.
struct MessagePlace {
    static MessagePlace Take(ArgumentReader& reader) {
        Value value = reader.NextValue();
        if (value.IsNull()) return {};
        if (value.Is(DataType::Id)) return {value.AsId(), nullptr};
        const Result path = ConvertValue(reader.run, DataType::String, std::move(value));
        reader.Fail(path.Status());
        if (!path) return {};
        return {{}, HostPathOf(RunOrCurrent(reader.run), path->Characters())};
    }

    IdValue element{};
    HostOwned<HostFilePath> file;
};

IdValue GetSelectedElement() {
    const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    if (!document) return {};
    return {document,
            HostGetElementRange(document, document, PropertyCode::ElementSelection).begin.parent};
}

constexpr int32_t inFile = 1, inDocument = 2;               // places
constexpr int32_t noDetail = 1, atElement = 2, atLine = 3;  // details

StructMsgLocation InFile(const HostFilePath* file, std::optional<int32_t> line) {
    const bool hasLine = line && *line >= 0;
    return {inFile, reinterpret_cast<uint64_t>(file), hasLine ? atLine : noDetail,
            hasLine ? *line : 0};
}
StructMsgLocation InDocument(IdValue element) {
    return {inDocument, element.document, atElement, static_cast<int32_t>(element.object)};
}

struct OptionalText {
    static std::optional<HostText> Take(ArgumentReader& reader) {
        const NamedArgument* argument = reader.Next();
        return argument ? std::optional(TakeText(reader, *argument)) : std::nullopt;
    }
};

Result LogMessage(const std::optional<HostText>& text, const MessagePlace& place,
                  std::optional<int32_t> line) {
    StructMsgLocation location = InFile(place.file.get(), line);
    if (!place.file) {
        const bool isElement = place.element.document && place.element.object;
        const IdValue element = isElement ? place.element : GetSelectedElement();
        if (!element.object) return Failure{Status::MissingRequiredParameter};
        location = InDocument(element);
    }
    if (text) StructApiLogMessage(&location, *text);
    return Value();
}

struct InputPlace {
    InputPlace() {
        HostFilePath* path = nullptr;
        StructApiGetCurrInputLoc(&line, &path);
        file.reset(path);
    }
    int32_t line = 0;
    StructOwned<HostFilePath> file;
};

void LogReadMessage(const char* text) {
    const InputPlace place;
    const StructMsgLocation location{inFile, reinterpret_cast<uint64_t>(place.file.get()), atLine,
                                     place.line};
    StructApiLogMessage(&location, text);
}
void LogWriteMessage(const char* text) {
    const StructMsgLocation location = InDocument(GetSelectedElement());
    StructApiLogMessage(&location, text);
}

// ---- Properties ----

Value GetCurReadConvObj() {
    return Value::Adopt<DataType::StructReadObject>(StructApiGetCurReadConvObj());
}
Value GetCurWriteConvObj() {
    return Value::Adopt<DataType::StructWriteObject>(StructApiGetCurWriteConvObj());
}
const char* GetCurrentErrorMsg() {
    return StructApiErrorText(StructApiGetErrorCode());
}
int32_t GetCurrInputLine() {
    return InputPlace().line;
}
HostFilePath* GetCurrInputFileName() {
    return InputPlace().file.release();
}

constexpr ObjectProperty properties[] = {
    {"ErrorCode", Read<StructApiGetErrorCode>},
    {"ErrorMsg", Read<GetCurrentErrorMsg>},
    {"CurReadConvObj", Read<GetCurReadConvObj>},
    {"TemplateDocObject", Read<StructApiGetTemplateDoc>},
    {"MainDocBookObject", Read<StructApiGetMainDocBook>},
    {"StructuredDocFilePath", Read<StructApiGetStructuredDocFilePath>},
    {"RulesDocFilePath", Read<StructApiGetRulesDocFilePath>},
    {"ImportTemplateFilePath", Read<StructApiGetImportTemplateFilePath>},
    {"ExportDtdFilePath", Read<StructApiGetExportDtdFilePath>},
    {"ExportSchemaFilePath", Read<StructApiGetExportSchemaFilePath>},
    {"StructuredDeclarationFilePath", Read<StructApiGetStructuredDeclarationFilePath>},
    {"CurWriteConvObj", Read<GetCurWriteConvObj>},
    {"IsExportingToXml", Read<StructApiIsExportingToXml>},
    {"DocTypeName", Read<StructApiGetDocTypeName>},
    {"Appinfo", Read<StructApiGetAppinfo>},
    {"Lcnmstrt", Read<StructApiGetLcnmstrt>},
    {"Ucnmstrt", Read<StructApiGetUcnmstrt>},
    {"Lcnmchar", Read<StructApiGetLcnmchar>},
    {"Ucnmchar", Read<StructApiGetUcnmchar>},
    {"EntityNamecase", Read<StructApiGetEntityNamecase>},
    {"GeneralNamecase", Read<StructApiGetGeneralNamecase>},
    {"CurrInputLine", Read<GetCurrInputLine>},
    {"CurrInputFileName", Read<GetCurrInputFileName>},
};

using Row = ObjectOfType<ObjectType::Row>;
using Cell = ObjectOfType<ObjectType::Cell>;
using Element = ObjectOfType<ObjectType::Element>;
using Context = CodeOf<OutputContextCodeByName>;
using Delimiter = CodeOf<DelimiterCodeByName>;
using ReservedName = CodeOf<ReservedNameCodeByName>;
using EntityKind = CodeOf<EntityKindCodeByName>;

constexpr ObjectMethod methods[] = {
    {"ClearErrorCode", Ask<ClearErrorCode>},
    {"GetErrorMsg", Ask<GetErrorMsg, OptionalInteger>},
    {"GetCurReadConvObjOfType", Ask<GetCurReadConvObjOfType, OptionalInteger>},
    {"GetCurWriteConvObjOfType", Ask<GetCurWriteConvObjOfType, OptionalInteger>},
    {"GetExtEntityFilePath", Ask<StructApiGetExtEntityFilePath, Text>},
    {"CancelReadOperation", Ask<StructApiCancelReadOperation>},
    {"CancelCurReadBatchFile", Ask<StructApiCancelCurReadBatchFile>},
    {"CancelWriteOperation", Ask<StructApiCancelWriteOperation>},
    {"CancelCurWriteBatchFile", Ask<StructApiCancelCurWriteBatchFile>},
    {"RowInUse", Require<OfObject<StructApiRowInUse>, Row>},
    {"AddTableRows", Require<AddTableRows, Row, OptionalInteger, OptionalInteger>},
    {"SetTableRowUsed", Require<OfObject<StructApiSetTableRowUsed>, Row>},
    {"SetTableCellUsed", Require<OfObject<StructApiSetTableCellUsed>, Cell>},
    {"CellInUse", Require<OfObject<StructApiCellInUse>, Cell>},
    {"IsGeneralEntityNameUsed", Require<StructApiIsGeneralEntityNameUsed, Text>},
    {"IsGeneralEntityDefined", Require<StructApiIsGeneralEntityDefined, Text>},
    {"NotifyStartTag", Require<StructApiNotifyStartTag, Text>},
    {"NotifyEndTag", Require<StructApiNotifyEndTag, Text>},
    {"NotifyGeneralEntityDef", Require<StructApiNotifyGeneralEntityDef, Text>},
    {"ScanElement", Require<OfObject<StructApiScanElement>, Element>},
    {"WriteDelimiter", Require<StructApiWriteDelimiter, Context, Delimiter>},
    {"WriteReservedName", Require<StructApiWriteReservedName, Context, ReservedName>},
    {"WriteAttrSpec", Require<StructApiWriteAttrSpec, Context, Text, TextOrEmpty>},
    {"WriteString", Require<StructApiWriteString, Context, Text>},
    {"ConvertTextToUTF8", Ask<ConvertTextToUTF8, Text>},
    {"GetFirstNotationName", Ask<StructApiGetFirstNotationName>},
    {"GetNextNotationName", Ask<StructApiGetNextNotationName, Text>},
    {"GetFirstElementName", Ask<StructApiGetFirstElementName>},
    {"GetNextElementName", Ask<StructApiGetNextElementName, Text>},
    {"GetQuantity", Require<StructApiGetQuantity, CodeOf<QuantityCodeByName>>},
    {"GetOptionalFeature", Require<StructApiGetOptionalFeature, CodeOf<OptionalFeatureCodeByName>>},
    {"GetDelimiterString", Require<StructApiGetDelimiterString, Delimiter>},
    {"GetReservedName", Require<StructApiGetReservedName, ReservedName>},
    {"GetFirstEntityName", Require<StructApiGetFirstEntityName, EntityKind>},
    {"GetNextEntityName", Require<StructApiGetNextEntityName, EntityKind, TextOrEmpty>},
    {"GetEntityDef", Ask<StructApiGetEntityDef, EntityKind, Text>},
    {"GetDefaultEntityDef", Ask<StructApiGetDefaultEntityDef>},
    {"GetNotationDef", Ask<DoNothing>},
    {"GetElementDef", Ask<DoNothing>},
    {"GetLoc", Ask<DoNothing>},
    {"LogMessage", Ask<LogMessage, OptionalText, MessagePlace, OptionalInteger>},
    {"LogReadMessage", Ask<LogReadMessage, Text>},
    {"LogWriteMessage", Ask<LogWriteMessage, Text>},
};

}  // namespace

const ObjectMembers& ESrwZymObject::Members() const {
    static constexpr ObjectMembers members{properties, methods};
    return members;
}
