// Changes scripts and compiled files at random, always in the same way, and loads them: whatever a
// file holds, it may not crash the engine, hang it or leave memory behind.
#include <gtest/gtest.h>

#include <random>

#include "engine/language/loaded_scripts.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/sample_scripts.h"
#include "tests/unit/engine/script_fixture.h"
#include "tests/unit/support/leaks.h"

namespace {

constexpr int Rounds = 5000;

const IncludeTexts Includes(Texts{{"common.dvq", "Loop Forever; /* open"},
                                  {"self", "<#INCLUDE 'self'>"}});

class Mutator {
  public:
    explicit Mutator(std::vector<std::string> samples) : samples_(std::move(samples)) {}

    std::string Next() {
        std::string text = Pick(samples_);
        for (int changes = 1 + Below(6); changes > 0 && !text.empty(); --changes) Change(text);
        return text;
    }

  private:
    size_t Below(size_t limit) { return random_() % limit; }
    const std::string& Pick(const std::vector<std::string>& texts) {
        return texts[Below(texts.size())];
    }

    void Change(std::string& text) {
        size_t at = Below(text.size());
        size_t length = Below(40);
        switch (Below(6)) {
            case 0:
                text[at] = static_cast<char>(random_());
                break;
            case 1:
                text.erase(at, length);
                break;
            case 2:
                text.insert(at, text.substr(Below(text.size()), length));
                break;
            case 3:
                text.resize(at);
                break;
            case 4:
                text.insert(at, Pick(Pieces));
                break;
            case 5: {
                const std::string& other = Pick(samples_);
                text.insert(at, other.substr(Below(other.size()), length));
            }
        }
    }

    static inline const std::vector<std::string> Pieces = {"'",
                                                           "(",
                                                           ")",
                                                           "[",
                                                           "]",
                                                           "{",
                                                           "}",
                                                           "<#",
                                                           "/*",
                                                           "*/",
                                                           "//",
                                                           ";",
                                                           "=",
                                                           ".",
                                                           " End ",
                                                           " If x ",
                                                           " Else ",
                                                           " ElseIf y ",
                                                           " Loop ",
                                                           " EndLoop ",
                                                           " Sub s ",
                                                           " Set ",
                                                           " <#INCLUDE 'self'> ",
                                                           std::string("\xFF\xFF\xFF\x7F", 4),
                                                           std::string("\0\0\0\0", 4),
                                                           std::string("\xFD\xFF\xFF\x0F", 4),
                                                           std::string("\x0F\0\0\0", 4),
                                                           std::string("\x12\0\0\0", 4)};

    std::vector<std::string> samples_;
    std::mt19937 random_{20'000};
};

TEST(Fuzz, CompilesAnything) {
    std::vector<std::string> samples(std::begin(SampleScripts), std::end(SampleScripts));
    Mutator mutator(samples);
    for (int round = 0; round < Rounds; ++round) {
        const std::string text = mutator.Next();
        ExpectNoLeak([&] {
            CompiledText compiled(text, Includes, round % 2);
            // What compiles can be stored and read.
            if (compiled.errors.count) return;
            ASSERT_EQ(ReadBack(CompiledBytes(compiled.script)).status, 0) << round;
        });
    }
}

TEST(Fuzz, ReadsAnyCompiledFile) {
    std::vector<std::string> samples;
    for (const char* sample : SampleScripts) {
        samples.push_back(Unscrambled(CompiledBytes(CompiledText(sample, Includes).script)));
    }
    Mutator mutator(samples);
    for (int round = 0; round < Rounds; ++round) {
        const std::string bytes = mutator.Next();
        ExpectNoLeak([&] {
            ReadBack back(bytes);
            ASSERT_TRUE(back.status == 0 || back.script.procedures.count == 0);
        });
    }
}

TEST(Fuzz, SurvivesEveryShortageOfMemory) {
    int32_t status = -1;
    for (int64_t count = 0; status != 0; ++count) {
        ExpectNoLeak([&] {
            ZymScript script("sample", SampleScripts[0]);
            ZymErrorHandler errors;
            FailingAllocation failing(count);
            status = LoadOrCompileScript(script, errors, true);
            ASSERT_EQ(status != 0, failing.HasFailed()) << count;
        });
    }
}

}  // namespace
