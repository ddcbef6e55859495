/*
 * Builds a PDF file in memory: characters gather in a segment of one style, segments in the
 * content of a page, and finished pages in a list of numbered objects. Lines break at line ends
 * and, in fonts of a known width, at the right margin; pages break at the lower margin. Object
 * numbers are partly fixed and partly worked out ahead, so the order in which objects are added
 * matters. The offsets of all objects are collected on the way and written as a table at the end.
 */
#include <algorithm>
#include <utility>

#include "base/format.h"
#include "base/numbers.h"
#include "editor/export/exporters.h"
#include "editor/settings/property_file.h"
#include "hostkit/encodings.h"

namespace {

// Every reader of PDF has these fonts. The measures are thousandths of the size. Where the width of
// a character is known, long lines are broken.
struct FontFamily {
    std::string_view name;
    const char* faces[4];  // plain, bold, italic, both
    int32_t ascent, descent, characterWidth;
};
constexpr FontFamily Families[] = {
    {"Courier",
     {"Courier", "Courier-Bold", "Courier-Oblique", "Courier-BoldOblique"},
     629,
     157,
     600},
    {"Helvetica",
     {"Helvetica", "Helvetica-Bold", "Helvetica-Oblique", "Helvetica-BoldOblique"},
     718,
     207,
     0},
    {"Times", {"Times-Roman", "Times-Bold", "Times-Italic", "Times-BoldItalic"}, 699, 217, 0},
};

constexpr uint32_t WinAnsi = 1252;  // the encoding of these fonts

std::string CharacterOfFonts(char32_t code) {
    if (code <= 126) return std::string(1, static_cast<char>(code));
    // Beyond 0xFFFF a character doesn't fit into one wide character of Windows and would be cut to
    // another one.
    return code > 0xFFFF ? "?" : WideToCodePage(std::wstring(1, code), WinAnsi);
}

const FontFamily& FamilyByName(const std::string& name) {
    for (const FontFamily& family : Families) {
        if (family.name == name) return family;
    }
    // An unknown or empty name gives Helvetica, whose width of 0 turns the breaking of long lines
    // off.
    return Families[1];
}

// "612,792"; what is missing or below 1 gets the default.
std::vector<int32_t> Measures(const std::string& text, std::vector<int32_t> defaults) {
    size_t at = 0;
    for (int32_t& measure : defaults) {
        // At the end of the text the search finds nothing, and the limit keeps the position on the
        // closing null. So "500" changes the first measure and leaves the second at its default.
        at = std::min(text.find_first_of("0123456789-", at), text.size());
        int32_t number = ParseInteger(text.c_str() + at);
        if (number >= 1) measure = number;
        at = std::min(text.find_first_not_of("0123456789-", at), text.size());
    }
    return defaults;
}

// "0.502 0 1 "
std::string Colour(const std::string& text) {
    uint32_t colour = ParseColour(text);
    std::string components;
    for (int32_t part = 0; part < 3; ++part, colour >>= 8) {
        // Rounds to the nearest thousandth: 128 gives 502 and is written as "0.502", while 255
        // gives 1000 and is written as "1".
        uint32_t thousandths = ((colour & 0xFF) * 1000 + 127) / 255;
        components += thousandths % 1000 ? FormatText("0.%03d ", thousandths)
                                         : FormatText("%d ", thousandths / 1000);
    }
    return components;
}

// Numbers the objects of a file and remembers where they begin.
class PdfFile {
  public:
    PdfFile() : content("%PDF-1.3\n%\xC7\xEC\x8F\xA2\n") {}

    int32_t Add(const std::string& body) {
        // The offset has to be taken before the object is written. Numbers begin at 1, so the new
        // count is also the number of this object.
        offsets_.push_back(content.size());
        content += FormatText("%d 0 obj\n%sendobj\n", offsets_.size(), body);
        return Count();
    }
    int32_t Count() const { return static_cast<int32_t>(offsets_.size()); }
    void Finish(int32_t catalog);

    std::string content;

  private:
    std::vector<size_t> offsets_;
};

// Must come last, as the table covers only what has been added. Each entry is 20 bytes long, which
// readers rely on to find an object by its number; the extra one is the entry for object 0.
void PdfFile::Finish(int32_t catalog) {
    size_t table = content.size();
    content += FormatText("xref\n0 %d\n0000000000 65535 f \n", Count() + 1);
    for (size_t offset : offsets_) content += FormatText("%010d 00000 n \n", offset);
    content += FormatText("trailer\n<< /Size %d /Root %d 0 R\n>>\nstartxref\n%d\n%%%%EOF\n",
                          Count() + 1, catalog, table);
}

class PdfExporter {
  public:
    PdfExporter(const ExportedDocument& document, const EditorPropertyFile& settings);
    std::string Export();

  private:
    struct Look {
        std::string colour;
        int32_t face = 0;
    };
    void ReadLooks(const ExportStyles& styles);

