// A plain text that becomes a table.
#pragma once

#include "standin/framemaker/files/operation.h"

namespace framemaker {

// 0 with the error word set when that can't be.
HostId MakeTableOf(const Operation& import, HostId document, HostTextLocation location,
                   const std::string& text);

}  // namespace framemaker
