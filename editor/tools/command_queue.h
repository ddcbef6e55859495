// Runs commands beside the editor: the user's tools, command lines typed into the output pane, and
// searches in files. Up to two are queued and run one after the other, the second only if the first
// went well. Their output comes into the output pane while they run.
//
// One worker thread does it. Whatever touches a pane or the window goes to the thread of the user
// interface, so the editor may be used meanwhile; closing it ends the tool.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/file_path.h"
#include "editor/tools/tool_command.h"
#include "editor/tools/tool_process.h"

class ZedOVOved;
struct HWND__;

struct CommandJob {
    std::string command;
    FilePath directory;  // none: that of the current file
    int32_t subsystem = Subsystem::Console;
    std::string input;
    uint32_t flags = 0;
    bool isExpanded = false;  // what still looks like a reference in its command is text
    // Takes the output, as the flags say. False: what it was to replace isn't there any more.
    std::function<bool(const std::string&)> replaceSelection;
    std::function<void()> finished;
};

// At the end of the output pane, from any thread. The pane scrolls along unless "output.scroll" is
// 0.
void AppendOutputText(const ZedOVOved& editor, std::string_view text);

class CommandQueue {
  public:
    static constexpr size_t MostJobs = 2;

    explicit CommandQueue(ZedOVOved& editor) : editor_(editor) {}
    CommandQueue(const CommandQueue&) = delete;
    CommandQueue& operator=(const CommandQueue&) = delete;
    ~CommandQueue();

    // A command for the shell runs at once, unless it is to wait. A third job is ignored, and so is
    // any while others run.
    void QueueCommand(CommandJob job);
    void ClearCommandQueue() { jobs_.clear(); }
    // Asks for parameters where a command begins with "*", and runs what is queued.
    void PrepareExecution();
    void StopExecution();
    // Before the window goes: stops what runs, and waits for its end.
    void AbortExecution();
    // The worker has ended (IDM_FINISHEDEXECUTE).
    void FinishExecution();

    // What a command of an extension changes can be undone at once, as far as it changes one
    // document: before another one is shown, its group must end.
    void EndUndoGroup();

    // What the user types into the output pane: a character for the running tool, or a command line
    // that a line end has just finished.
    void TypeIntoTool(char character);
    void RunOutputLineCommand();

    // Where files are looked for that messages name: that of the last command, and that of the file
    // which was current then.
    FilePath directoryForExecution, directoryAtExecution;

  private:
    bool TakeParameters();
    bool ExpandCommand(CommandJob& job);
    void ShowExecution();
    void ToolExecutionThread();
    bool RunJob(const CommandJob& job);
    void RunExtensionCommand(const CommandJob& job);
    bool RunProgram(const CommandJob& job);
    void RunInternalSearch(const CommandJob& job);
    void ExecuteWithShell(CommandJob job);
    void OnUserInterface(const std::function<void()>& call);
    void OnUserInterfaceUntilStopped(std::function<void()> call);

    ZedOVOved& editor_;
    std::vector<CommandJob> jobs_;
    HWND__* window_ = nullptr;  // takes calls to the thread of the user interface
    void* thread_ = nullptr;
    std::atomic<bool> cancel_ = false;
    ToolInput input_;
    bool groupsUndo_ = false;
    // Does the caret of the output pane go back to where the output began? Not after a command line
    // that was typed there.
    bool returnsCaret_ = true;
};
