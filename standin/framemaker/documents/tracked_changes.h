// Changes of the text while TrackChangesOn is set: what is added and what is deleted stays under
// conditions until somebody accepts or rejects it.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

bool TracksChanges(const Contents& contents);
// Whether it was deleted, and stays only for those who may reject that.
bool IsDeletedText(const Contents& contents, const PropertyBag& properties);
void TrackAdded(Contents& contents, Place begin, Place end);
// Text that was only added goes at once.
void TrackDeleted(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed);

}  // namespace framemaker
