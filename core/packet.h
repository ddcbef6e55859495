// The value cell. Every value of a script, at every border of the engine, is one `DPKTSTR`.
//
// Who owns a cell:
// - A cell with a `binding` belongs to that slot (`EVarData`) and to nobody else. Only the
//   slot sets and clears `binding`; setting or clearing the value leaves it alone.
// - A cell without a binding is loose: a temporary. Assigning it to a slot hands it over. A loose
//   cell that nobody holds goes at the next collection, so whoever keeps one across code that can
//   run a script holds it with a `PacketGuard`. Holds are counted; a cell with holders is neither
//   released nor reused in place by somebody else.
// - Released cells wait in a pool of at most 60.
//
// Values that refer to something with a life of its own (slots, script objects, scripts) hold a
// link (core/link.h), so that they read Null once it is gone.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <utility>

#include "core/data_types.h"
#include "core/growing_text.h"
#include "core/link.h"
#include "core/value_records.h"

class EVarData;
class ZymDataRecord;
class ZymDataList;
class ZymObjectInterface;
class E_PointerBase;
class E_DataPacketPointer;
class E_FrameObjectPointer;
class E_ZymObjectPointer;
class DPKTSTR;
struct HostPropertyRow;
struct THRSTR;

// Where a cell stands: in the ring of loose cells, in the pool, or, while a slot owns it, nowhere.
struct CellLinks {
    CellLinks* next;
    CellLinks* previous;

    void InsertAfter(CellLinks& place) {
        next = place.next;
        previous = &place;
        next->previous = this;
        place.next = this;
    }
    void Unlink() {
        next->previous = previous;
        previous->next = next;
    }
};

class DPKTSTR : private CellLinks {
  public:
    DPKTSTR() = default;
    DPKTSTR(const DPKTSTR&) = delete;
    DPKTSTR& operator=(const DPKTSTR&) = delete;

    // Bits of `flags`. The first three are the expression evaluator's.
    static constexpr uint32_t Held = 2;  // true while `holders` is above 0
    static constexpr uint32_t CommaBuilt = 4;
    static constexpr uint32_t ArgumentList = 8;
    static constexpr uint32_t Owning = 16;          // the value has something to free
    static constexpr uint32_t ReleasePending = 32;  // released while somebody held the cell
    static constexpr uint32_t Growing = 64;         // `value.growing` is valid

    uint32_t typeCode = DataType::Integer;
    uint32_t flags = 0;
    uint32_t mark = 0;
    uint32_t holders = 0;
    EVarData* binding = nullptr;  // written by EVarData only
    union Value {
        int32_t integer;
        HostMetric metric;
        double real;
        char* text;
        NameValue name;  // 201; its text is also `text`
        GrowingText growing;
        IdValue id;
        uint64_t handle;
        TextLocValue textLoc;
        TextRangeValue textRange;
        ElementLocValue elementLoc;
        ElementRangeValue elementRange;
        HostStringList strings;
        HostIntList ints;
        HostUIntList uints;
        HostMetricList metrics;
        HostByteList bytes;
        HostPointList points;
        HostTabList tabs;
        HostFontList fonts;
        HostAttributeList attributes;
        HostAttributeExList attributesEx;
        HostAttributeDefList attributeDefs;
        HostTab tab;
        HostPoint point;
        HostFont font;
        HostAttribute attribute;
        HostAttributeEx attributeEx;
        HostAttributeDef* attributeDef;
        CombinedFontValue combinedFont;
        CombinedFontListValue combinedFonts;
        ElementCatalogEntryValue catalogEntry;
        ElementCatalogValue elementCatalog;
        PropertyValue property;
        PropertyListValue propertyList;
        TextItemValue textItem;
        TextItemListValue textItems;
        ScriptVarValue script;
        LibVarValue library;
        SubVarValue sub;
        ZymDataRecord* record;
        ZymDataList* list;
        LinkRecord* object;  // 112; of a ZymObjectInterface, counted
        SlotValue slot;      // 202 and 203
        E_PointerBase* pointer;
        E_DataPacketPointer* packetPointer;  // 204, 205
        E_FrameObjectPointer* framePointer;  // 206, 207
        E_ZymObjectPointer* objectPointer;   // 208, 209
    } value{};

    bool IsNull() const { return typeCode == DataType::Null; }
    bool IsBound() const { return binding != nullptr; }
    bool IsReference() const {
        return typeCode >= DataType::VarDataReference && typeCode <= DataType::ZymObjectReference &&
               (typeCode & 1);
    }
    // May an operation write its result into this cell? Not into a variable's, nor into one that
    // somebody beside the caller holds.
    bool IsReusable() const { return !binding && holders <= 1; }

    // The number of a name that is given as such; NoName for any other value.
    NameId GetNameId();

