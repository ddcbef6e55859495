// Debug runs in the real editor: a person gives one command at each stop.
#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <functional>

#include "base/windows_api.h"
#include "dialogs/ids.h"
#include "editor/debugger/connection.h"
#include "editor/debugger/examine_items.h"
#include "editor/debugger/run_control.h"
#include "editor/files/documents.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/shell/entry_points.h"
#include "editor/shell/zaroz_win.h"
#include "engine/client/script_requests.h"
#include "engine/services/editor_services.h"
#include "engine/state/run_state.h"
#include "hostkit/memory.h"
#include "tests/unit/client/client_fixture.h"
#include "tests/unit/support/cpu_time.h"

using EditorEntryPoints::CurrentEditor;
using EditorEntryPoints::EditorWindowHandle;

namespace {

constexpr int32_t Go = IDM_GO, Step = IDM_DEBUG_STEP, StepOver = IDM_DEBUG_STEP_OVER,
                  Stop = IDM_DEBUG_STOP, RunToCursor = IDM_DEBUG_RUN_TO_CURSOR,
                  Examine = IDM_DEBUG_EXAMINE;

// What happens at the stops. It is told by a timer, as the pause is inside the run.
struct Person {
    std::deque<std::function<void()>> acts;
    std::string stops;  // lines, counted from 1
    const void* seen = nullptr;

    static void CALLBACK Look(HWND, UINT, UINT_PTR, DWORD);
};
Person person;

int32_t MarkedLine(ZarOZWin& editor) {
    const auto lines = MarkedLines(editor.panes.editor, ExecutionPointMarker);
    return lines.empty() ? 0 : lines[0] + 1;
}

void CALLBACK Person::Look(HWND, UINT, UINT_PTR, DWORD) {
    const auto editor = CurrentEditor();
    if (!editor || !editor->pausedRun) return;
    person.stops += (person.stops.empty() ? "" : " ") + std::to_string(MarkedLine(*editor));
    if (person.acts.empty()) return editor->DispatchMenuCommand(Stop);
    const auto act = std::move(person.acts.front());
    person.acts.pop_front();
    act();
}

class Debugger : public Client {
  protected:
    Debugger() {
        static const HMODULE resources = LoadLibraryW(L"ZymDlgs_64.dll");
        ConnectEditor();
        Start("[General]\nEncoding=UTF-8\n");
        EditorStartup(resources, 7, 0, Path("").c_str(), Path("").c_str());
        Store("NorvStudioUser.properties", "save.session=0\nare.you.sure=0\n");
        EditorShow();
        person = {};
        timer_ = SetTimer(nullptr, 0, 10, Person::Look);
    }
    ~Debugger() override {
        KillTimer(nullptr, timer_);
        EditorShutdown();
        editorServices = {};
    }

    void Open(const std::string& script) {
        Store("a.dvq", script);
        CurrentEditor()->OpenDocument(Path("a.dvq"));
    }
    // One command a stop, then Stop. Answers the lines where it stopped.
    std::string Debug(std::initializer_list<int32_t> commands) {
        person.stops.clear();
        for (const int32_t command : commands)
            person.acts.push_back([command] { CurrentEditor()->DispatchMenuCommand(command); });
        CurrentEditor()->DispatchMenuCommand(IDM_DEBUG_START);
        person.acts.clear();
        return person.stops;
    }
    void Break(int32_t line) {
        AddMarker(CurrentEditor()->panes.editor, BreakpointMarker, line - 1);
    }

