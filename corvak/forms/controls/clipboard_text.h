// Texts on the clipboard, without a detour through an encoding.
#pragma once

#include "base/windows_api.h"

#include <string>

namespace corvak {

// An empty text leaves the clipboard as it is.
void CopyToClipboard(HWND owner, const std::wstring& text);

// Empty when there is no such text; the error is Windows' when the clipboard can't be read.
std::wstring TextOnClipboard(HWND owner, DWORD& error);
// The bytes of a registered format, such as "Rich Text Format".
std::string BytesOnClipboard(HWND owner, UINT format, DWORD& error);

}  // namespace corvak
