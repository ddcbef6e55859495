// Changes scripts and compiled files at random, always in the same way, and loads them: whatever a
// file holds, it may not crash the engine, hang it or leave memory behind.
#include <gtest/gtest.h>

#include "engine/language/loaded_scripts.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/sample_scripts.h"
#include "tests/unit/engine/script_fixture.h"
#include "tests/unit/support/leaks.h"
#include "tests/unit/support/mutator.h"

namespace {

constexpr int Rounds = 5000;

const IncludeTexts Includes(Texts{{"common.dvq", "Loop Forever; /* open"},
                                  {"self", "<#INCLUDE 'self'>"}});

const std::vector<std::string> Pieces = {"'",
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
                                         " <#INCLUDE 'self'> "};

TEST(Fuzz, CompilesAnything) {
    std::vector<std::string> samples(std::begin(SampleScripts), std::end(SampleScripts));
    Mutator mutator(samples, Pieces);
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
    Mutator mutator(samples, NumbersInCompiledFiles);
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
