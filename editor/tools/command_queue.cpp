#include "editor/tools/command_queue.h"

#include <process.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "base/encodings.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/program_info.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/settings/command_names.h"
#include "editor/tools/file_search.h"
#include "editor/tools/shell_command.h"

namespace {

constexpr UINT CallMessage = WM_APP, OwnCallMessage = WM_APP + 1;
constexpr char EndOfInput = 26;  // Ctrl+Z

// Carries out what another thread wants to have done here.
LRESULT CALLBACK TakeCall(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message != CallMessage && message != OwnCallMessage)
        return DefWindowProcW(window, message, first, second);
    const auto call = reinterpret_cast<const std::function<void()>*>(second);
    const std::unique_ptr<const std::function<void()>> owned(message == OwnCallMessage ? call
                                                                                       : nullptr);
    Guarded(*call);
    return 0;
}

HWND MakeCallWindow() {
    HWND window = CreateWindowExW(0, L"STATIC", nullptr, 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr,
                                  nullptr, nullptr);
    SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(TakeCall));
    return window;
}

class Stopwatch {
  public:
    // "    Time: 0.123", when the user wants to know.
    std::string Elapsed(const ZedOVOved& editor) const {
        if (!editor.options.timeCommands) return {};
        return FormatText("    Time: %.3f", (GetTickCount64() - start_) / 1000.0);
    }

  private:
    const ULONGLONG start_ = GetTickCount64();
};

intptr_t SendOutput(const ZedOVOved& editor, uint32_t message, uintptr_t first = 0,
                    intptr_t second = 0) {
    return editor.panes.output.SendAsWindowMessage(message, first, second);
}

}  // namespace

void AppendOutputText(const ZedOVOved& editor, std::string_view text) {
    SendOutput(editor, SCI_APPENDTEXT, text.size(), reinterpret_cast<intptr_t>(text.data()));
    if (!editor.options.outputScroll) return;
    const intptr_t line = SendOutput(editor, SCI_GETLINECOUNT);
    SendOutput(editor, SCI_GOTOPOS, SendOutput(editor, SCI_POSITIONFROMLINE, line));
}

namespace {

// What tools print and files hold may be older than UTF-8, in some lines or in all.
void AppendForeignText(const ZedOVOved& editor, std::string_view text) {
    if (SendOutput(editor, SCI_GETCODEPAGE) != SC_CP_UTF8) return AppendOutputText(editor, text);
    std::string shown;
    while (!text.empty()) {
        const size_t length = std::min(text.find('\n'), text.size() - 1) + 1;
        shown += ReadAsUtf8(text.substr(0, length));
        text.remove_prefix(length);
    }
    AppendOutputText(editor, shown);
}

}  // namespace

// ---- The queue ----

CommandQueue::~CommandQueue() {
    AbortExecution();
    if (window_) DestroyWindow(window_);
}

void CommandQueue::AbortExecution() {
    // The worker may be waiting for this thread, which answers it meanwhile.
    while (thread_) {
        cancel_ = true;
        const DWORD reason =
            MsgWaitForMultipleObjects(1, &thread_, FALSE, INFINITE, QS_SENDMESSAGE);
        MSG message;
        if (reason == WAIT_OBJECT_0 + 1)
            PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE | PM_QS_SENDMESSAGE);
        else
            CloseHandle(std::exchange(thread_, nullptr));
    }
}

void CommandQueue::QueueCommand(CommandJob job) {
    if (job.subsystem == Subsystem::ShellExecute && !(job.flags & JobFlag::Queued))
        return ExecuteWithShell(job);
    // While it runs, the queue is the worker's.
    if (!thread_ && jobs_.size() < MostJobs && !job.command.empty())
        jobs_.push_back(std::move(job));
}

// False when the user thinks better of it.
bool CommandQueue::TakeParameters() {
    std::string asking;
    for (CommandJob& job : jobs_) {
        if (job.directory.HasPath()) directoryForExecution = job.directory;
        if (!job.command.starts_with('*')) continue;
        job.command.erase(0, 1);
        asking = job.command;
    }
    if (!asking.empty()) return editor_.AskForParameters(asking);
    editor_.StoreParameters();
    return true;
}

// False when it must not run.
bool CommandQueue::ExpandCommand(CommandJob& job) {
    if (std::exchange(job.isExpanded, true)) return true;
    const bool runsText = WouldRunText(editor_.EditorProperties, job.command);
    job.command = editor_.EditorProperties.Expand(job.command);
    if (runsText)
        editor_.ShowMessageBox(
            "This doesn't run, since the selected text or a file's name has "
            "characters in it that begin another command:\n" +
                job.command,
            MB_OK);
    return !runsText;
}

