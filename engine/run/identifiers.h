// What a bare name stands for: a constant of FrameMaker, a system variable, a property of the
// session, of the current document or book, a script object type's default object, a variable, a
// procedure, or a variable that is made now.
#pragma once

#include "core/data_space.h"
#include "core/packet.h"

namespace NameKind {
inline constexpr int32_t Unknown = 1;
inline constexpr int32_t HostConstant = 2;
inline constexpr int32_t SystemVariable = 3;
inline constexpr int32_t HostProperty = 4;
inline constexpr int32_t Parameter = 5;
inline constexpr int32_t LocalVariable = 6;
inline constexpr int32_t GlobalDataSpaceVariable = 7;
inline constexpr int32_t RunVariable = 8;
inline constexpr int32_t ObjectType = 11;
}  // namespace NameKind

// Does the run evaluate in value mode? Otherwise a name yields a reference that can be assigned.
bool WantsValue(const THRSTR* run);
// In value mode the value, in target mode a reference that can be assigned. With `create` an
// unknown name becomes a new variable.
DPKTSTR* ResolveIdentifier(THRSTR* run, DPKTSTR* name, int32_t* error, bool create);
// The variable that the name stands for; null when there is none, or when it stands for anything
// else.
EVar* FindPlainVariable(THRSTR* run, NameId name);
// Likewise the Function of the current script.
ZymProc* FindPlainFunction(THRSTR* run, NameId name);
bool IsHostPropertyName(const char* name);
bool IsReservedName(const char* name);
int32_t ClassifyName(THRSTR* run, const char* name);
bool IsObjectTypeName(const char* name);
