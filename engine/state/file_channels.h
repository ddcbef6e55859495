// The files that a run has open, by number, and the way from a script's texts to the host's files.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/streams.h"
#include "base/strings.h"
#include "hostkit/files.h"

struct THRSTR;

struct CloseHostChannel {
    void operator()(HostChannel* channel) const { HostCloseChannel(channel); }
};

struct FileChannel {
    static constexpr int32_t Read = 1;
    static constexpr int32_t Write = 2;
    static constexpr int32_t Append = 3;

    int32_t id;  // from 1 on, in the whole process
    int32_t mode;
    std::string fileName;
    std::unique_ptr<FileInputTextStream> input;             // of a read channel
    std::unique_ptr<HostChannel, CloseHostChannel> output;  // of the others
};

// The text, with "\r\n" when asked: 0, -2404 without a channel, -2402 when it was not taken.
int32_t WriteTextToChannel(HostChannel* channel, const char* text, bool addNewline);

// The run's texts are in its own encoding, the host's paths in the host's.
HostOwned<HostFilePath> HostPathOf(THRSTR* run, const char* path);
HeapText TextOfHostPath(THRSTR* run, const HostFilePath* path);
