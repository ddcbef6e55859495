#include "engine/language/loaded_scripts.h"

#include <gtest/gtest.h>

#include "engine/language/script_settings.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/recording_host.h"
#include "tests/unit/support/temporary_folder.h"

namespace {

class LoadedScripts : public TemporaryFolder {
  protected:
    LoadedScripts() { scriptSettings = {.searchPath = {folder_.string()}}; }
    ~LoadedScripts() override {
        DeleteAllLoadedScripts();
        scriptSettings = {};
    }
    static ScriptHold Load(const char* name) {
        return FindOrLoadScript(name, ScriptKind::Run, false, false);
    }

    RecordingHost host_;
};

TEST_F(LoadedScripts, AreLoadedOnce) {
    Make(Path("first.dvq"),
         "\xEF\xBB\xBF"
         "Sub One End <#INCLUDE 'second'>");
    Make(Path("second.dvq"), "Sub Two End");
    ScriptHold first = Load("first");
    ASSERT_TRUE(first);
    EXPECT_STREQ(first->Name(), Path("first.dvq").c_str());
    EXPECT_TRUE(first->FindProc("two"));
    EXPECT_EQ(Load(Path("FIRST.dvq").c_str()).Get(), first.Get());

    // Who still runs a released script keeps it.
    Link<ZymScript> link(first.Get());
    ReleaseLoadedScript(first.Get());
    EXPECT_TRUE(link.Get()->FindProc("one"));
    EXPECT_NE(Load("first").Get(), first.Get());
    first = {};
    EXPECT_FALSE(link);
    EXPECT_EQ(host_.shown, "");
}

TEST_F(LoadedScripts, AreReadAgainWhenTheirFilesHaveChanged) {
    Make(Path("caller.dvq"), "<#INCLUDE 'part.inc'>");
    Make(Path("part.inc"), "Sub One End");
    const auto call = [] {
        return FindOrLoadScript("caller", ScriptKind::CrossScript, false, false);
    };
    const ScriptHold before = call();
    ASSERT_TRUE(before);
    Make(Path("part.inc"), "Sub Another End");
    {
        const RunningScript running(before.Get());
        EXPECT_EQ(call().Get(), before.Get());
        EXPECT_TRUE(Load("caller")->FindProc("Another"));  // by somebody else
    }
    const ScriptHold after = call();
    EXPECT_TRUE(after->FindProc("Another"));
    // A debugger needs its marks.
    EXPECT_TRUE(FindOrLoadScript("caller", ScriptKind::Run, true, false)->debug);

    FilePath(Path("caller.dvq")).Delete();
    EXPECT_TRUE(Load(Path("caller.dvq").c_str()));
}

TEST_F(LoadedScripts, CanBeCompiledFilesAndTexts) {
    ScriptHold text = LoadScriptFromText("ScriptWindow", "Sub FromText End",
                                         ScriptKind::CrossScript, true, true, false);
    EXPECT_EQ(Load("scriptwindow").Get(), text.Get());
    Make(Path("stored.dvp"), CompiledBytes(*text));
    ScriptHold stored = Load("stored");
    ASSERT_TRUE(stored);
    EXPECT_TRUE(stored->fromCompiledFile);
    EXPECT_TRUE(stored->FindProc("FromText"));

    EXPECT_EQ(DeleteCrossScriptLoads(), 1);
    EXPECT_FALSE(Load("ScriptWindow"));
    EXPECT_FALSE(Load("nowhere"));
    EXPECT_EQ(host_.shown, "");
}

// One that was compiled beside its source doesn't hide it from those who include it.
TEST_F(LoadedScripts, IncludeSourcesOnly) {
    Make(Path("part.dvq"), "Sub Part End");
    Make(Path("part.dvp"), "ZYMP" + std::string(64, '\0'));
    Make(Path("whole.dvq"), "<#INCLUDE 'part'>");
    ScriptHold whole = Load("whole");
    ASSERT_TRUE(whole);
    EXPECT_TRUE(whole->FindProc("part"));

    Make(Path("wrong.dvq"), "<#INCLUDE 'part.dvp'>");
    scriptSettings.compileErrors = {.console = false, .display = true, .logFile = false};
    EXPECT_FALSE(Load("wrong"));
    EXPECT_EQ(host_.shown,
              "[Dorvish-Compile error occured.\nError Opening Include file - 'part.dvp' "
              "(Line(1) Col(11) in File(" +
                  Path("wrong.dvq") + "))]");
}

TEST_F(LoadedScripts, EndIncludesThatNameEachOther) {
    std::filesystem::create_directory(Path("parts"));
    Make(Path("whole.dvq"), "<#INCLUDE 'parts/a.inc'>");
    Make(Path("parts/a.inc"), "<#INCLUDE '../b.inc'>");
    Make(Path("b.inc"), "<#INCLUDE 'parts/a.inc'>");
    scriptSettings.compileErrors = {.console = false, .display = true, .logFile = false};
    EXPECT_FALSE(Load("whole"));
    EXPECT_NE(host_.shown.find("Circular Include File Reference"), std::string::npos);
}

TEST_F(LoadedScripts, ShowTheirErrorsWhereTheOptionsSay) {
    Make(Path("bad.dvq"), "x = (1]");
    scriptSettings.compileErrors = {.console = false, .display = true, .logFile = false};
    EXPECT_FALSE(Load("bad"));
    EXPECT_EQ(
        host_.shown,
        std::string(
            "[Dorvish-Compile error occured.\nMismatched bracket in expression-Matched to ( ") +
            "(Line(1) Col(7) in File(" + Path("bad.dvq") + "))]");

    host_.shown.clear();
    Make(Path("cut.dvp"), std::string("ZYMP\0\0", 6));
    EXPECT_FALSE(Load("cut"));
    EXPECT_EQ(host_.shown,
              "[Dorvish-Compile error occured.\nDamaged compiled script (Line(0) Col(0) in File(" +
                  Path("cut.dvp") + "))]");

    host_.shown.clear();
    scriptSettings.compileErrors = {.console = true, .display = true, .logFile = false};
    EXPECT_FALSE(LoadScriptFromText("t", "DoIt P(]; EndIf", ScriptKind::Run, false, false, false));
    EXPECT_EQ(
        host_.shown,
        "\n**Dorvish Compile Errors*******************************\n\n"
        "Compile Error--Right bracket without corresponding left bracket in expression (Line(1) "
        "Col(8))\n"
        "Compile Error--Block command-EndIf, Outside of a Procedure (Line(1) Col(11))\n"
        "*************************************************************\n"
        "[Dorvish-2 Compile errors occured.\nRight bracket without corresponding left bracket "
        "in expression (Line(1) Col(8))\n (See console for more errors!)]");
}

}  // namespace
