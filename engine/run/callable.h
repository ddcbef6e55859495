// What a value that is called stands for: a procedure of a script, or a method of an object.
#pragma once

#include <string>

#include "engine/language/script.h"
#include "values/zym_object.h"

struct Callable {
    bool IsFunction() const { return procedure && procedure->IsFunction(); }

    ScriptHold script;
    ZymProc* procedure = nullptr;
    // Or the method of an object.
    bool isMethod = false;
    Value object;
    std::string method;
    Value methodData;  // goes before the arguments of a function call
};

// 0 or a negative code, whose reason goes into the run's next report. A value may turn out to name
// nothing that can be called without being wrong by itself: then both stay empty.
int32_t Resolve(THRSTR* run, const Value& value, Callable& callable);
