// A light holder of one cell on the stack: code hands it to operations that set, convert or read
// the value, and reads the cell back from it. Destroying it never releases the cell.
#pragma once

#include "core/packet.h"

class DataPacket {
  public:
    explicit DataPacket(DPKTSTR* cell = nullptr) : packet(cell) {}

    DPKTSTR* packet;

    uint32_t GetType() const { return packet ? packet->typeCode : 0; }
    bool IsType(uint32_t code) const { return GetType() == code; }
    int32_t GetInt(THRSTR* run, int32_t* error = nullptr);
    uint64_t GetHandle(THRSTR* run, int32_t* error = nullptr);
    double GetReal(THRSTR* run, int32_t* error = nullptr);
    HostMetric GetMetric(THRSTR* run, int32_t* error = nullptr);
    ZymObjectInterface* GetObject(THRSTR* run, int32_t* error = nullptr);
    char* GetStringCopy(THRSTR* run, int32_t* error = nullptr);
    int32_t ConvertTo(THRSTR* run, uint32_t type);
    int32_t GetObjectDefault(THRSTR* run);
    int32_t Free();

    int32_t SetNull(THRSTR* run);
    int32_t SetInt(THRSTR* run, int32_t value);
    int32_t SetHandle(THRSTR* run, uint64_t value);
    int32_t SetReal(THRSTR* run, double value);
    int32_t SetMetric(THRSTR* run, HostMetric value);
    int32_t SetId(THRSTR* run, IdValue id);
    int32_t SetTextLoc(THRSTR* run, const TextLocValue& location);
    int32_t SetTextRange(THRSTR* run, const TextRangeValue& range);
    int32_t SetElementLoc(THRSTR* run, const ElementLocValue& location);
    int32_t SetElementRange(THRSTR* run, const ElementRangeValue& range);
    int32_t SetString(THRSTR* run, const char* text);
    int32_t AdoptString(THRSTR* run, char* text);
    int32_t SetStrings(THRSTR* run, const HostStringList* list);
    int32_t AdoptStrings(THRSTR* run, HostStringList* list);
    int32_t SetInts(THRSTR* run, const HostIntList* list);
    int32_t AdoptInts(THRSTR* run, HostIntList* list);
    int32_t SetVarDataReference(THRSTR* run, EVarData* slot);
    int32_t SetObject(THRSTR* run, ZymObjectInterface* object);
    int32_t SetObjectReference(THRSTR* run, ZymObjectInterface* object);
    int32_t SetSubVar(THRSTR* run, ZymObjectInterface* object, const char* subName);
};
