// Files as the host reaches them: by a path record made from a text, through channels that move
// bytes as they are.
#pragma once

#include <cstddef>

#include "hostkit/memory.h"

// ---- Paths ----

// One block of the allocator, which the host and the engine may free for each other.
struct HostFilePath;

// Null for a null or empty text, and when memory is short. Texts are in the encoding that
// `HostSetFileNameEncoding` chose.
HostOwned<HostFilePath> HostPathFromText(const char* text);
HostOwned<char> HostTextFromPath(const HostFilePath* path);

// COM1, NUL and the like, also as "com1:" or "C:\CON.txt". They are no files: reading from one may
// never end.
bool HostIsDevice(const wchar_t* path);
bool HostFileExists(const HostFilePath* path);  // a file or a folder
// Deletes a file or an empty folder; false when it is still there.
bool HostDeleteFile(const HostFilePath* path);

// To Windows replacing a file is more than one step: for a moment there is none, and whoever opens
// it or replaces it, too, fails. So all processes take turns; one that hangs doesn't stop the
// others.
class HostReplacingTurn {
  public:
    HostReplacingTurn();
    ~HostReplacingTurn();
    HostReplacingTurn(const HostReplacingTurn&) = delete;

  private:
    void* mutex_;
    bool isMine_;
};

// ---- Folders ----

struct HostFolder;
// Null when there is no such folder.
HostFolder* HostOpenFolder(const HostFilePath* path);
// The full path of the next entry, files and folders alike, in the order of their names; null after
// the last.
HostOwned<HostFilePath> HostNextEntry(HostFolder* folder);
void HostCloseFolder(HostFolder* folder);

// ---- Channels ----

struct HostChannel;
// Modes as in C: "r", "w", "w+", "a" and "a+"; always binary. Null when the file can't be opened.
HostChannel* HostOpenChannel(const HostFilePath* path, const char* mode);
// The number of bytes that were read or written.
size_t HostReadChannel(HostChannel* channel, void* bytes, size_t count);
size_t HostWriteChannel(HostChannel* channel, const void* bytes, size_t count);
// False when bytes were lost: what was written earlier may fail only here.
bool HostFlushChannel(HostChannel* channel);
bool HostCloseChannel(HostChannel* channel);

// For tests of full disks: the next call of that kind fails, whatever the channel.
enum class HostChannelCall { Write, Flush, Close };
void HostFailNext(HostChannelCall call);
