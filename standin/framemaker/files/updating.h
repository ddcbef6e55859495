// Bringing up to date what a document shows of itself and of other files.
#pragma once

#include "hostkit/calls.h"

namespace framemaker {

// Where cross-references may lead that are to be updated.
enum XRefScope : uint32_t {
    InThisDocument = 1,
    InOpenDocuments = 2,
    InClosedDocuments = 4,
    Everywhere = 7,
    LockedToo = 8,
};
// 0, or SomeUnresolved when one of them leads nowhere. It keeps its text.
int32_t RefreshXRefsIn(HostId document, uint32_t scope);
// A cross-reference to a closed file, which is read for it.
void RefreshFromFile(HostId document, HostId xref);

// 0, or the error of the first one that can't be updated. It keeps its text.
int32_t RefreshTextInsets(HostId document);

void RefreshVariables(HostId document);

}  // namespace framemaker
