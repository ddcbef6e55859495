#include "base/text_settings.h"
#include "engine/state/execution.h"
#include "tests/unit/statements/script_run.h"

namespace {

using TextOutput = Statements;

TEST_F(TextOutput, GoesWhereTheStatementSays) {
    const std::pair<const char*, const char*> cases[] = {
        {"Write 'a';", "a\n"},
        {"Write 'a' Console 'b';", "a\nb\n"},
        {"Write Display 'a';", "[a]"},
        {"Display 'x';", "[x]"},
        {"Display Console '';", "\n[ ]"},
        {"Write 1+2 'b';", "3\nb\n"},
        {"Write;", ""},
    };
    for (auto [text, shown] : cases) {
        host.shown.clear();
        ScriptRun script(text);
        EXPECT_EQ(host.shown, shown) << text;
    }
}

TEST_F(TextOutput, StopsAtTheFirstMistake) {
    const std::pair<const char*, int32_t> cases[] = {
        {"Write 'a' Wrong(1) 'b';", -2003},
        {"Write 'a' (1 +) 'b';", -2003},
        {"Write 'a' File('no file') 'b';", -2511},
    };
    for (auto [text, code] : cases) {
        host.shown.clear();
        ScriptRun script(text);
        EXPECT_EQ(script.run.GetErrorCode(), code) << text;
        EXPECT_EQ(host.shown.find("b\n"), std::string::npos) << host.shown;
    }
}

TEST_F(TextOutput, BreaksLongLines) {
    const auto lineLengths = [this](const std::string& text) {
        host.shown.clear();
        ScriptRun script("Write '" + text + "';");
        std::vector<size_t> lengths;
        for (size_t at = 0, end; (end = host.shown.find('\n', at)) != std::string::npos;
             at = end + 1)
            lengths.push_back(end - at);
        return lengths;
    };
    using Lengths = std::vector<size_t>;
    EXPECT_EQ(lineLengths(std::string(250, 'x')), Lengths{250});
    EXPECT_EQ(lineLengths(std::string(600, 'x')), (Lengths{129, 129, 129, 129, 84}));
    // No empty line follows a full one.
    EXPECT_EQ(lineLengths(std::string(258, 'x')), (Lengths{129, 129}));
    EXPECT_EQ(lineLengths(std::string(129, 'x') + "' + CharLF + '" + std::string(129, 'y')),
              (Lengths{129, 129}));

    const Scoped utf8(textSettings.EncodingMode, EncodingModes::Utf8);
    std::string umlauts;
    for (int i = 0; i < 150; ++i) umlauts += "\xC3\xA4";
    EXPECT_EQ(lineLengths(umlauts), (Lengths{128, 128, 44}));
}

}  // namespace
