// How characters look. A text keeps what was set on it; all else is as in its paragraph.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// Of CharPropsFlag: what differs from the text before it. Null stands for the look of the
// paragraph.
uint32_t CharacterChanges(const TextHolder& holder, const PropertyBag* before,
                          const PropertyBag& look);

// What a text gets with a character format.
PropertyBag LookOfFormat(HostId document, HostId characterFormat);

// Whether text of that look has the value of a property.
bool HasLook(const TextHolder& holder, const PropertyBag& look, HostProperty code,
             const Value& value);

// Whether text of that look differs from its character format or, without one, its paragraph.
bool HasOwnLook(const Contents& contents, const TextHolder& holder, const PropertyBag& look);

}  // namespace framemaker
