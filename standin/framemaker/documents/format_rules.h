// What hangs on an element definition: rules, their clauses, and the change lists of these. Each
// part goes with the one above it.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct DefinitionPart : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

}  // namespace framemaker
