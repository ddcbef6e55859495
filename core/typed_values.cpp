/*
 * Puts a tolerant layer over value cells, for callers that may lack a run or a cell. Reads through
 * a DataPacket go through HeldAs, which converts the held cell itself, so asking for a type can
 * change the type of what is held. Its setters go through Put, which offers the held cell to a
 * builder and keeps the cell that comes back. The readers of arguments go through TakeAs, which
 * converts, reads and only then frees and removes the argument.
 */
#include "core/typed_values.h"

#include "core/conversions.h"
#include "core/strings.h"
#include "hostkit/calls.h"

// Callers go on with the returned cell, which may be `packet` itself or another one. A missing
// packet gives null with error 0, just as a missing run does, so error 0 alone does not prove that
// there is a result.
DPKTSTR* ConvertValue(THRSTR* run, uint32_t type, DPKTSTR* packet, int32_t* error, uint32_t mode) {
    if (error) *error = 0;
    run = RunOrCurrent(run);
    return run && packet ? ConvertPacketToType(run, type, packet, error, mode) : nullptr;
}

int32_t ClearValue(DPKTSTR* packet) {
    if (packet) ClearDataPacket(packet);
    return 0;
}
int32_t DropDeadValue(DPKTSTR* packet) {
    if (packet) packet->DropDeadObject();
    return 0;
}
// Unlike ClearValue and DropDeadValue, which answer 0 for a missing cell, this one reports it.
int32_t ResetValueToNull(DPKTSTR* packet) {
    if (!packet) return Status::PacketNotPresent;
    packet->ResetToNull();
    return 0;
}
int32_t SetStringValue(DPKTSTR* packet, const char* text) {
    return packet ? packet->SetString(text) : 0;
}
int32_t AdoptStringsValue(DPKTSTR* packet, HostStringList* list) {
    return packet ? packet->AdoptStrings(list) : 0;
}
void MarkValue(DPKTSTR* packet) {
    if (packet) packet->Mark();
}
void MarkObject(ZymObjectInterface* object) {
    if (object) object->Mark();
}

// ---- DataPacket ----

namespace {

// The value as `type`: the held cell, or the converted one, which the holder keeps from now on.
DPKTSTR* HeldAs(DataPacket* holder, THRSTR* run, uint32_t type, int32_t* error) {
    // A status of its own lets callers pass no `error`, and stays 0 when nothing has to be
    // converted.
    int32_t status = 0;
    DPKTSTR* packet = holder->packet;
    // A cell that has the wanted type already is answered as it is, without a run being needed.
    if (packet && packet->typeCode != type) {
        packet = ConvertValue(run, type, packet, &status);
        if (packet) holder->packet = packet;
    }
    if (error) *error = status;
    return packet;
}

// The caller owns the copy. `error` is written on failure only, because it already holds the
// status of the conversion that came before.
char* CopyText(const char* text, int32_t* error) {
    char* copy = StrDup(View(text));
    if (!copy && error) *error = Status::MemoryFailure;
    return copy;
}

}  // namespace

// A result of 0 may be the held number, but an empty holder or a missing run gives 0 as well, both
// with error 0. The other getters work alike.
int32_t DataPacket::GetInt(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::Integer, error);
    return value ? value->value.integer : 0;
}
uint64_t DataPacket::GetHandle(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::Handle, error);
    return value ? value->value.handle : 0;
}
double DataPacket::GetReal(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::Real, error);
    return value ? value->value.real : 0;
}
HostMetric DataPacket::GetMetric(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::Metric, error);
    return value ? value->value.metric : 0;
}
ZymObjectInterface* DataPacket::GetObject(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::ZymObject, error);
    return value ? value->Object() : nullptr;
}
// The holder keeps its own text, and keeps it as a String: after this call on a held Integer 12, a
// later GetInt has to convert the text back.
char* DataPacket::GetStringCopy(THRSTR* run, int32_t* error) {
    const DPKTSTR* value = HeldAs(this, run, DataType::String, error);
    return value ? CopyText(value->value.text, error) : nullptr;
}
int32_t DataPacket::ConvertTo(THRSTR* run, uint32_t type) {
    int32_t error = 0;
    packet = ConvertValue(run, type, packet, &error);
    return error;
}
int32_t DataPacket::GetObjectDefault(THRSTR* run) {
    run = RunOrCurrent(run);
    if (!run || !IsType(DataType::ZymObject)) return 0;
    // The object is taken from the cell before the call, since GetDefaultValue is given this same
    // holder.
    ObjectCall object{packet->Object()};
    return object ? object->GetDefaultValue(run, this) : 0;
}
int32_t DataPacket::Free() {
    // The holder is emptied before the cell is released, so a second Free finds null and cannot
    // release the cell twice.
    return FreeValue(std::exchange(packet, nullptr));
}

