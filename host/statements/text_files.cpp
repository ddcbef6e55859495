// Text files that a run opens, reads line by line and writes with Write.
#include "base/status.h"
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/open_close.h"
#include "host/statements/option_walk.h"

namespace {

// ---- Open TextFile, New TextFile ----

namespace OpenOption {
enum : int32_t { File = 1, NewVar, IOType, ReadOnly, WriteOnly, Append, Accepted, BomVar, Utf8Bom };
}

constexpr CodeNameRow OpenOptions[] = {
    {OpenOption::File, "File"},
    {OpenOption::NewVar, "NewVar"},
    {OpenOption::IOType, "IOType"},
    {OpenOption::IOType, "Type"},
    {OpenOption::ReadOnly, "ReadOnly"},
    {OpenOption::WriteOnly, "WriteOnly"},
    {OpenOption::Append, "Append"},
    {OpenOption::Accepted, PositionalOptionName},
    {OpenOption::BomVar, "BomVar"},
    {OpenOption::Utf8Bom, "Utf8Bom"},
    {0, nullptr},
};

struct TextFileRequest {
    HeapText name;
    int32_t mode;  // of the channel
    int32_t writesBom = 0;
    const ZymCommandOption* newVar = nullptr;
    const ZymCommandOption* bomVar = nullptr;
};

HeapText ChooseTextFileName(bool isNew) {
    enum Form { Select = 0, Save = 2 };
    char* path = nullptr;
    const int32_t answer =
        ConvChooseFileEx(&path, isNew ? "Enter New File Name" : "Select a Text File", nullptr,
                         nullptr, isNew ? Save : Select, nullptr, "*.*");
    HeapText chosen(path);
    return answer == 0 ? std::move(chosen) : nullptr;
}

int32_t ReadRequest(THRSTR* run, ZymCommand* command, const ZymCommandOption* skipped,
                    TextFileRequest& request) {
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case OpenOption::File:
                return TakeFileName(run, option, &request.name);
            case OpenOption::NewVar:
                return TakeTarget(option, &request.newVar);
            case OpenOption::BomVar:
                return TakeTarget(option, &request.bomVar);
            case OpenOption::Utf8Bom:
                return TakeOption<GetArgAsInt>(run, option, &request.writesBom);
            case OpenOption::IOType:
                option.used = 1;
                switch (LookupCodeByName(OpenOptions, option.value.c_str())) {
                    case OpenOption::ReadOnly:
                        request.mode = FileChannel::Read;
                        return 0;
                    case OpenOption::WriteOnly:
                        request.mode = FileChannel::Write;
                        return 0;
                    case OpenOption::Append:
                        request.mode = FileChannel::Append;
                        return 0;
                }
                return InvalidOption(run, command, option);
            default:
                return 0;
        }
    };
    return WalkOptions(run, command, OpenOptions, take, skipped);
}

int32_t OpenChannel(THRSTR* run, ZymCommand* command, bool isNew, const ZymCommandOption* skipped) {
    TextFileRequest request{.mode = isNew ? FileChannel::Write : FileChannel::Read};
    if (const int32_t status = ReadRequest(run, command, skipped, request)) return status;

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
                         : run->OpenWriteChannel(name, truncates ? "w+" : "a+", bom == 1, &channel);
    if (!status && request.newVar) status = SetVarAsFileChannel(run, request.newVar, channel);
    if (!status && request.bomVar) status = SetVarAsInt(run, request.bomVar, bom);
    return status;
}

// ---- Read ----

namespace ReadOption {
enum : int32_t { File = 1, Rewind, Word, NewVar, MaxLine };
}

constexpr CodeNameRow ReadOptions[] = {
    {ReadOption::File, "Object"},
    {ReadOption::File, "File"},
    {ReadOption::Rewind, "Rewind"},
    {ReadOption::Word, PositionalOptionName},
    {ReadOption::NewVar, "NewVar"},
    {ReadOption::MaxLine, "MaxLine"},
    {0, nullptr},
};

}  // namespace

// Scripts look at ErrorCode behind it.
int32_t OpenTextFileChannel(THRSTR* run, ZymCommand* command, bool isNew,
                            const ZymCommandOption* skipped) {
    if (const int32_t status = OpenChannel(run, command, isNew, skipped)) run->SetErrorCode(status);
    return 0;
}

int32_t ExecReadCommand(THRSTR* run, ZymCommand* command) {
    int32_t channelId = NoChannel;
    int32_t longestLine = 0;
    bool rewinds = false;
    const ZymCommandOption* newVar = nullptr;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case ReadOption::File: {
                int32_t error = TakeOption<GetArgAsFileChannel>(run, option, &channelId);
                if (!error) run->GetChannel(channelId, &error);
                return error ? Status::InvalidDataType : 0;
            }
            case ReadOption::Word:
                option.used = 1;
                rewinds = LookupCodeByName(ReadOptions, option.value.c_str()) == ReadOption::Rewind;
                return rewinds ? 0 : InvalidOption(run, command, option);
            case ReadOption::NewVar:
                return TakeTarget(option, &newVar);
            case ReadOption::MaxLine:
                return TakeOption<GetArgAsInt>(run, option, &longestLine);
            default:
                return 0;
        }
    };
    if (const int32_t status = WalkOptions(run, command, ReadOptions, take)) return status;

    FileChannel* channel = run->GetChannel(channelId);
    if (!channel) return Status::MissingFile;
    if (!channel->input) return Status::FileOperation;
    if (rewinds) RewindChannel(*channel);
    if (!newVar) return 0;

    constexpr int32_t endOfFile = 1;
    InputTextStream& input = *channel->input;
    if (input.AtEnd()) return endOfFile;
    std::string line = input.ReadLine();
    if (input.AtEnd() && line.empty()) return endOfFile;
    if (longestLine > 0)
        line.resize(static_cast<size_t>(GetCharsByteLength(line.c_str(), longestLine)));
    return SetVarAsString(run, newVar, line.c_str());
}
