// Documents as plain text files: a line for each paragraph, and for each row of a table one with
// tabs between its cells.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

// As a file; nothing when that would lack characters of the document.
std::optional<std::string> TextFileOf(const Contents& contents);
// Whether such a file holds all that there is: no formats, conditions, objects or pages.
bool IsMereText(const Contents& contents);
// Remembers how the file was written that the document has just been made from.
void KeepTextForm(Contents& contents, std::string_view bytes);

std::string PlainTextOf(const Contents& contents);
struct Paragraph;
// In the host's encoding.
std::string PlainTextOf(const Contents& contents, const Paragraph& paragraph);

// The lines of a file as the host keeps texts: "\n" between them, its own tabs and encoding.
std::string TextFromFile(std::string_view bytes);
// Pictures and programs have other bytes than text.
bool IsText(std::string_view bytes);

}  // namespace framemaker
