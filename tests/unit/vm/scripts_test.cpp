// Scripts of the second language that say what they print (tests/scripts/expectations.h). Each is a
// test of its own; what it prints is compared in the order of its lines.
#include "tests/scripts/expectations.h"
#include "tests/unit/vm/session_fixture.h"

namespace fs = std::filesystem;

namespace {

const fs::path scripts = SOURCE "/tests/scripts/second_language";

class SecondLanguage : public SessionFixture, public testing::WithParamInterface<std::string> {};

TEST_P(SecondLanguage, PrintsWhatItSays) {
    const fs::path script = scripts / GetParam();
    std::vector<std::pair<int32_t, std::string>> expected;
    for (const auto& [line, texts] : ReadExpectations(script))
        for (const std::string& text : texts) expected.emplace_back(line, text);

    std::istringstream printed(Run(fs::absolute(script).make_preferred().string()));
    size_t next = 0;
    for (std::string line; std::getline(printed, line); ++next) {
        ASSERT_LT(next, expected.size()) << "also printed: " << line;
        ASSERT_EQ(line, expected[next].second) << script << ":" << expected[next].first;
    }
    ASSERT_EQ(next, expected.size()) << "not printed: " << expected[next].second;
}

std::vector<std::string> ScriptNames() {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::directory_iterator(scripts))
        names.push_back(entry.path().filename().string());
    return names;
}

INSTANTIATE_TEST_SUITE_P(, SecondLanguage, testing::ValuesIn(ScriptNames()),
                         [](const auto& info) { return fs::path(info.param).stem().string(); });

}  // namespace
