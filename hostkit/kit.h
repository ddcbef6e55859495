// The host kit as far as it works without the host program: everything that a core library needs of
// FrameMaker. Include the parts below by themselves where one is enough.
#pragma once

#include <cstdint>

#include "hostkit/characters.h"
#include "hostkit/encodings.h"
#include "hostkit/files.h"
#include "hostkit/memory.h"
#include "hostkit/metrics.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"

// The error word: calls to the host set it when they fail and leave it alone when they succeed, so
// whoever wants to know sets it to 0 first.
int32_t HostError();
void HostSetError(int32_t code);
