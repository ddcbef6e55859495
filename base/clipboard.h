// Plain text on the clipboard. `window` is the owner's handle, or null.
//
// For code without a window class of its own. So far the product has none: the editor's panes and
// the extension library's controls have their own way.
#pragma once

#include <cstdint>

int32_t SetClipboardText(const char* text, void* window);
// A heap text; null when there is none, with Windows' error code when it could not be had.
char* GetClipboardText(void* window, uint32_t* error = nullptr);
char* GetClipboardFormatText(void* window, uint32_t format, uint32_t* error = nullptr);
