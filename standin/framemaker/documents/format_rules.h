// What hangs on an element definition: rules, their clauses, and the change lists of these. Each
// part goes with the one above it.
#pragma once

#include "standin/framemaker/documents/copies.h"

namespace framemaker {

struct DefinitionPart : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

// A definition or a part of one becomes like that of another document, with all that hangs on it.
void CopyDefinition(Copier& copier, const Contents& from, const Object& source, Contents& to,
                    Object& copy);

}  // namespace framemaker
