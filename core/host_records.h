// Copies and releases of the host's records are the host kit's.
#pragma once

#include "core/strings.h"
#include "hostkit/record_copies.h"
