// The builders of results: `MakeResultInteger(run, offered, 5, &error, mode)`.
//
// A builder takes a cell from the pool, or in mode 2 the cell that the caller offers when that is
// free to be reused, and stores one value in it with the setter of its type. It answers the cell,
// or null with -2801. Adopt... takes over what it is given, with or without success. One row below
// is one builder.
#pragma once

#include <functional>

#include "core/packet.h"
#include "core/status.h"

namespace ResultMode {
inline constexpr uint32_t Reuse = 2;
inline constexpr uint32_t Fresh = 3;
}  // namespace ResultMode

inline DPKTSTR* AcquirePacket(THRSTR*, int32_t* error = nullptr) {
    return AcquireDataPacket(error);
}
inline int32_t ReleasePacket(THRSTR*, DPKTSTR* packet) {
    return ReleaseDataPacket(packet);
}
// A cell that the caller may change: the given one when it is loose, a copy when a slot owns it.
DPKTSTR* CopyPacketIfBound(THRSTR* run, DPKTSTR* packet, int32_t* error = nullptr);
// The cell for a result, cleared.
DPKTSTR* ReuseOrAcquirePacket(THRSTR* run, DPKTSTR* offered, int32_t* error, uint32_t mode);

// For a value without a cell: what it was to take over goes.
template <auto Setter, class... Values>
void DiscardValue(Values... values) {
    DPKTSTR unused;
    std::invoke(Setter, &unused, values...);
    unused.SetNull();
}

// A setter is a member of the cell, or a function that takes the cell first.
template <auto Setter, uint32_t ForcedMode, class... Values>
struct ResultBuilderOf {
    // The offered cell keeps its old value until the new one is made, which may be a part of it.
    DPKTSTR* operator()(THRSTR*, DPKTSTR* offered, Values... values, int32_t* error = nullptr,
                        uint32_t mode = ResultMode::Reuse) const {
        const bool reuse = (ForcedMode ? ForcedMode : mode) != ResultMode::Fresh && offered &&
                           offered->IsReusable();
        int32_t status = 0;
        DPKTSTR* packet = reuse ? offered : AcquireDataPacket(&status);
        // A setter that refuses a missing source leaves Null, which is no failure here.
        if (!packet)
            DiscardValue<Setter>(values...);
        else if (std::invoke(Setter, packet, values...) == Status::MemoryFailure)
            status = Status::MemoryFailure;
        if (error) *error = status;
        return packet;
    }
};

template <auto Setter, uint32_t ForcedMode = 0, class Signature = decltype(Setter)>
struct ResultBuilder;
template <auto Setter, uint32_t ForcedMode, class... Values>
struct ResultBuilder<Setter, ForcedMode, int32_t (DPKTSTR::*)(Values...)>
    : ResultBuilderOf<Setter, ForcedMode, Values...> {};
template <auto Setter, uint32_t ForcedMode, class... Values>
struct ResultBuilder<Setter, ForcedMode, int32_t (*)(DPKTSTR*, Values...)>
    : ResultBuilderOf<Setter, ForcedMode, Values...> {};

