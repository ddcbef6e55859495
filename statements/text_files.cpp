// Text files that a run opens, reads line by line and writes with Write.
#include "base/status.h"
#include "engine/members/identifiers.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "statements/open_close.h"
#include "statements/option_rows.h"

namespace {

// ---- Open TextFile, New TextFile ----

struct TextFileRequest {
    ZymCommand* command;
    int32_t mode;  // of the channel
    HeapText name;
    int32_t writesBom = 0;
    const ZymCommandOption* newVar = nullptr;
    const ZymCommandOption* bomVar = nullptr;
};

int32_t TakeMode(THRSTR* run, ZymCommandOption& option, TextFileRequest& request) {
    static constexpr CodeNameRow modes[] = {{FileChannel::Read, "ReadOnly"},
                                            {FileChannel::Write, "WriteOnly"},
                                            {FileChannel::Append, "Append"},
                                            {0, nullptr}};
    uint32_t found = 0;
    const int32_t mode = LookupCodeByName(modes, option.value.c_str(), &found);
    if (!found) return InvalidOption(run, request.command, option);
    request.mode = mode;
    return 0;
}
template <int32_t Mode>
int32_t ChooseMode(THRSTR* run, ZymCommandOption& option, TextFileRequest& request) {
    int32_t on = 0;
    const int32_t status = TakeSwitch(run, option, &on);
    if (on) request.mode = Mode;
    return status;
}

// A misspelt `Append` would empty the file.
int32_t IgnoreWord(THRSTR* run, ZymCommandOption& option, TextFileRequest& request) {
    return request.mode == FileChannel::Read ? IgnoreOption(run, request.command, option)
                                             : InvalidOption(run, request.command, option);
}

constexpr OptionRow<TextFileRequest> OpenOptions[] = {
    {"File", FillFileName<&TextFileRequest::name>},
    {"NewVar", FillTarget<&TextFileRequest::newVar>},
    {"IOType", TakeMode},
    {"Type", TakeMode},
    {PositionalOptionName, IgnoreWord},
    {"ReadOnly", ChooseMode<FileChannel::Read>, ChooseMode<FileChannel::Read>},
    {"WriteOnly", ChooseMode<FileChannel::Write>, ChooseMode<FileChannel::Write>},
    {"Append", ChooseMode<FileChannel::Append>, ChooseMode<FileChannel::Append>},
    {"BomVar", FillTarget<&TextFileRequest::bomVar>},
    {"Utf8Bom", FillField<GetArgAsSwitch, &TextFileRequest::writesBom>, Ignore},
};

HeapText ChooseTextFileName(bool isNew) {
    enum Form { Select = 0, Save = 2 };
    char* path = nullptr;
    const int32_t answer =
        ConvChooseFile(&path, isNew ? "Enter New File Name" : "Select a Text File", nullptr,
                       nullptr, isNew ? Save : Select, nullptr, "*.*");
    HeapText chosen(path);
    return answer == 0 ? std::move(chosen) : nullptr;
}

int32_t OpenChannel(THRSTR* run, ZymCommand* command, bool isNew, const ZymCommandOption* word) {
    TextFileRequest request{command, isNew ? FileChannel::Write : FileChannel::Read};
    if (const int32_t status = FillFromOptions(run, command, OpenOptions, request, word))
        return status;

    if (!request.name) request.name = ChooseTextFileName(isNew);
    const char* name = request.name.get();
    if (!name) return ReportRunError(run, command, "No file name", Status::MissingFile);
    if (!isNew && !ConvPathExists(name)) return Status::MissingFile;
    const bool reads = request.mode == FileChannel::Read;
    if (isNew && reads) return ReportRunError(run, command, "ReadOnly New file", Status::BadIo);

    constexpr uint32_t bufferSize = 3000;
    const bool truncates = isNew && request.mode == FileChannel::Write;
    int32_t channel = NoChannel;
    int32_t bom = request.writesBom;
    int32_t status = reads
                         ? run->OpenReadChannel(name, bufferSize, &channel, &bom)
                         : run->OpenWriteChannel(name, truncates ? "w+" : "a+", bom != 0, &channel);
    if (!status && request.newVar) status = SetVarAsFileChannel(run, request.newVar, channel);
    if (!status && request.bomVar) status = SetVarAsInt(run, request.bomVar, bom);
    return status;
}

// ---- Read ----

struct Reading {
    int32_t channel = NoChannel;
    int32_t longestLine = 0;
    bool rewinds = false;
    const ZymCommandOption* newVar = nullptr;
};

int32_t TakeChannel(THRSTR* run, ZymCommandOption& option, Reading& reading) {
    int32_t error = TakeOption<GetArgAsFileChannel>(run, option, &reading.channel);
    if (!error) run->GetChannel(reading.channel, &error);
    return error ? Status::InvalidDataType : 0;
}

constexpr OptionRow<Reading> ReadOptions[] = {
    {"Object", TakeChannel},
    {"File", TakeChannel},
    {"Rewind", Ignore, SetField<&Reading::rewinds, true>},
    {"NewVar", FillTarget<&Reading::newVar>},
    {"MaxLine", FillField<GetArgAsInt, &Reading::longestLine>},
};

}  // namespace

// Reading a variable that isn't there would make it, and some scripts ask whether it is.
static bool HoldsFile(THRSTR* run, const ZymCommandOption* target) {
    if (IsVariableName(target->value) && ClassifyName(run, target->value) == NameKind::Unknown)
        return false;
    const Result held = EvalExprValue(run, target);
    return held && held->Is(DataType::File);
}

// Scripts look at ErrorCode behind it. Who doesn't must not write into the file before.
int32_t OpenTextFileChannel(THRSTR* run, ZymCommand* command, bool isNew,
                            const ZymCommandOption* word) {
    const int32_t status = OpenChannel(run, command, isNew, word);
    if (!status) return 0;
    const auto* newVar = FindTarget<&TextFileRequest::newVar>(command, OpenOptions);
    if (newVar && HoldsFile(run, newVar)) SetVarAsInt(run, newVar, 0);
    run->SetErrorCode(status);
    return 0;
}

int32_t ExecReadCommand(THRSTR* run, ZymCommand* command) {
    Reading reading;
    if (const int32_t status = FillFromOptions(run, command, ReadOptions, reading, nullptr))
        return status;

    FileChannel* channel = run->GetChannel(reading.channel);
    if (!channel) return Status::MissingFile;
    if (!channel->input) return Status::FileOperation;
    if (reading.rewinds) channel->input->Rewind();
    if (!reading.newVar) return 0;

    constexpr int32_t endOfFile = 1;
    InputTextStream& input = *channel->input;
    if (input.AtEnd()) return endOfFile;
    std::string line = input.ReadLine();
    if (input.AtEnd() && line.empty()) return endOfFile;
    if (reading.longestLine > 0)
        line.resize(static_cast<size_t>(GetCharsByteLength(line.c_str(), reading.longestLine)));
    return SetVarAsString(run, reading.newVar, line.c_str());
}
