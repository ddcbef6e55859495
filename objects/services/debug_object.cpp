#include "objects/services/debug_object.h"

#include "core/text.h"
#include "engine/run/run_state.h"

EDebugZymObject::EDebugZymObject(const char* typeName) : ObjectWithMembers(typeName, false) {
    kind = ObjectKind::eDebug;
}

std::span<const EDebugZymObject::Property> EDebugZymObject::Properties() {
    using Debug = EDebugZymObject;
    static constexpr Property rows[] = {
        {"MessageStatus", &Debug::GetSwitch<&TraceObject::MessageStatus>,
         &Debug::SetSwitch<&TraceObject::MessageStatus>},
        {"TraceStatus", &Debug::GetSwitch<&TraceObject::TraceStatus>,
         &Debug::SetSwitch<&TraceObject::TraceStatus>},
        {"TraceCommands", &Debug::GetSwitch<&TraceObject::TraceCommands>,
         &Debug::SetSwitch<&TraceObject::TraceCommands>},
        {"TraceSubs", &Debug::GetSwitch<&TraceObject::TraceSubs>,
         &Debug::SetSwitch<&TraceObject::TraceSubs>},
        {"TraceData", &Debug::GetSwitch<&TraceObject::TraceData>,
         &Debug::SetSwitch<&TraceObject::TraceData>},
        {"TraceUserFunctions", &Debug::GetSwitch<&TraceObject::TraceUserFunctions>,
         &Debug::SetSwitch<&TraceObject::TraceUserFunctions>},
        {"TraceSystemFunctions", &Debug::GetSwitch<&TraceObject::TraceSystemFunctions>,
         &Debug::SetSwitch<&TraceObject::TraceSystemFunctions>},
        {"FileName", &Debug::GetFileName, &Debug::SetLogFile},
        {"Append", &Debug::GetAppend, &Debug::SetAppend},
    };
    return rows;
}

std::span<const EDebugZymObject::Method> EDebugZymObject::Methods() {
    using Debug = EDebugZymObject;
    static constexpr Method rows[] = {
        {"Message", &Debug::Message},
        {"MessageLF", &Debug::MessageLine},
        {"MessageLine", &Debug::MessageLine},
    };
    return rows;
}

// ---- Output ----

// Scripts that were shipped compiled keep silent.
bool EDebugZymObject::Writes(const THRSTR* run) const {
    const bool isCompiled = run && run->currentScript && run->currentScript->fromCompiledFile;
    return MessageStatus == On && !isCompiled;
}

void EDebugZymObject::Write(const char* text) {
    if (log_)
        HostWriteChannel(log_, text, StrLength(text));
    else
        PrintToHostConsole(text);
}

int32_t EDebugZymObject::WriteMessage(THRSTR* run, const char* text) {
    if (text && Writes(RunOrCurrent(run))) Write(text);
    return 0;
}
int32_t EDebugZymObject::WriteLineEnd(THRSTR* run) {
    if (Writes(RunOrCurrent(run))) Write(log_ ? "\r\n" : "\n");
    return 0;
}

int32_t EDebugZymObject::Message(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    if (MessageStatus != On || !arguments || arguments->count < 1) return 0;
    int32_t error = 0;
    const HeapText text(TakeArgStringNoCopy(run, arguments, 0, &error));
    return error ? error : WriteMessage(run, text.get());
}
int32_t EDebugZymObject::MessageLine(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    const int32_t error = Message(run, arguments, result);
    return error ? error : WriteLineEnd(run);
}

// ---- Settings ----

template <int32_t TraceObject::*Switch>
int32_t EDebugZymObject::GetSwitch(THRSTR* run, DataPacket* result) {
    return result->SetString(run, this->*Switch == On ? "On" : "Off");
}

// A number other than 0 or the word On; everything else is Off.
template <int32_t TraceObject::*Switch>
int32_t EDebugZymObject::SetSwitch(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    bool isOn;
    if (value->IsType(DataType::Integer))
        isOn = value->packet->value.integer != 0;
    else
        isOn = StrEqualNoCase(HeapText(value->GetStringCopy(run, &error)).get(), "On");
    if (!error) this->*Switch = isOn ? On : Off;
    return error;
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

int32_t EDebugZymObject::GetFileName(THRSTR* run, DataPacket* result) {
    return result->SetString(run, fileName_ ? fileName_.get() : "");
}

int32_t EDebugZymObject::SetLogFile(THRSTR* run, DataPacket* value) {
    int32_t error = 0;
    HeapText name(value->IsType(DataType::Null) ? nullptr : value->GetStringCopy(run, &error));
    if (error) return error;
    CloseLog();
    if (!name) return 0;
    const HeapText hostName(DupToHostCharset(name.get()));
    const auto path = HostPathFromText(hostName.get());
    const bool appends = append_ && path && HostFileExists(path.get());
    log_ = path ? HostOpenChannel(path.get(), appends ? "a" : "w") : nullptr;
    if (!log_) return Status::BadIo;
    fileName_ = std::move(name);
    return 0;
}

void EDebugZymObject::CloseLog() {
    fileName_.reset();
    if (HostChannel* log = std::exchange(log_, nullptr)) HostCloseChannel(log);
}

int32_t EDebugObjectFactory::GetDefaultObject(THRSTR* run, NamedArgList*, DataPacket* result) {
    run = RunOrCurrent(run);
    if (!run) return 0;
    if (!run->traceObject) run->traceObject.reset(new (std::nothrow) EDebugZymObject(name));
    return run->traceObject ? result->SetObject(run, run->traceObject.get())
                            : Status::InternalError;
}
