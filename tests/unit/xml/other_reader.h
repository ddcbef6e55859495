// Another XML reader, to compare with: the one that Windows has.
#pragma once

#include <optional>
#include <string>

// What the file means: elements with their attributes, texts, comments and the like on one line.
// Line ends beside tags and blank texts are left out. Nothing when the reader refuses the file.
std::optional<std::wstring> ReadByOther(const std::wstring& path);
