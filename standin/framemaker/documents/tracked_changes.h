// Changes of the text while TrackChangesOn is set: what is added and what is deleted stays under
// conditions until somebody accepts or rejects it.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

bool TracksChanges(const Contents& contents);
// How text or an object looks that comes in at a place: like what stands before it, or like the
// first character. But it isn't deleted when that was, nor is it an addition beside another one.
PropertyBag LookOfNewText(const Contents& contents, Place place);
// What gets other conditions stays added or deleted, as it was before.
void KeepTracked(const Contents& contents, const PropertyBag& before, PropertyBag& look);
// Whether it was deleted, and stays only for those who may reject that.
bool IsDeletedText(const Contents& contents, const PropertyBag& properties);
void TrackAdded(Contents& contents, Place begin, Place end);
// Text that was only added goes at once.
void TrackDeleted(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed);

}  // namespace framemaker
