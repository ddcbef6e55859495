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
            return function(parameters...);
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
