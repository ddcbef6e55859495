#include "hostkit/calls.h"

const HostCallTable* hostCalls = nullptr;
