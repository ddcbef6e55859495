// What a conversion object says of its result.
#include <new>

#include "base/strings.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/struct_calls.h"

namespace framemaker {

namespace {

using namespace StructApiError;

// ---- What an object says of its result ----

template <ConversionField field>
char* GetText(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto text = object->texts.find(field);
    return text != object->texts.end() ? StrDup(text->second) : nullptr;
}
template <ConversionField field>
int32_t SetText(uint64_t handle, const char* text) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->texts[field] = Text(text);
    return 0;
}

int32_t SetCVElementTag(uint64_t handle, const char* tag) {
    return tag && *tag ? SetText<ElementTag>(handle, tag) : FailStruct(InvalidValue);
}

// The reference takes the place of what would be written.
int32_t SetCVEntityName(uint64_t handle, const char* name) {
    if (!name || !*name) return FailStruct(InvalidValue);
    if (const int32_t error = SetText<EntityName>(handle, name)) return error;
    Conversion::Find(handle)->content = {{entityReference, name}};
    return 0;
}

template <ConversionField field>
int32_t GetNumber(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return 0;
    auto number = object->numbers.find(field);
    return number != object->numbers.end() ? number->second : 0;
}
template <ConversionField field>
int32_t SetNumber(uint64_t handle, int32_t number) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->numbers[field] = number;
    return 0;
}

template <ConversionField field>
HostFilePath* GetPath(uint64_t handle) {
    const HostOwned<char> name(GetText<field>(handle));
    return name ? PathOf(name.get()) : nullptr;
}
template <ConversionField field>
int32_t SetPath(uint64_t handle, const HostFilePath* path) {
    HostSetFileNameEncoding(TextEncoding());
    return SetText<field>(handle, path ? HostTextFromPath(path).get() : "");
}

// ---- Properties ----

HostConversionPropertyList GetReadPropNameList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->properties.empty()) return {};
    auto* items = static_cast<HostConversionProperty*>(
        HostAllocateZeroed(object->properties.size(), sizeof(HostConversionProperty)));
    if (!items) throw std::bad_alloc();
    uint32_t count = 0;
    for (auto& [code, value] : object->properties)
        items[count++] = {static_cast<uint32_t>(code), StrDup(value)};
    return {count, items};
}
void FreePropNameList(HostConversionPropertyList* properties) {
    for (uint32_t i = 0; i < properties->count; ++i) HostFree(properties->items[i].value);
    HostFree(properties->items);
    *properties = {};
}

const char* GetWritePropValue(uint64_t handle, int32_t code) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto property = object->properties.find(code);
    if (property != object->properties.end()) return property->second.c_str();
    FailStruct(InvalidProperty);
    return nullptr;
}
char* GetReadPropValue(uint64_t handle, int32_t code) {
    const char* value = GetWritePropValue(handle, code);
    return value ? StrDup(value) : nullptr;
}
int32_t SetReadPropValue(uint64_t handle, int32_t code, const char* value) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    SetPropertyAndAttribute(*object, code, Text(value));
    return 0;
}

}  // namespace

HostFilePath* PathOf(const std::string& name) {
    HostSetFileNameEncoding(TextEncoding());
    return HostPathFromText(name.c_str()).release();
}

