#include "standin/framemaker/objects/parameter_lists.h"

#include <span>

#include "host/symbols/numbers.h"
#include "host/symbols/tables.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

// Clients set only what the list holds already, so it holds everything.
template <const auto& table>
HostPropValList GetDefaults() {
    HostPropValList list = MakeParameterList(std::size(table));
    for (const HostPropertyRow& row : table) AppendParameter(list, row.code, EmptyValue(row.type));
    return list;
}

void SetDefault(HostPropValList& list, uint32_t code, int32_t value) {
    for (HostPropVal& entry : std::span(list.items, list.count))
        if (entry.identifier.number == code) entry.value.integer = value;
}

HostPropValList GetOpenDefaults() {
    HostPropValList list = GetDefaults<OpenParameterTable>();
    SetDefault(list, OpenParameter::MakeVisible, 1);
    return list;
}
// All that keeps a book in order is done unless a client says otherwise.
HostPropValList GetUpdateBookDefaults() {
    using namespace UpdateBookParameter;
    HostPropValList list = GetDefaults<UpdateBookParameterTable>();
    for (uint32_t code : {MakeVisible, UpdateBookGeneratedFiles, UpdateBookNumbering,
                          UpdateBookTextReferences, UpdateBookXRefs, UpdateBookInlineComponents})
        SetDefault(list, code, 1);
    return list;
}
HostPropValList GetNewXmlDocumentDefaults() {
    HostPropValList list = GetDefaults<NewXmlParameterTable>();
    SetDefault(list, NewXmlParameter::Visible, 1);
    return list;
}

}  // namespace

HostPropValList MakeParameterList(size_t capacity) {
    return {0, static_cast<HostPropVal*>(HostAllocateZeroed(capacity, sizeof(HostPropVal)))};
}

void AppendParameter(HostPropValList& list, uint32_t code, Value value) {
    if (list.items) list.items[list.count++] = {{code, nullptr}, value.Release()};
}

const HostTypedValue* FindParameter(const HostPropValList& list, uint32_t code) {
    for (const HostPropVal& entry : std::span(list.items, list.count))
        if (entry.identifier.number == code) return &entry.value;
    return nullptr;
}

int32_t IntParameter(const HostPropValList& list, uint32_t code) {
    const HostTypedValue* value = FindParameter(list, code);
    return value ? value->integer : 0;
}

std::string TextParameter(const HostPropValList& list, uint32_t code) {
    const HostTypedValue* value = FindParameter(list, code);
    return value && value->type == DataType::String && value->text ? value->text : "";
}

std::vector<std::string> TextsParameter(const HostPropValList& list, uint32_t code) {
    const HostTypedValue* value = FindParameter(list, code);
    std::vector<std::string> texts;
    if (value && value->type == DataType::Strings)
        for (const char* text : std::span(value->strings.items, value->strings.count))
            texts.push_back(text ? text : "");
    return texts;
}

HostPropValList MakeReturnList(const std::string& file, int32_t nativeError,
                               const std::vector<int32_t>& status) {
    HostTypedValue codes{.type = DataType::Ints};
    codes.ints = {static_cast<uint32_t>(status.size()), const_cast<int32_t*>(status.data())};
    HostPropValList list = MakeParameterList(3);
    AppendParameter(list, OpenReturn::OpenedFileName, Value::String(file));
    AppendParameter(list, OpenReturn::OpenNativeError, Value::Integer(nativeError));
    AppendParameter(list, OpenReturn::OpenStatus, Value::Of(codes));
    return list;
}

void ServeParameterLists(HostCallTable& calls) {
    calls.GetOpenDefaults = GetOpenDefaults;
    calls.GetSaveDefaults = GetDefaults<SaveParameterTable>;
    calls.GetImportDefaults = GetDefaults<ImportParameterTable>;
    calls.GetExportDefaults = GetDefaults<ExportParameterTable>;
    calls.GetUpdateBookDefaults = GetUpdateBookDefaults;
    calls.GetNewXmlDocumentDefaults = GetNewXmlDocumentDefaults;
}

}  // namespace framemaker
