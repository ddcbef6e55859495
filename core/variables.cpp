// Variables, their lists, and the records that are made of them.
#include <new>

#include "core/conversions.h"
#include "core/data_space.h"
#include "core/documents.h"
#include "core/format.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/stack_guard.h"
#include "core/status.h"
#include "core/strings.h"
#include "hostkit/record_copies.h"

// `nameKind` must be set before SetName, which decides by it whether to copy the text. With
// OwnName the copy gets its own text; with other kinds both variables share one pointer, which
// must outlive them.
EVar::EVar(const EVar& source) : EVarData(source), nameKind(source.nameKind) {
    SetName(source.name);
}

EVar::~EVar() {
    if (nameKind == OwnName) FreeMemory(const_cast<char*>(name));
}

// The name's id is set along with the text, but the index of a list is not told. A variable
// therefore gets its name before it is added to a list, as SetOrCreateVar does.
void EVar::SetName(const char* text) {
    const char* former = std::exchange(name, nameKind == OwnName ? StrDup(text) : text);
    if (nameKind == OwnName) FreeMemory(const_cast<char*>(former));
    nameId = text ? InternName(text) : NoName;
}

// The base class supplies the part after the dash, so a variable x without a cell reads
// Name(x)-VarData={NULL}.
char* EVar::Describe() {
    const HeapText value(EVarData::Describe());
    return StrDup(FormatText("Name(%s)-%s", View(name), View(value.get())));
}

// The caller frees the result. It ends in a line break, so DataRecordToText can join the lines as
// they are.
char* EVar::FormatNameValue(THRSTR* run) {
    const HeapText text(GetData() ? data->GetTextCopy(run) : StrDup("{NULL}"));
    return StrDup(FormatText("%s(%s)\n", View(name), View(text.get())));
}

// The slot's own cell is the reference and stays in place; the value is written to what it refers
// to. To change the reference itself, BindReference calls EVarData::SetData by name.
int32_t EByRefParmVar::SetData(THRSTR* run, DPKTSTR* packet) {
    return AssignThroughPointer(run, GetData(), packet, false);
}

// When the argument refers to another by-reference parameter, that parameter's own reference is
// bound instead. Passing a variable down through several calls thus makes no chain: the innermost
// parameter refers to the first caller's variable directly.
int32_t EByRefParmVar::BindReference(THRSTR* run, DPKTSTR* packet) {
    auto* callers = dynamic_cast<EByRefParmVar*>(packet ? packet->Slot() : nullptr);
    return EVarData::SetData(run, callers && callers->data ? callers->data : packet);
}

// ---- Lists ----

int32_t EVarList::AppendVarCopies(EVarList* list, const EVarList* source) {
    // Counts the variables of the source, whether or not a copy could be allocated.
    int32_t visited = 0;
    for (EVar& variable : Items<EVar>(*source)) {
        list->AddTail(new (std::nothrow) EVar(variable));
        ++visited;
    }
    return visited;
}

int32_t EVarList::DeleteAll() {
    int32_t deleted = 0;
    for (; EDoubleListObject* variable = RemoveHead(); ++deleted) delete variable;
    return deleted;
}

// Without memory there is no index, and the list is walked.
EDoubleListObject* EVarList::AddTail(EVar* variable) try {
    // An index that does not exist yet is not made here; HasIndex builds it from the whole list.
    if (variable && index_) index_->emplace(variable->nameId, variable);
    return EDoubleListHeader::InsertAfter(variable, tail);
} catch (const std::bad_alloc&) {
    return InsertAfter(variable, tail);
}

// The index is filled as a local and moved into place when complete, so running out of memory
// halfway leaves no index, not a partial one that would miss variables.
bool EVarList::HasIndex() const try {
    if (index_) return true;
    auto index = std::make_unique<Index>();
    for (EVar* each = First(); each; each = each->NextVar()) index->emplace(each->nameId, each);
    index_ = std::move(index);
    return true;
} catch (const std::bad_alloc&) {
    return false;
}

