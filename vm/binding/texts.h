// Texts on their way to the virtual machine and back: 8-bit on this side, UTF-16 on the other.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct VmTextSettings {
    uint32_t codePage = 65001;
    // The 8-bit texts are in FrameMaker's own character set, FrameRoman; the code page is 0 then.
    bool isFrameRoman = false;
};

// The host's hard space becomes a no-break space for good. Its other special characters, such as
// tabs and hard hyphens, stay as they are, so that a document gets them back.
std::u16string ToVmText(std::string_view text, const VmTextSettings& settings = {});
std::string FromVmText(std::u16string_view text, const VmTextSettings& settings = {});