  private:
    UINT_PTR timer_;
};

constexpr char Script[] =
    "Sub Greet vName;\n"        // 1
    "  Write vName;\n"          // 2
    "EndSub\n"                  // 3
    "vI = 0;\n"                 // 4
    "Loop While(vI < 2);\n"     // 5
    "  vI = vI + 1;\n"          // 6
    "  Run Greet vName(vI);\n"  // 7
    "EndLoop\n"                 // 8
    "If vI = 2\n"               // 9
    "  Write 'two';\n"          // 10
    "EndIf\n"                   // 11
    "Write 'end';\n";           // 12

TEST_F(Debugger, StopsWhereItIsTold) {
    Open(Script);
    EXPECT_EQ(Debug({Step, Step, Step}), "4 5 6 7");
    EXPECT_EQ(Debug({Step, Step, Step, Step, Step}), "4 5 6 7 2 3");
    EXPECT_EQ(Debug({StepOver, StepOver, StepOver, StepOver}), "4 5 6 7 8");
    Break(2);
    Break(12);
    EXPECT_EQ(Debug({Go, Go, Go, Go}), "4 2 2 12");
    EXPECT_EQ(Debug({Go, StepOver, StepOver}), "4 2 3 8");
    RemoveAllMarkers(CurrentEditor()->panes.editor, BreakpointMarker);
    Console();
    EXPECT_EQ(Debug({Go}), "4");
    EXPECT_EQ(Console(), "1\n2\ntwo\nend\n");
    EXPECT_EQ(MarkedLine(*CurrentEditor()), 0);
}

TEST_F(Debugger, DoesNotBlameTheScriptForItsOwnShortageOfMemory) {
    Open("Write 1;");
    Console();
    person.acts.push_back([] { hostMemoryWasShort = true; });
    EXPECT_EQ(Debug({Go}), "1 1");
    EXPECT_EQ(Console(), "1\n");
}

TEST_F(Debugger, StepsOverWhatALineCalls) {
    Open(
        "Function Small vN;\n"         // 1
        "  If vN < 2\n"                // 2
        "    Return 1;\n"              // 3
        "  EndIf\n"                    // 4
        "  vRest = Small{vN - 1};\n"   // 5
        "  Return vRest;\n"            // 6
        "EndFunc\n"                    // 7
        "If Small{3}\n"                // 8
        "  vA = 1;\n"                  // 9
        "EndIf\n"                      // 10
        "Loop While(Small{2} = 0);\n"  // 11
        "  vB = 1;\n"                  // 12
        "EndLoop\n"                    // 13
        "vC = Small{3};\n"             // 14
        "vD = 1;\n");                  // 15
    EXPECT_EQ(Debug({StepOver, StepOver, StepOver, StepOver, StepOver}), "8 9 10 11 14 15");
    // Deeper calls of the function come by the same line.
    person.acts.push_back([] {
        GoToLineRevealed(*CurrentEditor(), 13);
        CurrentEditor()->DispatchMenuCommand(RunToCursor);
    });
    EXPECT_EQ(Debug({Step, StepOver, StepOver, StepOver, StepOver, StepOver}), "8 14 2 5 6 15 16");
}

TEST_F(Debugger, StepsOverEveryRoundOfALoop) {
    Open(
        "Function More vN;\n"          // 1
        "  Return vN < 2;\n"           // 2
        "EndFunc\n"                    // 3
        "vI = 0;\n"                    // 4
        "Loop While(More{vI} = 1);\n"  // 5
        "  vI = vI + 1;\n"             // 6
        "EndLoop\n"                    // 7
        "vA = 1;\n");                  // 8
    EXPECT_EQ(Debug({StepOver, StepOver, StepOver, StepOver, StepOver, StepOver, StepOver, StepOver,
                     StepOver}),
              "4 5 6 7 5 6 7 5 8 9");
}

TEST_F(Debugger, StepsOverTheEndOfALoopThatWasLeft) {
    Open("Loop While(1);\n  LeaveLoop;\nEndLoop\nvA = 1;\n");
    EXPECT_EQ(Debug({StepOver, StepOver, StepOver, StepOver}), "1 2 1 4 5");
}

TEST_F(Debugger, RunsToTheCursor) {
    Open(Script);
    person.acts.push_back([] {
        GoToLineRevealed(*CurrentEditor(), 9);
        CurrentEditor()->DispatchMenuCommand(RunToCursor);
    });
    EXPECT_EQ(Debug({StepOver}), "4 10 11");
}

TEST_F(Debugger, FollowsTheRunIntoOtherFiles) {
    Store("part.inc", "vA = 1;\nSub Part;\n  vB = 2;\nEndSub\n");
    CurrentEditor()->OpenDocument(Path("part.inc"));
    Break(3);
    Open("vC = 3;\n<#Include './part.inc'>\nRun Part;\n");
    std::string files;
    for (int i = 0; i < 4; ++i)
        person.acts.push_back([&files] {
            files += CurrentEditor()->currentPath.NamePart().Text() + " ";
            CurrentEditor()->DispatchMenuCommand(Step);
        });
    EXPECT_EQ(Debug({}), "1 1 3 3 4");
    EXPECT_EQ(files, "a.dvq part.inc a.dvq part.inc ");
    CurrentEditor()->OpenDocument(Path("a.dvq"));
    EXPECT_EQ(Debug({Go}), "1 3");
}

TEST_F(Debugger, CostsLittleWhereNothingStops) {
    Open("vI = 0;\nLoop While(vI < 2000000);\n  vI = vI + 1;\n  vA = vI;\nEndLoop\n");
    CurrentEditor()->DispatchMenuCommand(Go);  // the first run also makes what later ones find
    // The least of each: what else the machine does costs time, too.
    double plain = 1e9, debugged = 1e9;
    for (int round = 0; round < 4; ++round) {
        const double start = CpuSeconds();
        CurrentEditor()->DispatchMenuCommand(Go);
        const double middle = CpuSeconds();
        Debug({Go});
        plain = std::min(plain, middle - start);
        debugged = std::min(debugged, CpuSeconds() - middle);
    }
    EXPECT_LT(debugged, 5 * plain);
}

// ---- Quarrels ----

TEST_F(Debugger, EndsThePauseWhenTheWindowIsClosed) {
    Open(Script);
    Console();
    person.acts.push_back([] { CurrentEditor()->CloseEditorWindow(); });
    EXPECT_EQ(Debug({}), "4");
    EXPECT_EQ(Console(), "");
    EXPECT_FALSE(EditorWindowHandle());
    EditorShow();
    EXPECT_TRUE(EditorWindowHandle());
}

TEST_F(Debugger, LetsTheHostQuit) {
    Open(Script);
    Console();
    person.acts.push_back([] { PostQuitMessage(7); });
    EXPECT_EQ(Debug({}), "4");
    EXPECT_EQ(Console(), "");
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE) && message.message != WM_QUIT) {
    }
    EXPECT_EQ(message.message, static_cast<UINT>(WM_QUIT));
    EXPECT_EQ(message.wParam, 7u);
}

