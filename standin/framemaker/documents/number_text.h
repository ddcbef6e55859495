// Numbers as text: of pages, chapters and paragraphs.
#pragma once

#include <cstdint>
#include <string>

#include "standin/framemaker/objects/object.h"

namespace framemaker {

// Styles of HostConstant, such as NUMSTYLEROMANUC. Those that aren't letters or Roman numerals show
// plain digits.
std::string NumberText(int32_t number, int32_t style);

// What a document says of its chapter, volume or section: a number in a style, or a text.
struct NumberProperties {
    const char* block;  // that stands for it in formats
    HostProperty number;
    HostProperty style;
    HostProperty text;
    HostProperty method;  // of books: how it follows from the file before
};
extern const NumberProperties fileNumbers[4];
// Empty for other blocks.
std::string FileNumberText(const Object& document, std::string_view block);

}  // namespace framemaker