// An id of 0 is searched for only when the name is empty. For any other name it ends the search at
// once with null.
EVar* FindVarByName(const EVarList* list, const char* name) {
    const NameId id = FindName(View(name));
    return id || View(name).empty() ? FindVar(list, id) : nullptr;
}

// Counts from 0. An index past the end gives null: with two variables, index 2 steps to the
// second, then to null, and the loop stops.
EVar* FindVarByIndex(const EVarList* list, int32_t index) {
    if (index < 0) return nullptr;
    EVar* variable = list->First();
    while (variable && index--) variable = variable->NextVar();
    return variable;
}

// Null means either that there is no such variable or that it holds no cell.
DPKTSTR* FindVarValueByName(const EVarList* list, const char* name) {
    EVar* variable = FindVarByName(list, name);
    return variable ? variable->GetData() : nullptr;
}

// `nameKind` applies only to a variable made here; one that is found keeps its own kind.
EVar* SetOrCreateVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet,
                     uint32_t nameKind) {
    EVar* variable = FindVarByName(list, name);
    if (!variable) {
        variable = new (std::nothrow) EVar(nameKind);
        if (!variable) return nullptr;
        variable->SetName(name);
        // If the name could not be copied, the variable is dropped, since it would otherwise stand
        // in the list without its name.
        if (name && !variable->name) {
            delete variable;
            return nullptr;
        }
        list->AddTail(variable);
    }
    // The call is virtual: if the name belongs to a by-reference parameter, the value goes to the
    // variable it refers to.
    variable->SetData(run, packet);
    return variable;
}

// The result is the error of making the string cell. If no cell was made, SetData gets null and
// stores Integer 0.
int32_t SetOrCreateStringVar(EVarList* list, THRSTR* run, const char* name, const char* text,
                             uint32_t nameKind) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultString(run, nullptr, text, &error, ResultMode::Fresh);
    SetOrCreateVar(list, run, name, packet, nameKind);
    return error;
}

int32_t SetOrCreateIntVar(EVarList* list, THRSTR* run, const char* name, int32_t value,
                          uint32_t nameKind) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultInteger(run, nullptr, value, &error, ResultMode::Fresh);
    SetOrCreateVar(list, run, name, packet, nameKind);
    return error;
}

// A name that is given twice is bound anew; assigning would write into the first caller's variable.
EVar* SetOrCreateByRefVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet) {
    auto* parameter = new (std::nothrow) EByRefParmVar;
    if (!parameter) return nullptr;
    parameter->SetName(name);
    parameter->BindReference(run, packet);
    if (EVar* former = FindVarByName(list, name)) {
        // The new parameter goes in right behind the former one, which is then removed, so it
        // keeps the same position for FindVarByIndex.
        list->InsertAfter(parameter, former);
        list->Remove(former);
        delete former;
    } else {
        list->AddTail(parameter);
    }
    return parameter;
}

// Removes the variable from the list before deleting it, and returns how many were deleted, 0 or
// 1.
static int32_t DeleteVar(EVarList* list, EVar* variable) {
    if (!variable) return 0;
    delete list->Remove(variable);
    return 1;
}
int32_t DeleteVarByName(EVarList* list, const char* name) {
    return DeleteVar(list, FindVarByName(list, name));
}
int32_t DeleteVarByIndex(EVarList* list, int32_t index) {
    return DeleteVar(list, FindVarByIndex(list, index));
}

void MarkVarValues(const EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.MarkData();
}
// From here on EVarData::SetData answers ReadOnly for these variables, and copies of them are
// constant too.
int32_t LockVars(EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.flags |= EVarData::Constant;
    return list->count;
}
// The variables stay in the list with empty slots; their cells become loose in the packet pool.
int32_t DetachVarValues(EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.DetachData();
    return list->count;
}

