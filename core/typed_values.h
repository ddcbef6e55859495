// Values for code that has no use for cells as such: script objects, above all.
//
// A missing run means the current one. Without any run nothing is made: null or 0, with error 0.
#pragma once

#include "core/data_packet.h"
#include "core/engine_services.h"
#include "core/named_arguments.h"
#include "core/result_packets.h"
#include "core/zym_object.h"

// ---- Cells ----

inline DPKTSTR* NewValue(int32_t* error = nullptr) {
    return AcquireDataPacket(error);
}
inline int32_t FreeValue(DPKTSTR* packet) {
    return ReleaseDataPacket(packet);
}
inline DPKTSTR* CopyValue(const DPKTSTR* packet) {
    return DuplicateDataPacket(packet);
}
DPKTSTR* ConvertValue(THRSTR* run, uint32_t type, DPKTSTR* packet, int32_t* error = nullptr,
                      uint32_t mode = ResultMode::Reuse);
int32_t ClearValue(DPKTSTR* packet);
int32_t DropDeadValue(DPKTSTR* packet);
int32_t ResetValueToNull(DPKTSTR* packet);
int32_t SetStringValue(DPKTSTR* packet, const char* text);
int32_t AdoptStringsValue(DPKTSTR* packet, HostStringList* list);
void MarkValue(DPKTSTR* packet);
void MarkObject(ZymObjectInterface* object);

// ---- Builders: those of core/result_packets.h, for a run that may be left out ----

template <auto Setter, uint32_t ForcedMode, class... Values>
struct NewTypedValue {
    DPKTSTR* operator()(THRSTR* run, DPKTSTR* offered, Values... values, int32_t* error = nullptr,
                        uint32_t mode = ResultMode::Reuse) const {
        if (error) *error = 0;
        run = RunOrCurrent(run);
        if (!run) {
            DiscardValue<Setter>(values...);
            return nullptr;
        }
        return ResultBuilderOf<Setter, ForcedMode, Values...>{}(run, offered, values..., error,
                                                                mode);
    }
};
template <auto Setter, uint32_t ForcedMode, class... Values>
constexpr NewTypedValue<Setter, ForcedMode, Values...> ForAnyRun(
    const ResultBuilderOf<Setter, ForcedMode, Values...>&) {
    return {};
}

inline constexpr auto MakeValueNull = ForAnyRun(MakeResultNull);
inline constexpr auto MakeValueInteger = ForAnyRun(MakeResultInteger);
inline constexpr auto MakeValueHandle = ForAnyRun(MakeResultHandle);
inline constexpr auto MakeValueReal = ForAnyRun(MakeResultReal);
inline constexpr auto MakeValueMetric = ForAnyRun(MakeResultMetric);
inline constexpr auto MakeValueId = ForAnyRun(MakeResultId);
inline constexpr auto MakeValueTextLoc = ForAnyRun(MakeResultTextLoc);
inline constexpr auto MakeValueTextRange = ForAnyRun(MakeResultTextRange);
inline constexpr auto MakeValueElementLoc = ForAnyRun(MakeResultElementLoc);
inline constexpr auto MakeValueElementRange = ForAnyRun(MakeResultElementRange);
inline constexpr auto MakeValueString = ForAnyRun(MakeResultString);
inline constexpr auto MakeValueAdoptString = ForAnyRun(MakeResultAdoptString);
inline constexpr auto MakeValueStrings = ForAnyRun(MakeResultStrings);
inline constexpr auto MakeValueAdoptStrings = ForAnyRun(MakeResultAdoptStrings);
inline constexpr auto MakeValueInts = ForAnyRun(MakeResultInts);
inline constexpr auto MakeValueAdoptInts = ForAnyRun(MakeResultAdoptInts);
inline constexpr auto MakeValueVarDataReference = ForAnyRun(MakeResultVarDataReference);
inline constexpr auto MakeValueZymObject = ForAnyRun(MakeResultZymObject);
inline constexpr auto MakeValueZymObjectReference = ForAnyRun(MakeResultZymObjectReferenceTo);
inline constexpr auto MakeValueSubVar = ForAnyRun(MakeResultSubVar);

// ---- Services ----

// Calls the Sub that a value of type 132 refers to; 0 for any other value.
int32_t CallSubVarValue(THRSTR* run, DPKTSTR* value, NamedArgList* arguments);
int32_t PrintToHostConsole(const char* text);
// The code of a type that crosses to extension libraries by name; 0 when there is none.
uint32_t FindDataTypeCode(const char* name);
