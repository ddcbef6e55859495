// eDebug: scripts write messages through it, and switch on what the engine tells about their run.
// Both go to the host's console or to a log file.
#pragma once

#include "engine/run/trace.h"
#include "hostkit/files.h"
#include "objects/model/object_manager.h"
#include "objects/model/object_members.h"

class EDebugZymObject : public ObjectWithMembers<EDebugZymObject, TraceObject> {
  public:
    explicit EDebugZymObject(const char* typeName);
    ~EDebugZymObject() override { CloseLog(); }

    int32_t WriteMessage(THRSTR* run, const char* text) override;
    int32_t WriteLineEnd(THRSTR* run) override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

  private:
    template <int32_t TraceObject::*Switch>
    int32_t GetSwitch(THRSTR* run, DataPacket* result);
    template <int32_t TraceObject::*Switch>
    int32_t SetSwitch(THRSTR* run, DataPacket* value);
    int32_t GetFileName(THRSTR* run, DataPacket* result);
    // Null closes the log; output goes to the console again.
    int32_t SetLogFile(THRSTR* run, DataPacket* value);
    int32_t GetAppend(THRSTR* run, DataPacket* result);
    int32_t SetAppend(THRSTR* run, DataPacket* value);
    int32_t Message(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t MessageLine(THRSTR* run, NamedArgList* arguments, DataPacket* result);

    bool Writes(const THRSTR* run) const;
    void Write(const char* text);
    void CloseLog();

    bool append_ = false;  // to an existing log file
    HeapText fileName_;
    HostChannel* log_ = nullptr;
};

// Each run has an eDebug object of its own, made when the script first names it.
class EDebugObjectFactory : public ZymObjectFactory {
  public:
    using ZymObjectFactory::ZymObjectFactory;
    int32_t GetDefaultObject(THRSTR* run, NamedArgList* list, DataPacket* result) override;
};