void CommandQueue::PrepareExecution() {
    if (thread_ || jobs_.empty()) return;
    editor_.EditorProperties.Define("CurrentMessage", "");
    directoryForExecution.Clear();
    if (!TakeParameters()) return ClearCommandQueue();
    for (CommandJob& job : jobs_)
        if (!ExpandCommand(job)) return ClearCommandQueue();
    ShowExecution();
    directoryAtExecution = editor_.currentPath.DirectoryPart();
    directoryAtExecution.ChangeWorkingDirectory();

    if (!window_) window_ = MakeCallWindow();
    constexpr unsigned StackSize = 0x100000;
    const auto run = [](void* queue) {
        static_cast<CommandQueue*>(queue)->ToolExecutionThread();
        return 0u;
    };
    cancel_ = false;
    thread_ = reinterpret_cast<void*>(_beginthreadex(nullptr, StackSize, run, this, 0, nullptr));
    if (!thread_) FinishExecution();
}

void CommandQueue::ShowExecution() {
    const Pane& output = editor_.panes.output;
    if (editor_.options.clearBeforeExecute) output.Send(SCI_CLEARALL);
    output.Send(SCI_MARKERDELETEALL, static_cast<uintptr_t>(-1));
    editor_.panes.editor.Send(SCI_MARKERDELETEALL, 0);
    for (const CommandJob& job : jobs_)
        if (job.subsystem == Subsystem::Console) editor_.ShowOutputPane();
    editor_.toolRunning = true;
    editor_.UpdateCommandStates();
}

void CommandQueue::FinishExecution() {
    if (thread_) CloseHandle(std::exchange(thread_, nullptr));
    for (const CommandJob& job : jobs_)
        if (job.finished) job.finished();
    ClearCommandQueue();
    editor_.toolRunning = false;
    if (std::exchange(editor_.extensionChangedSettings, false)) editor_.ApplyAllSettings();
    editor_.UpdateCommandStates();
}

void CommandQueue::StopExecution() {
    if (!thread_) return;
    // Some programs end when their input does. The others are ended by the worker.
    input_.Write({&EndOfInput, 1});
    cancel_ = true;
}

// ---- What is typed into the output pane ----

void CommandQueue::TypeIntoTool(char character) {
    if (thread_ && character != '\r') input_.Write({&character, 1});
}

void CommandQueue::RunOutputLineCommand() {
    if (thread_) return;
    const Pane& output = editor_.panes.output;
    const auto lineText = [&output](intptr_t line) {
        const intptr_t start = output.Send(SCI_POSITIONFROMLINE, line);
        const intptr_t length = output.Send(SCI_GETLINEENDPOSITION, line) - start;
        const auto text =
            reinterpret_cast<const char*>(output.Send(SCI_GETRANGEPOINTER, start, length));
        return text ? std::string(text, length) : std::string();
    };
    intptr_t line = output.Send(SCI_LINEFROMPOSITION, output.Send(SCI_GETCURRENTPOS)) - 1;
    std::string command = line < 0 ? std::string() : lineText(line);
    // A lone ">" repeats the last command.
    while (command == ">" && --line >= 0) {
        const std::string above = lineText(line);
        if (above.starts_with('>') && !above.starts_with(">Exit")) command = above;
    }
    if (command.size() > 1 && command.starts_with('>')) command.erase(0, 1);

    returnsCaret_ = false;
    QueueCommand({.command = command, .directory = "."});
    PrepareExecution();
}

// ---- The worker's thread ----

void CommandQueue::OnUserInterface(const std::function<void()>& call) {
    SendMessageW(window_, CallMessage, 0, reinterpret_cast<LPARAM>(&call));
}

// The call may close the editor, which waits for this thread. So this one waits until it is stopped
// at the latest, and the call has a life of its own.
void CommandQueue::OnUserInterfaceUntilStopped(std::function<void()> call) {
    const auto done = std::make_shared<std::atomic<bool>>(false);
    const auto own = new std::function<void()>([this, done, call = std::move(call)] {
        Guarded([&] {
            if (!cancel_) call();
        });
        *done = true;
    });
    SendNotifyMessageW(window_, OwnCallMessage, 0, reinterpret_cast<LPARAM>(own));
    while (!*done && !cancel_) Sleep(10);
}

void CommandQueue::ToolExecutionThread() {
    if (editor_.options.outputScroll)
        SendOutput(editor_, SCI_GOTOPOS, SendOutput(editor_, SCI_GETLENGTH));
    const intptr_t caret = SendOutput(editor_, SCI_GETCURRENTPOS);
    try {
        for (const CommandJob& job : jobs_)
            if (!RunJob(job)) break;
    } catch (...) {
        const Thrown thrown = LookAtThrown();
        OnUserInterface([&thrown] { programServices.tellThrown(thrown); });
    }
    if (editor_.options.outputScroll == 1 && returnsCaret_) SendOutput(editor_, SCI_GOTOPOS, caret);
    returnsCaret_ = true;
    OnUserInterface([this] { editor_.DispatchMenuCommand(IDM_FINISHEDEXECUTE); });
}

