// Puts another text in the place of a range's.
#pragma once

#include "hostkit/calls.h"
#include "hostkit/records.h"

// The host's error, or 0; then the range covers the new text, which looks like the first character
// of the old one. What is anchored in the range stays. Text of cross-references and variables is
// the host's own, and text that is deleted already while changes are tracked stays as it is: a
// range that holds nothing else, or ends in a field, is refused.
int32_t ReplaceText(HostId document, HostTextRange& range, const char* text);
