#include "host/symbols/symbols.h"

#include <span>

#include "base/strings.h"
#include "host/symbols/tables.h"

namespace {

// ---- Searches over one table after the other ----

// A table of codes and names with the way to search it: by halving when it is sorted by name.
struct Vocabulary {
    CodeNameTable table;
    int32_t sortedRows = 0;

    int32_t CodeOf(const char* name, uint32_t* found) const {
        return sortedRows ? BinarySearchCodeByName(table, sortedRows, name, found)
                          : LookupCodeByName(table, name, found);
    }
};

template <size_t Size>
constexpr Vocabulary Sorted(const CodeNameRow (&table)[Size]) {
    return {table, Size};
}

int32_t FirstCode(std::initializer_list<Vocabulary> vocabularies, const char* name, uint32_t* found,
                  int32_t otherwise = 0) {
    uint32_t matched = 0;
    int32_t code = otherwise;
    for (const Vocabulary& vocabulary : vocabularies) {
        int32_t match = vocabulary.CodeOf(name, &matched);
        if (!matched) continue;
        code = match;
        break;
    }
    if (found) *found = matched;
    return code;
}

const char* FirstName(std::initializer_list<CodeNameTable> tables, int32_t code, uint32_t* found) {
    for (CodeNameTable table : tables)
        if (const char* name = LookupNameByCode(table, code, found)) return name;
    return nullptr;
}

// ---- Lists of names ----

template <class Wanted>
HostStringList NamesOf(CodeNameTable table, Wanted isWanted) {
    std::vector<std::string> names;
    for (; table->name; ++table)
        if (isWanted(*table)) names.emplace_back(table->name);
    return MakeHostStringList(names);
}

HostStringList StatusNames(CodeNameTable table, const HostIntList* statuses) {
    return NamesOf(table, [&](const CodeNameRow& row) {
        return statuses && FindIntInList(statuses, row.code) >= 0;
    });
}

constexpr CodeNameRow NormalProcessing[] = {{0, "Normal"}, {0, nullptr}};

// ---- Parameters ----

// By kind, from 1.
constexpr std::span<const HostPropertyRow> ScriptParamTables[] = {
    OpenParameterTable,      SaveParameterTable,       ImportParameterTable,
    ExportParameterTable,    UpdateBookParameterTable, NewXmlParameterTable,
    ConditionalSettingTable, ExpressionParameterTable};

std::span<const HostPropertyRow> ScriptParamTable(int32_t kind) {
    if (kind < 1 || kind > static_cast<int32_t>(std::size(ScriptParamTables))) return {};
    return ScriptParamTables[kind - 1];
}

}  // namespace

// ---- Messages ----

const char* ErrorCodeText(int32_t code) {
    if (const char* text = FirstName({EngineErrorTable, HostErrorsTable}, code, nullptr))
        return text;
    return code == 1 ? "End of File" : "Unknown Error Code";
}

const char* StructApiErrorText(int32_t code) {
    if (code == 0) return "Success";
    const char* text = LookupNameByCode(StructApiErrorTable, code);
    return text ? text : "Unknown Error";
}

// ---- Codes by name ----

