#include "standin/framemaker/services.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/objects/properties.h"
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
}

void AddDocumentRules(PropertyRules&) {}

bool CloseAllDocuments(bool) {
    return true;
}

}  // namespace framemaker
