// <windows.h> without the macros that rename functions of ours, such as GetObject.
// Sources include this file and never <windows.h> itself; headers of ours do without both.
#pragma once

#ifndef NOMINMAX
#define NOMINMAX
#endif
#ifndef WIN32_LEAN_AND_MEAN
#define WIN32_LEAN_AND_MEAN
#endif
#include <windows.h>

#undef CreateFont
#undef DeleteFile
#undef FindText
#undef GetCommandLine
#undef GetCurrentTime
#undef GetMessage
#undef GetObject
#undef GetProp
#undef IGNORE
#undef RemoveProp
#undef SetProp
#undef Yield
