// A debug run that waits at a statement, as the editor's commands see it.
#pragma once

#include <cstdint>

#include "base/file_path.h"

enum class DebugDisplayState { AtStatement = 4, AtEndOfProcedure = 5, AtEndOfScript = 6 };

class PausedRun {
  public:
    virtual ~PausedRun() = default;
    virtual void Go() = 0;
    virtual void Stop() = 0;
    virtual void Step() = 0;
    virtual void StepOver() = 0;
    virtual void RunToLine(const FilePath& path, int32_t line) = 0;  // counted from 0
    virtual void ShowExamineWindow() = 0;
    virtual DebugDisplayState DisplayState() const = 0;
};

// Where it waits. Lines count from 0, columns from 1.
struct ExecutionPoint {
    PausedRun* run;
    FilePath path;
    int32_t line, column;
};
