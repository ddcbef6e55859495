#include "vm/values/property_list.h"

#include <algorithm>

#include "base/strings.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "vm/values/names.h"

namespace KyxFm {

namespace {

// What a search looks for, under the names that the Find statement has for it.
constexpr HostProperty FindElements = 2;
constexpr HostProperty FindFlags = 15;
constexpr HostProperty FindWrap = 16;
constexpr HostPropertyRow FindParameters[] = {
    {"Text", DataType::String, 1},     {"String", DataType::String, 1},
    {"Element", DataType::Strings, 2}, {"PgfTag", DataType::String, 4},
    {"CharTag", DataType::String, 5},  {"Table", DataType::String, 6},
    {"Marker", DataType::String, 9},   {"MarkerText", DataType::String, 10},
    {"XRef", DataType::String, 11},    {"Variable", DataType::String, 12},
    {"InCond", DataType::Strings, 13}, {"NotInCond", DataType::Strings, 14},
};

// By the beginnings of their names.
constexpr std::pair<std::string_view, int32_t> FindFlagNames[] = {
    {"usec", 1}, {"usew", 4}, {"whole", 2}, {"back", 8}};

const HostPropertyRow* FindRow(PropertyListKind kind, const std::string& name) {
    if (kind == PropertyListKind::Properties) return FindPropertyByName(name.c_str());
    if (kind == PropertyListKind::Find)
        for (const HostPropertyRow& row : FindParameters)
            if (EqualNoCase(row.name, name)) return &row;
    return ScriptParamRow(static_cast<int32_t>(kind), name.c_str());
}

}  // namespace

void FmPropValsBuilder::StartWithDefaults() {
    FreeRecord(list.record);
    switch (kind) {
        case PropertyListKind::Open:
            list.record = ConvGetOpenDefaults();
            break;
        case PropertyListKind::Save:
            list.record = ConvGetSaveDefaults();
            break;
        case PropertyListKind::Import:
            list.record = ConvGetImportDefaults();
            break;
        case PropertyListKind::Export:
            list.record = ConvGetExportDefaults();
            break;
        case PropertyListKind::UpdateBook:
            list.record = ConvGetUpdateBookDefaults();
            break;
        default:
            break;
    }
}

HostPropVal* FmPropValsBuilder::Find(HostProperty number) {
    HostPropVal* const end = list.record.items + list.record.count;
    HostPropVal* found = std::find_if(list.record.items, end, [number](const HostPropVal& entry) {
        return entry.identifier.number == number;
    });
    return found == end ? nullptr : found;
}

void FmPropValsBuilder::SetEntry(HostProperty number, HostTypedValue& value) {
    HostPropVal* entry = Find(number);
    if (!entry) {
        const size_t count = list.record.count;
        void* grown = HostReallocate(list.record.items, (count + 1) * sizeof(HostPropVal));
        if (!grown) throw VmError{KyxStatus::MemoryFailure};
        list.record.items = static_cast<HostPropVal*>(grown);
        entry = &list.record.items[count];
        *entry = {{number, nullptr}, {}};
        ++list.record.count;
    }
    std::swap(entry->value, value);
}

void FmPropValsBuilder::SetEntry(const KYxSessionT& session, HostProperty number, uint32_t type,
                                 KyxHandle value) {
    OwnedRecord<HostTypedValue> converted;
    if (!ReadVmValueAs(session, value, type, converted.record)) return;
    if (kind != PropertyListKind::Properties) return SetEntry(number, converted.record);
    const bool isObject = session.IsInstanceOf(value, FmClass::FmObject);
    OwnedRecord<HostPropVal> property({{number, nullptr}, std::exchange(converted.record, {})});
    OwnedRecord<PropertyListValue> changed({document, std::exchange(list.record, {})});
    PutProperty(changed.record, property.record,
                isObject ? GetObjectIds(session, value).document : 0);
    document = changed.record.document;
    std::swap(list.record, changed.record.list);
}

// ---- Filling from scripts ----

void FmPropValsBuilder::FillFromArguments(const VmCall& call, int32_t first) {
    for (int32_t i = first; call.Has(i); ++i)
        if (const KyxHandle source = call.Argument(i); call.session.IsInstanceOf(source, u"Struct"))
            FillFromStruct(call.session, source);
}

void FmPropValsBuilder::FillFromStruct(const KYxSessionT& session, KyxHandle structure) {
    const KyxHandle names = session.CallMethod(0, structure, u"getInstProps");
    const int32_t count = names ? session.ArrayLength(names) : 0;
    for (int32_t i = 0; i < count; ++i) {
        const std::string name = session.ToString(session.ArrayGet(names, i));
        const KyxHandle value = session.FindField(structure, ToVmText(name, session.texts).c_str());
        if (value) SetMember(session, name, value);
    }
}

void FmPropValsBuilder::SetMember(const KYxSessionT& session, const std::string& name,
                                  KyxHandle value) {
    const HostPropertyRow* row = FindRow(kind, name);
    const bool isSearch = kind == PropertyListKind::Find;
    if (row && isSearch && row->code == FindElements)
        SetFindTexts(session, value);
    else if (row)
        SetEntry(session, row->code, row->type, value);
    else if (EqualNoCase(name, "FilterFormatId"))
        SetFilter(session.ToString(value));
    else if (isSearch)
        SetFindFlag(name, session.ToBoolean(value));
}

// The host wants the whole description of a filter, scripts know the four letters of its format.
void FmPropValsBuilder::SetFilter(const std::string& format) {
    struct FilterRow {
        PropertyListKind kind;
        HostProperty hint;
        HostProperty fileType;  // tells the host to look at the hint
    };
    constexpr FilterRow rows[] = {
        {PropertyListKind::Open, OpenParameter::FileTypeHint, 0},
        {PropertyListKind::Import, ImportParameter::FileTypeHint, 0},
        {PropertyListKind::Save, SaveParameter::SaveFileTypeHint, SaveParameter::FileType},
        {PropertyListKind::Export, ExportParameter::ExportFileTypeHint,
         ExportParameter::ExportType},
    };
    const auto* row = std::ranges::find(rows, kind, &FilterRow::kind);
    if (row == std::end(rows)) return;
    const std::string filter =
        row->fileType ? ExportFilterByFormat(format) : ImportFilterByFormat(format);
    if (filter.empty()) return;
    OwnedRecord<HostTypedValue> hint({DataType::String, {.text = NewHostText(filter)}});
    SetEntry(row->hint, hint.record);
    if (!row->fileType) return;
    HostTypedValue type = {DataType::Integer, {.integer = HostConstant::SaveFmtFilter}};
    SetEntry(row->fileType, type);
}

void FmPropValsBuilder::SetFindFlag(const std::string& name, bool truth) {
    if (EqualNoCase(name, "NoWrap")) {
        HostTypedValue wrap = {DataType::Integer, {.integer = !truth}};
        return SetEntry(FindWrap, wrap);
    }
    for (const auto& [beginning, flag] : FindFlagNames) {
        if (!EqualNoCase(name.substr(0, beginning.size()), beginning)) continue;
        const HostPropVal* entry = Find(FindFlags);
        const int32_t others = entry ? entry->value.integer & ~flag : 0;
        HostTypedValue flags = {DataType::Integer, {.integer = others | (truth ? flag : 0)}};
        if (entry || truth) SetEntry(FindFlags, flags);
        return;
    }
}

// Names of elements: the host reads three places.
void FmPropValsBuilder::SetFindTexts(const KYxSessionT& session, KyxHandle value) {
    constexpr uint32_t places = 3;
    OwnedRecord<HostTypedValue> texts({DataType::Strings, {}});
    HostStringList& names = texts.record.strings;
    ReadVmStringList(session, value, names);
    if (!names.count) return;
    if (names.count < places) {
        void* grown = HostReallocate(names.items, places * sizeof(char*));
        if (!grown) throw VmError{KyxStatus::MemoryFailure};
        names.items = static_cast<char**>(grown);
        while (names.count < places) {
            names.items[names.count] = NewHostText("");
            ++names.count;
        }
    }
    SetEntry(FindElements, texts.record);
}

}  // namespace KyxFm
