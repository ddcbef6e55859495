// The parameter lists of the file operations: what the client gets to fill, how an operation reads
// them, and the list that it hands back.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "hostkit/calls.h"
#include "standin/framemaker/objects/value.h"

namespace framemaker {

// Null when the list lacks the parameter.
const HostTypedValue* FindParameter(const HostPropValList& list, uint32_t code);
// 0 and "" then.
int32_t IntParameter(const HostPropValList& list, uint32_t code);
std::string TextParameter(const HostPropValList& list, uint32_t code);
std::vector<std::string> TextsParameter(const HostPropValList& list, uint32_t code);

HostPropValList MakeParameterList(size_t capacity);
void AppendParameter(HostPropValList& list, uint32_t code, Value value);

// The file name, the native error and the status codes, under 1, 2 and 3 in every operation.
HostPropValList MakeReturnList(const std::string& file, int32_t nativeError,
                               const std::vector<int32_t>& status);

}  // namespace framemaker
