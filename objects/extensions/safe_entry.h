// Functions of the engine as entries of the tables that extension libraries get.
//
//     table.HostMemCopyString = Entry<[](const char* text) { return StrDup(text); }>;
//
// Nothing is thrown through a library's frames. Where memory is short, the library gets 0, null or
// -2801, and -2801 in the error word if the function has one.
#pragma once

#include <type_traits>

#include "base/status.h"

template <class Parameter>
void TellShortage(Parameter parameter) {
    if constexpr (std::is_same_v<Parameter, int32_t*>)
        if (parameter) *parameter = Status::MemoryFailure;
}

template <auto function>
struct SafeEntry {
    template <class Answer, class... Parameters>
    static Answer Call(Parameters... parameters) {
        try {
            return function(parameters...);
        } catch (...) {
            (TellShortage(parameters), ...);
            if constexpr (std::is_same_v<Answer, int32_t>) return Status::MemoryFailure;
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
