// Runs a program beside the editor: reads what it prints as it comes, and feeds it what it asks
// for. The thread that runs it waits for its end; another one may type to it or stop it meanwhile.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>

#include "base/file_path.h"

// The writing end of a program's standard input. Two threads write to it, and either may close it.
class ToolInput {
  public:
    ToolInput() = default;
    ToolInput(const ToolInput&) = delete;
    ToolInput& operator=(const ToolInput&) = delete;
    ~ToolInput() { Close(); }

    void Open(void* pipe);
    void Close();
    bool IsOpen() const;
    // Writes what the program has room for and answers its length; -1 when nobody reads any more.
    // It never waits.
    int32_t Write(std::string_view text);

  private:
    mutable std::mutex mutex_;
    void* pipe_ = nullptr;
};

struct ToolProcess {
    std::string command;
    FilePath directory;  // none: the editor's
    bool showsWindow = false;
    std::string text;  // for its standard input, which is closed behind it
    bool hasText = false;
    // Gets what the program prints, and what there is to say about it.
    std::function<void(std::string_view)> printed, told;
};

struct ToolResult {
    bool started = false, cancelled = false;
    uint32_t exitCode = 0;
};

// `cancel` ends the program with all that it started, and becomes false again.
ToolResult RunTool(const ToolProcess& tool, ToolInput& input, std::atomic<bool>& cancel);
