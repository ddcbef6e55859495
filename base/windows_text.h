// Texts from before UTF-8, in the Windows code page. Files don't say which of both they hold, and
// some hold both, since somebody wrote into an old one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// The text in UTF-8. Bytes that aren't valid there are letters of the Windows code page.
std::string ReadAsUtf8(std::string_view bytes);
// Nothing when the code page lacks a letter, or when the bytes would be read as another text.
std::optional<std::string> InWindowsCodePage(std::string_view utf8);