// False when the next one shall not run.
bool CommandQueue::RunJob(const CommandJob& job) {
    switch (job.subsystem) {
        case Subsystem::Console:
        case Subsystem::Windows:
            return RunProgram(job);
        case Subsystem::ShellExecute:
            OnUserInterface([&] { ExecuteWithShell(job); });
            return true;
        case Subsystem::HtmlHelp:
        case Subsystem::WindowsHelp:
            OnUserInterface([&] { ShowHelp(job.command, job.subsystem == Subsystem::HtmlHelp); });
            return true;
        case Subsystem::FindInFiles:
            RunInternalSearch(job);
            return !cancel_;
        case Subsystem::Extension:
            OnUserInterfaceUntilStopped([this, job] { RunExtensionCommand(job); });
            return !cancel_;
        default:
            return true;
    }
}

void CommandQueue::RunExtensionCommand(const CommandJob& job) {
    const auto holds = editor_.Hold();
    groupsUndo_ = job.flags & JobFlag::GroupUndo;
    if (groupsUndo_) editor_.panes.editor.Send(SCI_BEGINUNDOACTION);
    editor_.Tell(&Extension::CommandRun, job.command);
    EndUndoGroup();
    editor_.RedrawAll();
}

void CommandQueue::EndUndoGroup() {
    if (std::exchange(groupsUndo_, false)) editor_.panes.editor.Send(SCI_ENDUNDOACTION);
}

bool CommandQueue::RunProgram(const CommandJob& job) {
    const bool quiet = job.flags & JobFlag::Quiet, hasInput = job.flags & JobFlag::HasInput;
    const bool replaces = job.flags & (JobFlag::ReplaceSelection | JobFlag::ReplaceSelectionIfOk);
    const Stopwatch time;
    if (!quiet) AppendOutputText(editor_, ">" + job.command + "\n");
    if (!quiet && hasInput) {
        std::string echo = ">> ";
        for (char character : job.input)
            echo += character == '\n' ? "\n>> " : std::string(1, character);
        AppendForeignText(editor_, echo + "\n");
    }

    std::string collected;
    bool shown = false;
    ToolProcess tool{.command = job.command,
                     .directory = job.directory,
                     .showsWindow = job.subsystem == Subsystem::Windows,
                     .text = hasInput ? job.input : "",
                     .hasText = hasInput};
    tool.told = [this](std::string_view text) { AppendOutputText(editor_, text); };
    tool.printed = [&](std::string_view text) {
        if (replaces) collected += text;
        if (quiet) return;
        if (!std::exchange(shown, true)) OnUserInterface([this] { editor_.ShowOutputPane(); });
        AppendForeignText(editor_, text);
    };
    const ToolResult result = RunTool(tool, input_, cancel_);
    if (!result.started) {
        OnUserInterface([this] { editor_.SignalWarning(Warning::ExecuteKo); });
        return false;
    }
    AppendOutputText(editor_,
                     FormatText(">Exit code: %d%s\n", static_cast<int32_t>(result.exitCode),
                                time.Elapsed(editor_)));
    const bool isOk = result.exitCode == 0 && !result.cancelled;
    OnUserInterface([&] {
        const bool replace = job.flags & JobFlag::ReplaceSelection ? !result.cancelled : isOk;
        if (replaces && replace && !job.replaceSelection(collected)) {
            if (quiet) AppendForeignText(editor_, collected + "\n");
            AppendOutputText(editor_,
                             ">The selected text stays: it has changed, is read-only or "
                             "isn't open any more.\n");
            editor_.ShowOutputPane();
        }
        editor_.SignalWarning(Warning::ExecuteOk);
    });
    return isOk;
}

// "wcdb", the patterns and the text, with a NUL between them; a letter that isn't there is off.
void CommandQueue::RunInternalSearch(const CommandJob& job) {
    const std::string& parts = job.command;
    const size_t types = parts.find('\0') + 1, text = parts.find('\0', types) + 1;
    if (!types || !text) return;
    FileSearch search{.text = parts.substr(text),
                      .fileTypes = parts.substr(types, text - types - 1),
                      .flags = SearchFlagsFromLetters(parts)};
    search.found = [this](const std::string& lines) { AppendForeignText(editor_, lines); };
    search.stopped = [this] { return cancel_.load(); };

    const Stopwatch time;
    std::string shownText = search.text;
    OnUserInterface([&] {
        search.codePage = editor_.DefaultCodePage();
        if (editor_.panes.output.Send(SCI_GETCODEPAGE) != SC_CP_UTF8)
            shownText = WideToCodePage(Utf8ToWide(search.text), search.codePage);
        editor_.ShowOutputPane();
    });
    AppendOutputText(editor_, FormatText(">Internal search for \"%s\" in \"%s\"\n", shownText,
                                         search.fileTypes));
    SearchDirectory(search, job.directory);
    AppendOutputText(editor_, ">" + time.Elapsed(editor_) + "\n");
}

void CommandQueue::ExecuteWithShell(CommandJob job) {
    if (job.command.starts_with('*')) {
        job.command.erase(0, 1);
        if (!editor_.AskForParameters(job.command)) return;
    } else {
        editor_.StoreParameters();
    }
    if (!ExpandCommand(job)) return;
    const std::string problem = ShellExecuteCommand(
        GetAncestor(editor_.panes.editor.Window(), GA_ROOT), job.command, job.directory);
    if (!problem.empty()) editor_.ShowMessageBox(problem, MB_OK);
}