void ServeConversionFields(StructCalls& calls) {
    calls.GetPrevStructuredGi = GetText<PrevStructuredGi>;
    calls.GetCVBookFilePath = GetPath<BookFilePath>;
    calls.SetCVBookFilePath = SetPath<BookFilePath>;
    calls.GetCVBookCompFilePath = GetPath<BookCompFilePath>;
    calls.SetCVBookCompFilePath = SetPath<BookCompFilePath>;
    calls.GetCVElementTag = GetText<ElementTag>;
    calls.SetCVElementTag = SetCVElementTag;
    calls.GetCVLineBrkInfo = GetNumber<LineBrkInfo>;
    calls.SetCVLineBrkInfo = SetNumber<LineBrkInfo>;
    calls.GetCVFmText = GetText<FmText>;
    calls.SetCVFmText = SetText<FmText>;
    calls.GetReadPropNameList = GetReadPropNameList;
    calls.GetReadPropValue = GetReadPropValue;
    calls.SetReadPropValue = SetReadPropValue;
    calls.SetCVTableCellStartsNewRow = SetNumber<TableCellStartsNewRow>;
    calls.GetCVTableCellStartsNewRow = GetNumber<TableCellStartsNewRow>;
    calls.GetCVVariableName = GetText<VariableName>;
    calls.SetCVVariableName = SetText<VariableName>;
    calls.GetCVFmChar = GetNumber<FmChar>;
    calls.SetCVFmChar = SetNumber<FmChar>;
    calls.GetCVCharFmt = GetText<CharFormat>;
    calls.SetCVCharFmt = SetText<CharFormat>;
    calls.GetCVRefElemTag = GetText<RefElemTag>;
    calls.SetCVRefElemTag = SetText<RefElemTag>;
    calls.GetCVTextInsetFilePath = GetPath<TextInsetFilePath>;
    calls.SetCVTextInsetFilePath = SetPath<TextInsetFilePath>;
    calls.GetCVTextInsetPageSpace = GetNumber<TextInsetPageSpace>;
    calls.SetCVTextInsetPageSpace = SetNumber<TextInsetPageSpace>;
    calls.GetCVTextInsetFormatting = GetNumber<TextInsetFormatting>;
    calls.SetCVTextInsetFormatting = SetNumber<TextInsetFormatting>;
    calls.GetCVTextInsetFlowTag = GetText<TextInsetFlowTag>;
    calls.SetCVTextInsetFlowTag = SetText<TextInsetFlowTag>;
    calls.GetCVImportFileHint = GetText<ImportFileHint>;
    calls.SetCVImportFileHint = SetText<ImportFileHint>;
    calls.GetCVBookPi = GetText<BookPi>;
    calls.SetCVBookPi = SetText<BookPi>;
    calls.GetCVBookCompEntityFilePath = GetPath<BookCompEntityFilePath>;
    calls.SetCVBookCompEntityFilePath = SetPath<BookCompEntityFilePath>;
    calls.GetCVBookCompPi = GetText<BookCompPi>;
    calls.SetCVBookCompPi = SetText<BookCompPi>;
    calls.GetCVStructuredGi = GetText<StructuredGi>;
    calls.SetCVStructuredGi = SetText<StructuredGi>;
    calls.GetCVEntityName = GetText<EntityName>;
    calls.SetCVEntityName = SetCVEntityName;
    calls.GetCVPI = GetText<ProcessingInstruction>;
    calls.SetCVPI = SetText<ProcessingInstruction>;
    calls.GetCVGfxEntityName = GetText<GfxEntityName>;
    calls.SetCVGfxEntityName = SetText<GfxEntityName>;
    calls.GetCVGfxPubId = GetText<GfxPubId>;
    calls.SetCVGfxPubId = SetText<GfxPubId>;
    calls.GetCVGfxSysId = GetText<GfxSysId>;
    calls.SetCVGfxSysId = SetText<GfxSysId>;
    calls.GetCVGfxNotation = GetText<GfxNotation>;
    calls.SetCVGfxNotation = SetText<GfxNotation>;
    calls.GetCVExportFileFormat = GetText<ExportFileFormat>;
    calls.SetCVExportFileFormat = SetText<ExportFileFormat>;
    calls.GetCVExportFilePath = GetPath<ExportFilePath>;
    calls.SetCVExportFilePath = SetPath<ExportFilePath>;
    calls.GetWritePropNameList = GetReadPropNameList;
    calls.GetWritePropValue = GetWritePropValue;
    calls.FreePropNameList = FreePropNameList;
}

}  // namespace framemaker
