// The numbers that paragraphs get by their formats, such as "H:<n>.<n+>": a series, and counters
// that go up from paragraph to paragraph.
//
// All paragraphs of a document are numbered at once, when somebody asks after a change.
#pragma once

#include <string>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

const std::string& NumberOf(const Contents& contents, const Paragraph& paragraph);
// Paragraphs have come, gone, or got another format.
void NumbersHaveChanged();

// The counters behind the last paragraph, for a document that goes on with them as its
// `firstNumbers`.
std::string LastNumbers(const Contents& contents);

}  // namespace framemaker
