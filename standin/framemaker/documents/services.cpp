#include "standin/framemaker/services.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/shell/lifetime.h"

namespace framemaker {

namespace {

int32_t Close(HostId document, bool dropChanges) {
    if (!document) return QuitSession(dropChanges);
    return 0;
}

}  // namespace

void ServeDocuments(HostCallTable& calls) {
    calls.Close = Close;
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
    ServeUnusedFormats(calls);
    ServeTextItems(calls);
    ServeTextProperties(calls);
}

void AddDocumentRules(PropertyRules& rules) {
    AddAnchorRules(rules);
    AddAttributeRules(rules);
    AddCharacterRules(rules);
    AddElementRules(rules);
    AddElementSelectionRules(rules);
    AddFieldRules(rules);
    AddFlowRules(rules);
    AddParagraphRules(rules);
    AddSelectionRules(rules);
    AddTextInsetRules(rules);
}

bool CloseAllDocuments(bool) {
    return true;
}

}  // namespace framemaker
