// eDebug: a run's own object for messages and traces, to the host's console or to a log file.
#pragma once

#include "engine/run/file_channels.h"
#include "engine/run/trace.h"
#include "objects/model/object_manager.h"
#include "objects/model/object_members.h"

class EDebugZymObject : public ObjectWithMembers<EDebugZymObject, TraceObject> {
  public:
    explicit EDebugZymObject(const char* typeName);

    // Both write while messages are on and the script that runs was not read from a compiled file.
    int32_t WriteMessage(THRSTR* run, const char* text) override;
    int32_t WriteLineEnd(THRSTR* run) override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

    // Null ends the log: from then on the console gets everything.
    int32_t SetLogFile(THRSTR* run, DataPacket* name);
    int32_t CloseLog();

  private:
    int32_t Write(const char* logText, const char* consoleText);
    int32_t Message(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t MessageLine(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    template <int32_t TraceObject::*Switch>
    int32_t GetSwitch(THRSTR* run, DataPacket* result);
    template <int32_t TraceObject::*Switch>
    int32_t SetSwitch(THRSTR* run, DataPacket* value);
    int32_t GetFileName(THRSTR* run, DataPacket* result);
    int32_t GetAppend(THRSTR* run, DataPacket* result);
    int32_t SetAppend(THRSTR* run, DataPacket* value);

    int32_t append_ = 0;  // the next log file keeps what it has
    HeapText logFileName_;
    std::unique_ptr<HostChannel, CloseHostChannel> log_;
};

// Scripts use the type's name as a value; the run's object is made then.
class EDebugObjectFactory : public ZymObjectFactory {
  public:
    using ZymObjectFactory::ZymObjectFactory;
    int32_t GetDefaultObject(THRSTR* run, NamedArgList* list, DataPacket* result) override;
};
