#include "core/paths.h"

#include "core/encodings.h"
#include "core/strings.h"
#include "core/text_settings.h"

std::wstring SystemPath(const char* path) {
    bool isUtf8 = textSettings.EncodingMode == EncodingModes::Utf8;
    return isUtf8 ? Utf8ToWide(View(path)) : CodePageToWide(View(path));
}
