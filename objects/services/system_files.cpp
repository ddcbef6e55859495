// eSys: environment, directories, files, paths and programs.
#include <clocale>

#include "base/paths.h"
#include "base/platform.h"
#include "engine/state/run_state.h"
#include "objects/services/files.h"
#include "objects/services/named.h"
#include "objects/services/system_object.h"
#include "values/engine_services.h"

namespace {

constexpr Named::Names Name = {"FuncArg1", "NAME", "ENVNAME"};
constexpr Named::Names Directory = {"FuncArg1", "DIRNAME"};
constexpr Named::Names Path = {"FuncArg1", "FILENAME", "FULLPATH"};

ESystemObject& System(ZymObjectInterface& object) {
    return static_cast<ESystemObject&>(object);
}

// For methods whose failures show in their results only.
Value Missing() {
    return Value(Status::MissingRequiredParameter);
}

template <auto Function>
Result OfPath(THRSTR* run, Arguments arguments) {
    Named given(run, arguments);
    const std::optional<std::string> path = given.Text(Path);
    return path && !given.status ? Value(Function(*path)) : Value();
}

}  // namespace

namespace SystemMethods {

// ---- Environment and directories ----

SYSTEM_METHOD(GetEnvVar) {
    Named given(run, arguments);
    const std::optional<std::string> name = given.Text(Name);
    return name ? Value(CopyEnvironmentVariable(name->c_str())) : Value();
}

SYSTEM_METHOD(SetEnvvar) {
    Named given(run, arguments);
    const std::optional<std::string> name = given.Text(Name);
    const std::optional<std::string> value = given.Text({"FuncArg2", "VALUE"});
    return name && value ? System(object).Report(SetEnvironmentText(*name, *value)) : Missing();
}

SYSTEM_METHOD(ExpandEnvStrings) {
    Named given(run, arguments);
    const std::optional<std::string> text = given.Text(Name);
    return text ? Value(ExpandEnvironmentText(*text)) : Missing();
}

SYSTEM_METHOD(CreateDir) {
    Named given(run, arguments);
    const std::optional<std::string> path = given.Text(Directory);
    return path ? System(object).Report(CreateDirectoryText(*path)) : Missing();
}

SYSTEM_METHOD(DeleteDir) {
    Named given(run, arguments);
    const std::optional<std::string> path = given.Text(Directory);
    return path ? System(object).Report(DeleteDirectoryText(*path)) : Missing();
}

}  // namespace SystemMethods

// ---- File operations ----

namespace {

struct FileRequest {
    std::optional<std::string> from;
    std::optional<std::string> to;
    std::string title;
    uint32_t flags = 0;
    int32_t status = 0;
};

// By position come the paths and then the names of flags, or a title behind "-p"; by name a flag is
// set whatever its value is.
FileRequest ReadRequest(THRSTR* run, Arguments arguments, bool hasTarget) {
    FileRequest request;
    for (const NamedArgument& argument : arguments) {
        const bool isPositional = argument.name.starts_with("FuncArg");
        const bool isFrom = IsNamed(argument, {"FuncArg1", "FILENAME", "FROM"});
        const bool isTo = hasTarget && IsNamed(argument, {"FuncArg2", "TO"});
        const bool isTitle = IsNamed(argument, {"PROGRESSTITLE"});
        const bool isText = isPositional || isFrom || isTo || isTitle;
        std::string text =
            isText ? TakeArgAsString(run, argument, &request.status) : std::string(argument.name);
        if (request.status) return request;
        if (isFrom && !request.from)
            request.from = std::move(text);
        else if (isTo && !request.to)
            request.to = std::move(text);
        else if (isTitle)
            request.title = std::move(text);
        else if (isText && text.starts_with("-p"))
            request.title = text.substr(2);
        else if (const uint32_t flag = FileOperationFlag(text); flag || text.empty())
            request.flags |= flag;
        else if (!hasTarget && (!isText || argument.value.Is(DataType::String)))
            // A misspelt word could delete for good what should be undone.
            return {.status = Status::InvalidParameter};
        else
            engineServices.warn(RunOrCurrent(run), "Unknown flag of a file operation: " + text);
    }
    return request;
}

Result Operate(ZymObjectInterface& object, THRSTR* run, Arguments arguments,
               FileOperation operation) {
    const bool hasTarget = operation != FileOperation::Delete;
    const FileRequest request = ReadRequest(run, arguments, hasTarget);
    if (request.status) return Failure{request.status};
    if (!request.from) return Failure{Status::MissingRequiredParameter};
    if (hasTarget && !request.to) return Missing();
    std::string message;
    const WindowsError error = OperateOnFiles(operation, *request.from, request.to.value_or(""),
                                              request.flags, request.title, &message);
    // What isn't there needn't be deleted.
    if (!hasTarget && !PathExists(request.from->c_str()))
        return System(object).Report(error, message);
    return System(object).ReportWork(run, error, message);
}

}  // namespace

