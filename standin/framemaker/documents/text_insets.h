// Text insets: text that came from a file and remembers it.
//
// Clients can't change the text of one that is locked (TiLocked); updates bring what the file says.
// An inset as a whole is text like all around it, which can be formatted and deleted.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// 0, or the error, with the error word set, when a part of the text between two places is locked.
// At a mere place: when nothing can be added there.
int32_t CheckLock(const Contents& contents, Place begin, Place end);
// The same for an object: a paragraph, what is anchored in a text, a part of a table or drawing.
int32_t CheckLock(const Contents& contents, const Object& object);

// While one is there, nothing is locked: for updates, which use the calls of clients.
class LocksOff {
  public:
    LocksOff();
    LocksOff(const LocksOff&) = delete;
    ~LocksOff();
};

}  // namespace framemaker
