// Where the parts of the editor's window stand. Sizes are told for 96 dots per inch and grow with
// the screen's resolution.
#pragma once

#include <cstdint>

struct Area {
    int32_t left = 0, top = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
};

class WindowLayout {
  public:
    explicit WindowLayout(int32_t dotsPerInch = 96) : dotsPerInch_(dotsPerInch) {}
    int32_t Scaled(int32_t size) const { return size * dotsPerInch_ / 96; }

    // ---- The main window: bars above and below the content ----
    struct Bars {
        Area toolbar, tabBar, content, statusBar;
        bool operator==(const Bars&) const = default;
    };
    // Rows 0: there is no tab bar.
    Bars PlaceBars(int32_t width, int32_t height, bool toolbar, int32_t tabRows,
                   bool statusBar) const;

    // ---- The content: two panes and the bar between them ----
    struct Panes {
        Area editor, output;
    };
    void SetContentSize(int32_t width, int32_t height) {
        width_ = width;
        height_ = height;
    }
    Panes PlacePanes() const;
    int32_t SplitBar() const { return Scaled(7); }

    bool SideBySide() const { return sideBySide_; }
    void SetSideBySide(bool sideBySide);
    int32_t OutputSize() const { return outputSize_; }  // 0: hidden
    // A size near an edge hides one of the panes.
    int32_t ClampSplit(int32_t size) const;
    // The size that the pane has when it is shown, now or later.
    void SetOutputSize(int32_t size, bool isShown);
    void ToggleOutput();

    // ---- Dragging the bar ----
    void StartDrag(int32_t x, int32_t y);
    bool DragSplit(int32_t x, int32_t y);  // true when the panes moved

  private:
    int32_t Extent() const { return sideBySide_ ? width_ : height_; }

    int32_t dotsPerInch_;
    int32_t width_ = 0, height_ = 0;
    bool sideBySide_ = false;
    int32_t outputSize_ = 0, previousSize_ = 0;
    int32_t dragSize_ = 0, dragX_ = 0, dragY_ = 0;
};
