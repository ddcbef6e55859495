/*
 * Writes a coloured text as one page: the head with its title, a style sheet with a class for each
 * style that has a definition, then the text in spans of these classes. The body is either a "pre"
 * element or, in the wysiwyg form, a span with hard blanks and explicit breaks. The style sheet
 * must come before the body, because writing it also strikes styles without a definition from
 * `used_`, which decides where spans open. With folding, header lines and the blocks below them
 * get numbered ids that the script in the head looks up.
 */
#include <utility>

#include "base/format.h"
#include "base/utf8.h"
#include "editor/export/exporters.h"
#include "editor/lexers/lexer.h"
#include "editor/settings/property_file.h"

namespace {

constexpr const char* Head = R"(<!DOCTYPE html PUBLIC "-//W3C//DTD XHTML 1.0 Transitional//EN" )"
                             R"("http://www.w3.org/TR/xhtml1/DTD/xhtml1-transitional.dtd">
<html xmlns="http://www.w3.org/1999/xhtml">
<head>
<title>%s</title>
<meta name="Generator" content="NorvStudio" />
)";
constexpr const char* Utf8Mark =
    "<meta http-equiv=\"Content-Type\" content=\"text/html; charset=utf-8\" />\n";
constexpr const char* FoldingScript = R"(<script language="JavaScript" type="text/javascript">
<!--
function symbol(id, sym) {
 if (id.textContent==undefined) {
 id.innerText=sym; } else {
 id.textContent=sym; }
}
function toggle(id) {
var thislayer=document.getElementById('ln'+id);
id-=1;
var togline=document.getElementById('hd'+id);
var togsym=document.getElementById('bt'+id);
if (thislayer.style.display == 'none') {
 thislayer.style.display='block';
 togline.style.textDecoration='none';
 symbol(togsym,'- ');
} else {
 thislayer.style.display='none';
 togline.style.textDecoration='underline';
 symbol(togsym,'+ ');
}
}
//-->
</script>
)";

// Good for one export, since `Export` moves the output away and the state of the line isn't reset.
class HtmlExporter {
  public:
    HtmlExporter(const ExportedDocument& document, const EditorPropertyFile& settings)
        : document_(document),
          styles_(settings, document.language),
          tabSize_(TabSize(settings, "tabsize", 4)),
          wysiwyg_(settings.LookupNumber("export.html.wysiwyg", 1)),
          keepTabs_(settings.LookupNumber("export.html.tabs", 0)),
          folding_(settings.LookupNumber("export.html.folding", 0)),
          fullPath_(settings.LookupNumber("export.html.title.fullpath", 0)) {
        used_.fill(true);
        if (settings.LookupNumber("export.html.styleused", 0)) used_ = UsedStyles(document);
        // The rule for the default style applies to every span, so it is wanted even if no
        // character has that style.
        used_[DefaultStyle] = true;
    }

    std::string Export() {
        WriteHead();
        WriteStyles();
        WriteBody();
        return std::move(out_);
    }

  private:
    void WriteHead();
    void WriteStyles();
    void WriteStyle(size_t style);
    void WriteBody();
    void WriteCharacter(char32_t code);
    void WriteEscaped(char32_t code);
    void WriteBlanks(int32_t count);

    void BeginLine(int32_t line);
    void EndLine();
    void SetStyle(uint8_t style);
    void OpenStyle();
    void CloseStyle();
    // A line without a known level counts as one at the outermost level that is no header.
    int32_t Word(int32_t line) const {
        return line < std::ssize(document_.foldLevels) ? document_.foldLevels[line]
                                                       : FoldLevel::Base;
    }

    const ExportedDocument& document_;
    const ExportStyles styles_;
    const int32_t tabSize_;
    const bool wysiwyg_, keepTabs_, folding_, fullPath_;
    std::array<bool, ExportStyles::Count> used_;

    std::string out_;
    uint8_t style_ = 0;
    // `afterBlank_` begins as true because a browser drops plain blanks at the start of a line.
    bool styleOpen_ = false, headerOpen_ = false, afterBlank_ = true;
    int32_t column_ = 0, line_ = 0;
    std::vector<int32_t> blocks_;  // the levels of the open ones
};

