// The host as a program: its output, its exit status, its complaints.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/windows_api.h"
#include "tests/unit/support/test_folder.h"

namespace {

struct Outcome {
    DWORD status;
    std::string output;
    std::string complaints;
};

// Standard output and error go to files, which nobody has to read at the same time.
class Capture {
  public:
    explicit Capture(std::filesystem::path path) : path_(std::move(path)) {
        // The handle must be inheritable, or the process started with it could not write to it.
        SECURITY_ATTRIBUTES inheritable{sizeof inheritable, nullptr, TRUE};
        // CREATE_ALWAYS empties a file left by an earlier run in the same folder, so outputs do
        // not add up.
        file_ = CreateFileW(path_.c_str(), GENERIC_WRITE, FILE_SHARE_READ, &inheritable,
                            CREATE_ALWAYS, 0, nullptr);
    }
    // Call it once, after the process has ended: it closes the handle and then reads the whole
    // file. Binary mode keeps line ends as they were written.
    std::string Take() {
        CloseHandle(file_);
        std::ifstream file(path_, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    HANDLE file_;

  private:
    std::filesystem::path path_;
};

class Program : public TestFolder {
  protected:
    Outcome Run(std::wstring arguments) {
        Capture output(folder_ / "output");
        Capture complaints(folder_ / "complaints");
        STARTUPINFOW startup{.cb = sizeof startup, .dwFlags = STARTF_USESTDHANDLES};
        startup.hStdOutput = output.file_;
        startup.hStdError = complaints.file_;
        // The first word stands for the program's name, since its path is passed separately.
        // CreateProcessW may write into the command line, so it needs a buffer of its own and not
        // a literal.
        std::wstring line = L"framemaker --client ..\\fake_client\\fake_client.dll " + arguments;
        PROCESS_INFORMATION process{};
        // TRUE lets the new process inherit the two handles. The paths are relative, so the tests
        // depend on the folder they are started in.
        EXPECT_TRUE(CreateProcessW(L"..\\..\\product\\framemaker.exe", line.data(), nullptr,
                                   nullptr, TRUE, 0, nullptr, nullptr, &startup, &process));
        // The files are complete once the process has ended, so the wait comes before both calls
        // of Take.
        WaitForSingleObject(process.hProcess, INFINITE);
        DWORD status = 0;
        GetExitCodeProcess(process.hProcess, &status);
        CloseHandle(process.hThread);
        CloseHandle(process.hProcess);
        return {status, output.Take(), complaints.Take()};
    }

    Outcome RunText(const std::string& text, const std::wstring& rest = L"",
                    const wchar_t* name = L"test.dvq") {
        // The stream is a temporary and closes at the end of the statement, so the script is on
        // disk before the program starts. The quotes below keep a path with blanks together.
        std::ofstream(folder_ / name, std::ios::binary) << text;
        return Run(L"--run \"" + (folder_ / name).wstring() + L"\" " + rest);
    }
};

TEST_F(Program, PrintsWhatTheConsoleGetsDuringTheRun) {
    // "%s" has to come out as it is, so printed text is not used as a format. Name and the answer
    // to the alert both come from the command line.
    Outcome run =
        RunText("print a%s\nargument Name\nalert ?\n", L"Name=\"two words\" --answer alert=1");
    EXPECT_EQ(run.output, "a%s\ntwo words\n1\n");
    // What the client says outside the run goes to the error output, so it does not mix with what
    // the script prints.
    EXPECT_EQ(run.complaints, "initialised 1\ninitialised 3\nnotified 26\nnotified 27\n");
    EXPECT_EQ(run.status, 10u);
}

TEST_F(Program, ReportedErrorsMakeStatusOne) {
    // The error does not have to be the last thing that happens: a print follows it, and the
    // status is still 11.
    EXPECT_EQ(RunText("error once\nprint on\n").status, 11u);
}

TEST_F(Program, QuitEndsTheSessionAfterTheScript) {
    // The script goes on after "quit now". The notification 26 is in the output here, not among
    // the complaints as in the first test, because it comes while the script runs.
    EXPECT_EQ(RunText("quit now\nprint still here\n").output, "notified 26\nstill here\n");
}

TEST_F(Program, OptionsAreTheRunsOwn) {
    Outcome run = RunText("options \\Norvane\\Zym\\v7\\Fm150\\dorvis.ini\n",
                          L"--set ErrorHandling.RunErrorConsole=No");
    // SignonScreen was not set by the call, so this setting comes from the program itself; the
    // next one is what --set added.
    EXPECT_NE(run.output.find("SignonScreen=No"), std::string::npos);
    EXPECT_NE(run.output.find("RunErrorConsole=No"), std::string::npos);
}

TEST_F(Program, TheClipboardIsTheRunsOwn) {
    OpenClipboard(nullptr);
    EmptyClipboard();
    // One zero byte is an empty text, so the desktop's clipboard does hold the text format. The
    // script has to answer 0 all the same. After this call the memory belongs to the system and is
    // not freed here.
    SetClipboardData(CF_TEXT, GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, 1));
    CloseClipboard();
    EXPECT_EQ(RunText("clipboard ?\n").output, "0\n");
}

TEST_F(Program, ACrashIsToldInOneLine) {
    Outcome run = RunText("print before\ncrash now\n");
    EXPECT_EQ(run.output, "before\n");
    // C0000005 is the Windows code for an access violation. The line end in front makes sure that
    // the message begins a line of its own.
    EXPECT_NE(run.complaints.find("\nframemaker: crashed with C0000005 at "), std::string::npos)
        << run.complaints;
    EXPECT_EQ(run.status, 11u);
}

TEST_F(Program, FilesMayHaveAnyName) {
    EXPECT_EQ(RunText("print here\n", L"", L"Skript \u00E9 \u65E5\u672C.dvq").output, "here\n");
}

TEST_F(Program, WrongCallsGetOneLine) {
    struct {
        std::wstring arguments;
        const char* complaint;
    } calls[] = {
        {L"--run C:\\nowhere.dvq", "there is no file C:\\nowhere.dvq"},
        {L"--run C:\\windows", "C:\\windows is a folder, not a script"},
        {L"--run", "--run needs a value"},
        {L"--loud", "there is no option --loud"},
        {L"--run ..\\fake_client\\fake_client.dll word", "'word' is not NAME=VALUE"},
        {L"--run ..\\fake_client\\fake_client.dll --answer door=1",
         "there is no dialog of the kind door; the kinds are alert, prompt, list, file, close, "
         "form"},
    };
    // All of these calls fail before a script starts: the output is empty, and the complaint is
    // the whole error output, without a line from the client. The library serves as a script that
    // exists, so that the check gets as far as the arguments behind it.
    for (const auto& [arguments, complaint] : calls) {
        Outcome run = Run(arguments);
        EXPECT_EQ(run.status, 12u);
        EXPECT_EQ(run.complaints, "framemaker: " + std::string(complaint) + "\n");
        EXPECT_EQ(run.output, "");
    }
}

}  // namespace
