/*
 * Prints a stretch of the editor's text page by page, with an optional line above and below.
 * PrintPages turns the margins into a frame in device units, then has the editing component format
 * one page after the other, each call telling where the next begins. RunningLine measures its font
 * once, so that the frame can leave room for it, and draws on each printed page. The caller must
 * have started the print job on the device.
 */
#include "editor/dialogs/page_printer.h"

#include "base/encodings.h"
#include "base/windows_api.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/files/file_properties.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/style_spec.h"

namespace {

// The component's record for a page.
struct FormattedRange {
    // Passed to the component by address, so the order and types of the fields must stay as they
    // are.
    HDC device, target;
    RECT frame, page;
    int32_t start, end;
};

// The line above or below the text.
class RunningLine {
  public:
    // key_ has to be declared before used_, as members are set up in that order and used_ reads
    // it.
    RunningLine(const EditorPropertyFile& properties, HDC device, const std::string& name)
        : key_("print." + name + ".format"),
          style_(properties.LookupExpanded("print." + name + ".style")),
          used_(!properties.Lookup(key_).empty()) {
        constexpr int32_t UsualSize = 9;
        const int32_t points = style_.Specifies(StyleSpec::Size) ? style_.size : UsualSize;
        const std::string face = style_.Specifies(StyleSpec::Font) ? style_.font : "Arial";
        // A point is 1/72 inch: 9 points at 600 dots per inch make 75 pixels. The minus sign asks
        // for the height of the characters, not of the whole cell.
        font_ = CreateFontW(-MulDiv(points, GetDeviceCaps(device, LOGPIXELSY), 72), 0, 0, 0,
                            style_.bold ? FW_BOLD : FW_NORMAL, style_.italics, style_.underlined, 0,
                            DEFAULT_CHARSET, OUT_DEFAULT_PRECIS, CLIP_DEFAULT_PRECIS,
                            DEFAULT_QUALITY, DEFAULT_PITCH, TextToWide(face.c_str()).c_str());
        const HGDIOBJ before = SelectObject(device, font_);
        TEXTMETRICW metrics;
        GetTextMetricsW(device, &metrics);
        height_ = metrics.tmHeight + metrics.tmExternalLeading;
        // The font must not stay selected, or the destructor could not delete it.
        SelectObject(device, before);
    }
    RunningLine(const RunningLine&) = delete;
    RunningLine& operator=(const RunningLine&) = delete;
    ~RunningLine() { DeleteObject(font_); }

    // With a height of 100 this gives 150: 100 for the text and 50 between it and the frame, where
    // the rule is drawn at 25. A line without a format takes no room.
    int32_t Room() const { return used_ ? height_ + height_ / 2 : 0; }

    void DrawAbove(HDC device, const RECT& frame, const EditorPropertyFile& properties) const {
        const int32_t bottom = frame.top - height_ / 2;
        Draw(device, properties, TA_BOTTOM, bottom,
             {frame.left, bottom - height_, frame.right, bottom}, frame.top - height_ / 4);
    }
    void DrawBelow(HDC device, const RECT& frame, const EditorPropertyFile& properties) const {
        const int32_t top = frame.bottom + height_ / 2;
        Draw(device, properties, TA_TOP, top, {frame.left, top, frame.right, top + height_},
             frame.bottom + height_ / 4);
    }

  private:
    void Draw(HDC device, const EditorPropertyFile& properties, UINT align, int32_t y, RECT area,
              int32_t rule) const {
        if (!used_) return;
        // Looked up anew for each page in the properties of this job, so that it can show the
        // current CurrentPage.
        const std::wstring text = TextToWide(properties.LookupExpanded(key_).c_str());
        const int saved = SaveDC(device);
        SetTextColor(device, style_.ForeColour());
        SetBkColor(device, style_.BackColour());
        SelectObject(device, font_);
        SetTextAlign(device, align);
        ExtTextOutW(device, area.left + 5, y, ETO_OPAQUE, &area, text.c_str(),
                    static_cast<UINT>(text.size()), nullptr);
        const HPEN pen = CreatePen(PS_SOLID, 1, style_.ForeColour());
        SelectObject(device, pen);
        MoveToEx(device, area.left, rule, nullptr);
        LineTo(device, area.right, rule);
        // Takes pen and font out of the device again; a selected pen can't be deleted.
        RestoreDC(device, saved);
        DeleteObject(pen);
    }

    std::string key_;
    StyleSpec style_;
    bool used_;
    HFONT font_;
    int32_t height_;
};

}  // namespace

// Returns the number of pages printed, 0 when the margins and the two lines leave no room for
// text.
int32_t PrintPages(DialogOwner& editor, HDC device, const RECT& margins,
                   const PrintedPages& pages) {
    const auto size = [&](int index) { return GetDeviceCaps(device, index); };
    const RunningLine header(editor.EditorProperties, device, "header");
    const RunningLine footer(editor.EditorProperties, device, "footer");
    // Margins count from the edge of the paper, device coordinates from the printable area: a
    // margin of 600, an offset of 100 and a header of 150 put the top of the frame at 650.
    const int32_t offsetX = size(PHYSICALOFFSETX), offsetY = size(PHYSICALOFFSETY);
    const int32_t width = size(PHYSICALWIDTH) ? size(PHYSICALWIDTH) : size(HORZRES);
    const int32_t height = size(PHYSICALHEIGHT) ? size(PHYSICALHEIGHT) : size(VERTRES);
    FormattedRange range{device, device, {}, {0, 0, size(HORZRES) - 1, size(VERTRES) - 1}, 0, 0};
    range.frame = {margins.left - offsetX, margins.top - offsetY + header.Room(),
                   width - margins.right - offsetX,
                   height - margins.bottom - offsetY - footer.Room()};

    if (range.frame.top >= range.frame.bottom || range.frame.left >= range.frame.right) return 0;

    // CurrentPage and the values of the file are set in this local object, not in the editor's own
    // properties.
    EditorPropertyFile properties(&editor.EditorProperties);
    FillFileProperties(editor.currentPath, properties);
    const Pane& pane = editor.panes.editor;
    int32_t printed = 0;
    range.start = pages.start;
    // The component prints all of the line that the end stands in, also when that only begins
    // there.
    const bool isAtLineStart = pages.end == LineStart(pane, LineOfPosition(pane, pages.end));
    // If position 500 begins a line, the end becomes 499, which still lies in the line before.
    range.end = pages.end - (isAtLineStart ? 1 : 0);
    // Pages before the wanted range are formatted too, without drawing, since only that tells
    // where the next one begins. Page 1 is the one at pages.start, not at the start of the
    // document.
    for (int32_t page = 1; range.start < range.end; ++page) {
        const bool isWanted =
            !pages.range || (page >= pages.range->first && page <= pages.range->second);
        properties.DefineNumber("CurrentPage", page);
        if (isWanted) {
            StartPage(device);
            header.DrawAbove(device, range.frame, properties);
        }
        const int32_t next = static_cast<int32_t>(
            pane.Send(SCI_FORMATRANGE, isWanted, reinterpret_cast<intptr_t>(&range)));
        if (isWanted) {
            footer.DrawBelow(device, range.frame, properties);
            EndPage(device);
            ++printed;
        }
        // A page too low for a line would never end.
        if (next <= range.start || (pages.range && page >= pages.range->second)) break;
        range.start = next;
    }
    // Lets the component free what it kept between the pages.
    pane.Send(SCI_FORMATRANGE, false, intptr_t{0});
    return printed;
}
