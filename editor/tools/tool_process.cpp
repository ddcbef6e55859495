#include "editor/tools/tool_process.h"

#include <algorithm>
#include <utility>

#include "base/encodings.h"
#include "base/platform.h"
#include "base/utf8.h"
#include "base/windows_api.h"

namespace {

constexpr DWORD PollInterval = 10, TimeToEnd = 1000, TimeToStop = 500;  // milliseconds
constexpr DWORD PrintInterval = 50;
constexpr DWORD PipeSize = 65536;
constexpr size_t LongestPiece = 4096;  // a pipe may take all of it or nothing

class Handle {
  public:
    Handle() = default;
    explicit Handle(HANDLE handle) : handle_(handle) {}
    Handle(const Handle&) = delete;
    Handle& operator=(const Handle&) = delete;
    ~Handle() { Close(); }

    HANDLE* Receive() { return &handle_; }
    HANDLE Get() const { return handle_; }
    HANDLE Release() { return std::exchange(handle_, nullptr); }
    void Close() {
        if (handle_) CloseHandle(Release());
    }

  private:
    HANDLE handle_ = nullptr;
};

// A pipe between the editor and a program, which inherits its end of it.
struct Pipe {
    Handle read, write;

    bool Make(Handle Pipe::*editorsEnd) {
        SECURITY_ATTRIBUTES inheritable{sizeof inheritable, nullptr, TRUE};
        return CreatePipe(read.Receive(), write.Receive(), &inheritable, PipeSize) &&
               SetHandleInformation((this->*editorsEnd).Get(), HANDLE_FLAG_INHERIT, 0);
    }
};

// What a text ends with when the rest of a character in UTF-8 is still on its way.
std::string BeginOfCharacter(std::string_view text) {
    for (size_t length = std::min<size_t>(text.size(), 3); length; --length) {
        const std::string_view end = text.substr(text.size() - length);
        if (FirstUtf8Character(end).length == 0) return std::string(end);
    }
    return {};
}

class RunningTool {
  public:
    RunningTool(const ToolProcess& tool, ToolInput& input, std::atomic<bool>& cancel)
        : tool_(tool), input_(input), cancel_(cancel), rest_(tool.text) {}

    ToolResult Run() {
        if (!Start()) {
            tool_.told(">" + GetSystemErrorText(GetLastError()));
            return result_;
        }
        result_.started = true;
        while (!result_.cancelled && Pass()) {
            if (cancel_.exchange(false)) Cancel();
        }
        input_.Close();
        if (!result_.cancelled) AwaitEnd();
        DWORD code = 0;
        GetExitCodeProcess(process_.Get(), &code);
        result_.exitCode = code;
        return result_;
    }

  private:
    bool Start();
    bool Pass();
    bool Read(DWORD waiting);
    void Print(bool isLast);
    bool FeedText();
    void Cancel();
    void AwaitEnd();