TEST_F(Debugger, GivesBackTheRunThatAnotherOneInterrupted) {
    Open("vA = 1;\nvB = 2;\n");
    const std::string path = Path("b.dvq");
    Store("b.dvq", "vC = 1;\nvD = 2;\nvE = 3;\n");
    person.acts.push_back([&] {
        person.acts.push_front([] { CurrentEditor()->DispatchMenuCommand(Step); });
        person.acts.push_front([] { CurrentEditor()->DispatchMenuCommand(Step); });
        RunScriptFileFromEditor(path.c_str(), {}, true);
        person.stops += " back" + std::to_string(MarkedLine(*CurrentEditor()));
        EXPECT_EQ(CurrentEditor()->currentPath.NamePart().Text(), "a.dvq");
        CurrentEditor()->DispatchMenuCommand(Step);
    });
    EXPECT_EQ(Debug({}), "1 1 2 3 back1 2");
}

// ---- What the examine window shows ----

std::string Tree(THRSTR* run, const ExamineItem& item, int depth) {
    std::string text = ViewExamineItem(run, item).text;
    if (!depth) return text;
    std::string parts;
    for (const ExamineItem& child : ChildrenOfExamineItem(run, item))
        parts += (parts.empty() ? "" : "; ") + Tree(run, child, depth - 1);
    return text + " {" + parts + "}";
}

