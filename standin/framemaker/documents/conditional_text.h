// Text under conditions. It is shown when one of its conditions is or, while the document has an
// active expression, when that is true for them. With ShowAll all is shown.
#pragma once

#include <functional>
#include <vector>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// The condition of elements that an expression about attributes hides. Nothing shows it.
inline constexpr const char* hidingCondition = "Hidden by Attributes";

// What becomes of the text when its last condition is deleted.
enum ConditionalTextAction { AskUser, MakeUnconditional, DeleteConditionalText };

std::vector<HostId> ConditionsOf(const PropertyBag& properties);
bool IsUnder(const PropertyBag& properties, HostId condition);
bool IsHidden(const Contents& contents, const PropertyBag& properties);
// Whether it holds text, and all of that is hidden.
bool IsHidden(const Contents& contents, const TextHolder& holder);

// Puts what looks like that under a condition, or takes it away.
void SetCondition(PropertyBag& properties, HostId condition, bool isUnder);
// The same for the text between two places of one text object.
void SetCondition(Place begin, Place end, HostId condition, bool isUnder);

// Takes the runs out that `goes` names, from the part of a text between the two offsets. Objects go
// when all of their text does.
void CutRuns(Contents& contents, TextHolder& holder, int32_t begin, int32_t end,
             const std::function<bool(const Run&)>& goes, std::vector<HostId>& doomed);

}  // namespace framemaker
