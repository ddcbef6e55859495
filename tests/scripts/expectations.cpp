#include "tests/scripts/expectations.h"

#include <fstream>

LinesBySource ReadExpectations(const std::filesystem::path& script) {
    constexpr std::string_view mark = "// ->";
    LinesBySource expected;
    std::ifstream file(script);
    int32_t statement = 0;
    int32_t number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        if (line.ends_with('\r')) line.pop_back();
        const size_t at = line.find(mark);
        const bool hasCode = line.find_first_not_of(' ') < at && !line.starts_with("//");
        if (hasCode) statement = number;
        if (at == std::string::npos) continue;
        const size_t text = at + mark.size();
        expected[statement].push_back(text < line.size() ? line.substr(text + 1) : "");
    }
    return expected;
}
