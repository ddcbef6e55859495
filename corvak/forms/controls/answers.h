// Methods of controls whose answer tells scripts how they went, beside the status.
#pragma once

#include "corvak/iface/members.h"

namespace corvak {

// The status is the answer, 0 included.
template <auto function>
int32_t AnswersStatus(ExtObject& object, const Method& method, Arguments arguments,
                      Result& result) {
    const int32_t status = Calls<function>(object, method, arguments, result);
    result.Set(status);
    return status;
}

// An error is the answer; otherwise it is what the method gives.
template <auto function>
int32_t AnswersError(ExtObject& object, const Method& method, Arguments arguments, Result& result) {
    const int32_t status = Calls<function>(object, method, arguments, result);
    if (status) result.Set(status);
    return status;
}

}  // namespace corvak
