// What clients write into an export themselves.
#include <new>

#include "base/strings.h"
#include "host/symbols/symbols.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/struct_calls.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace StructApiError;

// ---- Texts of the export ----

HostStructTextList GetCVTextList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->content.empty()) return {};
    auto* items = static_cast<HostStructTextItem*>(
        HostAllocateZeroed(object->content.size(), sizeof(HostStructTextItem)));
    if (!items) throw std::bad_alloc();
    uint32_t count = 0;
    for (const ConversionText& item : object->content) {
        items[count] = {.kind = item.kind, .text = nullptr};
        if (item.kind == numericReference)
            items[count].character = static_cast<uint8_t>(item.text[0]);
        else
            items[count].text = StrDup(item.text);
        ++count;
    }
    return {count, items};
}
int32_t SetCVTextList(uint64_t handle, const HostStructTextList* texts) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->content.clear();
    for (uint32_t i = 0; i < texts->count; ++i) {
        const HostStructTextItem& item = texts->items[i];
        const bool isNumber = item.kind == numericReference;
        object->content.push_back(
            {item.kind,
             isNumber ? std::string(1, static_cast<char>(item.character)) : Text(item.text)});
    }
    return 0;
}
void FreeCVTextList(HostStructTextList* texts) {
    for (uint32_t i = 0; i < texts->count; ++i)
        if (texts->items[i].kind != numericReference) HostFree(texts->items[i].text);
    HostFree(texts->items);
    *texts = {};
}

// ---- What the client writes itself ----

int32_t IsExportingToXml() {
    return Conversion::Current(false) != nullptr;
}
void Write(int32_t context, const std::string& xml) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion) return void(FailStruct(CommandFailure));
    conversion->Write(context, xml);
}
void WriteDelimiter(int32_t context, int32_t delimiter) {
    Write(context, Text(DelimiterText(delimiter)));
}
void WriteReservedName(int32_t context, int32_t name) {
    Write(context, Text(ReservedNameByCode(name)));
}
void WriteAttrSpec(int32_t context, const char* name, const char* value) {
    Write(context, ' ' + NameToXml(Text(name)) + "=\"" + ValueToXml(Text(value)) + '"');
}
// It may hold markup.
void WriteString(int32_t context, const char* text) {
    Write(context, HostConvertText(Text(text), TextEncoding(), HostEncoding::Utf8));
}
// The export looks at what was written when it ends, so it needs no word of it.
void NotifyStartTag(const char*) {}
void NotifyEndTag(const char*) {}
void NotifyGeneralEntityDef(const char* name) {
    if (Conversion* conversion = Conversion::Current(false))
        conversion->declarations.entities.push_back({.name = Text(name)});
}

int32_t ScanElement(HostId document, HostId element) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion || document != conversion->document) return FailStruct(NotCurrentDocObject);
    return conversion->Scan(element);
}

char* ConvertTextToUTF8(const char* text) {
    return StrDup(HostConvertText(Text(text), TextEncoding(), HostEncoding::Utf8));
}

}  // namespace

void ServeWriting(StructCalls& calls) {
    calls.NotifyStartTag = NotifyStartTag;
    calls.NotifyEndTag = NotifyEndTag;
    calls.NotifyGeneralEntityDef = NotifyGeneralEntityDef;
    calls.ScanElement = ScanElement;
    calls.IsExportingToXml = IsExportingToXml;
    calls.WriteDelimiter = WriteDelimiter;
    calls.WriteReservedName = WriteReservedName;
    calls.WriteAttrSpec = WriteAttrSpec;
    calls.WriteString = WriteString;
    calls.GetCVTextList = GetCVTextList;
    calls.SetCVTextList = SetCVTextList;
    calls.FreeCVTextList = FreeCVTextList;
    calls.ConvertTextToUTF8 = ConvertTextToUTF8;
}

}  // namespace framemaker