inline constexpr ResultBuilder<&DPKTSTR::SetNull> MakeResultNull;
inline constexpr ResultBuilder<&DPKTSTR::SetVarName> MakeResultVarName;
inline constexpr ResultBuilder<&DPKTSTR::AdoptVarName> MakeResultAdoptVarName;
inline constexpr ResultBuilder<&DPKTSTR::SetInteger> MakeResultInteger;
inline constexpr ResultBuilder<&DPKTSTR::SetHandle> MakeResultHandle;
inline constexpr ResultBuilder<&DPKTSTR::SetReal> MakeResultReal;
inline constexpr ResultBuilder<&DPKTSTR::SetMetric> MakeResultMetric;
inline constexpr ResultBuilder<&DPKTSTR::SetId> MakeResultId;
inline constexpr ResultBuilder<&DPKTSTR::SetString> MakeResultString;
inline constexpr ResultBuilder<&DPKTSTR::AdoptString> MakeResultAdoptString;
inline constexpr ResultBuilder<&DPKTSTR::SetStrings> MakeResultStrings;
inline constexpr ResultBuilder<&DPKTSTR::AdoptStrings> MakeResultAdoptStrings;
inline constexpr ResultBuilder<&DPKTSTR::SetMetrics> MakeResultMetrics;
inline constexpr ResultBuilder<&DPKTSTR::AdoptMetrics> MakeResultAdoptMetrics;
inline constexpr ResultBuilder<&DPKTSTR::SetInts> MakeResultInts;
inline constexpr ResultBuilder<&DPKTSTR::AdoptInts> MakeResultAdoptInts;
inline constexpr ResultBuilder<&DPKTSTR::SetUInts> MakeResultUInts;
inline constexpr ResultBuilder<&DPKTSTR::AdoptUInts> MakeResultAdoptUInts;
inline constexpr ResultBuilder<&DPKTSTR::SetUBytes> MakeResultUBytes;
inline constexpr ResultBuilder<&DPKTSTR::AdoptUBytes> MakeResultAdoptUBytes;
inline constexpr ResultBuilder<&DPKTSTR::SetPoints> MakeResultPoints;
inline constexpr ResultBuilder<&DPKTSTR::AdoptPoints> MakeResultAdoptPoints;
inline constexpr ResultBuilder<&DPKTSTR::SetTabs> MakeResultTabs;
inline constexpr ResultBuilder<&DPKTSTR::AdoptTabs> MakeResultAdoptTabs;
inline constexpr ResultBuilder<&DPKTSTR::SetTextLoc> MakeResultTextLoc;
inline constexpr ResultBuilder<&DPKTSTR::SetTextRange> MakeResultTextRange;
inline constexpr ResultBuilder<&DPKTSTR::SetElementLoc> MakeResultElementLoc;
inline constexpr ResultBuilder<&DPKTSTR::SetElementRange> MakeResultElementRange;
inline constexpr ResultBuilder<&DPKTSTR::SetTab> MakeResultTab;
inline constexpr ResultBuilder<&DPKTSTR::SetPoint> MakeResultPoint;
inline constexpr ResultBuilder<&DPKTSTR::SetFont> MakeResultFont;
inline constexpr ResultBuilder<&DPKTSTR::SetFontList> MakeResultFontList;
inline constexpr ResultBuilder<&DPKTSTR::AdoptFontList> MakeResultAdoptFontList;
inline constexpr ResultBuilder<&DPKTSTR::SetCombinedFont> MakeResultCombinedFont;
inline constexpr ResultBuilder<&DPKTSTR::SetCombinedFontRecord> MakeResultCombinedFontRecord;
inline constexpr ResultBuilder<&DPKTSTR::SetCombinedFontListRecord> MakeResultCombinedFontList;
inline constexpr ResultBuilder<&DPKTSTR::AdoptCombinedFontListRecord>
    MakeResultAdoptCombinedFontList;
inline constexpr ResultBuilder<&DPKTSTR::SetFromHostValue> MakeResultFromHostValue;
inline constexpr ResultBuilder<&DPKTSTR::SetProperty> MakeResultProperty;
inline constexpr ResultBuilder<&DPKTSTR::AdoptProperty> MakeResultAdoptProperty;
inline constexpr ResultBuilder<&DPKTSTR::SetPropertyRecord> MakeResultPropertyRecord;
inline constexpr ResultBuilder<&DPKTSTR::AdoptPropertyRecord> MakeResultAdoptPropertyRecord;
inline constexpr ResultBuilder<&DPKTSTR::SetPropertyList> MakeResultPropertyList;
inline constexpr ResultBuilder<&DPKTSTR::AdoptPropertyList> MakeResultAdoptPropertyList;
inline constexpr ResultBuilder<&DPKTSTR::SetPropertyListRecord> MakeResultPropertyListRecord;
inline constexpr ResultBuilder<&DPKTSTR::AdoptPropertyListRecord> MakeResultAdoptPropertyListRecord;
inline constexpr ResultBuilder<&DPKTSTR::SetVarDataReference> MakeResultVarDataReference;
inline constexpr ResultBuilder<&DPKTSTR::SetVarDataPointer> MakeResultVarDataPointer;
inline constexpr ResultBuilder<&DPKTSTR::MakeDataPacketReferenceTo> MakeResultDataPacketReferenceTo;
inline constexpr ResultBuilder<&DPKTSTR::MakeFrameObjectReferenceTo>
    MakeResultFrameObjectReferenceTo;