    // What the value refers to; null when it refers to nothing of that kind or the target is gone.
    ZymObjectInterface* Object() const;  // of 112, 208, 209 and of a bound SubVar
    EVarData* Slot() const;              // of 202, 203
    ZymScript* Script() const;           // of 130 and 132

    // The text form as a new heap text; null when there is none. A null run means the current one.
    char* GetTextCopy(THRSTR* run);
    bool GetBoolean() const;

    // Setters: each frees the old value, keeps `binding` and `holders`, and answers 0 or a negative
    // code. Set... stores a deep copy, Adopt... takes over what it is given.
    int32_t SetNull() { return Store(DataType::Null, &Value::handle, uint64_t{0}); }
    int32_t SetInteger(int32_t number) { return Store(DataType::Integer, &Value::integer, number); }
    int32_t SetMetric(HostMetric metric) { return Store(DataType::Metric, &Value::metric, metric); }
    int32_t SetReal(double number) { return Store(DataType::Real, &Value::real, number); }
    int32_t SetHandle(uint64_t handle) { return Store(DataType::Handle, &Value::handle, handle); }
    int32_t SetFile(int32_t channel) { return Store(DataType::File, &Value::integer, channel); }
    int32_t SetOperatorToken(int32_t code) {
        return Store(DataType::OperatorToken, &Value::integer, code);
    }
    int32_t SetString(const char* text);
    int32_t AdoptString(char* text);
    int32_t SetVarName(const char* text);
    int32_t AdoptVarName(char* text);
    int32_t SetId(IdValue id);
    int32_t SetPoint(HostPoint point);
    int32_t SetTextLoc(const TextLocValue& location);
    int32_t SetTextRange(const TextRangeValue& range);
    int32_t SetElementLoc(const ElementLocValue& location);
    int32_t SetElementRange(const ElementRangeValue& range);
    int32_t SetFont(const HostFont& font);
    int32_t SetCombinedFont(uint32_t document, const HostCombinedFont& font);
    int32_t SetCombinedFontRecord(const CombinedFontValue& font);
    int32_t SetElementCatalogEntry(uint32_t document, const HostElementCatalogEntry& entry);
    int32_t SetElementCatalogEntryRecord(const ElementCatalogEntryValue& entry);
    int32_t SetTab(const HostTab& tab);
    int32_t SetInts(const HostIntList* list);
    int32_t AdoptInts(HostIntList* list);
    int32_t SetMetrics(const HostMetricList* list);
    int32_t AdoptMetrics(HostMetricList* list);
    int32_t SetStrings(const HostStringList* list);
    int32_t AdoptStrings(HostStringList* list);
    int32_t SetPoints(const HostPointList* list);
    int32_t AdoptPoints(HostPointList* list);
    int32_t SetTabs(const HostTabList* list);
    int32_t AdoptTabs(HostTabList* list);
    int32_t SetUInts(const HostUIntList* list);
    int32_t AdoptUInts(HostUIntList* list);
    int32_t SetUBytes(const HostByteList* list);
    int32_t AdoptUBytes(HostByteList* list);
    int32_t SetFontList(const HostFontList* list);
    int32_t AdoptFontList(HostFontList* list);
    int32_t SetAttribute(const HostAttribute* attribute);
    int32_t SetAttributes(const HostAttributeList* list);
    int32_t AdoptAttributes(HostAttributeList* list);
    int32_t SetAttributeEx(const HostAttributeEx* attribute);
    int32_t SetAttributesEx(const HostAttributeExList* list);
    int32_t AdoptAttributesEx(HostAttributeExList* list);
    int32_t SetAttributeDef(const HostAttributeDef* definition);
    int32_t SetAttributeDefs(const HostAttributeDefList* list);
    int32_t AdoptAttributeDefs(HostAttributeDefList* list);
    int32_t SetProperty(uint32_t document, const HostPropVal* property);
    int32_t AdoptProperty(uint32_t document, HostPropVal* property);
    int32_t SetPropertyRecord(const PropertyValue* property);
    int32_t AdoptPropertyRecord(PropertyValue* property);
    int32_t SetPropertyList(uint32_t document, const HostPropValList* list);
    int32_t AdoptPropertyList(uint32_t document, HostPropValList* list);
    int32_t SetPropertyListRecord(const PropertyListValue* list);
    int32_t AdoptPropertyListRecord(PropertyListValue* list);
    int32_t SetTextItem(uint32_t document, const HostTextItem* item);
    int32_t SetTextItemRecord(const TextItemValue* item);
    int32_t SetTextItemListRecord(const TextItemListValue* list);
    int32_t AdoptTextItemListRecord(TextItemListValue* list);
    int32_t SetCombinedFontListRecord(const CombinedFontListValue* list);
    int32_t AdoptCombinedFontListRecord(CombinedFontListValue* list);
    int32_t SetElementCatalog(const ElementCatalogValue* catalog);
    int32_t SetDataRecord(const ZymDataRecord* record);
    int32_t AdoptDataRecord(ZymDataRecord* record);
    int32_t SetDataList(const ZymDataList* list);
    int32_t AdoptDataList(ZymDataList* list);
    int32_t SetStructReadObject(uint64_t handle);
    int32_t SetStructWriteObject(uint64_t handle);
    int32_t SetLibVar(const char* path);
    int32_t AdoptLibVar(char* path);
    int32_t SetScriptVar(const char* path, ZymScript* script, uint32_t kind);
    int32_t AdoptScriptVar(char* path, ZymScript* script, uint32_t kind);
    int32_t SetSubVar(ZymObjectInterface* object, const char* subName, DPKTSTR* methodData);
    int32_t SetSubVarByName(const char* scriptName, const char* subName, ZymScript* script,
                            ZymProc* procedure);
    int32_t AdoptSubVarByName(char* scriptName, char* subName, ZymScript* script,
                              ZymProc* procedure);
    int32_t SetVarDataPointer(EVarData* slot);
    int32_t SetVarDataReference(EVarData* slot);
    int32_t MakeDataPacketPointerTo(DPKTSTR* target);
    int32_t MakeDataPacketReferenceTo(DPKTSTR* target);
    int32_t SetDataPacketPointer(E_DataPacketPointer* pointer, uint32_t mode);
    int32_t SetDataPacketReference(E_DataPacketPointer* pointer, uint32_t mode);
    int32_t MakeFrameObjectPointerTo(IdValue id, const HostPropertyRow* property);
    int32_t MakeFrameObjectReferenceTo(IdValue id, const HostPropertyRow* property);
    int32_t SetFrameObjectPointer(E_FrameObjectPointer* pointer, uint32_t mode);
    int32_t SetFrameObjectReference(E_FrameObjectPointer* pointer, uint32_t mode);
    int32_t MakeZymObjectPointerTo(ZymObjectInterface* object);
    int32_t MakeZymObjectReferenceTo(ZymObjectInterface* object);
    int32_t SetZymObjectPointer(E_ZymObjectPointer* pointer, uint32_t mode);
    int32_t SetZymObjectReference(E_ZymObjectPointer* pointer, uint32_t mode);
    int32_t AttachZymObject(ZymObjectInterface* object);
    int32_t SetZymObject(ZymObjectInterface* object, uint32_t mode);
    int32_t SetFromHostValue(uint32_t document, const HostTypedValue* value);

