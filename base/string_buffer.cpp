
/*
 * Appends up to n bytes, stopping early at a NUL.
 */
#include "base/string_buffer.h"
#include <cstring>

void EStrBuf::AppendN(const char* text, int32_t n) {
    if (text && n > 0) text_.append(text, strnlen(text, n));
}
