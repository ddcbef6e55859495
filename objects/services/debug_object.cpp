#include "objects/services/debug_object.h"

#include "base/strings.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "values/conversions.h"
#include "values/engine_services.h"

EDebugZymObject::EDebugZymObject(const char* typeName) : TraceObject(typeName) {
    kind = ObjectKind::eDebug;
    pinned = 1;
}

const ObjectMembers& EDebugZymObject::Members() const {
    using Debug = EDebugZymObject;
#define ZYM_SWITCH(name)                                       \
    {                                                          \
#name, Get < &Debug::GetSwitch < &TraceObject::name>>, \
            Set < &Debug::SetSwitch < &TraceObject::name>>     \
    }
    static constexpr ObjectProperty properties[] = {
        ZYM_SWITCH(MessageStatus),
        ZYM_SWITCH(TraceStatus),
        ZYM_SWITCH(TraceCommands),
        ZYM_SWITCH(TraceSubs),
        ZYM_SWITCH(TraceData),
        ZYM_SWITCH(TraceUserFunctions),
        ZYM_SWITCH(TraceSystemFunctions),
        {"FileName", Get<&Debug::GetFileName>, Set<&Debug::SetLogFile>},
        {"Append", Get<&Debug::GetAppend>, Set<&Debug::SetAppend>},
    };
#undef ZYM_SWITCH
    static constexpr ObjectMethod methods[] = {
        {"Message", Call<&Debug::Message>},
        {"MessageLF", Call<&Debug::MessageLine>},
        {"MessageLine", Call<&Debug::MessageLine>},
    };
    static constexpr ObjectMembers members{properties, methods};
    return members;
}

// ---- Output ----

int32_t EDebugZymObject::Write(const char* logText, const char* consoleText) {
    const bool isCompiled = execution.script && execution.script->fromCompiledFile;
    if (MessageStatus != On || isCompiled) return 0;
    if (log_) return WriteTextToChannel(log_.get(), logText, false);
    ConvPrintToConsole(consoleText);
    return 0;
}

int32_t EDebugZymObject::WriteMessage(THRSTR*, const char* text) {
    return text ? Write(text, text) : 0;
}
int32_t EDebugZymObject::WriteLineEnd(THRSTR*) {
    return Write("\r\n", "\n");
}

static Result ResultOf(int32_t status) {
    return status ? Result(Failure{status}) : Value();
}

Result EDebugZymObject::Message(THRSTR* run, Arguments arguments) {
    if (MessageStatus != On || arguments.empty()) return Value();
    int32_t error = 0;
    const std::string text = TakeArgAsString(run, arguments[0], &error);
    return ResultOf(error ? error : WriteMessage(run, text.c_str()));
}
Result EDebugZymObject::MessageLine(THRSTR* run, Arguments arguments) {
    Result result = Message(run, arguments);
    return result ? ResultOf(WriteLineEnd(run)) : result;
}

// ---- Properties ----

template <int32_t TraceObject::*Switch>
Result EDebugZymObject::GetSwitch(THRSTR*) {
    return Value(this->*Switch == On ? "On" : "Off");
}

// A number that is not 0, or the text "On" in any case.
template <int32_t TraceObject::*Switch>
int32_t EDebugZymObject::SetSwitch(THRSTR* run, Value value) {
    bool isOn = false;
    if (value.Is(DataType::Integer)) {
        isOn = value.AsInteger() != 0;
    } else {
        const Result text = ConvertValue(run, DataType::String, std::move(value));
        if (!text) return text.Status();
        isOn = EqualNoCase(text->AsText(), "On");
    }
    this->*Switch = isOn ? On : Off;
    return 0;
}

Result EDebugZymObject::GetAppend(THRSTR*) {
    return Value(append_);
}
int32_t EDebugZymObject::SetAppend(THRSTR* run, Value value) {
    const Result number = ConvertValue(run, DataType::Integer, std::move(value));
    if (number) append_ = number->AsInteger() != 0;
    return number.Status();
}

// ---- The log file ----

Result EDebugZymObject::GetFileName(THRSTR*) {
    return Value(logFileName_);
}

// What was written earlier may turn out only now not to fit on the disk.
int32_t EDebugZymObject::CloseLog() {
    logFileName_.clear();
    return !log_ || HostCloseChannel(log_.release()) ? 0 : Status::BadIo;
}

int32_t EDebugZymObject::SetLogFile(THRSTR* run, Value name) {
    const bool isNone = name.IsNull();
    const Result text = ConvertValue(run, DataType::String, std::move(name));
    if (!text) return text.Status();
    const int32_t error = CloseLog();
    if (isNone || text->AsText().empty()) return error;
    const auto path = HostPathOf(RunOrCurrent(run), text->Characters());
    log_.reset(HostOpenChannel(path.get(), append_ && HostFileExists(path.get()) ? "a" : "w"));
    if (!log_) return Status::BadIo;
    logFileName_ = text->AsText();
    return error;
}

Result EDebugObjectFactory::GetDefaultObject(THRSTR* run, Arguments) {
    run = RunOrCurrent(run);
    if (!run) return Failure{Status::InvalidObject};
    if (!run->traceObject) run->traceObject = std::make_unique<EDebugZymObject>(Name());
    return Value(run->traceObject.get());
}
