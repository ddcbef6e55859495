/*
 * Makes, recycles and destroys the cells that carry script values, and copies and reads what they
 * hold. A new cell joins the ring of loose cells at once; a collection empties that ring into the
 * pool, apart from the cells that somebody holds. How a value is copied, freed or tested for truth
 * comes from the row of its type code, so the copying code here needs no cases per type. The
 * readers answer null, false or no name for a type they do not serve.
 */
#include "core/packet.h"

#include <new>

#include "core/conversions.h"
#include "core/data_type_rows.h"
#include "core/engine_services.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/shared_script.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"
#include "hostkit/record_copies.h"

DPKTSTR* DataPacketPool::MakeNew(int32_t* error) {
    auto* cell = new (std::nothrow) DPKTSTR;
    if (error) *error = cell ? 0 : Status::MemoryFailure;
    if (!cell) return nullptr;
    ++made;
    AddLoose(cell);
    return cell;
}

void DataPacketPool::Destroy(DPKTSTR* cell) {
    --made;
    delete cell;
}

// What a released list or record held becomes loose itself, in front of the ring's first cell, so
// taking the first until none is left needs no recursion.
void DataPacketPool::ReleaseLooseCells() {
    // Held cells wait in a second ring, otherwise the loop would meet them again and never find
    // the first one empty. With A held and a list B that contains C, A is set aside, B is
    // recycled, C turns loose and is recycled next, and A returns.
    CellLinks held{&held, &held};
    while (loose.next != &loose) {
        auto* cell = static_cast<DPKTSTR*>(loose.next);
        cell->Unlink();
        if (cell->holders)
            cell->InsertAfter(held);
        else
            Recycle(cell);
    }
    while (held.next != &held) {
        CellLinks* cell = held.next;
        cell->Unlink();
        cell->InsertAfter(loose);
    }
}

void DataPacketPool::Drain() {
    while (free) {
        DPKTSTR* cell = free;
        // The next cell is read before this one is deleted. Both counters fall together, so the
        // number of live cells stays: 10 made and 4 free become 6 and 0.
        free = static_cast<DPKTSTR*>(cell->next);
        --freeCount;
        Destroy(cell);
    }
}

DPKTSTR* DuplicateDataPacket(const DPKTSTR* cell) {
    if (!cell) return nullptr;
    DPKTSTR* copy = AcquireDataPacket();
    // Only a lack of memory discards the copy; with any other status the caller still gets the
    // cell.
    if (!copy || copy->SetCopyOf(*cell) != Status::MemoryFailure) return copy;
    ReleaseDataPacket(copy);
    return nullptr;
}

int32_t DPKTSTR::SetCopyOf(const DPKTSTR& source) {
    const DataTypeRow& row = RowOfDataType(source.typeCode);
    if (row.code == DataType::Null) return SetNull();
    Value copy = source.value;  // made before the old value goes: the source may be a part of it
    const uint32_t owning = row.free ? Owning : 0;
    const int32_t status = row.own ? row.own(copy) : 0;
    if (status == Status::MemoryFailure) {
        // A copy that failed halfway may own some parts already, and no cell has taken them over
        // yet.
        row.free(copy);
        SetNull();
        return status;
    }
    SetNull();
    typeCode = row.code;
    flags |= owning;
    value = copy;
    return status;
}

void DPKTSTR::FreeValue() {
    flags &= ~Owning;  // whoever is freed may look at this cell
    if (auto* free = RowOfDataType(typeCode).free) free(value);
}

void DPKTSTR::ResetToNull() {
    switch (typeCode) {
        // These own nothing but their links, which nobody takes out.
        case DataType::ZymObject:
        case DataType::VarDataPointer:
        case DataType::VarDataReference:
            break;
        default:
            // Without this bit the store in SetNull skips FreeValue, so the value stays with
            // whoever took it.
            flags &= ~Owning;
    }
    SetNull();
}

NameId DPKTSTR::GetNameId() {
    if (typeCode != DataType::VarName) return NoName;
    if (!value.name.id) value.name.id = InternName(View(value.name.text));
    return value.name.id;
}

bool DPKTSTR::GetBoolean() const {
    auto* truth = RowOfDataType(typeCode).truth;
    return truth && truth(value);
}

char* DPKTSTR::GetTextCopy(THRSTR* run) {
    // A fresh result has a text of its own. Taking the pointer out and leaving null keeps the
    // release below from freeing what the caller receives.
    DPKTSTR* text =
        ConvertPacketToType(RunOrCurrent(run), DataType::String, this, nullptr, ResultMode::Fresh);
    if (!text) return nullptr;
    char* copy = std::exchange(text->value.text, nullptr);
    ReleaseDataPacket(text);
    return copy;
}

ZymObjectInterface* DPKTSTR::Object() const {
    switch (typeCode) {
        case DataType::ZymObject:
            return LiveObject(value.object);
        case DataType::SubVar:
            return LiveObject(value.sub.object);
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference:
            return value.objectPointer ? value.objectPointer->object.Get() : nullptr;
    }
    return nullptr;
}

EVarData* DPKTSTR::Slot() const {
    const bool isSlot =
        typeCode == DataType::VarDataPointer || typeCode == DataType::VarDataReference;
    return isSlot ? LinkRecord::Follow<EVarData>(value.slot.target) : nullptr;
}

ZymScript* DPKTSTR::Script() const {
    const LinkRecord* link = typeCode == DataType::ScriptVar ? value.script.script
                             : typeCode == DataType::SubVar  ? value.sub.script
                                                             : nullptr;
    return reinterpret_cast<ZymScript*>(LinkRecord::Follow<SharedScript>(link));
}

void DPKTSTR::DropObjectIfDead() {
    if (!Object()) SetNull();
}

void GetPacketDocumentId(const DPKTSTR* cell, uint32_t* document) {
    // A document found earlier stands, so one variable can be passed over several cells and keeps
    // the first hit.
    if (*document) return;
    switch (cell->typeCode) {
        case DataType::Id:
        case DataType::TextLoc:
        case DataType::TextRange:
        case DataType::ElementRange:
        case DataType::PropertyList:
        case DataType::ElementLoc:
            *document = cell->value.id.document;
    }
}
