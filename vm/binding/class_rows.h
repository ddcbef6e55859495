// The script classes that every session defines: one row each, in the order of their definition.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "hostkit/calls.h"
#include "vm/library/function_table.h"

namespace KyxFm {

// The classes that the binding names. Those of the host's types of objects follow them and are
// found by the type.
enum class FmClass : uint8_t {
    FM,
    v,
    fc,
    c,
    fti,
    ftf,
    ff,
    FmMetric,
    FmTextLoc,
    FmTextRange,
    FmElementLoc,
    FmElementRange,
    FmAttribute,
    FmAttributeEx,
    FmAttributeDef,
    FmTextItem,
    FmPoint,
    FmTab,
    FmEltCatEntry,
    FmPropVals,
    FmObject,
    FmFile,
    FmPage,
    FmTextInset,
    FmMenuObject,
    FmGraphicObject,
    None,
};
inline constexpr size_t FmClassCount = 81;

struct MethodRow {
    const char16_t* name;
    KyxNative native;
    int32_t tag = 0;
    bool isOfClass = false;  // called on the class itself
};

struct ClassRow {
    const char16_t* name;
    FmClass enclosing = FmClass::None;
    FmClass base = FmClass::None;
    HostObjectType type = 0;
    std::span<const MethodRow> methods = {};
    KyxResolver instanceMembers = nullptr;
    KyxResolver classMembers = nullptr;
};
extern const ClassRow ClassRows[FmClassCount];

// A class as a session has defined it. The id stays 0 when that failed: there are no objects then.
struct KYxExtCDBaseT {
    KyxHandle id = 0;
    KyxSymbol symbol = 0;
    const ClassRow* row = nullptr;
    KYxHandlerRecT handlers;
};

}  // namespace KyxFm