int32_t HostConstantByName(const char* name, uint32_t* found) {
    return FirstCode({{BasicConstantTable},
                      Sorted(HostConstantTable),
                      {StructReadEventTable},
                      {StructReadObjectTable},
                      {StructWriteEventTable},
                      {StructWriteObjectTable}},
                     name, found);
}
int32_t ExtraConstantByName(const char* name, uint32_t* found) {
    return LookupCodeByName(ExtraConstantTable, name, found);
}
int32_t FCodeByName(const char* name, uint32_t* found) {
    return Sorted(CommandCodeTable).CodeOf(name, found);
}
int32_t NotificationCodeByName(const char* name, uint32_t* found) {
    return Sorted(NotificationTable).CodeOf(name, found);
}
int32_t ObjectTypeCodeByName(const char* name, uint32_t* found) {
    return Sorted(ObjectTypeTable).CodeOf(name, found);
}
int32_t TextItemCodeByName(const char* name, uint32_t* found) {
    return Sorted(TextItemTypeTable).CodeOf(name, found);
}
int32_t InlineComponentCodeByName(const char* name, uint32_t* found) {
    return LookupCodeByName(InlineComponentItemTable, name, found);
}
int32_t CharPropsFlagCodeByName(const char* name, uint32_t* found) {
    return Sorted(CharPropsFlagTable).CodeOf(name, found);
}
int32_t OpenReturnParamCodeByName(const char* name, uint32_t* found) {
    return Sorted(OpenReturnTable).CodeOf(name, found);
}
int32_t SaveReturnParamCodeByName(const char* name, uint32_t* found) {
    return Sorted(SaveReturnTable).CodeOf(name, found);
}
int32_t ImportReturnParamCodeByName(const char* name, uint32_t* found) {
    return Sorted(ImportReturnTable).CodeOf(name, found);
}
int32_t ExportReturnParamCodeByName(const char* name, uint32_t* found) {
    return Sorted(ExportReturnTable).CodeOf(name, found);
}
int32_t HostRecordFieldCodeByName(const char* name, uint32_t* found) {
    return LookupCodeByName(StructFieldTable, name, found);
}
int32_t AttrFlagCodeByName(const char* name, uint32_t* found) {
    return LookupCodeByName(StructAttributeFlagTable, name, found);
}
int32_t EntityTypeCodeByName(const char* name, uint32_t* found) {
    return LookupCodeByName(StructEntityTypeTable, name, found);
}
int32_t ProcessingFlagCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{NormalProcessing}, {StructProcessingTable}}, name, found);
}
int32_t ConvPropCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructPropertyTable}}, name, found, 93);
}
int32_t SrwPValCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructPropertyValueTable}}, name, found, 37);
}
int32_t TablePartCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructTablePartTable}}, name, found, 5);
}
int32_t DelimiterCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructDelimiterTable}}, name, found, 32);
}
int32_t ReservedNameCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructReservedNameTable}}, name, found, 56);
}
int32_t OptionalFeatureCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructFeatureTable}}, name, found, 12);
}
int32_t EntityKindCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructEntityKindTable}}, name, found, 3);
}
int32_t QuantityCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructQuantityTable}}, name, found, 16);
}
int32_t OutputContextCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructOutputTable}}, name, found, 3);
}
int32_t SrEvtCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructReadEventTable}}, name, found, 19);
}
int32_t SrObjCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructReadObjectTable}}, name, found, 30);
}
int32_t SwEvtCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructWriteEventTable}}, name, found, 48);
}
int32_t SwObjCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{StructWriteObjectTable}}, name, found, 30);
}
int32_t FontEncodingCodeByName(const char* name, uint32_t* found) {
    return FirstCode({{FontEncodingNameTable}}, name, found, 18);
}

// ---- Names by code ----

const char* NotificationNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(NotificationTable, code, found);
}
const char* ObjectTypeNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(ObjectTypeTable, code, found);
}
const char* TextItemNameByCode(int32_t code, uint32_t* found) {
    return FirstName({TextItemTypeTable, InlineComponentItemTable}, code, found);
}
const char* ConvPropNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructPropertyTable, code, found);
}
const char* SrwPValNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructPropertyValueTable, code, found);
}
const char* TablePartNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructTablePartTable, code, found);
}
const char* ProcessingFlagNameByCode(int32_t code, uint32_t* found) {
    return FirstName({NormalProcessing, StructProcessingTable}, code, found);
}
const char* DelimiterNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructDelimiterTable, code, found);
}
const char* ReservedNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructReservedNameTable, code, found);
}
const char* OptionalFeatureNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructFeatureTable, code, found);
}
const char* EntityKindNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructEntityKindTable, code, found);
}
const char* EntityTypeNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructEntityTypeTable, code, found);
}
const char* QuantityNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructQuantityTable, code, found);
}
const char* OutputContextNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructOutputTable, code, found);
}
const char* AttrFlagNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructAttributeFlagTable, code, found);
}
const char* HostRecordFieldNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructFieldTable, code, found);
}
const char* SrEvtNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructReadEventTable, code, found);
}
const char* SrObjNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructReadObjectTable, code, found);
}
const char* SwEvtNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructWriteEventTable, code, found);
}
const char* SwObjNameByCode(int32_t code, uint32_t* found) {
    return LookupNameByCode(StructWriteObjectTable, code, found);
}

// ---- Lists of names ----

HostStringList NotificationNameList() {
    return NamesOf(NotificationTable, [](const CodeNameRow&) { return true; });
}
HostStringList TextItemNameList() {
    std::vector<std::string> names;
    for (const CodeNameRow& row : TextItemTypeTable)
        if (row.name) names.emplace_back(row.name);
    for (const CodeNameRow& row : std::span(InlineComponentItemTable).first(4))
        names.emplace_back(row.name);
    return MakeHostStringList(names);
}
HostStringList CharPropsFlagNameList() {
    return NamesOf(CharPropsFlagTable, [](const CodeNameRow&) { return true; });
}
int32_t CharPropsFlagCount() {
    return CountCodeNameRows(CharPropsFlagTable);
}
const char* CharPropsFlagRow(int32_t index, int32_t* code) {
    return GetCodeNameRow(CharPropsFlagTable, index, code);
}

