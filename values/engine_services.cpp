#include "values/engine_services.h"

EngineServices engineServices;