// ---- Before the text ----

void HtmlExporter::WriteHead() {
    // The output serves as a buffer for the escaped title, which the next line puts into the head.
    // So this has to come before anything else is written.
    for (char32_t code : document_.Title(fullPath_)) WriteEscaped(code);
    out_ = FormatText(Head, out_);
    if (document_.isUtf8) out_ += Utf8Mark;
    if (folding_) out_ += FoldingScript;
}

void HtmlExporter::WriteStyles() {
    out_ += "<style type=\"text/css\">\n";
    for (size_t style = 0; style < ExportStyles::Count; ++style) {
        bool isOfMargin = style > DefaultStyle && style < 40;  // and of braces, guides, call tips
        if (!used_[style] || isOfMargin) continue;
        // From here on a style without a definition opens no span, as the page would have no rule
        // for its class.
        used_[style] = styles_[style].specified;
        if (used_[style]) WriteStyle(style);
    }
    out_ += "</style>\n</head>\n";
    const std::string& background = styles_[DefaultStyle].back;
    out_ += background.empty() ? "<body>\n" : "<body bgcolor=\"" + background + "\">\n";
}

void HtmlExporter::WriteStyle(size_t style) {
    const StyleSpec& spec = styles_[style];
    bool isDefault = style == DefaultStyle;
    // The default is a rule for the element itself. The classes outrank it in CSS, so they need to
    // state only what differs.
    out_ += isDefault ? "span {\n" : FormatText(".S%d {\n", style);
    if (spec.italics) out_ += "\tfont-style: italic;\n";
    if (spec.bold) out_ += "\tfont-weight: bold;\n";
    if (wysiwyg_ && !spec.font.empty()) out_ += "\tfont-family: '" + spec.font + "';\n";
    if (!spec.fore.empty() || isDefault) {
        out_ += "\tcolor: " + (spec.fore.empty() ? "#000000" : spec.fore) + ";\n";
    }
    if (!isDefault && !spec.back.empty() && spec.back != styles_[DefaultStyle].back) {
        out_ += "\tbackground: " + spec.back + ";\n\ttext-decoration: inherit;\n";
    }
    if (wysiwyg_ && spec.size) out_ += FormatText("\tfont-size: %dpt;\n", spec.size);
    out_ += "}\n";
}

// ---- The text ----

void HtmlExporter::WriteBody() {
    // A "pre" element keeps blanks and line ends as they are. A span doesn't, hence the hard
    // blanks and the "br" elements of the wysiwyg form.
    out_ += wysiwyg_ ? "<span>" : "<pre>";
    BeginLine(0);
    const std::vector<ExportedCharacter>& characters = document_.characters;
    // Set directly and not with `SetStyle`, as no span is open yet that would have to be closed.
    if (!characters.empty()) style_ = characters[0].style;
    OpenStyle();
    for (size_t i = 0; i < characters.size(); ++i) {
        if (characters[i].code != '\n') {
            SetStyle(characters[i].style);
            WriteCharacter(characters[i].code);
            continue;
        }
        EndLine();
        // After a final line end `EndLine` has already begun the last, empty line, and there is no
        // next character to take a style from.
        if (i + 1 == characters.size()) break;
        style_ = characters[i + 1].style;
        // An empty line gets no span. The one after it takes its own style when its turn comes.
        if (characters[i + 1].code != '\n') OpenStyle();
    }
    // Closes in the reverse order of opening: style, header, blocks, body. The elements would
    // overlap otherwise.
    CloseStyle();
    if (headerOpen_) out_ += "</span>";
    for (size_t block = 0; block < blocks_.size(); ++block) out_ += "</span>";
    out_ += wysiwyg_ ? "</span>" : "</pre>";
    out_ += "\n</body>\n</html>\n";
}

void HtmlExporter::SetStyle(uint8_t style) {
    if (style == style_) return;
    CloseStyle();
    style_ = style;
    OpenStyle();
}

