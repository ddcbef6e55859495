// The rows of a grid, or its columns: how large each is and where it stands in the window. The
// first ones can be fixed: these are the headers, which stay in place while the others scroll.
#pragma once

#include <cstdint>
#include <vector>

namespace corvak {

class GridAxis {
  public:
    explicit GridAxis(int32_t naturalSize) : naturalSize_(naturalSize) {}

    int32_t Count() const { return static_cast<int32_t>(sizes_.size()); }
    void SetCount(int32_t count);
    void Insert(int32_t at);
    void Remove(int32_t at);
    void Reorder(const std::vector<int32_t>& order);  // which of the former ones comes where

    // As many as were asked for. They may come later than the wish.
    int32_t FixedCount() const { return fixedCount_; }
    void SetFixedCount(int32_t count);
    bool IsFixed(int32_t index) const { return index < fixedCount_; }
    int32_t FirstMoving() const { return fixedCount_ < Count() ? fixedCount_ : Count(); }

    // In pixels. 0 hides a row; `defaultSize` follows the default.
    static constexpr int32_t defaultSize = -1;
    int32_t Size(int32_t index) const;
    void SetSize(int32_t index, int32_t size);
    int32_t DefaultSize() const { return wantedSize_ > 0 ? wantedSize_ : naturalSize_; }
    int32_t WantedSize() const { return wantedSize_; }
    void SetWantedSize(int32_t size);   // a script's; 0 for none
    void SetNaturalSize(int32_t size);  // the font's

    // Places in the window.
    int32_t Total() const { return Edges().back(); }
    int32_t FixedEnd() const { return Edges()[FirstMoving()]; }
    int32_t Start(int32_t index) const;
    int32_t End(int32_t index) const { return Start(index) + Size(index); }
    int32_t At(int32_t place) const;  // -1 beyond the last
    // The one whose end is so near that the mouse takes hold of it; -1 for none. Hidden ones can be
    // found only if asked for.
    int32_t EndingNear(int32_t place, bool hiddenToo) const;
    // What can be seen in a window of that extent: the moving ones, then the fixed.
    std::vector<int32_t> Visible(int32_t extent) const;
    bool IsVisible(int32_t index, int32_t extent) const;  // at least a part of it

    int32_t Scrolled() const { return scrolled_; }
    // As far as there is something to see. False when nothing moved.
    bool ScrollTo(int32_t place, int32_t extent);
    bool ScrollIntoView(int32_t index, int32_t extent);

  private:
    const std::vector<int32_t>& Edges() const;
    int32_t Find(int32_t place) const;  // without scrolling

    std::vector<int32_t> sizes_;
    int32_t fixedCount_ = 0;
    int32_t naturalSize_;
    int32_t wantedSize_ = 0;
    int32_t scrolled_ = 0;
    // Where each begins, and the end of the last. Empty when something changed: filling a grid row
    // by row costs nothing here until somebody looks.
    mutable std::vector<int32_t> edges_;
};

}  // namespace corvak
