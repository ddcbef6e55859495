// Plain text on the clipboard. `window` is the owner's handle, or null.
#pragma once

#include <cstdint>

int32_t SetClipboardText(const char* text, void* window);
// A heap text; null when there is none, with Windows' error code when it could not be had.
char* GetClipboardText(void* window, uint32_t* error = nullptr);
char* GetClipboardFormatText(void* window, uint32_t format, uint32_t* error = nullptr);
