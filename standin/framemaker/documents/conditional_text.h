// Text under conditions. It is shown when one of its conditions is.
#pragma once

#include <functional>
#include <vector>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

std::vector<HostId> ConditionsOf(const PropertyBag& properties);
bool IsHidden(const Contents& contents, const PropertyBag& properties);

// Takes the runs out that `goes` names, from the part of a text between the two offsets. Objects go
// when all of their text does.
void CutRuns(Contents& contents, TextHolder& holder, int32_t begin, int32_t end,
             const std::function<bool(const Run&)>& goes, std::vector<HostId>& doomed);

}  // namespace framemaker
