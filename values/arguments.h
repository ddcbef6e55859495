// The arguments of a call to a script object or an event handler: named values. The list is the
// caller's, and so are the names; whoever is called may take the values.
//
// Arguments that a function call gives by their position are named FuncArg1, FuncArg2 and so on.
#pragma once

#include <initializer_list>
#include <span>

#include "values/value.h"

class EVarData;
struct THRSTR;

struct NamedArgument {
    std::string_view name;
    Value value;
    // The variable that a function call names here, for a method that changes it before it calls
    // anybody; else null.
    EVarData* variable = nullptr;
    // An object that New makes has no use for it. Older scripts have such options, and work.
    bool ignored = false;
};
using Arguments = std::span<NamedArgument>;

inline void IgnoreAll(Arguments arguments) {
    for (NamedArgument& argument : arguments) argument.ignored = true;
}

// The name of the argument at that position, from 1. It lives for ever.
std::string_view NameOfArgument(size_t position);
bool IsNamed(const NamedArgument& argument, std::initializer_list<const char*> names);

// The argument's value, converted; 0 or an empty text with a negative code. An argument that was
// not given leaves `error` alone.
int32_t TakeArgAsInt(THRSTR* run, const NamedArgument& argument, int32_t* error = nullptr);
double TakeArgAsReal(THRSTR* run, const NamedArgument& argument, int32_t* error = nullptr);
std::string TakeArgAsString(THRSTR* run, const NamedArgument& argument, int32_t* error = nullptr);
