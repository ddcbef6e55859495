// Lists of texts as Windows keeps them in the registry: each ends with a NUL, the last is followed
// by one more. Blocks come from outside, so they are read with their size and need not be whole.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// Windows has UTF-16; the texts are as scripts have them (base/encodings.h).
std::vector<std::string> SplitMultiStringW(std::wstring_view block);
// A text without characters would end the list, and is left out.
std::wstring JoinMultiStringW(const std::vector<std::string>& texts);
