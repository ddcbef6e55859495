#include "base/format.h"
#include "objects/xml/tagged_input.h"

TaggedToken INITaggedInputStream::ReadToken(std::string& text) {
    while (ready_.empty()) {
        const std::string line = input_.ReadLine();
        if (line.empty() && input_.AtEnd()) return TaggedToken::EndOfInput;
        ReadLine(std::string_view(line).substr(std::min(line.find_first_not_of(' '), line.size())));
    }
    auto [token, value] = std::move(ready_.front());
    ready_.pop_front();
    text = std::move(value);
    return token;
}

void INITaggedInputStream::ReadLine(std::string_view line) {
    if (line.starts_with(";?"))
        ready_.emplace_back(TaggedToken::PIData, line.substr(2));
    else if (line.starts_with(";!"))
        ready_.emplace_back(TaggedToken::NotationText, line.substr(2));
    else if (line.empty() || line[0] == ';')
        ready_.emplace_back(TaggedToken::CommentText, line.substr(!line.empty()));
    else if (line[0] == '[')
        StartSection(line.substr(1, line.find(']') - 1));
    else
        ReadKey(line);
}

void INITaggedInputStream::StartSection(std::string_view name) {
    if (inSection_) ready_.emplace_back(TaggedToken::EndTag, section_);
    section_ = name;
    inSection_ = true;
    ready_.emplace_back(TaggedToken::StartTag, section_);
}

void INITaggedInputStream::ReadKey(std::string_view line) {
    constexpr std::string_view attributePrefix = "ATTR-";
    if (!inSection_) StartSection("$$Section");
    const size_t split = line.find('=');
    const std::string_view value = split == std::string_view::npos ? line : line.substr(split + 1);
    std::string key(split == std::string_view::npos ? std::string_view() : line.substr(0, split));
    if (key.empty()) key = FormatText("KEY%d", ++madeKeys_);
    if (key.starts_with(attributePrefix)) {
        ready_.emplace_back(TaggedToken::AttrName, key.substr(attributePrefix.size()));
        ready_.emplace_back(TaggedToken::AttrValue, value);
        return;
    }
    ready_.emplace_back(TaggedToken::StartTag, key);
    ready_.emplace_back(TaggedToken::TextData, value);
    ready_.emplace_back(TaggedToken::EndTag, key);
}
