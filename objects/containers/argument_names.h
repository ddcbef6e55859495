// Reading the arguments of a method by their names.
#pragma once

#include <initializer_list>
#include <span>

#include "core/named_arguments.h"
#include "core/strings.h"

inline std::span<NamedArg> Arguments(NamedArgList* list) {
    return list ? std::span(list->items, list->count) : std::span<NamedArg>();
}

// Positional arguments are named FuncArg1, FuncArg2 and so on.
inline bool IsNamed(const NamedArg& argument, std::initializer_list<const char*> names) {
    for (const char* name : names)
        if (StrEqualNoCase(argument.name, name)) return true;
    return false;
}
