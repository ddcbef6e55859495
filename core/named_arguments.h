// The arguments of a call to a script object, an event handler or an extension library: named
// values. The list owns the names and holds the cells, so that a later argument's script code
// cannot have an earlier one collected.
#pragma once

#include <memory>

#include "core/packet.h"

struct NamedArg {
    char* name;
    DPKTSTR* value;
};

struct NamedArgList {
    explicit NamedArgList(int32_t count = 0);
    NamedArgList(const NamedArgList&) = delete;
    NamedArgList& operator=(const NamedArgList&) = delete;
    ~NamedArgList() { Clear(); }

    // Entry `index` gets a copy of the name and holds the cell from now on.
    void Set(int32_t index, const char* name, DPKTSTR* value);
    // The cell leaves the list; the caller owns it like any loose cell.
    DPKTSTR* Take(int32_t index);
    void Clear();

    int32_t count;
    NamedArg* items;

  private:
    // One an entry. An extension library that takes a value clears the entry by itself.
    std::unique_ptr<PacketGuard[]> guards_;
};

uint32_t GetArgType(const NamedArgList* list, int32_t index);
int32_t TakeArgAsInt(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error = nullptr);
double TakeArgAsReal(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error = nullptr);
char* TakeArgAsString(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error = nullptr);
char* TakeArgStringNoCopy(THRSTR* run, NamedArgList* list, int32_t index, int32_t* error = nullptr);