inline constexpr ResultBuilder<&DPKTSTR::SetSubVar> MakeResultSubVar;
inline constexpr ResultBuilder<&DPKTSTR::SetSubVarByName> MakeResultSubVarByName;
inline constexpr ResultBuilder<&DPKTSTR::AdoptSubVarByName> MakeResultAdoptSubVarByName;
inline constexpr ResultBuilder<&DPKTSTR::SetLibVar> MakeResultLibVar;
inline constexpr ResultBuilder<&DPKTSTR::AdoptLibVar> MakeResultAdoptLibVar;
inline constexpr ResultBuilder<&DPKTSTR::SetAttribute> MakeResultAttribute;
inline constexpr ResultBuilder<&DPKTSTR::SetAttributes> MakeResultAttributes;
inline constexpr ResultBuilder<&DPKTSTR::AdoptAttributes> MakeResultAdoptAttributes;
inline constexpr ResultBuilder<&DPKTSTR::SetAttributeEx> MakeResultAttributeEx;
inline constexpr ResultBuilder<&DPKTSTR::SetAttributesEx> MakeResultAttributesEx;
inline constexpr ResultBuilder<&DPKTSTR::AdoptAttributesEx> MakeResultAdoptAttributesEx;
inline constexpr ResultBuilder<&DPKTSTR::SetAttributeDef> MakeResultAttributeDef;
inline constexpr ResultBuilder<&DPKTSTR::SetAttributeDefs> MakeResultAttributeDefs;
inline constexpr ResultBuilder<&DPKTSTR::AdoptAttributeDefs> MakeResultAdoptAttributeDefs;
inline constexpr ResultBuilder<&DPKTSTR::SetDataRecord> MakeResultDataRecord;
inline constexpr ResultBuilder<&DPKTSTR::AdoptDataRecord> MakeResultAdoptDataRecord;
inline constexpr ResultBuilder<&DPKTSTR::SetDataList> MakeResultDataList;
inline constexpr ResultBuilder<&DPKTSTR::AdoptDataList> MakeResultAdoptDataList;
inline constexpr ResultBuilder<&DPKTSTR::SetStructReadObject> MakeResultStructReadObject;
inline constexpr ResultBuilder<&DPKTSTR::SetStructWriteObject> MakeResultStructWriteObject;
inline constexpr ResultBuilder<&DPKTSTR::SetTextItemRecord> MakeResultTextItem;
inline constexpr ResultBuilder<&DPKTSTR::SetTextItemListRecord> MakeResultTextItemList;
inline constexpr ResultBuilder<&DPKTSTR::AdoptTextItemListRecord> MakeResultAdoptTextItemList;
inline constexpr ResultBuilder<&DPKTSTR::SetElementCatalog> MakeResultElementCatalog;
inline constexpr ResultBuilder<&DPKTSTR::SetElementCatalogEntryRecord>
    MakeResultElementCatalogEntry;
inline constexpr ResultBuilder<&DPKTSTR::SetFile> MakeResultFile;

// ---- Setters with a mode or a kind of their own ----

template <auto Setter, uint32_t Mode, class Source>
int32_t SetInMode(DPKTSTR* packet, Source* source) {
    return (packet->*Setter)(source, Mode);
}
template <auto Setter, class Path>
int32_t SetScriptByPath(DPKTSTR* packet, Path* path, ZymScript* script) {
    return (packet->*Setter)(path, script, 2);
}
inline int32_t SetOwnedScript(DPKTSTR* packet, ZymScript* script) {
    return packet->AdoptScriptVar(nullptr, script, 5);
}

inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetDataPacketReference, ResultMode::Fresh, E_DataPacketPointer>>
    MakeResultDataPacketReferenceCopy;
inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetFrameObjectReference, ResultMode::Fresh, E_FrameObjectPointer>>
    MakeResultFrameObjectReferenceCopy;
inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetFrameObjectReference, ResultMode::Reuse, E_FrameObjectPointer>>
    MakeResultFrameObjectReference;
inline constexpr ResultBuilder<&SetScriptByPath<&DPKTSTR::SetScriptVar, const char>>
    MakeResultScriptVar;
inline constexpr ResultBuilder<&SetScriptByPath<&DPKTSTR::AdoptScriptVar, char>>
    MakeResultAdoptScriptVar;
inline constexpr ResultBuilder<&SetOwnedScript> MakeResultOwnedScriptVar;

// A script object is never written into the cell that refers to it: these always take a new one.
inline constexpr ResultBuilder<&DPKTSTR::AttachZymObject, ResultMode::Fresh> MakeResultZymObject;
inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetZymObject, ResultMode::Fresh, ZymObjectInterface>, ResultMode::Fresh>
    MakeResultZymObjectCopy;
inline constexpr ResultBuilder<&DPKTSTR::MakeZymObjectReferenceTo, ResultMode::Fresh>
    MakeResultZymObjectReferenceTo;
inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetZymObjectReference, ResultMode::Fresh, E_ZymObjectPointer>,
    ResultMode::Fresh>
    MakeResultZymObjectReferenceCopy;
inline constexpr ResultBuilder<&DPKTSTR::MakeZymObjectPointerTo, ResultMode::Fresh>
    MakeResultZymObjectPointerTo;
inline constexpr ResultBuilder<
    &SetInMode<&DPKTSTR::SetZymObjectPointer, ResultMode::Reuse, E_ZymObjectPointer>,
    ResultMode::Fresh>
    MakeResultZymObjectPointer;