HostStringList AttrFlagsToNameList(uint32_t flags) {
    return NamesOf(StructAttributeFlagTable,
                   [&](const CodeNameRow& row) { return (row.code & flags) != 0; });
}
uint32_t AttrFlagNamesToBits(const HostStringList& names) {
    uint32_t flags = 0;
    for (uint32_t i = 0; i < names.count; ++i) flags |= AttrFlagCodeByName(names.items[i]);
    return flags;
}

HostStringList OpenStatusNames(const HostIntList* statuses) {
    return StatusNames(OpenStatusTable, statuses);
}
HostStringList SaveStatusNames(const HostIntList* statuses) {
    return StatusNames(SaveStatusTable, statuses);
}
HostStringList ImportStatusNames(const HostIntList* statuses) {
    return StatusNames(ImportStatusTable, statuses);
}
HostStringList ExportStatusNames(const HostIntList* statuses) {
    return StatusNames(ExportStatusTable, statuses);
}
HostStringList UpdateBookStatusNames(const HostIntList* statuses) {
    return StatusNames(UpdateBookStatusTable, statuses);
}
HostStringList FileSupportStatusNames(const HostIntList* statuses) {
    return StatusNames(FileSupportStatusTable, statuses);
}

// ---- Properties and parameters ----

HostPropertyTable FindObjectPropTable(int32_t objectType, uint32_t* rowCount) {
    const auto* row = std::ranges::lower_bound(HostObjectTypeIndex, objectType, {},
                                               &HostObjectTypeRow::objectType);
    const bool found = row != std::end(HostObjectTypeIndex) && row->objectType == objectType;
    *rowCount = found ? row->rowCount : 0;
    return found ? row->properties : nullptr;
}

const HostPropertyRow* FindObjectProperty(int32_t objectType, const char* name) {
    uint32_t rowCount = 0;
    HostPropertyTable table = FindObjectPropTable(objectType, &rowCount);
    return SearchPropTableByName(table, name, rowCount);
}

template <class Search>
const HostPropertyRow* FindInAnyObject(int32_t* objectType, Search search) {
    if (objectType) *objectType = 0;
    for (const HostObjectTypeRow& type : HostObjectTypeIndex) {
        if (const HostPropertyRow* row = search(type.properties, type.rowCount)) {
            if (objectType) *objectType = type.objectType;
            return row;
        }
    }
    return nullptr;
}

const HostPropertyRow* FindPropertyByName(const char* name, int32_t* objectType) {
    return FindInAnyObject(objectType, [&](HostPropertyTable table, uint32_t rowCount) {
        return SearchPropTableByName(table, name, rowCount);
    });
}

const HostPropertyRow* FindPropertyByCode(int32_t code, int32_t* objectType) {
    return FindInAnyObject(objectType, [&](HostPropertyTable table, uint32_t rowCount) {
        return SearchPropTableByCode(table, code, rowCount);
    });
}

const HostPropertyRow* SearchPropTableByName(HostPropertyTable table, const char* name,
                                             uint32_t rowCount) {
    return table ? BinarySearchRow(std::span(table, rowCount), name) : nullptr;
}

const HostPropertyRow* SearchPropTableByCode(HostPropertyTable table, int32_t code,
                                             uint32_t rowCount) {
    if (!table) return nullptr;
    const HostPropertyRow* end = table + rowCount;
    const HostPropertyRow* row = std::ranges::find(table, end, code, &HostPropertyRow::code);
    return row == end ? nullptr : row;
}

const HostPropertyRow* FindScriptParamByName(const char* name, int32_t kind) {
    const std::span<const HostPropertyRow> rows = ScriptParamTable(kind);
    const HostPropertyRow* row = BinarySearchRow(rows, name);
    if (!row && name) TellKnownNames(name, rows);
    return row;
}

const HostPropertyRow* FindScriptParamByCode(int32_t code, int32_t kind) {
    auto rows = ScriptParamTable(kind);
    return SearchPropTableByCode(rows.data(), code, static_cast<uint32_t>(rows.size()));
}

// ---- Names that are a script's own ----

void ClassifyIdentifierPrefix(const char* name, bool* variableLike, bool* mayBeObjectType) {
    const std::string_view text = View(name);
    const char first = text.empty() ? '\0' : UpperCase(text[0]);
    const char second = text.size() < 2 ? '\0' : UpperCase(text[1]);
    const bool vowel = second == 'A' || second == 'E' || second == 'I' || second == 'O';
    *variableLike =
        first == 'V' ? !vowel : second == 'V' && (first == 'G' || first == 'L' || first == 'P');
    *mayBeObjectType = first == 'E';
}
