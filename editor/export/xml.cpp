#include <utility>

#include "base/format.h"
#include "editor/export/exporters.h"
#include "editor/settings/property_file.h"

namespace {

class XmlExporter {
  public:
    XmlExporter(const ExportedDocument& document, const EditorPropertyFile& settings)
        : document_(document),
          tabSize_(TabSize(settings, "tabsize", 4)),
          collapseBlanks_(settings.LookupNumber("export.xml.collapse.spaces", 1) == 1),
          collapseLines_(settings.LookupNumber("export.xml.collapse.lines", 1) == 1) {}

    std::string Export();

  private:
    void WriteCharacter(const ExportedCharacter& character);
    void WriteBlanks();
    void EndLine();
    void CloseText() {
        if (std::exchange(textOpen_, false)) out_ += "</t>";
    }
    void WriteCode(char32_t code, std::string_view escaped = {});

    const ExportedDocument& document_;
    const int32_t tabSize_;
    const bool collapseBlanks_, collapseLines_;

    std::string out_;
    bool lineOpen_ = false, textOpen_ = false;
    uint8_t style_ = 0;
    int32_t line_ = 1, column_ = 0, blanks_ = 0, emptyLines_ = 0;
};

void XmlExporter::WriteCode(char32_t code, std::string_view escaped) {
    if (code > 126 || escaped.find(static_cast<char>(code)) != std::string_view::npos) {
        out_ += FormatText("&#%d;", static_cast<uint32_t>(code));
    } else {
        out_ += static_cast<char>(code);
    }
}

std::string XmlExporter::Export() {
    out_ =
        "<?xml version='1.0' encoding='ascii'?>\n"
        "<document xmlns='urn:norvstudio:document' filename='";
    for (char32_t code : document_.Title(false)) WriteCode(code, "&<'");
    out_ +=
        "' type='unknown' version='1.0'>\n"
        "<data comment='This element is reserved for future usage.'/>\n<text>\n";
    for (const ExportedCharacter& each : document_.characters) {
        if (each.code == '\n') {
            EndLine();
        } else if (each.code == ' ' || each.code == '\t') {
            int32_t width = each.code == ' ' ? 1 : tabSize_ - column_ % tabSize_;
            blanks_ += width;
            column_ += width;
        } else {
            WriteCharacter(each);
        }
    }
    if (lineOpen_) EndLine();
    return std::move(out_) + "</text>\n</document>\n";
}

void XmlExporter::EndLine() {
    CloseText();
    if (std::exchange(lineOpen_, false)) {
        out_ += "</line>\n";
    } else if (collapseLines_) {
        ++emptyLines_;
    } else {
        out_ += FormatText("<line n='%d'/>\n", line_);
    }
    ++line_;
    column_ = 0;
    blanks_ = 0;  // nobody sees those at a line's end
}

void XmlExporter::WriteBlanks() {
    if (collapseBlanks_ && blanks_ > 1) {
        out_ += FormatText("<s n='%d'/>", blanks_);
    } else {
        for (int32_t i = 0; i < blanks_; ++i) out_ += "<s/>";
    }
    blanks_ = 0;
}

void XmlExporter::WriteCharacter(const ExportedCharacter& character) {
    if (std::exchange(emptyLines_, 0)) out_ += "<line/>\n";
    if (!std::exchange(lineOpen_, true)) out_ += FormatText("<line n='%d'>", line_);
    bool sameText = textOpen_ && character.style == style_;
    if (!sameText) CloseText();
    WriteBlanks();
    if (!sameText) {
        out_ += FormatText("<t n='%d'>", character.style);
        textOpen_ = true;
        style_ = character.style;
    }
    ++column_;
    switch (character.code) {
        case '#':
            out_ += "<h/>";
            return;
        case '&':
            out_ += "<a/>";
            return;
        case '<':
            out_ += "<l/>";
            return;
        case '>':
            out_ += "<g/>";
            return;
        default:
            WriteCode(character.code);
    }
}

}  // namespace

std::string ExportXml(const ExportedDocument& document, const EditorPropertyFile& settings) {
    return XmlExporter(document, settings).Export();
}