    // A deep copy of another cell's value.
    int32_t SetCopyOf(const DPKTSTR& source);

    // The text of a String, to be walked through or changed without looking at all of it each time.
    GrowingText& MeasuredText() {
        if (!(flags & Growing)) value.growing.Measure();
        flags |= Growing;
        return value.growing;
    }

    // Forgets the value without freeing it, for code that took it out of the cell.
    void ResetToNull();
    // A value that refers to a script object which is gone becomes Null.
    void DropDeadObject() {
        if (typeCode == DataType::ZymObject || typeCode == DataType::ZymObjectPointer ||
            typeCode == DataType::ZymObjectReference)
            DropObjectIfDead();
    }
    // For a collection: the value's references to script objects count as the marking object's.
    void Mark();

  private:
    friend class EVarData;
    friend struct DataPacketPool;

    // Every setter ends here: the old value goes, the new one stands.
    template <class Content>
    int32_t Store(uint32_t type, Content Value::*field, Content content, uint32_t owning = 0) {
        if (flags & Owning) FreeValue();
        typeCode = type;
        flags = (flags & Held) | owning;
        value.*field = content;
        return 0;
    }
    template <class Content>
    int32_t StoreCopy(uint32_t type, Content Value::*field, const Content* source);
    template <class Content>
    int32_t StoreAdopted(uint32_t type, Content Value::*field, const Content* source);
    template <class Pointer>
    int32_t StorePointer(uint32_t type, Pointer* Value::*field, Pointer* pointer, uint32_t mode);
    int32_t StoreSlot(uint32_t type, EVarData* slot);
    int32_t StoreTarget(uint32_t type, DPKTSTR* target);
    int32_t StoreTarget(uint32_t type, IdValue id, const HostPropertyRow* property);
    int32_t StoreTarget(uint32_t type, ZymObjectInterface* object);
    void FreeValue();
    void DropObjectIfDead();
};

// All cells: those in use stand in the ring of loose cells or belong to a slot, the others wait in
// the pool. Inline, since every step of an expression comes through here.
struct DataPacketPool {
    static constexpr int32_t Limit = 60;