    const ToolProcess& tool_;
    ToolInput& input_;
    std::atomic<bool>& cancel_;
    std::string_view rest_;  // of the text for the program
    Handle process_, job_, output_;
    std::string unprinted_;
    ULONGLONG nextPrint_ = 0;
    ToolResult result_;
};

bool RunningTool::Start() {
    Pipe input, output;
    if (!input.Make(&Pipe::write) || !output.Make(&Pipe::read)) return false;

    STARTUPINFOW startup{sizeof startup};
    startup.dwFlags = STARTF_USESHOWWINDOW | STARTF_USESTDHANDLES;
    startup.wShowWindow = tool_.showsWindow ? SW_SHOW : SW_HIDE;
    startup.hStdInput = input.read.Get();
    startup.hStdOutput = startup.hStdError = output.write.Get();
    std::wstring command = TextToWide(tool_.command.c_str());
    std::wstring directory = TextToWide(tool_.directory.AsText());
    PROCESS_INFORMATION started{};
    // The program waits until it belongs to the job, so that nothing that it starts gets away.
    if (!CreateProcessW(nullptr, command.data(), nullptr, nullptr, TRUE,
                        CREATE_NEW_PROCESS_GROUP | CREATE_SUSPENDED, nullptr,
                        directory.empty() ? nullptr : directory.c_str(), &startup, &started)) {
        return false;
    }
    *process_.Receive() = started.hProcess;
    *job_.Receive() = CreateJobObjectW(nullptr, nullptr);
    if (job_.Get()) AssignProcessToJobObject(job_.Get(), started.hProcess);
    ResumeThread(started.hThread);
    CloseHandle(started.hThread);

    *output_.Receive() = output.read.Release();
    input_.Open(input.write.Release());
    if (tool_.hasText && rest_.empty()) input_.Close();
    return true;
}

// Reads or writes a piece; false when there is nothing more to read.
bool RunningTool::Pass() {
    DWORD waiting = 0;
    // Asked first: what a program printed before its end is there when it has ended.
    const bool ended = WaitForSingleObject(process_.Get(), 0) == WAIT_OBJECT_0;
    const bool isOpen =
        PeekNamedPipe(output_.Get(), nullptr, 0, nullptr, &waiting, nullptr) && Read(waiting);
    const bool endsHere = !isOpen || (ended && !waiting);
    if (endsHere || GetTickCount64() >= nextPrint_) Print(endsHere);
    if (endsHere) return false;
    if (waiting) return true;
    if (!rest_.empty() && input_.IsOpen() && FeedText()) return true;
    WaitForSingleObject(process_.Get(), PollInterval);
    return true;
}

// Showing a text takes longer than reading it, and very long lines take long indeed: the user gets
// most of the time.
void RunningTool::Print(bool isLast) {
    const ULONGLONG start = GetTickCount64();
    const std::string rest = isLast ? "" : BeginOfCharacter(unprinted_);
    unprinted_.resize(unprinted_.size() - rest.size());
    if (!unprinted_.empty() && !result_.cancelled) tool_.printed(unprinted_);
    unprinted_ = rest;
    const ULONGLONG end = GetTickCount64();
    nextPrint_ = end + std::max<ULONGLONG>(PrintInterval, 4 * (end - start));
}

bool RunningTool::Read(DWORD waiting) {
    if (!waiting) return true;
    const size_t before = unprinted_.size();
    unprinted_.resize(before + waiting);
    DWORD length = 0;
    const bool isRead =
        ReadFile(output_.Get(), unprinted_.data() + before, waiting, &length, nullptr) && length;
    unprinted_.resize(before + length);
    return isRead;
}

// As much as the program has room for; false when it has none.
bool RunningTool::FeedText() {
    const int32_t written = input_.Write(rest_.substr(0, LongestPiece));
    if (written < 0) {
        tool_.told("\n>Input pipe closed due to write failure.\n");
        rest_ = {};
    } else {
        rest_.remove_prefix(written);
    }
    if (rest_.empty()) input_.Close();
    return written != 0;
}

// What it still prints is of no interest, but must be read, or it would wait for that.
void RunningTool::Cancel() {
    result_.cancelled = true;
    for (ULONGLONG start = GetTickCount64(); GetTickCount64() - start < TimeToStop && Pass();) {
    }
    if (WaitForSingleObject(process_.Get(), 0) != WAIT_OBJECT_0) {
        tool_.told("\n>Process failed to respond; forcing abrupt termination...\n");
    }
    TerminateJobObject(job_.Get(), 1);
    TerminateProcess(process_.Get(), 1);
    WaitForSingleObject(process_.Get(), TimeToEnd);
}

// Its output has ended, so it should end as well.
void RunningTool::AwaitEnd() {
    if (WaitForSingleObject(process_.Get(), TimeToEnd) == WAIT_OBJECT_0) return;
    tool_.told("\n>Process failed to respond; forcing abrupt termination...");
    TerminateProcess(process_.Get(), 2);
    WaitForSingleObject(process_.Get(), TimeToEnd);
}

}  // namespace

void ToolInput::Open(void* pipe) {
    std::lock_guard lock(mutex_);
    pipe_ = pipe;
    DWORD mode = PIPE_READMODE_BYTE | PIPE_NOWAIT;
    SetNamedPipeHandleState(pipe_, &mode, nullptr, nullptr);
}

void ToolInput::Close() {
    std::lock_guard lock(mutex_);
    if (pipe_) CloseHandle(std::exchange(pipe_, nullptr));
}

bool ToolInput::IsOpen() const {
    std::lock_guard lock(mutex_);
    return pipe_;
}

int32_t ToolInput::Write(std::string_view text) {
    std::lock_guard lock(mutex_);
    DWORD written = 0;
    if (!pipe_ || !WriteFile(pipe_, text.data(), text.size(), &written, nullptr)) return -1;
    return static_cast<int32_t>(written);
}

ToolResult RunTool(const ToolProcess& tool, ToolInput& input, std::atomic<bool>& cancel) {
    return RunningTool(tool, input, cancel).Run();
}