TEST_F(Debugger, ShowsValuesWithTheirParts) {
    Open(
        "Sub Look vParm;\n  Local vText;\n  vText = 'a\xC3\xBC';\n  Write 1;\nEndSub\n"
        "New StringList NewVar(vText) 'out'; New StringList NewVar(vList) 'x' 'y';\nvLong = "
        "'ab\xC3\xBC' "
        "* 500; New DataRecord NewVar(vRec); vRec.City = 'Ulm';\nRun Look vParm(3);\n"
        "Function Endless; Loop Forever; vN = vN + 1; EndLoop EndFunc");
    Break(4);
    THRSTR* run = nullptr;
    const auto make = editorServices.newRunControl;
    static THRSTR* made;
    editorServices.newRunControl = [](THRSTR* newRun) {
        made = newRun;
        return std::unique_ptr<DebugRunControl>(new EditorRunControl(newRun));
    };
    person.acts.push_back([] { CurrentEditor()->DispatchMenuCommand(Go); });
    person.acts.push_back([&] {
        run = made;
        const auto show = [&](ExamineItemKind kind) { return Tree(run, {kind, "", ""}, 1); };
        const auto watch = [&](const char* text, int depth = 0) {
            return Tree(run, {ExamineItemKind::Watch, text, text}, depth);
        };
        EXPECT_EQ(show(ExamineItemKind::LocalVariables), " {vText(String) 'a\xC3\xBC'}");
        EXPECT_EQ(show(ExamineItemKind::Parameters), " {vParm(Integer) 3}");
        EXPECT_EQ(show(ExamineItemKind::GlobalVariables), " {No Variables Present}");
        // A local variable hides this one from the script.
        EXPECT_TRUE(
            show(ExamineItemKind::ScriptVariables).starts_with(" {vText(Strings) Count(1);"));
        EXPECT_EQ(Tree(run, ChildrenOfExamineItem(run, {ExamineItemKind::ScriptVariables})[0], 1)
                      .substr(0, 42),
                  "vText(Strings) Count(1) {[1](String) 'out'");
        EXPECT_EQ(watch("vParm + 1"), "vParm + 1(Integer) 4");
        EXPECT_EQ(watch("vNothing"), "vNothing-Empty");
        EXPECT_EQ(watch("vNothing + 1"), "vNothing + 1(Integer) 1");
        EXPECT_EQ(watch("vNothing"), "vNothing-Empty");
        EXPECT_EQ(watch("vNothing "), "vNothing -Empty");
        EXPECT_EQ(watch("!vNothing"), "!vNothing(Integer) 1");
        EXPECT_EQ(watch("NOT vNothing"), "NOT vNothing(Integer) 1");
        EXPECT_EQ(watch("ThisProc"), "ThisProc(String) 'Look'");
        EXPECT_EQ(watch("1 +"), "1 +-Empty");
        EXPECT_EQ(watch("vText", 1).substr(0, 53),
                  "vText(String) 'a\xC3\xBC' {[1] a  (97,0x61); [2] \xC3\xBC  (50108");
        EXPECT_EQ(watch("vList", 1).substr(0, 57),
                  "vList(Strings) Count(2) {[1](String) 'x'; [2](String) 'y'");
        EXPECT_EQ(watch("vRec", 1), "vRec(DataRecord) Count(1) {City(String) 'Ulm'}");
        session.cancelPending = true;
        EXPECT_EQ(watch("Endless{}"), "Endless{}-Empty");
        EXPECT_EQ(run->errors.count, 0);
        const auto parts = ChildrenOfExamineItem(run, {ExamineItemKind::Watch, "vLong", "vLong"});
        EXPECT_EQ(parts[1000].label, "500 more");
        EXPECT_FALSE(watch("Session", 1).empty());
        CurrentEditor()->DispatchMenuCommand(Examine);
        CurrentEditor()->DispatchMenuCommand(Step);
    });
    EXPECT_EQ(Debug({}), "6 4 5");
    EXPECT_TRUE(run);
    editorServices.newRunControl = make;
}

// A watched function shows a message, and the user closes the window before the answer.
TEST_F(Debugger, MayLoseTheExamineWindowWhileItLooks) {
    const auto examine = [] { return FindWindowW(L"#32770", L"Examine"); };
    Open(
        "Function Ask;\n  MsgBox 'Well?';\n  Return 1;\nEndFunc\n"
        "vA = 1;\nvB = 2;\nvC = 3;\n");
    int32_t messages = 0;
    bool closes = false;
    session.person = [&](const framemaker::Question& question) -> framemaker::Answer {
        if (question.dialog == framemaker::Dialog::Prompt) return {"Ask{}", false};
        ++messages;
        if (closes) SendMessageW(examine(), WM_COMMAND, IDC_EXAMINE_CLOSE, 0);
        CurrentEditor()->DispatchMenuCommand(Examine);
        EXPECT_EQ(!examine(), closes);
        return {"0", false};
    };
    person.acts.push_back([&] {
        CurrentEditor()->DispatchMenuCommand(Examine);
        for (int i = 0; i < 2; ++i) SendMessageW(examine(), WM_COMMAND, IDC_ADD_WATCH, 0);
        EXPECT_EQ(messages, 2);
        closes = true;
        CurrentEditor()->DispatchMenuCommand(Step);
    });
    EXPECT_EQ(Debug({}), "5 6");
    // Nobody asks the second one any more.
    EXPECT_EQ(messages, 3);
    session.person = {};
}

}  // namespace
