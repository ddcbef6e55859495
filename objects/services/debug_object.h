// eDebug: a run's own object for messages and traces, to the host's console or to a log file.
#pragma once

#include "engine/state/file_channels.h"
#include "engine/state/trace.h"
#include "values/object_manager.h"

class EDebugZymObject : public TraceObject {
  public:
    explicit EDebugZymObject(const char* typeName);

    // Both write while messages are on and the script that runs was not read from a compiled file.
    int32_t WriteMessage(THRSTR* run, const char* text) override;
    int32_t WriteLineEnd(THRSTR* run) override;
    const ObjectMembers& Members() const override;

    // Null ends the log: from then on the console gets everything.
    int32_t SetLogFile(THRSTR* run, Value name);
    int32_t CloseLog();

  private:
    int32_t Write(const char* logText, const char* consoleText);
    Result Message(THRSTR* run, Arguments arguments);
    Result MessageLine(THRSTR* run, Arguments arguments);
    template <int32_t TraceObject::*Switch>
    Result GetSwitch(THRSTR* run);
    template <int32_t TraceObject::*Switch>
    int32_t SetSwitch(THRSTR* run, Value value);
    Result GetFileName(THRSTR* run);
    Result GetAppend(THRSTR* run);
    int32_t SetAppend(THRSTR* run, Value value);

    int32_t append_ = 0;  // the next log file keeps what it has
    std::string logFileName_;
    std::unique_ptr<HostChannel, CloseHostChannel> log_;
};

// Scripts use the type's name as a value; the run's object is made then.
class EDebugObjectFactory : public ZymObjectFactory {
  public:
    using ZymObjectFactory::ZymObjectFactory;
    Result GetDefaultObject(THRSTR* run, Arguments arguments) override;
};