void HtmlExporter::OpenStyle() {
    styleOpen_ = used_[style_ % ExportStyles::Count] && !document_.characters.empty();
    if (styleOpen_) out_ += FormatText("<span class=\"S%d\">", style_ % ExportStyles::Count);
}

void HtmlExporter::CloseStyle() {
    if (std::exchange(styleOpen_, false)) out_ += "</span>";
}

// A header can be clicked; what it folds is a block that begins with the next line.
void HtmlExporter::BeginLine(int32_t line) {
    if (!folding_) return;
    headerOpen_ = Word(line) & FoldLevel::Header;
    if (headerOpen_) {
        out_ += FormatText("<span id=\"hd%d\" onclick=\"toggle('%d')\"><span id=\"bt%d\">- </span>",
                           line, line + 1, line);
    } else {
        // Takes the place of the "- " before a header, so that the text of all lines begins in the
        // same column.
        out_ += "&nbsp; ";
    }
}

void HtmlExporter::EndLine() {
    CloseStyle();
    if (std::exchange(headerOpen_, false)) out_ += "</span>";
    if (wysiwyg_) out_ += "<br />";
    ++line_;
    column_ = 0;
    afterBlank_ = true;
    // The line has been counted already, so this is the depth of the next one, without the flags
    // that share its word.
    int32_t level = (Word(line_) & FoldLevel::Mask) - FoldLevel::Base;
    while (folding_ && !blocks_.empty() && blocks_.back() > level) {
        blocks_.pop_back();
        out_ += "</span>";
    }
    out_ += '\n';
    // One block opens however far the level rises. From 0 to 2 it opens a block of level 2; when 1
    // follows, that block closes and a new one of level 1 opens.
    if (folding_ && level > (blocks_.empty() ? 0 : blocks_.back())) {
        blocks_.push_back(level);
        out_ += FormatText("<span id=\"ln%d\">", line_);
    }
    BeginLine(line_);
}

// Browsers join blanks, so every other one must be a hard one.
void HtmlExporter::WriteBlanks(int32_t count) {
    for (; count > 0; --count, ++column_) {
        // After a letter, three blanks become one plain and two hard ones; at the start of a line
        // all three are hard.
        out_ += wysiwyg_ && afterBlank_ ? "&nbsp;" : " ";
        afterBlank_ = true;
    }
}

void HtmlExporter::WriteCharacter(char32_t code) {
    if (code == ' ') return WriteBlanks(1);
    // With tabs of 4, column 6 leaves 2 columns to the next stop and column 8 leaves 4.
    int32_t toTabStop = tabSize_ - column_ % tabSize_;
    // Tabs can be kept only within "pre". In the wysiwyg form a tab of 4 columns becomes hard,
    // plain, hard, plain.
    if (code == '\t' && (wysiwyg_ || !keepTabs_)) {
        for (int32_t i = 0; i < toTabStop; ++i, ++column_) {
            out_ += wysiwyg_ && i % 2 == 0 ? "&nbsp;" : " ";
        }
        afterBlank_ = true;
        return;
    }
    afterBlank_ = false;
    column_ += code == '\t' ? toTabStop : 1;
    WriteEscaped(code);
}

// Quotation marks stay as they are, which is enough for the title and the body but wouldn't be for
// the value of an attribute.
void HtmlExporter::WriteEscaped(char32_t code) {
    switch (code) {
        case '&':
            out_ += "&amp;";
            return;
        case '<':
            out_ += "&lt;";
            return;
        case '>':
            out_ += "&gt;";
            return;
    }
    // Only pages in UTF-8 say what they are in.
    if (code < 0x80 || document_.isUtf8) {
        AppendUtf8(out_, code);
    } else {
        // The number of the character doesn't depend on an encoding: 233 becomes "&#233;".
        out_ += FormatText("&#%d;", static_cast<uint32_t>(code));
    }
}

}  // namespace

std::string ExportHtml(const ExportedDocument& document, const EditorPropertyFile& settings) {
    return HtmlExporter(document, settings).Export();
}