    DPKTSTR* Take() {
        DPKTSTR* cell = free;
        if (!cell) return nullptr;
        free = static_cast<DPKTSTR*>(cell->next);
        --freeCount;
        cell->InsertAfter(loose);
        return cell;
    }
    // The cell stands nowhere and nobody holds it.
    void Recycle(DPKTSTR* cell) {
        if (cell->flags & DPKTSTR::Owning) cell->FreeValue();
        if (freeCount >= Limit) return Destroy(cell);
        cell->flags = 0;
        cell->typeCode = DataType::Null;
        cell->value.handle = 0;
        cell->next = free;
        free = cell;
        ++freeCount;
    }
    void AddLoose(DPKTSTR* cell) { cell->InsertAfter(loose); }
    static void Unlink(DPKTSTR* cell) { cell->Unlink(); }
    DPKTSTR* MakeNew(int32_t* error);
    void Destroy(DPKTSTR* cell);
    // Releases the loose cells that nobody holds, and what they leave behind.
    void ReleaseLooseCells();
    // Gives the memory of the waiting cells back.
    void Drain();

    CellLinks loose{&loose, &loose};
    DPKTSTR* free = nullptr;
    int32_t freeCount = 0;
    int32_t made = 0;
};
inline constinit DataPacketPool packetPool;

// A loose cell, or null with -2801. Set it: a pooled one reads Null, a new one Integer 0.
inline DPKTSTR* AcquireDataPacket(int32_t* error = nullptr) {
    DPKTSTR* cell = packetPool.Take();
    if (!cell) return packetPool.MakeNew(error);
    if (error) *error = 0;
    return cell;
}
// 4: no cell; 3: bound, the slot keeps it; 2: released, at the latest by its last holder.
inline int32_t ReleaseDataPacket(DPKTSTR* cell) {
    if (!cell) return 4;
    if (cell->binding) return 3;
    if (cell->holders) {
        cell->flags |= DPKTSTR::ReleasePending;
        return 2;
    }
    DataPacketPool::Unlink(cell);
    packetPool.Recycle(cell);
    return 2;
}
DPKTSTR* DuplicateDataPacket(const DPKTSTR* cell);
inline void ClearDataPacket(DPKTSTR* cell) {
    if (!cell->IsNull()) cell->SetNull();
}
inline int32_t CountFreePackets() {
    return packetPool.freeCount;
}
inline int32_t CountLivePackets() {
    return packetPool.made - packetPool.freeCount;
}

int32_t PacketToHostValue(DPKTSTR* cell, HostPropVal* value);
void GetPacketDocumentId(const DPKTSTR* cell, uint32_t* document);

// Holds a cell for as long as code runs that could start a collection. When the last holder lets
// go, a release that came meanwhile is carried out; without one the cell stays until the next
// collection.
class PacketGuard {
  public:
    explicit PacketGuard(DPKTSTR* cell = nullptr) : cell_(Hold(cell)) {}
    PacketGuard(PacketGuard&& other) noexcept : cell_(std::exchange(other.cell_, nullptr)) {}
    PacketGuard& operator=(PacketGuard&& other) noexcept {
        std::swap(cell_, other.cell_);
        return *this;
    }
    ~PacketGuard() { LetGo(cell_); }

    DPKTSTR* Get() const { return cell_; }
    DPKTSTR* operator->() const { return cell_; }
    explicit operator bool() const { return cell_ != nullptr; }
    void Reset(DPKTSTR* cell = nullptr) {
        Hold(cell);
        LetGo(std::exchange(cell_, cell));
    }
    // The cell is a result: it stays alive for the caller, whatever released it meanwhile.
    DPKTSTR* HandOver() {
        if (cell_) cell_->flags &= ~DPKTSTR::ReleasePending;
        LetGo(cell_);
        return std::exchange(cell_, nullptr);
    }

    static DPKTSTR* Hold(DPKTSTR* cell) {
        if (cell && ++cell->holders == 1) cell->flags |= DPKTSTR::Held;
        return cell;
    }
    static void LetGo(DPKTSTR* cell) {
        if (!cell || !cell->holders || --cell->holders) return;
        cell->flags &= ~DPKTSTR::Held;
        if (cell->flags & DPKTSTR::ReleasePending) ReleaseDataPacket(cell);
    }

  private:
    DPKTSTR* cell_;
};

// A cell that is used up here: held meanwhile, released at the end. A slot's own cell stays.
class SpentPacket {
  public:
    explicit SpentPacket(DPKTSTR* cell) : guard_(cell) {}
    ~SpentPacket() { ReleaseDataPacket(guard_.Get()); }
    DPKTSTR* Get() const { return guard_.Get(); }

  private:
    PacketGuard guard_;
};
