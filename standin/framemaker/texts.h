// Texts for the client, who frees them with the kit.
#pragma once

#include <string_view>

namespace framemaker {

char* NewText(std::string_view text);

}  // namespace framemaker
