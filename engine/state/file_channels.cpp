#include "engine/state/file_channels.h"

#include <algorithm>

#include "base/status.h"
#include "base/text.h"
#include "engine/state/run_state.h"

// ---- Texts and paths ----

HostOwned<HostFilePath> HostPathOf(THRSTR* run, const char* path) {
    const HeapText converted(run->GetPlatformEncodingMode() ? DupConvertedToHost(path)
                                                            : StrDup(path));
    return HostPathFromText(converted.get());
}

HeapText TextOfHostPath(THRSTR* run, const HostFilePath* path) {
    HeapText text(HostTextFromPath(path).release());
    if (text && run->GetPlatformEncodingMode()) ConvertFromHostCharset(text.get());
    return text;
}

// Windows takes a path as the engine has it, in the Windows code page or in UTF-8.
static int32_t OpenForReading(THRSTR* run, const char* path, uint32_t bufferSize,
                              FileInputTextStream& stream) {
    const HeapText converted(run->GetPlatformEncodingMode() ? StrDup(path)
                                                            : DupConvertedFromHost(path));
    return stream.Open(converted.get(), bufferSize);
}

int32_t WriteTextToChannel(HostChannel* channel, const char* text, bool addNewline) {
    if (!channel) return Status::MissingFile;
    std::string bytes(View(text));
    if (addNewline) bytes += "\r\n";
    return HostWriteChannel(channel, bytes.data(), bytes.size()) == bytes.size() ? 0
                                                                                 : Status::BadIo;
}

// ---- The channels of a run ----

// A variable may outlive its file, and the run. So no number is given twice, or what is written to
// the closed file would go into another.
static FileChannel* AddChannel(std::list<FileChannel>& channels, FileChannel channel) {
    static int32_t last = 0;
    channel.id = ++last;
    return &channels.emplace_back(std::move(channel));
}

int32_t THRSTR::OpenReadChannel(const char* path, uint32_t bufferSize, int32_t* id,
                                int32_t* hasBom) {
    *id = -1;
    *hasBom = 0;
    FileChannel channel{0, FileChannel::Read, std::string(View(path)),
                        std::make_unique<FileInputTextStream>(), nullptr};
    if (const int32_t status = OpenForReading(this, path, bufferSize, *channel.input))
        return status;
    *hasBom = channel.input->SkipByteOrderMark();
    *id = AddChannel(channels, std::move(channel))->id;
    return 0;
}

int32_t THRSTR::OpenWriteChannel(const char* path, const char* mode, bool writeBom, int32_t* id) {
    *id = -1;
    const bool truncates = View(mode).starts_with('w');
    bool beginsFile = truncates;
    if (!truncates) {
        FileInputTextStream old;
        beginsFile = OpenForReading(this, path, 16, old) != 0 || old.TotalSize() == 0;
        // What is written would come in another encoding.
        if (!beginsFile && FindUtf16Mark(old) != Utf16::None) return Status::BadIo;
    }
    FileChannel channel{0, truncates ? FileChannel::Write : FileChannel::Append,
                        std::string(View(path)), nullptr, nullptr};
    channel.output.reset(HostOpenChannel(HostPathOf(this, path).get(), mode));
    if (!channel.output) return Status::MissingFile;
    FileChannel* opened = AddChannel(channels, std::move(channel));
    *id = opened->id;
    return writeBom && beginsFile
               ? WriteTextToChannel(opened->output.get(), Utf8ByteOrderMark, false)
               : 0;
}

FileChannel* THRSTR::GetChannel(int32_t id, int32_t* error) {
    const auto channel = std::find_if(channels.begin(), channels.end(),
                                      [id](const FileChannel& each) { return each.id == id; });
    const bool found = channel != channels.end();
    if (error) *error = found ? 0 : Status::MissingFile;
    return found ? &*channel : nullptr;
}

int32_t THRSTR::CloseChannel(int32_t id) {
    FileChannel* channel = GetChannel(id);
    if (!channel) return Status::MissingFile;
    // What was written earlier may turn out only now not to fit on the disk.
    const bool kept = !channel->output || HostCloseChannel(channel->output.release());
    channels.remove_if([id](const FileChannel& each) { return each.id == id; });
    return kept ? 0 : Status::BadIo;
}

char* THRSTR::GetChannelFileName(int32_t id) {
    const FileChannel* channel = GetChannel(id);
    return StrDup(channel ? channel->fileName : std::string());
}
