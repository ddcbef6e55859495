#include "hostkit/records.h"

static_assert(sizeof(HostTypedValue) == 24, "a type and sixteen bytes of value");
