// Functions of the engine as entries of the tables that extension libraries get.
//
//     table.HostMemCopyString = Entry<[](const char* text) { return StrDup(text); }>;
//
// Nothing is thrown through a library's frames. The library gets 0, null or the status of what was
// thrown (base/guarded.h), and that in the error word if the function has one.
#pragma once

#include <type_traits>

#include "base/guarded.h"
#include "base/status.h"
#include "objects/extensions/cells.h"
#include "values/zym_object.h"

class ZymScript;

// A library may come with a cell, an object or a script that is gone. The function gets null then,
// and the current run in place of one that has ended or was left out.
THRSTR* FromLibrary(THRSTR* run);
ZymScript* FromLibrary(ZymScript* script);
inline DPKTSTR* FromLibrary(DPKTSTR* cell) {
    return FindDataPacket(cell);
}
inline ZymObjectInterface* FromLibrary(ZymObjectInterface* object) {
    return FindShownOutside(object);
}
template <class Other>
Other FromLibrary(Other other) {
    return other;
}

template <class Parameter>
void SetErrorWord(Parameter parameter, int32_t status) {
    if constexpr (std::is_same_v<Parameter, int32_t*>)
        if (parameter) *parameter = status;
}

template <auto function>
struct SafeEntry {
    template <class Answer, class... Parameters>
    static Answer Call(Parameters... parameters) {
        try {
            return function(FromLibrary(parameters)...);
        } catch (...) {
            const int32_t status = TellThrown();
            (SetErrorWord(parameters, status), ...);
            if constexpr (std::is_same_v<Answer, int32_t>) return status;
            return Answer();
        }
    }
    template <class Answer, class... Parameters>
    using Function = Answer (*)(Parameters...);
    template <class Answer, class... Parameters>
    operator Function<Answer, Parameters...>() const {
        return Call<Answer, Parameters...>;
    }
};
template <auto function>
inline constexpr SafeEntry<function> Entry;
