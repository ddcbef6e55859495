// Switching between the open buffers: the editor pane gets another document, and shows what the
// user last saw of it.
#pragma once

#include <cstdint>

#include "editor/core/open_buffers.h"

class ZedOVOved;

// "buffers" says how many there can be. Called once, before anything is opened.
void AllocateBufferTable(ZedOVOved& editor);
// The first buffer takes the document that the pane was made with.
void AttachFirstDocument(ZedOVOved& editor);
// Documents live until the editor closes.
void ReleaseDocuments(ZedOVOved& editor);

// The pane holds the current buffer's state; whoever reads the entries stores it first.
void StoreCurrentBufferState(ZedOVOved& editor);
// Shows another buffer; an index without one is ignored.
void SwitchToBuffer(ZedOVOved& editor, int32_t index, bool updateUseOrder = true);

// With a full table the current buffer must go for a new one: false when the user would rather keep
// it.
bool EnsureRoomForBuffer(ZedOVOved& editor, bool maySave);
void NewBuffer(ZedOVOved& editor);  // closes the current one in a full table
// A file tells by its text how lines are indented and ended; without one the properties do.
void ApplyNewFileSettings(ZedOVOved& editor);
struct ClosingBuffer {
    bool updateUI = true, loadingSession = false, makingRoom = false;
};
// Without a question.
void CloseBuffer(ZedOVOved& editor, ClosingBuffer how = {});
// These ask. False when the user cancelled.
bool CloseEveryBuffer(ZedOVOved& editor, bool loadingSession = false);
void CloseBufferAtTab(ZedOVOved& editor, int32_t tab);

// In the order of the tabs, or in that of their last use; 1 or -1.
void ShowNeighbour(ZedOVOved& editor, int32_t step);
void ShowNextInUseOrder(ZedOVOved& editor, int32_t step);

void RebuildBuffersMenu(ZedOVOved& editor);

// As `ReplaceAll` (pane/find.h), in each of them.
int32_t ReplaceInAllBuffers(ZedOVOved& editor);

void EmptyDocument(ZedOVOved& editor);
ViewPosition SaveViewPosition(ZedOVOved& editor);
void RestoreViewPosition(ZedOVOved& editor, const ViewPosition& view);
