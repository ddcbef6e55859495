/*
 * Parses a style number and its words: "10 If Loop" gives 10 and "If Loop".
 */
#include "editor/settings/editor_options.h"

#include <cstdlib>

StyleWordSet ReadStyleAndWords(const std::string& value) {
    const size_t blank = value.find(' ');
    return {atoi(value.c_str()), blank == value.npos ? "" : value.substr(blank + 1)};
}
