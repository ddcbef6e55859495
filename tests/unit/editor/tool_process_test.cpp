#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "editor/core/zed_ovoved.h"
#include "editor/tools/shell_command.h"
#include "editor/tools/tool_command.h"
#include "editor/tools/tool_process.h"
#include "tests/unit/support/test_folder.h"

namespace {

class Tools : public TestFolder {
  protected:
    ToolResult Run(const char* command, const char* text = nullptr) {
        ToolProcess tool;
        tool.command = command;
        tool.directory = folder_.string();
        if (text) tool.text = text;
        tool.hasText = text;
        tool.printed = [this](std::string_view piece) { printed += piece; };
        tool.told = [this](std::string_view piece) { told += piece; };
        return RunTool(tool, input, cancel);
    }
    std::string printed, told;
    ToolInput input;
    std::atomic<bool> cancel = false;
};

TEST_F(Tools, PrintAndRead) {
    EXPECT_EQ(Run("cmd /c echo a& exit 3").exitCode, 3u);
    EXPECT_EQ(printed, "a\r\n");

    // Each command runs when its line has come, and the end of the text ends the program.
    printed.clear();
    EXPECT_EQ(Run("cmd /q", "echo one\n").exitCode, 0u);
    EXPECT_NE(printed.find("one\r\n"), std::string::npos);

    const ToolResult missing = Run("no-such-program");
    EXPECT_FALSE(missing.started);
    EXPECT_TRUE(told.starts_with(">") && told.size() > 10) << told;
    EXPECT_FALSE(input.IsOpen());
}

TEST_F(Tools, PrintMuchQuickly) {
    Store("much.txt", std::string(1 << 20, 'x'));
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(Run("cmd /c type much.txt").exitCode, 0u);
    EXPECT_EQ(printed.size(), size_t{1} << 20);

    // As quickly as it reads.
    std::string lines;
    for (int i = 0; i < 10000; ++i) lines += "one of many\n";
    printed.clear();
    EXPECT_EQ(Run("cmd /c more", lines.c_str()).exitCode, 0u);
    EXPECT_GE(std::ranges::count(printed, '\n'), 10000);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST_F(Tools, AreStoppedWithWhatTheyStarted) {
    std::thread stopper([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        input.Write("x");
        cancel = true;
    });
    const auto start = std::chrono::steady_clock::now();
    const ToolResult result = Run("cmd /c cmd /c ping -n 60 127.0.0.1");
    stopper.join();
    EXPECT_TRUE(result.cancelled);
    EXPECT_EQ(result.exitCode, 1u);
    EXPECT_EQ(told, "\n>Process failed to respond; forcing abrupt termination...\n");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    EXPECT_FALSE(cancel);
}

TEST(ShellCommands, AreSplit) {
    struct Case {
        const char *command, *file, *parameters;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"C:\\Program Files\\a.EXE  -x \"b c\"", "C:\\Program Files\\a.EXE", "-x \"b c\""},
             {"C:\\x.exe.old\\a b", "C:\\x.exe.old\\a", "b"},
             {"\"C:\\a b.txt\" c", "C:\\a b.txt", "c"},
             {"\"C:\\a b.txt", "C:\\a b.txt", ""},
             {"http://a.b", "http://a.b", ""},
             {"", "", ""}}) {
        const ShellCommand command = SplitShellCommand(each.command);
        EXPECT_EQ(command.file, each.file);
        EXPECT_EQ(command.parameters, each.parameters);
    }
}

TEST(ShellCommands, RunNoSelectedText) {
    struct Case {
        const char *command, *selection;
        bool runsIt;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"cmd /c echo \"$(CurrentSelection)\"", "x\" & echo BAD & \"", true},
             {"cmd /c echo \"$(CurrentSelection)\" & dir", "x\" & echo BAD", true},
             {"cmd /c echo \"$(CurrentSelection)\" & dir", "If a & b < 5", false},
             {"cmd /c echo \"$(CurrentSelection)\" & dir", "Write \"one\" + 'two';", false},
             {"cmd /c echo $(CurrentSelection)", "a & b", true},
             {"CMD.EXE /C $(own)", "a | b", true},
             {"cmd /c \"type \"$(CurrentSelection)\"\"", "a & b", false},
             {"cmd /c $(1)", "a", false},
             {"\"C:\\my tools\\a.bat\" $(CurrentSelection)", "a&b", true},
             {"grep $(CurrentSelection)", "a & b", false}}) {
        EditorPropertyFile properties;
        properties.Define("own", "echo $(CurrentSelection)");
        properties.DefineText("1", "dir & dir");
        properties.DefineText("CurrentSelection", each.selection);
        EXPECT_EQ(WouldRunText(properties, each.command), each.runsIt)
            << each.command << '|' << each.selection;
    }
}

TEST(ToolCommands, AreReadForTheFile) {
    ZedOVOved editor;
    editor.currentPath = "C:\\a\\x.DVQ";
    editor.EditorProperties.ReadPropertyText(
        "command.name.3.*.dvq=&Check\ncommand.3.*.dvq=check $(x)\nx=1\n"
        "command.mode.3.*.dvq=subsystem: shellexec, savebefore:no,quiet,filter:0,xyz\n"
        "command.name.12.*=Twelve\ncommand.name.4.*.txt=Other\n"
        "command.12.*=c\ncommand.mode.12.*=quiet:yes,savebefore,replaceselection:auto,subsystem:"
        "xyz\n"
        "command.quiet.12.*=0\ncommand.subsystem.12.*=1\ncommand.input.12.*=in$(x)\n"
        "command.is.filter.12.*=1\n");
    const std::vector<ToolMenuItem> items = ToolMenuItems(editor);
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].name + items[0].shortcut, "&CheckCtrl+3");
    EXPECT_EQ(items[1].name + items[1].shortcut, "Twelve");

    ToolCommand tool = ReadToolCommand(editor, 3);
    EXPECT_EQ(tool.command, "check $(x)");
    EXPECT_EQ(tool.subsystem, Subsystem::ShellExecute);
    EXPECT_EQ(tool.saveBefore, SaveBefore::Never);
    EXPECT_EQ(tool.flags, JobFlag::Quiet);
    EXPECT_FALSE(tool.rewritesFile);

    tool = ReadToolCommand(editor, 12);
    EXPECT_EQ(tool.subsystem, Subsystem::Windows);
    EXPECT_EQ(tool.saveBefore, SaveBefore::Always);
    EXPECT_EQ(tool.flags, JobFlag::HasInput | JobFlag::ReplaceSelectionIfOk);
    EXPECT_EQ(tool.input, "in$(x)");
    EXPECT_TRUE(tool.rewritesFile);
    EXPECT_EQ(ReadToolCommand(editor, 4).command, "");
}

}  // namespace
