// What Windows and COM say of their error codes.
#pragma once

#include <cstdint>
#include <string>

namespace corvak {

std::string GetSystemErrorText(int32_t code);
// The name of a COM status code, or what is known of it: "E_NOTIMPL ($80004001)".
std::string HResultText(int32_t code);

}  // namespace corvak
