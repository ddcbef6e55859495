// The items that anchor objects in a text, by the types of the objects.
#pragma once

#include <vector>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

struct AnchorItems {
    HostObjectType type;
    uint32_t begin;
    uint32_t end;  // the same for objects that are one character
};
// Null for types that can't stand in a text.
const AnchorItems* AnchorItemsOf(HostObjectType type);
bool IsSingleItem(uint32_t item);
bool IsEndItem(uint32_t item);

// The objects whose items stand in the runs are in this paragraph or text line now. Those that were
// nowhere before are answered: they lack in the index of their container.
std::vector<HostId> SetHolder(Contents& contents, const std::vector<Run>& runs, TextHolder& holder);
void PutInIndex(Anchored& object);

}  // namespace framemaker
