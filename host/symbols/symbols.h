// What FrameMaker's things are called: the names that scripts write and reports print, and the
// codes behind them.
//
// The names stand in the text files beside this header; generate.cmake makes tables and constants
// (host/symbols/numbers.h) of them. No search minds the case of a name. `found`, which may be null,
// tells whether there was a match; without one a search answers 0 or null unless a line says
// otherwise.
#pragma once

#include <cstdint>

#include "base/code_names.h"
#include "hostkit/records.h"

// A property of an object, or a parameter of one of the host's file operations. `type` is the data
// type of its value, `code` the host's number for it.
struct HostPropertyRow {
    const char* name;
    uint32_t type;
    int32_t code;
};
using HostPropertyTable = const HostPropertyRow*;

struct HostObjectTypeRow {
    int32_t objectType;
    uint32_t rowCount;
    HostPropertyTable properties;
};
// Every type of object that has properties, in the order of the types. The last one stands for a
// place in a text.
extern const HostObjectTypeRow HostObjectTypeIndex[62];
inline constexpr int32_t TextLocationProperties = 1000;

// ---- Messages: always a text ----

const char* ErrorCodeText(int32_t code);
const char* StructApiErrorText(int32_t code);

// ---- Codes by name ----

int32_t HostConstantByName(const char* name, uint32_t* found = nullptr);
int32_t ExtraConstantByName(const char* name, uint32_t* found = nullptr);
int32_t FCodeByName(const char* name, uint32_t* found = nullptr);
int32_t NotificationCodeByName(const char* name, uint32_t* found = nullptr);
int32_t ObjectTypeCodeByName(const char* name, uint32_t* found = nullptr);
int32_t TextItemCodeByName(const char* name, uint32_t* found = nullptr);
int32_t InlineComponentCodeByName(const char* name, uint32_t* found = nullptr);
int32_t CharPropsFlagCodeByName(const char* name, uint32_t* found = nullptr);
int32_t OpenReturnParamCodeByName(const char* name, uint32_t* found = nullptr);
int32_t SaveReturnParamCodeByName(const char* name, uint32_t* found = nullptr);
int32_t ImportReturnParamCodeByName(const char* name, uint32_t* found = nullptr);
int32_t ExportReturnParamCodeByName(const char* name, uint32_t* found = nullptr);
int32_t HostRecordFieldCodeByName(const char* name, uint32_t* found = nullptr);
int32_t AttrFlagCodeByName(const char* name, uint32_t* found = nullptr);
int32_t EntityTypeCodeByName(const char* name, uint32_t* found = nullptr);
int32_t ProcessingFlagCodeByName(const char* name, uint32_t* found = nullptr);
// Without a match these answer a code above all of their table, which the objects of structured
// import and export pass on.
int32_t ConvPropCodeByName(const char* name, uint32_t* found = nullptr);         // 93
int32_t SrwPValCodeByName(const char* name, uint32_t* found = nullptr);          // 37
int32_t TablePartCodeByName(const char* name, uint32_t* found = nullptr);        // 5
int32_t DelimiterCodeByName(const char* name, uint32_t* found = nullptr);        // 32
int32_t ReservedNameCodeByName(const char* name, uint32_t* found = nullptr);     // 56
int32_t OptionalFeatureCodeByName(const char* name, uint32_t* found = nullptr);  // 12
int32_t EntityKindCodeByName(const char* name, uint32_t* found = nullptr);       // 3
int32_t QuantityCodeByName(const char* name, uint32_t* found = nullptr);         // 16
int32_t OutputContextCodeByName(const char* name, uint32_t* found = nullptr);    // 3
int32_t SrEvtCodeByName(const char* name, uint32_t* found = nullptr);            // 19
int32_t SrObjCodeByName(const char* name, uint32_t* found = nullptr);            // 30
int32_t SwEvtCodeByName(const char* name, uint32_t* found = nullptr);            // 48
int32_t SwObjCodeByName(const char* name, uint32_t* found = nullptr);            // 30
int32_t FontEncodingCodeByName(const char* name, uint32_t* found = nullptr);     // 18

// ---- Names by code: the first one of several ----

