// The open documents. One of them, the current buffer, is shown in the editor pane; what the user
// last saw of the others waits here until they are shown again.
//
// The table only keeps order. What happens around it, such as questions about unsaved text, stands
// in files/buffers.h.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/encoded_text.h"
#include "base/file_path.h"

// Which blocks of a document were folded: a line for each block's first line.
struct FoldState {
    struct Header {
        int32_t line;
        bool expanded;
    };
    std::vector<Header> headers;
};

struct ViewPosition {
    int32_t selectionStart = -1, selectionEnd = -1;  // -1: none was saved
    int32_t scrollLine = 0;                          // the document's line at the pane's top
    int32_t caret = 0;
};

enum class FindMarks { None, Marked, TextChangedSince };

struct OpenBuffer {
    FilePath path;  // of an untitled buffer: a folder with its last backslash, or nothing
    ViewPosition view;
    intptr_t document = 0;  // the editing component's; 0 until one is needed
    bool dirty = false;
    bool changedForGood = false;  // dirty, though Undo goes back to where it began
    bool monospaced = false;
    int32_t encoding = BufferEncoding::Default;
    int64_t fileTime = 0;   // of the file when it was read or written
    int64_t askedTime = 0;  // of the file when the user was last asked whether to read it again
    bool askedWhenDirty = false;  // and then had something to lose
    FindMarks findMarks = FindMarks::None;
    std::string languageOverride;  // stands for the file's name where patterns are matched: "x.xml"
    FoldState folds;
    // The component answers for the shown document only.
    std::vector<int32_t> breakpointLines;

    // The time of its file, when somebody else wrote that since; otherwise 0. It may be an older
    // one: that of a copy which was put back.
    int64_t TimeOfForeignChange() const;
    // The file is asked about once for each change.
    void RememberQuestion(int64_t time);
    // The user said No, and sees another text than the file has.
    bool KeepsOldText() const { return askedTime != fileTime; }
    // As new, but with its document.
    void Reset();
};

class OpenBufferTable {
  public:
    static constexpr int32_t MostBuffers = 100;

    // 1 to 100 buffers; one of them is in use from the start.
    void Allocate(int32_t size);
    int32_t Size() const { return static_cast<int32_t>(entries_.size()); }
    int32_t Length() const { return static_cast<int32_t>(useOrder_.size()); }
    bool IsSingle() const { return Size() < 2; }
    bool HasFreeBufferSlot() const { return !IsSingle() && Length() < Size(); }

    int32_t CurrentIndex() const { return current_; }
    OpenBuffer& ShownBuffer() { return entries_[current_]; }
    const OpenBuffer& ShownBuffer() const { return entries_[current_]; }
    OpenBuffer& operator[](int32_t index) { return entries_[index]; }
    const OpenBuffer& operator[](int32_t index) const { return entries_[index]; }
    // -1 when none has it.
    int32_t FindBufferByPath(const FilePath& path) const;
    // Knows a buffer again after others were closed.
    int32_t FindBufferByDocument(intptr_t document) const;

    void MakeCurrent(int32_t index) { current_ = index; }
    // Makes another one current; there must be a free slot.
    void Add();
    // Its document goes to an unused entry, to be taken by a later buffer. The one that takes its
    // place becomes current. The last one can't be removed.
    void RemoveCurrent();

    // ---- The order of use ----
    // Going through it changes nothing until the user stays with a buffer.
    int32_t NextInUseOrder(int32_t step);
    void CommitUseOrder();
    void MoveToTop(int32_t index);

  private:
    std::vector<OpenBuffer> entries_ = std::vector<OpenBuffer>(1);
    std::vector<int32_t> useOrder_{0};  // the last used one first
    int32_t current_ = 0;
    int32_t cursor_ = 0;  // in the order of use
};
