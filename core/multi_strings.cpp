#include "core/multi_strings.h"

#include "core/encodings.h"
#include "core/strings.h"

namespace {

// The list ends at its first empty text, or where the block does. One at the very start is skipped.
template <class Char>
std::vector<std::basic_string_view<Char>> Texts(std::basic_string_view<Char> block) {
    std::vector<std::basic_string_view<Char>> texts;
    if (!block.empty() && block.front() == Char()) block.remove_prefix(1);
    while (!block.empty() && block.front() != Char()) {
        texts.push_back(block.substr(0, block.find(Char())));
        block.remove_prefix(std::min(texts.back().size() + 1, block.size()));
    }
    return texts;
}

}  // namespace

HostStringList SplitMultiString(std::string_view block) {
    auto texts = Texts(block);
    return MakeHostStringList({texts.begin(), texts.end()});
}

HostStringList SplitMultiStringW(std::wstring_view block) {
    std::vector<std::string> texts;
    for (std::wstring_view text : Texts(block)) texts.push_back(WideToUtf8(text));
    return MakeHostStringList(texts);
}

std::string JoinMultiString(const HostStringList& list) {
    std::string block;
    for (uint32_t i = 0; i < list.count; ++i)
        if (StrLength(list.items[i]) > 0) block.append(list.items[i]).push_back('\0');
    return block + '\0';
}

std::wstring JoinMultiStringW(const HostStringList& list) {
    return Utf8ToWide(JoinMultiString(list));
}