const char* NotificationNameByCode(int32_t code, uint32_t* found = nullptr);
const char* ObjectTypeNameByCode(int32_t code, uint32_t* found = nullptr);
const char* TextItemNameByCode(int32_t code, uint32_t* found = nullptr);  // inline components too
const char* ConvPropNameByCode(int32_t code, uint32_t* found = nullptr);
const char* SrwPValNameByCode(int32_t code, uint32_t* found = nullptr);
const char* TablePartNameByCode(int32_t code, uint32_t* found = nullptr);
const char* ProcessingFlagNameByCode(int32_t code, uint32_t* found = nullptr);
const char* DelimiterNameByCode(int32_t code, uint32_t* found = nullptr);
const char* ReservedNameByCode(int32_t code, uint32_t* found = nullptr);
const char* OptionalFeatureNameByCode(int32_t code, uint32_t* found = nullptr);
const char* EntityKindNameByCode(int32_t code, uint32_t* found = nullptr);
const char* EntityTypeNameByCode(int32_t code, uint32_t* found = nullptr);
const char* QuantityNameByCode(int32_t code, uint32_t* found = nullptr);
const char* OutputContextNameByCode(int32_t code, uint32_t* found = nullptr);
const char* AttrFlagNameByCode(int32_t code, uint32_t* found = nullptr);
const char* HostRecordFieldNameByCode(int32_t code, uint32_t* found = nullptr);
const char* SrEvtNameByCode(int32_t code, uint32_t* found = nullptr);
const char* SrObjNameByCode(int32_t code, uint32_t* found = nullptr);
const char* SwEvtNameByCode(int32_t code, uint32_t* found = nullptr);
const char* SwObjNameByCode(int32_t code, uint32_t* found = nullptr);

// ---- Lists of names: new lists that the caller frees ----

HostStringList NotificationNameList();
HostStringList TextItemNameList();
HostStringList CharPropsFlagNameList();
int32_t CharPropsFlagCount();
const char* CharPropsFlagRow(int32_t index, int32_t* code);

// Flags of attributes in structured import and export, as the names of the bits that are set.
HostStringList AttrFlagsToNameList(uint32_t flags);
uint32_t AttrFlagNamesToBits(const HostStringList& names);  // unknown names add nothing

// The names of the status codes that a file operation answered, in the order of the table.
HostStringList OpenStatusNames(const HostIntList* statuses);
HostStringList SaveStatusNames(const HostIntList* statuses);
HostStringList ImportStatusNames(const HostIntList* statuses);
HostStringList ExportStatusNames(const HostIntList* statuses);
HostStringList UpdateBookStatusNames(const HostIntList* statuses);
HostStringList FileSupportStatusNames(const HostIntList* statuses);

// ---- Properties of objects and parameters of operations ----

HostPropertyTable FindObjectPropTable(int32_t objectType, uint32_t* rowCount);
const HostPropertyRow* FindObjectProperty(int32_t objectType, const char* name);
// In the first type of object that has it.
const HostPropertyRow* FindPropertyByName(const char* name, int32_t* objectType = nullptr);
const HostPropertyRow* FindPropertyByCode(int32_t code, int32_t* objectType = nullptr);
const HostPropertyRow* SearchPropTableByName(HostPropertyTable table, const char* name,
                                             uint32_t rowCount);
const HostPropertyRow* SearchPropTableByCode(HostPropertyTable table, int32_t code,
                                             uint32_t rowCount);

// The operations whose parameters scripts set by name.
namespace ScriptParamKind {
inline constexpr int32_t Open = 1;
inline constexpr int32_t Save = 2;
inline constexpr int32_t Import = 3;
inline constexpr int32_t Export = 4;
inline constexpr int32_t UpdateBook = 5;
inline constexpr int32_t NewXmlDocument = 6;
inline constexpr int32_t ConditionalSettings = 7;
inline constexpr int32_t Expressions = 8;
}  // namespace ScriptParamKind
const HostPropertyRow* FindScriptParamByName(const char* name, int32_t kind);
const HostPropertyRow* FindScriptParamByCode(int32_t code, int32_t kind);

// ---- Names that are a script's own ----

// A name that begins like a variable is never looked up among the host's names: GV, LV, PV, or V
// and no A, E, I or O after it. `mayBeObjectType` tells that it begins with E.
void ClassifyIdentifierPrefix(const char* name, bool* variableLike, bool* mayBeObjectType);
