// Variables and cross-references: text that the host makes from a format. Nobody types into it.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// Puts the text in that belongs there now. A cross-reference that leads nowhere or to a closed file
// keeps its own, and so does a field whose format was deleted.
void RefreshField(Contents& contents, Anchored& field);
// Variables that were made after the one with that id, such as those that came with a pasted text.
void RefreshVariablesSince(Contents& contents, HostId last);
// The source is in this document; null for nowhere.
void RefreshXRef(Contents& contents, Anchored& xref, const Contents& source,
                 const Paragraph* paragraph);
// All of a document whose sources are in it.
void RefreshXRefs(Contents& contents);

// What a format with building blocks such as <$paratext> says of a paragraph.
std::string Describe(const Contents& contents, const Paragraph& paragraph, std::string_view format);
int32_t CountPages(const Contents& contents);

// The place itself or, inside of a field, the one before or after the field.
Place BeforeField(Place place);
Place AfterField(Place place);

}  // namespace framemaker
