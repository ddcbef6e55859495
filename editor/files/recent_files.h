// The ten files that were closed last, at the end of the File menu, the latest first.
#pragma once

#include <array>
#include <cstdint>

#include "editor/core/open_buffers.h"

class ZedOVOved;

struct RecentFileEntry {
    FilePath path;
    ViewPosition view;
};

class RecentFiles {
  public:
    static constexpr int32_t MostEntries = 10;

    const RecentFileEntry& operator[](int32_t index) const { return entries_[index]; }
    bool IsEmpty() const { return !entries_[0].path.HasPath(); }
    int32_t Count() const;

    // Untitled buffers are not remembered.
    void Push(const FilePath& path, const ViewPosition& view);
    void Drop(const FilePath& path);
    void Set(int32_t index, RecentFileEntry entry) { entries_[index] = std::move(entry); }

  private:
    int32_t Find(const FilePath& path) const;  // -1 without one

    std::array<RecentFileEntry, MostEntries> entries_;  // filled from the front
};

void PushRecentFile(ZedOVOved& editor, const FilePath& path, const ViewPosition& view);
void DropRecentFile(ZedOVOved& editor, const FilePath& path);
void RebuildRecentMenu(ZedOVOved& editor);

void OpenRecentEntry(ZedOVOved& editor, int32_t index);
// With room for one buffer only, these take the place of the next and the previous one.
void CycleRecentForward(ZedOVOved& editor);
void CycleRecentBackward(ZedOVOved& editor);

void ReadRecentFile(ZedOVOved& editor);
void WriteRecentFile(const ZedOVOved& editor);