namespace {

// The values stand between the offered cell and the error, where the builders expect them. The
// pack may be empty: SetNull passes no value, SetSubVar passes three.
template <class Builder, class... Values>
int32_t Put(DataPacket* holder, const Builder& builder, THRSTR* run, Values... values) {
    int32_t error = 0;
    holder->packet = builder(run, holder->packet, values..., &error, ResultMode::Reuse);
    return error;
}

}  // namespace

int32_t DataPacket::SetNull(THRSTR* run) {
    return Put(this, MakeValueNull, run);
}
int32_t DataPacket::SetInt(THRSTR* run, int32_t value) {
    return Put(this, MakeValueInteger, run, value);
}
int32_t DataPacket::SetHandle(THRSTR* run, uint64_t value) {
    return Put(this, MakeValueHandle, run, value);
}
int32_t DataPacket::SetReal(THRSTR* run, double value) {
    return Put(this, MakeValueReal, run, value);
}
int32_t DataPacket::SetMetric(THRSTR* run, HostMetric value) {
    return Put(this, MakeValueMetric, run, value);
}
int32_t DataPacket::SetId(THRSTR* run, IdValue id) {
    return Put(this, MakeValueId, run, id);
}
int32_t DataPacket::SetTextLoc(THRSTR* run, const TextLocValue& location) {
    return Put(this, MakeValueTextLoc, run, location);
}
int32_t DataPacket::SetTextRange(THRSTR* run, const TextRangeValue& range) {
    return Put(this, MakeValueTextRange, run, range);
}
int32_t DataPacket::SetElementLoc(THRSTR* run, const ElementLocValue& location) {
    return Put(this, MakeValueElementLoc, run, location);
}
int32_t DataPacket::SetElementRange(THRSTR* run, const ElementRangeValue& range) {
    return Put(this, MakeValueElementRange, run, range);
}
int32_t DataPacket::SetString(THRSTR* run, const char* text) {
    return Put(this, MakeValueString, run, text);
}
// The caller gives up the text with this call: it goes to the cell or, when there is no run, to
// DiscardValue.
int32_t DataPacket::AdoptString(THRSTR* run, char* text) {
    return Put(this, MakeValueAdoptString, run, text);
}
int32_t DataPacket::SetStrings(THRSTR* run, const HostStringList* list) {
    return Put(this, MakeValueStrings, run, list);
}
int32_t DataPacket::AdoptStrings(THRSTR* run, HostStringList* list) {
    return Put(this, MakeValueAdoptStrings, run, list);
}
int32_t DataPacket::SetInts(THRSTR* run, const HostIntList* list) {
    return Put(this, MakeValueInts, run, list);
}
int32_t DataPacket::AdoptInts(THRSTR* run, HostIntList* list) {
    return Put(this, MakeValueAdoptInts, run, list);
}
int32_t DataPacket::SetVarDataReference(THRSTR* run, EVarData* slot) {
    return Put(this, MakeValueVarDataReference, run, slot);
}
int32_t DataPacket::SetObject(THRSTR* run, ZymObjectInterface* object) {
    return Put(this, MakeValueZymObject, run, object);
}
int32_t DataPacket::SetObjectReference(THRSTR* run, ZymObjectInterface* object) {
    // The run is asked for first because the builder answers null without one, and Put would store
    // that null over the held cell.
    return RunOrCurrent(run) ? Put(this, MakeValueZymObjectReference, run, object) : 0;
}
int32_t DataPacket::SetSubVar(THRSTR* run, ZymObjectInterface* object, const char* subName) {
    return Put(this, MakeValueSubVar, run, object, subName, static_cast<DPKTSTR*>(nullptr));
}