    void AddCharacter(char32_t code, uint8_t style);
    void BreakLine();
    void Flush();
    void BeginPage();
    void EndPage();
    void FinishFile();
    std::string FontChange(const Look& look) const {
        return FormatText("/F%d %d Tf ", look.face + 1, fontSize_);
    }

    const ExportedDocument& document_;
    const FontFamily& family_;
    int32_t tabSize_, fontSize_ = 10;
    int32_t width_, height_, left_, right_, top_, bottom_;  // in points
    std::array<Look, ExportStyles::Count> looks_;

    PdfFile file_;
    std::vector<int32_t> pages_;  // the objects with their contents
    std::string page_, segment_;
    bool pageOpen_ = false, lineBroken_ = false;
    // `style_` is the style whose font and colour the page has set, `segmentStyle_` that of the
    // text still waiting in `segment_`.
    uint8_t style_ = DefaultStyle, segmentStyle_ = DefaultStyle;
    int32_t x_ = 0;  // in thousandths of a point, from the left margin
    int32_t y_ = 0;  // in tenths of a point, from the page's lower edge
    int32_t column_ = 0;
};

PdfExporter::PdfExporter(const ExportedDocument& document, const EditorPropertyFile& settings)
    : document_(document),
      family_(FamilyByName(settings.LookupExpanded("export.pdf.font"))),
      tabSize_(TabSize(settings, "tabsize", 8)) {
    ExportStyles styles(settings, document.language);
    const StyleSpec& base = styles[DefaultStyle];
    int32_t size = settings.LookupNumber("export.pdf.magnification", 0);
    // The magnification is added to the size of the default style: 10 and 2 give 12. A sum below 1
    // leaves the font at 10.
    if (base.specified) size = base.size > 0 ? size + base.size : 10;
    if (size >= 1) fontSize_ = size;
    ReadLooks(styles);

    auto page = Measures(settings.LookupExpanded("export.pdf.pagesize"), {612, 792});
    auto margins = Measures(settings.LookupExpanded("export.pdf.margins"), {72, 72, 72, 72});
    left_ = margins[0];
    right_ = margins[1];
    top_ = margins[2];
    bottom_ = margins[3];
    // There is room for a line at least.
    int32_t leading = (fontSize_ * 12 + 9) / 10;
    // Margins of 400 and 300 with a font of 10 need 712 points, so a page of 612 is widened to
    // that.
    width_ = std::max(page[0], left_ + right_ + leading);
    height_ = std::max(page[1], top_ + bottom_ + leading);
}

void PdfExporter::ReadLooks(const ExportStyles& styles) {
    for (size_t style = 0; style < looks_.size(); ++style) {
        const StyleSpec& spec = styles[style];
        if (!spec.specified) continue;
        // The sum is the index into `faces`: 0 plain, 1 bold, 2 italic, 3 both.
        looks_[style].face = (spec.bold ? 1 : 0) + (spec.italics ? 2 : 0);
        if (!spec.fore.empty()) looks_[style].colour = Colour(spec.fore);
    }
    // The gaps are filled after the loop because the default style is read later than the styles
    // below it.
    std::string& colour = looks_[DefaultStyle].colour;
    if (colour.empty()) colour = "0 0 0 ";
    for (Look& look : looks_) {
        if (look.colour.empty()) look.colour = colour;
    }
}

std::string PdfExporter::Export() {
    // The fonts must be the first objects, since the resources refer to them by the numbers 1 to
    // 4.
    for (int32_t face = 0; face < 4; ++face) {
        file_.Add(FormatText(
            "<</Type/Font/Subtype/Type1/Name/F%d/BaseFont/%s/Encoding/WinAnsiEncoding>>\n",
            face + 1, family_.faces[face]));
    }
    for (const ExportedCharacter& each : document_.characters) {
        if (each.code == '\n') {
            BreakLine();
            column_ = 0;
            continue;
        }
        // Counts the columns of the line in the text. A break at the margin doesn't reset them, so
        // tabs keep their width on the continued line.
        int32_t count = each.code == '\t' ? tabSize_ - column_ % tabSize_ : 1;
        column_ += count;
        while (count--) AddCharacter(each.code == '\t' ? ' ' : each.code, each.style);
    }
    // Readers refuse a file without a page.
    if (!pageOpen_ && pages_.empty()) BeginPage();
    if (pageOpen_) EndPage();
    FinishFile();
    return std::move(file_.content);
}

void PdfExporter::FinishFile() {
    int32_t resources =
        file_.Add("<</ProcSet[/PDF/Text]\n/Font<</F1 1 0 R/F2 2 0 R/F3 3 0 R/F4 4 0 R>> >>\n");
    // Pages name their parent, which is written after them, so its number is worked out here. With
    // two pages the contents are 5 and 6, the resources 7, the pages 8 and 9, and the tree 10. No
    // other object may be added in between.
    int32_t tree = resources + static_cast<int32_t>(pages_.size()) + 1;
    std::string kids;
    for (int32_t content : pages_) {
        int32_t page =
            file_.Add(FormatText("<</Type/Page/Parent %d 0 R\n/MediaBox[ 0 0 %d %d]\n/Contents %d "
                                 "0 R\n/Resources %d 0 R\n"
                                 ">>\n",
                                 tree, width_, height_, content, resources));
        kids += FormatText("%d 0 R\n", page);
    }
    file_.Add(FormatText("<</Type/Pages/Kids[\n%s]/Count %d\n>>\n", kids, pages_.size()));
    file_.Finish(file_.Add(FormatText("<</Type/Catalog/Pages %d 0 R >>\n", tree)));
}

// ---- Pages, lines and pieces of one style ----

void PdfExporter::BeginPage() {
    pageOpen_ = true;
    // The line distance set by "TD" doesn't carry over to another page, so the first break there
    // has to set it again.
    lineBroken_ = false;
    x_ = 0;
    // The first baseline lies below the margin by the ascent: for Courier of 10 on the usual page
    // it is 792 - 72 - 6 = 714.
    int32_t y = height_ - top_ - fontSize_ * family_.ascent / 1000;
    y_ = 10 * y;
    const Look& look = looks_[style_ % ExportStyles::Count];
    // A page inherits neither font nor colour from the one before, so both are stated anew for the
    // current style.
    page_ = FormatText("BT 1 0 0 1 %d %d Tm\n", left_, y) + FontChange(look) + look.colour + "rg ";
}

void PdfExporter::EndPage() {
    // The waiting text must be on the page before its length is taken.
    Flush();
    pageOpen_ = false;
    // "ET" belongs to the page, and the line end behind it doesn't.
    pages_.push_back(file_.Add(
        FormatText("<</Length %d>>\nstream\n%sET\nendstream\n", page_.size() + 2, page_)));
}

// Opens a page if there is none, so that empty lines at its top take their space too.
void PdfExporter::BreakLine() {
    if (!pageOpen_) BeginPage();
    Flush();
    x_ = 0;
    int32_t leading = fontSize_ * 12;
    y_ -= leading;
    // In tenths of a point: Courier of 10 with a margin of 72 ends the page when the baseline
    // falls below 720 + 15. The next page opens only when something follows, so a text that just
    // fills a page leaves no empty one behind.
    if (y_ < 10 * bottom_ + fontSize_ * family_.descent / 100) {
        EndPage();
    } else if (std::exchange(lineBroken_, true)) {
        page_ += "T*\n";
    } else {
        // "TD" moves down and also sets the distance that "T*" repeats later. A font of 11 has 132
        // tenths, written as "0 -13.2 TD".
        page_ += FormatText("0 -%d.%d TD\n", leading / 10, leading % 10);
    }
}

void PdfExporter::AddCharacter(char32_t code, uint8_t style) {
    int32_t width = fontSize_ * family_.characterWidth;
    // On the usual page 468 points lie between the margins, which is room for 78 characters of 6
    // points; the 79th goes to the next line.
    if (width && x_ + width > 1000 * (width_ - left_ - right_)) BreakLine();
    // The break above may have ended the page.
    if (!pageOpen_) BeginPage();
    // The waiting text has to go out before its style is overwritten.
    if (style != segmentStyle_) Flush();
    segmentStyle_ = style;
    x_ += width;

    for (const char byte : CharacterOfFonts(code)) {
        // A wide bracket has become a plain one.
        if (byte == '(' || byte == ')' || byte == '\\') segment_ += '\\';
        segment_ += byte;
    }
}

// Blanks look the same in every style.
void PdfExporter::Flush() {
    if (segment_.empty()) return;
    // Blanks leave `style_` alone too, so the next visible text is compared with what the page
    // really has set.
    if (segment_.find_first_not_of(' ') != std::string::npos) {
        const Look& before = looks_[style_ % ExportStyles::Count];
        const Look& look = looks_[segmentStyle_ % ExportStyles::Count];
        if (look.face != before.face) page_ += FontChange(look);
        if (look.colour != before.colour) page_ += look.colour + "rg ";
        style_ = segmentStyle_;
    }
    page_ += "(" + std::exchange(segment_, {}) + ")Tj\n";
}

}  // namespace

std::string ExportPdf(const ExportedDocument& document, const EditorPropertyFile& settings) {
    return PdfExporter(document, settings).Export();
}

// Converts each character to the encoding of the fonts and back. One that was replaced by a
// similar character or by "?" comes back different.
bool HavePdfFontsAllOf(const ExportedDocument& document) {
    return std::ranges::all_of(document.characters, [](const ExportedCharacter& each) {
        return each.code <= 126 ||
               CodePageToWide(CharacterOfFonts(each.code), WinAnsi)[0] == each.code;
    });
}
