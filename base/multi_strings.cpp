#include "base/multi_strings.h"

#include <algorithm>

#include "base/encodings.h"

// The list ends at its first empty text, or where the block does. One at the very start is skipped.
std::vector<std::string> SplitMultiStringW(std::wstring_view block) {
    std::vector<std::string> texts;
    if (!block.empty() && block.front() == 0) block.remove_prefix(1);
    while (!block.empty() && block.front() != 0) {
        const std::wstring_view text = block.substr(0, block.find(L'\0'));
        texts.push_back(WideToText(text));
        block.remove_prefix(std::min(text.size() + 1, block.size()));
    }
    return texts;
}

std::wstring JoinMultiStringW(const std::vector<std::string>& texts) {
    std::wstring block;
    for (const std::string& text : texts)
        if (!text.empty()) block.append(TextToWide(text.c_str())).push_back(L'\0');
    return block + L'\0';
}
