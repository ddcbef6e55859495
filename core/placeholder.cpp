#include "core/windows_api.h"
