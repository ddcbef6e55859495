// What is selected in a document. The text selection follows every change of the text.
#pragma once

#include "hostkit/calls.h"

namespace framemaker {

// A rectangle in one table; its first and last row and column.
struct SelectedCells {
    HostId table = 0;  // 0 for none
    HostId top = 0;
    HostId bottom = 0;
    int32_t left = 0;
    int32_t right = 0;
};

// Either cells are selected or text.
class Selection {
  public:
    SelectedCells cells;
    HostTextRange text{};         // zeros for none
    HostElementRange elements{};  // zeros for those that the text selection is in

    // So many characters came in. A cursor goes on behind them, as if they had been typed.
    void Inserted(HostId holder, int32_t at, int32_t count);
    void Removed(HostId holder, int32_t begin, int32_t end);
    // What followed the offset, or everything for -1, stands at another place now.
    void Moved(HostId holder, int32_t at, HostTextLocation to);

  private:
    template <class Change>
    void ChangeAfter(HostId holder, int32_t at, Change change);
};

}  // namespace framemaker
