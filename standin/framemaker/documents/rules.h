// The parts of the documents. Each enters its calls and the rules of its properties.
#pragma once

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

// These functions add to the one set of rules they are given. A rule belongs to a type of object
// and a property: numbering, overrides and paragraphs all have rules for ObjectType::Pgf, each for
// properties of its own. A new part needs its function declared here and called where the rules
// are gathered.
void AddAnchorRules(PropertyRules& rules);
void AddAttributeRules(PropertyRules& rules);
void AddCharacterRules(PropertyRules& rules);
void AddElementRules(PropertyRules& rules);
void AddElementSelectionRules(PropertyRules& rules);
void AddFieldRules(PropertyRules& rules);
void AddFlowRules(PropertyRules& rules);
void AddNumberingRules(PropertyRules& rules);
void AddOverrideRules(PropertyRules& rules);
void AddParagraphRules(PropertyRules& rules);
void AddSelectionRules(PropertyRules& rules);
void AddTextInsetRules(PropertyRules& rules);

// These enter host calls instead of properties, so they take the call table. A part that has both
// kinds declares one function in each group.
void ServeAttributeExpressions(HostCallTable& calls);
void ServeAttributes(HostCallTable& calls);
void ServeConditionalText(HostCallTable& calls);
void ServeElementLocations(HostCallTable& calls);
void ServeElementOperations(HostCallTable& calls);
void ServeFind(HostCallTable& calls);
void ServeFormatRules(HostCallTable& calls);
void ServeNewDocuments(HostCallTable& calls);
void ServeNewElements(HostCallTable& calls);
void ServeNewObjects(HostCallTable& calls);
void ServeText(HostCallTable& calls);
void ServeTextInsets(HostCallTable& calls);
void ServeTrackedChanges(HostCallTable& calls);
void ServeUnusedFormats(HostCallTable& calls);
void ServeTextItems(HostCallTable& calls);
void ServeTextProperties(HostCallTable& calls);

}  // namespace framemaker
