#include "engine/language/compiled_script.h"

#include <gtest/gtest.h>

#include <regex>

#include "engine/language/statement_code.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/sample_scripts.h"
#include "tests/unit/engine/script_fixture.h"

namespace {

const IncludeTexts Includes(Texts{{"common.dvq", "Set vCommon = 1"}});

// What a compiled file keeps: no positions, and an ElseIf as an If.
std::string ListingWithoutSource(const ZymScript& script) {
    std::string text =
        std::regex_replace(Listing(script), std::regex("\n\\(\\d+,\\d+\\)"), "\n     ");
    return std::regex_replace(text, std::regex("ELSEIF"), "IF");
}

TEST(CompiledScript, ComesBackAsItWas) {
    for (const char* sample : SampleScripts) {
        CompiledText source(sample, Includes);
        ASSERT_EQ(source.errors.count, 0);
        std::string bytes = CompiledBytes(source.script);
        for (const std::string& file : {bytes, Unscrambled(bytes)}) {
            ReadBack back(file);
            EXPECT_TRUE(back.isCompiled);
            EXPECT_EQ(back.status, 0);
            EXPECT_EQ(ListingWithoutSource(back.script), ListingWithoutSource(source.script));
        }
    }
}

TEST(CompiledScript, StoresALocalAsAnAssignment) {
    CompiledText source("Local vX; Local vX vY;");
    std::string bytes = CompiledBytes(source.script);
    EXPECT_NE(Unscrambled(bytes).find(std::string("VAR\2\0\0\0vX\4\0\0\0EXPR\1\0\0\0"
                                                  "0",
                                                  22)),
              std::string::npos);
    EXPECT_EQ(ListingWithoutSource(ReadBack(bytes).script), ListingWithoutSource(source.script));
}

TEST(CompiledScript, LeavesDebuggerStatementsOut) {
    CompiledText source("If a b=1; ElseIf c EndIf", Includes, true);
    ReadBack back(CompiledBytes(source.script));
    CompiledText plain("If a b=1; ElseIf c EndIf");
    EXPECT_EQ(ListingWithoutSource(back.script), ListingWithoutSource(plain.script));
}

TEST(CompiledScript, IsRefusedWhenItWasCutShort) {
    std::string bytes = CompiledBytes(CompiledText(SampleScripts[0], Includes).script);
    for (size_t length = 5; length < bytes.size(); ++length) {
        ReadBack back(bytes.substr(0, length));
        ASSERT_EQ(back.status, -2205) << length;
        ASSERT_EQ(back.script.procedures.count, 0) << length;
    }
}

// A chain of ElseIf is one block, however long; blocks within blocks are limited as in a source.
TEST(CompiledScript, LimitsNestingAsTheCompilerDoes) {
    std::string chain = "If a ";
    for (int i = 0; i < 1000; ++i) chain += "ElseIf b ";
    CompiledText source(chain + "EndIf");
    EXPECT_EQ(source.errors.count, 0);
    EXPECT_EQ(ReadBack(CompiledBytes(source.script)).status, 0);

    for (int depth : {50, 51}) {
        ZymScript script("deep");
        auto* main = new ZymProc(MainProcName, StatementCode::Sub);
        script.procedures.AddTail(main);
        ZymCommandList* list = &main->commands;
        for (int i = 0; i < depth; ++i) {
            auto* loop = new ZymLoopCommand();
            list->AddTail(loop);
            list = &loop->body;
        }
        EXPECT_EQ(ReadBack(CompiledBytes(script)).status, depth == 50 ? 0 : -2205);
    }
}

}  // namespace
