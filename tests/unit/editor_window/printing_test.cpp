#include <gtest/gtest.h>

#include "editor/dialogs/page_printer.h"
#include "editor/pane/pane_text.h"
#include "tests/unit/editor_window/test_editor.h"

namespace {

// A sheet of paper in memory, which shows the last page.
class Sheet {
  public:
    Sheet(int width, int height) : device(CreateCompatibleDC(nullptr)) {
        BITMAPINFO info{{sizeof(BITMAPINFOHEADER), width, -height, 1, 32}};
        void* pixels;
        bitmap_ = CreateDIBSection(device, &info, DIB_RGB_COLORS, &pixels, nullptr, 0);
        SelectObject(device, bitmap_);
        PatBlt(device, 0, 0, width, height, WHITENESS);
    }
    Sheet(const Sheet&) = delete;
    Sheet& operator=(const Sheet&) = delete;
    ~Sheet() {
        DeleteDC(device);
        DeleteObject(bitmap_);
    }
    // Is anything printed between these heights?
    bool HasInk(int top, int bottom) const {
        for (int y = top; y < bottom; ++y)
            for (int x = 0; x < 300; ++x)
                if (GetPixel(device, x, y) != RGB(255, 255, 255)) return true;
        return false;
    }
    const HDC device;

  private:
    HBITMAP bitmap_;
};

class Printing : public EditorTest {};

TEST_F(Printing, PutsTheTextOnPages) {
    const auto editor = Start();
    std::string text;
    for (int i = 0; i < 300; ++i) text += "Write " + std::to_string(i) + ";\n";
    editor->SetText(text);
    editor->answers = {IDNO};
    const int32_t length = DocumentLength(editor->panes.editor);
    const Sheet sheet(GetDeviceCaps(GetDC(nullptr), HORZRES),
                      GetDeviceCaps(GetDC(nullptr), VERTRES));
    const RECT margins{20, 20, 20, 20};
    const int32_t all = PrintPages(*editor, sheet.device, margins, {0, length, {}});
    EXPECT_GT(all, 3);
    EXPECT_TRUE(sheet.HasInk(0, 20 + 22));
    EXPECT_TRUE(sheet.HasInk(60, 100));
    EXPECT_EQ(PrintPages(*editor, sheet.device, margins, {0, length, {{2, 3}}}), 2);
    EXPECT_EQ(PrintPages(*editor, sheet.device, margins, {0, 10, {}}), 1);
    EXPECT_EQ(PrintPages(*editor, sheet.device, margins, {0, 0, {}}), 0);
    // No line has room there.
    const RECT tall{20, 100000, 20, 20};
    EXPECT_EQ(PrintPages(*editor, sheet.device, tall, {0, length, {}}), 0);
    const RECT low{20, GetDeviceCaps(sheet.device, VERTRES) - 70, 20, 20};
    EXPECT_LE(PrintPages(*editor, sheet.device, low, {0, length, {}}), 1);
}

TEST_F(Printing, EndsWithTheSelection) {
    const auto editor = Start();
    editor->SetText("\nWrite 1;\n");
    editor->answers = {IDNO};
    const Sheet sheet(300, 300);
    PrintPages(*editor, sheet.device, {20, 50, 20, 20}, {0, 1, {}});
    EXPECT_FALSE(sheet.HasInk(50, 200));
    PrintPages(*editor, sheet.device, {20, 50, 20, 20}, {0, 2, {}});
    EXPECT_TRUE(sheet.HasInk(50, 200));
}

}  // namespace
