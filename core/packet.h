// The value cell. Every value of a script, at every border of the engine, is one `DPKTSTR`.
//
// Who owns a cell:
// - A cell with a `binding` belongs to that slot (`EVarData`) and to nobody else. Only the slot
// sets
//   and clears `binding`; setting or clearing the value leaves it alone.
// - A cell without a binding is loose: a temporary. Assigning it to a slot hands it over. A loose
// cell
//   that nobody holds goes at the next collection, so whoever keeps one across code that can run a
//   script holds it with a `PacketGuard`. Holds are counted; a cell with holders is neither
//   released nor reused in place by somebody else.
// - Released cells wait in a pool of at most 60.
//
// Values that refer to something with a life of its own (slots, script objects, scripts) hold a
// link (core/link.h), so that they read Null once it is gone.
#pragma once

#include <cstdint>
#include <utility>

#include "core/data_types.h"
#include "core/link.h"
#include "core/lists.h"
#include "hostkit/records.h"

class EVarData;
class ZymDataRecord;
class ZymDataList;
class ZymObjectInterface;
class ZymScript;
class ZymProc;
class E_PointerBase;
class E_DataPacketPointer;
class E_FrameObjectPointer;
class E_ZymObjectPointer;
class DPKTSTR;
struct HostPropertyRow;
struct THRSTR;

// The parts of values that name a place in a document. An object id is 32 bits wide and carries the
// host's object type in its top byte.
struct IdValue {
    uint32_t document;
    uint32_t object;
    bool operator==(const IdValue&) const = default;
};
struct TextLocValue {
    uint32_t document;
    uint32_t object;
    int32_t offset;
};
struct TextRangeValue {
    uint32_t document;
    uint32_t beginObject;
    int32_t beginOffset;
    uint32_t endObject;
    int32_t endOffset;
};
struct ElementLocValue {
    uint32_t document;
    uint32_t parent;
    uint32_t child;
    int32_t offset;
};
struct ElementRangeValue {
    uint32_t document;
    uint32_t beginParent;
    uint32_t beginChild;
    int32_t beginOffset;
    uint32_t endParent;
    uint32_t endChild;
    int32_t endOffset;
};
struct CombinedFontValue {
    uint32_t document;
    HostCombinedFont font;
};
struct ElementCatalogEntryValue {
    uint32_t document;
    HostElementCatalogEntry entry;
};
struct PropertyValue {
    uint32_t document;
    HostPropVal property;
};
struct PropertyListValue {
    uint32_t document;
    HostPropValList list;
};
struct TextItemValue {
    uint32_t document;
    HostTextItem item;
};
struct TextItemListValue {
    uint32_t document;
    HostTextItemList list;
};
struct CombinedFontListValue {
    uint32_t document;
    HostCombinedFontList list;
};
struct ElementCatalogValue {
    uint32_t document;
    HostElementCatalogList list;
};

// A script as a value: `kind` 2 names a script, 4 and 5 own it.
struct ScriptVarValue {
    uint32_t kind;
    LinkRecord* script;  // of a ZymScript
    char* path;
};
struct LibVarValue {
    char* path;
    uint64_t reserved;
};
// A procedure as a value: either a method of a script object or a Sub of a script, by name.
struct SubVarValue {
    LinkRecord* object;  // of a ZymObjectInterface
    LinkRecord* script;  // of a ZymScript, once resolved; `procedure` is valid while it lives
    ZymProc* procedure;
    char* scriptName;
    char* subName;
    DPKTSTR* methodData;  // owned, held
};

class DPKTSTR : public EDoubleListObject {
  public:
    DPKTSTR();
    DPKTSTR(const DPKTSTR& source);  // a loose deep copy
    DPKTSTR& operator=(const DPKTSTR&) = delete;
    ~DPKTSTR();

    // Flag bits of the expression evaluator.
    static constexpr uint32_t Held = 2;  // true while `holders` is above 0
    static constexpr uint32_t CommaBuilt = 4;
    static constexpr uint32_t ArgumentList = 8;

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
        LinkRecord* object;  // of a ZymObjectInterface: type 112
        LinkRecord* slot;    // of an EVarData: types 202 and 203
        E_PointerBase* pointer;
        E_DataPacketPointer* packetPointer;  // 204, 205
        E_FrameObjectPointer* framePointer;  // 206, 207
        E_ZymObjectPointer* objectPointer;   // 208, 209
    } value;

    bool IsNull() const { return typeCode == DataType::Null; }
    bool IsBound() const { return binding != nullptr; }
    bool IsReference() const {
        return typeCode >= DataType::VarDataReference && typeCode <= DataType::ZymObjectReference &&
               (typeCode & 1);
    }
    // May an operation write its result into this cell? Not into a variable's, nor into one that
    // somebody beside the caller holds.
    bool IsReusable() const { return !binding && holders <= 1; }

    // What the value refers to; null when it refers to nothing of that kind or the target is gone.
    ZymObjectInterface* Object() const;  // of 112, 208, 209 and of a bound SubVar
    EVarData* Slot() const;              // of 202, 203
    ZymScript* Script() const;           // of 130 and 132

    // The text form as a new heap text; null when there is none. A null run means the current one.
    char* GetTextCopy(THRSTR* run);
    bool GetBoolean() const;

    // Setters: each frees the old value, keeps `binding` and `holders`, and answers 0 or a negative
    // code. Set... stores a deep copy, Adopt... takes over what it is given.
    int32_t SetNull();
    int32_t SetInteger(int32_t value);
    int32_t SetMetric(HostMetric value);
    int32_t SetReal(double value);
    int32_t SetHandle(uint64_t value);
    int32_t SetFile(int32_t channel);
    int32_t SetOperatorToken(int32_t code);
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

    void ResetToNull();  // forgets the value without freeing what it owns
    void DropDeadObject();
    void Mark();
};

// The pool. `AcquireDataPacket` gives a loose cell, or null with -2801.
DPKTSTR* AcquireDataPacket(int32_t* error = nullptr);
// 4: no cell; 3: bound, the slot keeps it; 2: released, or left to its other holders.
int32_t ReleaseDataPacket(DPKTSTR* cell);
DPKTSTR* DuplicateDataPacket(DPKTSTR* cell);
void ClearDataPacket(DPKTSTR* cell);
int32_t CountLivePackets();
int32_t CountFreePackets();

int32_t PacketToHostValue(DPKTSTR* cell, HostPropVal* value);
void GetPacketDocumentId(const DPKTSTR* cell, uint32_t* document);

// Holds a cell for as long as code runs that could start a collection. The holder that lets go last
// leaves the cell to the next collection, or to whoever releases it.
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
    void Reset(DPKTSTR* cell = nullptr) {
        Hold(cell);
        LetGo(std::exchange(cell_, cell));
    }

    static DPKTSTR* Hold(DPKTSTR* cell) {
        if (cell && ++cell->holders == 1) cell->flags |= DPKTSTR::Held;
        return cell;
    }
    static void LetGo(DPKTSTR* cell) {
        if (cell && cell->holders && --cell->holders == 0) cell->flags &= ~DPKTSTR::Held;
    }

  private:
    DPKTSTR* cell_;
};