namespace SystemMethods {

SYSTEM_METHOD(MoveFiles) {
    return Operate(object, run, arguments, FileOperation::Move);
}
SYSTEM_METHOD(CopyFiles) {
    return Operate(object, run, arguments, FileOperation::Copy);
}
SYSTEM_METHOD(DeleteFiles) {
    return Operate(object, run, arguments, FileOperation::Delete);
}
SYSTEM_METHOD(RenameFiles) {
    return Operate(object, run, arguments, FileOperation::Rename);
}

// ---- Paths: without one nothing happens ----

SYSTEM_METHOD(FileExist) {
    return OfPath<[](const std::string& path) { return int32_t{PathExists(path.c_str())}; }>(
        run, arguments);
}
SYSTEM_METHOD(GetFullPathname) {
    return OfPath<FullPathname>(run, arguments);
}
SYSTEM_METHOD(ExtractPathname) {
    return OfPath<::ExtractPathname>(run, arguments);
}
SYSTEM_METHOD(ExtractFilename) {
    return OfPath<[](const std::string& path) { return GetFileNamePart(path.c_str()); }>(run,
                                                                                         arguments);
}
SYSTEM_METHOD(ExtractFileExtension) {
    return OfPath<::ExtractFileExtension>(run, arguments);
}
SYSTEM_METHOD(RemoveFileExtension) {
    Named given(run, arguments);
    const std::optional<std::string> path = given.Text(Path);
    const std::string extension = given.Text({"FuncArg2", "NEWEXT"}).value_or("");
    return path ? Value(::RemoveFileExtension(*path, extension)) : Value();
}

// ---- Programs ----

// One that can't be started is told in the run's ErrorCode, too.
SYSTEM_METHOD(RunProgram) {
    run = RunOrCurrent(run);
    Named given(run, arguments);
    const std::optional<std::string> line = given.Text({"FuncArg1", "COMMANDLINE"});
    const int32_t wait = given.Integer({"FuncArg2", "WAIT"}, -1);
    if (given.status) return Value();
    int32_t exitCode = 0;
    int32_t status = Status::MissingRequiredParameter;
    if (line) {
        const WindowsError error = ::RunProgram(*line, wait, &exitCode);
        if (error) System(object).Record(error);
        status = error ? Status::CommandFailure : 0;
    }
    if (status && run) run->SetErrorCode(status);
    return line ? Value(exitCode) : Value();
}

SYSTEM_METHOD(SetLocale) {
    Named given(run, arguments);
    const std::optional<std::string> locale = given.Text({"FuncArg1", "LOCALE"});
    if (!locale) return Missing();
    if (!SetLocaleByName(LC_ALL, *locale))
        engineServices.warn(RunOrCurrent(run), "Unknown language: " + *locale);
    return Value();
}

SYSTEM_METHOD(Idle) {
    HandleOneMessage();
    return Value();
}

}  // namespace SystemMethods
