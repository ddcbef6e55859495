// The virtual machine as its clients see it: everything is reached through the table that the
// export answers (vm/library/function_table.h).
//
// An interpreter of its own takes the place of the library that a user's machine has. It is small,
// but scripts of some hundred lines run as they would there, and every mistake is told with its
// file and line.
#pragma once

#include "vm/library/function_table.h"

extern "C" KYxFuncTableT KYXF_Initialize(int32_t* status);
