#include "tests/robustness/sample_blocks.h"

#include <cctype>
#include <filesystem>
#include <fstream>
#include <utility>

namespace {

bool IsWordCharacter(char character) {
    return std::isalnum(static_cast<unsigned char>(character)) || character == '_';
}

// Names, numbers, runs of blanks, and single signs.
Words SplitIntoWords(const std::string& text) {
    Words words;
    for (size_t begin = 0, end; begin < text.size(); begin = end) {
        end = begin + 1;
        if (IsWordCharacter(text[begin]))
            while (end < text.size() && IsWordCharacter(text[end])) ++end;
        words.push_back(text.substr(begin, end - begin));
    }
    return words;
}

void AddBlocksOf(const std::filesystem::path& path, std::vector<Words>& blocks) {
    std::ifstream file(path);
    std::string block;
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with("//")) continue;
        block += line.substr(0, line.find("// ->")) + '\n';
        if (!line.empty() || block.size() < 10) continue;
        blocks.push_back(SplitIntoWords(std::exchange(block, "")));
    }
    if (!block.empty()) blocks.push_back(SplitIntoWords(block));
}

}  // namespace

std::vector<Words> ReadSampleBlocks(const std::vector<std::string>& folders) {
    std::vector<Words> blocks;
    for (const std::string& folder : folders) {
        std::error_code missing;
        for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
            if (entry.path().extension() == ".dvq") AddBlocksOf(entry.path(), blocks);
    }
    return blocks;
}

std::string Join(const Words& words) {
    std::string text;
    for (const std::string& word : words) text += word;
    return text;
}
