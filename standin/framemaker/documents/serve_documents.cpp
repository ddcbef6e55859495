// All parts of the documents, entered at once.
#include "standin/framemaker/documents/rules.h"

namespace framemaker {

void ServeDocuments(HostCallTable& calls) {
    ServeAttributeExpressions(calls);
    ServeAttributes(calls);
    ServeConditionalText(calls);
    ServeElementLocations(calls);
    ServeElementOperations(calls);
    ServeFind(calls);
    ServeFormatRules(calls);
    ServeNewDocuments(calls);
    ServeNewElements(calls);
    ServeNewObjects(calls);
    ServeText(calls);
    ServeTextInsets(calls);
    ServeTextItems(calls);
    ServeTextProperties(calls);
    ServeTrackedChanges(calls);
    ServeUnusedFormats(calls);
}

void AddDocumentRules(PropertyRules& rules) {
    AddAnchorRules(rules);
    AddAttributeRules(rules);
    AddCharacterRules(rules);
    AddElementRules(rules);
    AddElementSelectionRules(rules);
    AddFieldRules(rules);
    AddFlowRules(rules);
    AddNumberingRules(rules);
    AddOverrideRules(rules);
    AddParagraphRules(rules);
    AddSelectionRules(rules);
    AddTextInsetRules(rules);
}

}  // namespace framemaker
