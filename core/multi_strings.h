// Lists of texts as Windows keeps them in the registry: each ends with a NUL, the last is followed
// by one more. Blocks come from outside, so they are read with their size and need not be whole.
#pragma once

#include <string>
#include <string_view>

#include "hostkit/records.h"

// The wide forms turn UTF-16 into UTF-8 and back.
HostStringList SplitMultiString(std::string_view block);
HostStringList SplitMultiStringW(std::wstring_view block);
std::string JoinMultiString(const HostStringList& list);
std::wstring JoinMultiStringW(const HostStringList& list);
