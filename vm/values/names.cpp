/*
 * Translates between numbers and names: statuses, tab and attribute types, validity flags,
 * constants, units, properties and the host's file filters. The local tables end with a row whose
 * name is null, because 0 is a real code in some of them. Lookups that answer a name give
 * "Unknown" instead of null, so their callers can print the result directly.
 */
#include "vm/values/names.h"

#include "base/strings.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "vm/library/function_table.h"

namespace KyxFm {

namespace {

// Made from the same list as the constants of KyxStatus, so a status added there gets its name
// here as well.
constexpr CodeNameRow StatusNames[] = {
#define KYX_STATUS(code, name) {code, #name},
#include "vm/library/statuses.inc"
#undef KYX_STATUS
    {0, nullptr},
};

// Several names share a code, such as YESBUTTON and CANCEL with 0, so the table serves only to get
// from a name to its code.
constexpr CodeNameRow ExtraVConstants[] = {
    {0, "YESBUTTON"},
    {2, "NOBUTTON"},
    {0, "OKBUTTON"},
    {1, "CANCELBUTTON"},
    {0, "CONTINUEBUTTON"},
    {3, "NO"},
    {1, "OK"},
    {2, "YES"},
    {0, "CANCEL"},
    {3, "fvAlignTblSideCloserToBinding"},
    {4, "fvAlignTblSideFartherFromBinding"},
    {0, nullptr},
};

constexpr CodeNameRow TabTypes[] = {
    {1, "fvTabLeft"},           {3, "fvTabRight"},           {2, "fvTabCenter"},
    {4, "fvTabDecimal"},        {5, "fvTabRelativeLeft"},    {7, "fvTabRelativeRight"},
    {6, "fvTabRelativeCenter"}, {8, "fvTabRelativeDecimal"}, {0, nullptr},
};

// The codes 0 and 1 both mean a string.
constexpr CodeNameRow AttributeTypes[] = {
    {0, "fvAtString"},      {1, "fvAtString"},       {2, "fvAtChoices"}, {3, "fvAtInteger"},
    {4, "fvAtIntegers"},    {5, "fvAtReal"},         {6, "fvAtReals"},   {7, "fvAtUniqueID"},
    {8, "fvAtUniqueIDRef"}, {9, "fvAtUniqueIDRefs"}, {0, nullptr},
};

constexpr CodeNameRow ValidityFlags[] = {
    {1, "fvStrictlyValid"}, {2, "fvLooselyValid"}, {4, "fvAlternative"},
    {8, "fvInclusion"},     {0, nullptr},
};

// The code is the length of the unit.
constexpr CodeNameRow Units[] = {
    {4718592, "INCH"}, {4718592, "IN"}, {65536, "PTS"},     {65536, "PT"},    {65536, "POINTS"},
    {65536, "POINT"},  {185771, "MM"},  {1857713, "CM"},    {786432, "PICA"}, {69977, "DIDOT"},
    {69977, "DD"},     {839724, "CC"},  {839724, "CICERO"}, {0, nullptr},
};

const char* NameOrUnknown(const char* name) {
    return name ? name : "Unknown";
}
const char* NameIn(CodeNameTable table, int32_t code) {
    return NameOrUnknown(LookupNameByCode(table, code));
}

// Compares the first four characters of the given format, filled up with blanks, with characters 8
// to 11 of each filter, whatever their case. "rtf" becomes "rtf " and fits a filter with "RTF "
// there. The first match wins, and no match gives an empty text.
std::string FindFilter(HostProperty property, const std::string& given) {
    constexpr size_t formatAt = 8, formatLength = 4;
    std::string format = given.substr(0, formatLength);
    format.resize(formatLength, ' ');
    const OwnedRecord<HostStringList> filters(ConvGetStrings(0, 0, property));
    for (uint32_t i = 0; i < filters.record.count; ++i) {
        const std::string_view filter = View(filters.record.items[i]);
        // The length is tested first, as substr throws when it starts beyond the end of a text.
        if (filter.size() >= formatAt + formatLength &&
            EqualNoCase(filter.substr(formatAt, formatLength), format))
            return std::string(filter);
    }
    return {};
}

}  // namespace

const char* VmStatusName(int32_t status) {
    return NameIn(StatusNames, status);
}
const char* TabTypeName(int32_t type) {
    return NameIn(TabTypes, type);
}
const char* AttributeTypeName(int32_t type) {
    return NameIn(AttributeTypes, type);
}
const char* ValidityFlagsName(int32_t flags) {
    return NameIn(ValidityFlags, flags);
}
const char* TextItemTypeName(int32_t type) {
    return NameOrUnknown(TextItemNameByCode(type));
}
const char* CharPropsFlagNameAt(int32_t index) {
    // Stays 0 for an index out of range, so that case and a row without a flag both end as
    // "Unknown".
    int32_t flag = 0;
    const bool exists = index >= 0 && index < CharPropsFlagCount();
    const char* name = exists ? CharPropsFlagRow(index, &flag) : nullptr;
    return NameOrUnknown(flag ? name : nullptr);
}

int32_t PropertyCodeByName(const std::string& name, bool& found) {
    const HostPropertyRow* row = FindPropertyByName(name.c_str());
    found = row != nullptr;
    // The type goes into the upper 16 bits and the code into the lower: type 2 with code 5 gives
    // 131077. Since 0 may be a result too, found tells whether there was a row.
    return row ? static_cast<int32_t>(row->type << 16 | static_cast<uint32_t>(row->code)) : 0;
}

int32_t ExtraVConstantByName(const char* name, uint32_t* found) {
    return LookupCodeByName(ExtraVConstants, name, found);
}

// The factors count 65536 to a point: an inch is 72 times that, 4718592, and a millimetre is this
// divided by 25.4 and cut to 185771.
HostMetric UnitFactorByName(const std::string& name) {
    return LookupCodeByName(Units, name.c_str());
}

const HostPropertyRow* ScriptParamRow(int32_t kind, const char* name) {
    // Kinds other than 1 to 6 have no parameters. Kind 6 is looked up as Open, the others under
    // their own number.
    if (kind < 1 || kind > 6) return nullptr;
    return FindScriptParamByName(name, kind == 6 ? ScriptParamKind::Open : kind);
}

std::string ImportFilterByFormat(const std::string& format) {
    return FindFilter(PropertyCode::ImportFilters, format);
}
std::string ExportFilterByFormat(const std::string& format) {
    return FindFilter(PropertyCode::ExportFilters, format);
}

}  // namespace KyxFm
