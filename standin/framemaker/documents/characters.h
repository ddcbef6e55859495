// Characters of the host's text encoding, in which offsets in texts count.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace framemaker {

// As the kit's conversions name it (hostkit/encodings.h).
uint32_t TextEncoding();

int32_t CountCharacters(std::string_view text);
// Where the character stands that comes after so many others; the end if there are fewer.
size_t BytesOfCharacters(std::string_view text, int32_t count);

// One code for each character.
std::u32string UnicodeOf(std::string_view text);

}  // namespace framemaker
