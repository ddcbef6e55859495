#include "objects/services/debug_object.h"

#include "engine/run/execution.h"
#include "engine/run/run_state.h"

EDebugZymObject::EDebugZymObject(const char* typeName) : ObjectWithMembers(typeName) {
    kind = ObjectKind::eDebug;
    pinned = 1;
}

std::span<const EDebugZymObject::Property> EDebugZymObject::Properties() {
    using Debug = EDebugZymObject;
#define ZYM_SWITCH(name) \
    { #name, &Debug::GetSwitch < &TraceObject::name>, &Debug::SetSwitch < &TraceObject::name> }
    static constexpr Property rows[] = {
        ZYM_SWITCH(MessageStatus),
        ZYM_SWITCH(TraceStatus),
        ZYM_SWITCH(TraceCommands),
        ZYM_SWITCH(TraceSubs),
        ZYM_SWITCH(TraceData),
        ZYM_SWITCH(TraceUserFunctions),
        ZYM_SWITCH(TraceSystemFunctions),
        {"FileName", &Debug::GetFileName, &Debug::SetLogFile},
        {"Append", &Debug::GetAppend, &Debug::SetAppend},
    };
#undef ZYM_SWITCH
    return rows;
}

std::span<const EDebugZymObject::Method> EDebugZymObject::Methods() {
    static constexpr Method rows[] = {
        {"Message", &EDebugZymObject::Message},
        {"MessageLF", &EDebugZymObject::MessageLine},
        {"MessageLine", &EDebugZymObject::MessageLine},
    };
    return rows;
}

// ---- Output ----

int32_t EDebugZymObject::Write(const char* logText, const char* consoleText) {
    const bool isCompiled = execution.script && execution.script->fromCompiledFile;
    if (MessageStatus != On || isCompiled) return 0;
    return log_ ? WriteTextToChannel(log_.get(), logText, false) : PrintToHostConsole(consoleText);
}

int32_t EDebugZymObject::WriteMessage(THRSTR*, const char* text) {
    return text ? Write(text, text) : 0;
}
int32_t EDebugZymObject::WriteLineEnd(THRSTR*) {
    return Write("\r\n", "\n");
}

int32_t EDebugZymObject::Message(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    if (MessageStatus != On || !arguments || !arguments->count) return 0;
    int32_t error = 0;
    const HeapText text(TakeArgAsString(run, arguments, 0, &error));
    return error ? error : WriteMessage(run, text.get());
}
int32_t EDebugZymObject::MessageLine(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    const int32_t status = Message(run, arguments, result);
    return status ? status : WriteLineEnd(run);
}

// ---- Properties ----

template <int32_t TraceObject::*Switch>
int32_t EDebugZymObject::GetSwitch(THRSTR* run, DataPacket* result) {
    return result->SetString(run, this->*Switch == On ? "On" : "Off");
}

// A number that is not 0, or the text "On" in any case.
template <int32_t TraceObject::*Switch>
int32_t EDebugZymObject::SetSwitch(THRSTR* run, DataPacket* value) {
    bool isOn = false;
    if (value->IsType(DataType::Integer)) {
        isOn = value->packet->value.integer != 0;
    } else {
        int32_t error = 0;
        const HeapText text(value->GetStringCopy(run, &error));
        if (error) return error;
        isOn = StrEqualNoCase(text.get(), "On");
    }
    this->*Switch = isOn ? On : Off;
    return 0;
}

int32_t EDebugZymObject::GetAppend(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, append_);
}
int32_t EDebugZymObject::SetAppend(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    const int32_t number = value->GetInt(run, &error);
    if (!error) append_ = number != 0;
    return error;
}

// ---- The log file ----

int32_t EDebugZymObject::GetFileName(THRSTR* run, DataPacket* result) {
    return result->SetString(run, logFileName_ ? logFileName_.get() : "");
}

// What was written earlier may turn out only now not to fit on the disk.
int32_t EDebugZymObject::CloseLog() {
    logFileName_.reset();
    return !log_ || HostCloseChannel(log_.release()) ? 0 : Status::BadIo;
}

int32_t EDebugZymObject::SetLogFile(THRSTR* run, DataPacket* name) {
    int32_t error = 0;
    HeapText text;
    if (!name->IsType(DataType::Null)) text.reset(name->GetStringCopy(run, &error));
    if (error) return error;

    error = CloseLog();
    if (!text) return error;
    const auto path = HostPathOf(RunOrCurrent(run), text.get());
    log_.reset(HostOpenChannel(path.get(), append_ && HostFileExists(path.get()) ? "a" : "w"));
    if (!log_) return Status::BadIo;
    logFileName_ = std::move(text);
    return error;
}

int32_t EDebugObjectFactory::GetDefaultObject(THRSTR* run, NamedArgList*, DataPacket* result) {
    run = RunOrCurrent(run);
    if (!run) return Status::InvalidObject;
    if (!run->traceObject) run->traceObject.reset(new (std::nothrow) EDebugZymObject(Name()));
    return run->traceObject ? result->SetObject(run, run->traceObject.get())
                            : Status::InternalError;
}
