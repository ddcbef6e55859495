// What a bare name stands for: a constant of FrameMaker, a system variable, a property of the
// session, of the current document or book, a script object type's default object, a variable, a
// procedure, or a variable that is made now.
#pragma once

#include "values/data_space.h"

class ZymProc;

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

// The value of a name, or a reference that can be assigned. What can't be assigned is its value in
// both. An unknown name becomes a new variable.
Result ReadIdentifier(THRSTR* run, const Value& name);
Result ResolveIdentifier(THRSTR* run, const Value& name);

// Is the name never more than a variable or a procedure?
bool IsPlainName(NameId name);
// The Function of the current script, unless a variable has the plain name.
ZymProc* FindOwnFunction(THRSTR* run, NameId name);
bool IsReservedName(std::string_view name);
int32_t ClassifyName(THRSTR* run, std::string_view name);