// The names are gathered in a record that this function owns and swapped into `out` only when all
// are there, so after a failure `out` is empty.
int32_t GetVarNames(const EVarList* list, HostStringList* out) {
    OwnedRecord<HostStringList> names;
    *out = {};
    InitStringsList(&names.record, list->count);
    // InitStringsList reports no error itself; a count other than the one asked for shows that it
    // failed.
    if (names.record.count != static_cast<uint32_t>(list->count)) return Status::MemoryFailure;
    char** name = names.record.items;
    for (EVar& variable : Items<EVar>(*list))
        if (!(*name++ = StrDup(View(variable.name)))) return Status::MemoryFailure;
    std::swap(*out, names.record);
    return 0;
}

int32_t LoadPropValsIntoVars(EVarList* list, THRSTR* run, const HostPropValList* values) {
    int32_t error = 0;
    const uint32_t document = values && values->count ? ActiveDocumentOrBook() : 0;
    for (uint32_t i = 0; values && i < values->count; ++i) {
        const HostPropVal& entry = values->items[i];
        if (!entry.identifier.name) continue;
        DPKTSTR* packet = MakeResultFromHostValue(run, nullptr, document, &entry.value, &error,
                                                  ResultMode::Fresh);
        // OwnName makes the variable copy the name, so it does not depend on the host's record
        // afterwards.
        SetOrCreateVar(list, run, entry.identifier.name, packet, EVar::OwnName);
    }
    return error;
}

// The entries decide what is stored: each needs a name that matches a variable with a value. Other
// entries stay as they are, and variables without an entry are passed over.
int32_t StoreVarsToPropVals(EVarList* list, THRSTR*, HostPropValList* values) {
    for (uint32_t i = 0; values && i < values->count; ++i) {
        HostPropVal& entry = values->items[i];
        DPKTSTR* value =
            entry.identifier.name ? FindVarValueByName(list, entry.identifier.name) : nullptr;
        if (value) PacketToHostValue(value, &entry);
    }
    return 0;
}

// ---- Records ----

ZymDataRecord* ZymDataRecord::Clone() const {
    if (!HasStackLeft()) return nullptr;
    std::unique_ptr<ZymDataRecord> copy(new (std::nothrow) ZymDataRecord(*this));
    // A count that differs shows that some variable was not copied. The unique_ptr then deletes
    // the incomplete record.
    if (!copy || copy->count != count) return nullptr;
    const EVar* source = First();
    for (EVar& variable : Items<EVar>(*copy)) {
        // Even an empty source slot gives its copy a cell, because SetData turns null into Integer
        // 0. A copy without a cell therefore means failure, as does a missing name where the
        // source has one.
        if (!variable.data || (source->name && !variable.name)) return nullptr;
        source = source->NextVar();
    }
    return copy.release();
}

// A heading comes first, then one line for each variable: a record with only n, whose text is 5,
// gives DataRecord Count(1) and then n(5).
char* DataRecordToText(ZymDataRecord* record, THRSTR* run) {
    std::string text = FormatText("DataRecord Count(%ld)\n", record->count);
    for (EVar& variable : Items<EVar>(*record))
        text += View(HeapText(variable.FormatNameValue(run)).get());
    return StrDup(text);
}

void DataRecordToStrings(ZymDataRecord* record, HostStringList* out, THRSTR* run) {
    InitStringsList(out, record->count);
    if (!out->count) return;
    uint32_t filled = 0;
    // The strings now belong to `out`. The position advances only when a line was made, so a
    // failure leaves no gap between the others.
    for (EVar& variable : Items<EVar>(*record))
        if (char* text = variable.FormatNameValue(run)) out->items[filled++] = text;
}

// The key depends on the record's kind. A kind without a key gives -1, a record that lacks its key
// gives 0, and otherwise ComparePackets decides.
int32_t CompareDataRecordKey(ZymDataRecord* record, THRSTR*, DPKTSTR* value) {
    const char* key = record->kind == ZymDataRecord::Attribute  ? "AttrName"
                      : record->kind == ZymDataRecord::TextItem ? "TextItemType"
                                                                : nullptr;
    if (!key) return -1;
    DPKTSTR* held = FindVarValueByName(record, key);
    return held ? ComparePackets(held, value, nullptr, 1, 0) : 0;
}