// ---- Arguments ----

namespace {

// A missing list, a negative index and one past the end all count as a missing argument, so the
// readers need no range checks.
DPKTSTR* ArgumentAt(const NamedArgList* list, int32_t index) {
    return list && index >= 0 && index < list->count ? list->items[index].value : nullptr;
}

// Reads an argument as a type and consumes it; one that cannot be converted stays.
template <class Read>
auto TakeAs(THRSTR* run, NamedArgList* list, int32_t index, uint32_t type, int32_t* error,
            Read read) -> decltype(read(*list->items->value)) {
    if (error) *error = 0;
    DPKTSTR* argument = ArgumentAt(list, index);
    DPKTSTR* converted = argument ? ConvertValue(run, type, argument, error) : nullptr;
    // The empty result is 0 or null, and the argument is still in the list for another try as a
    // different type.
    if (!converted) return {};
    // Read while both cells are alive, because the result may be copied or moved out of the
    // converted one.
    auto result = read(*converted);
    // A separate converted cell is in no list and must be freed here. When the conversion reused
    // the argument, the next line frees it, and freeing it here too would release it twice.
    if (converted != argument) FreeValue(converted);
    FreeValue(list->Take(index));
    return result;
}

}  // namespace

uint32_t GetArgType(const NamedArgList* list, int32_t index) {
    const DPKTSTR* argument = ArgumentAt(list, index);
    return argument ? argument->typeCode : 0;
}
int32_t TakeArgAsInt(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error) {
    return TakeAs(run, list, index, DataType::Integer, error,
                  [](DPKTSTR& packet) { return packet.value.integer; });
}
double TakeArgAsReal(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error) {
    return TakeAs(run, list, index, DataType::Real, error,
                  [](DPKTSTR& packet) { return packet.value.real; });
}
char* TakeArgAsString(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error) {
    // The text has to be copied because the cell is freed right after the read. If the copy fails,
    // the result is null with Status::MemoryFailure, yet the argument is consumed.
    return TakeAs(run, list, index, DataType::String, error,
                  [=](DPKTSTR& packet) { return CopyText(packet.value.text, error); });
}
char* TakeArgStringNoCopy(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error) {
    return TakeAs(run, list, index, DataType::String, error, [=](DPKTSTR& packet) {
        const bool isOurs = packet.IsReusable();
        // The text of a reusable cell is moved out, leaving null behind, so that freeing the cell
        // does not free what the caller receives. Other cells keep their text and the caller gets
        // a copy.
        return isOurs ? std::exchange(packet.value.text, nullptr)
                      : CopyText(packet.value.text, error);
    });
}

// ---- Services ----

int32_t CallSubVarValue(THRSTR* run, DPKTSTR* value, NamedArgList* arguments) {
    run = RunOrCurrent(run);
    if (!run || !value || value->typeCode != DataType::SubVar) return 0;
    return engineServices.callSub(run, value, arguments);
}
int32_t PrintToHostConsole(const char* text) {
    HostPrintToConsole(text);
    return 0;
}

uint32_t FindDataTypeCode(const char* name) {
    static constexpr struct {
        uint32_t code;
        const char* name;
    } names[] = {
        {DataType::Id, "Id"},         {DataType::Integer, "Integer"},
        {DataType::Handle, "Handle"}, {DataType::Ints, "Ints"},
        {DataType::Metric, "Metric"}, {DataType::Metrics, "Metrics"},
        {DataType::String, "String"}, {DataType::Strings, "Strings"},
        {DataType::UBytes, "UBytes"}, {DataType::UInts, "UInts"},
    };
    // Case is ignored, so "integer" finds DataType::Integer. A missing name matches no row, and
    // neither does a type outside the table, such as "Real".
    for (const auto& row : names)
        if (name && StrEqualNoCase(row.name, name)) return row.code;
    return 0;
}
