// What stands around text and has no elements in XML: conditions, and cross-references that lead to
// a marker or to another file. Instructions say where it begins and ends.
//
//     Price on request<?Fm Condstart Internal?> (we pay 40)<?Fm Condend Internal?>
//     see <?Fm XRefstart file="other.xml" element="oil" format="Page"?>page 3<?Fm XRefend?>
//
// A condition that isn't shown is named before the uppermost element, too.
#pragma once

#include <string>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

std::string ConditionToXml(const Object& condition, bool isBegin);
std::string HiddenConditionToXml(const Object& condition);

// Whether an element can say where it leads.
bool LeadsToOwnElement(const Object& xref);
// `file` is the one that is written, `text` what the cross-reference shows.
std::string XRefToXml(const Contents& contents, const Object& xref, const std::string& file,
                      const std::string& text);

// Makes all of it again of the markers that an import of `file` has made of the instructions. Those
// without a partner stay.
void RestoreSpans(Contents& contents, const std::string& file);

}  // namespace framemaker
