#include "editor/shell/window_layout.h"

#include <algorithm>

namespace {

constexpr int32_t ToolbarHeight = 24, StatusBarHeight = 20, TabRowHeight = 18, TabMargin = 6;
constexpr int32_t SmallestPane = 20;
constexpr int32_t FirstWidth = 300, FirstHeight = 100;

}  // namespace

WindowLayout::Bars WindowLayout::PlaceBars(int32_t width, int32_t height, bool toolbar,
                                           int32_t tabRows, bool statusBar) const {
    int32_t top = toolbar ? Scaled(ToolbarHeight) : 0;
    int32_t tabs = tabRows ? Scaled(tabRows * TabRowHeight + TabMargin) : 0;
    int32_t bottom = statusBar ? Scaled(StatusBarHeight) : 0;
    int32_t content = height - top - tabs - bottom;
    if (content < 1) {
        top = tabs = 1;
        content = height - 3;
    }
    // A hidden bar stands in a strip above the window.
    const auto bar = [&](bool visible, int32_t y, int32_t size) {
        return visible ? Area{0, y, width, size} : Area{0, -2, width, 1};
    };
    return {bar(toolbar, 0, top), bar(tabRows, top, tabs), Area{0, top + tabs, width, content},
            bar(statusBar, height - bottom, bottom)};
}

WindowLayout::Panes WindowLayout::PlacePanes() const {
    const int32_t output = ClampSplit(outputSize_);
    const int32_t editor = std::max(Extent() - SplitBar() - output, 0);
    if (sideBySide_) return {{0, 0, editor, height_}, {width_ - output, 0, output, height_}};
    return {{0, 0, width_, editor}, {0, height_ - output, width_, output}};
}

int32_t WindowLayout::ClampSplit(int32_t size) const {
    const int32_t available = Extent() - SplitBar();
    if (size < SmallestPane) return 0;
    return size > available - SmallestPane ? std::max(available, 0) : size;
}

void WindowLayout::SetSideBySide(bool sideBySide) {
    sideBySide_ = sideBySide;
    outputSize_ = ClampSplit(outputSize_);
}

void WindowLayout::SetOutputSize(int32_t size, bool isShown) {
    previousSize_ = size;
    if (isShown) outputSize_ = ClampSplit(size);
}

void WindowLayout::ToggleOutput() {
    if (outputSize_) {
        outputSize_ = 0;
        return;
    }
    if (previousSize_ < SmallestPane)
        previousSize_ = Scaled(sideBySide_ ? FirstWidth : FirstHeight);
    outputSize_ = ClampSplit(previousSize_);
}

void WindowLayout::StartDrag(int32_t x, int32_t y) {
    dragX_ = x;
    dragY_ = y;
    dragSize_ = outputSize_;
}

bool WindowLayout::DragSplit(int32_t x, int32_t y) {
    const int32_t size = ClampSplit(dragSize_ + (sideBySide_ ? dragX_ - x : dragY_ - y));
    const bool moved = size != outputSize_;
    outputSize_ = previousSize_ = size;
    return moved;
}
