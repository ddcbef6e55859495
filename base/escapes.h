// Texts that say "\t" for a tab: what the user may type into a dialog or write into a file.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A tab for the t of "\t"; 0 for a letter that means none.
char ControlOfEscape(char letter);

// "\a" and the like, up to three octal digits, "\x" with up to two hexadecimal ones; before any
// other character a backslash only goes. One at the end is a NUL. In an East Asian code page a
// character may end with a byte that looks like a backslash, and is none; in UTF-8 none does.
void UnescapeText(std::string& text, uint32_t codePage = 65001);
// Only "\0" with two more octal digits: all else is left to the regular expression.
void UnescapeLowOctal(std::string& text);

enum class QuoteMarks { Keep, Escape };
std::string EscapeText(std::string_view text, QuoteMarks quotes = QuoteMarks::Keep);
