#include <algorithm>

#include "base/format.h"
#include "editor/export/exporters.h"
#include "editor/settings/property_file.h"

namespace {

// The place of a text in a list, which gets it when it isn't there yet.
size_t PlaceIn(std::vector<std::string>& list, const std::string& text) {
    size_t place = std::find(list.begin(), list.end(), text) - list.begin();
    if (place == list.size()) list.push_back(text);
    return place;
}

class RtfExporter {
  public:
    RtfExporter(const ExportedDocument& document, const EditorPropertyFile& settings)
        : document_(document),
          styles_(settings, document.language),
          base_(styles_[DefaultStyle]),
          tabSize_(TabSize(settings, "export.rtf.tabsize", TabSize(settings, "tabsize", 4))),
          wysiwyg_(settings.LookupNumber("export.rtf.wysiwyg", 1)),
          keepTabs_(settings.LookupNumber("export.rtf.tabs", 0)),
          characterSet_(settings.LookupNumber("character.set", 1)) {
        std::string font = settings.LookupExpanded("export.rtf.font.face");
        if (font.empty()) font = base_.font.empty() ? "Courier New" : base_.font;
        fonts_ = {font};
        int32_t size = settings.LookupNumber("export.rtf.font.size", 0);
        if (size < 1) size = base_.size > 0 ? base_.size : 10;
        baseSize_ = 2 * size;
    }

    std::string Export();

  private:
    // Font, size, colour, background, bold and italic, always in this order.
    using ControlWords = std::array<std::string, 6>;
    static constexpr size_t TextStyles = 32;

    ControlWords Plain() const {
        return {"\\f0", FormatText("\\fs%d", baseSize_), "\\cf0", "\\highlight1", "\\b0", "\\i0"};
    }
    ControlWords WordsOf(const StyleSpec& spec);
    std::string Tables() const;
    void ChangeTo(const ControlWords& words);
    void WriteCharacter(char32_t code);

    const ExportedDocument& document_;
    const ExportStyles styles_;
    const StyleSpec& base_;
    const int32_t tabSize_;
    const bool wysiwyg_, keepTabs_;
    const int32_t characterSet_;
    int32_t baseSize_;  // in half points
    std::vector<std::string> fonts_, colours_{base_.fore, base_.back};

    std::string out_;
    ControlWords current_;
    int32_t column_ = 0;
};

RtfExporter::ControlWords RtfExporter::WordsOf(const StyleSpec& spec) {
    ControlWords words = Plain();
    if (!spec.specified) return words;
    if (wysiwyg_ && !spec.font.empty()) {
        words[0] = FormatText("\\f%d", PlaceIn(fonts_, spec.font));
    }
    if (wysiwyg_ && spec.size) words[1] = FormatText("\\fs%d", 2 * spec.size);
    if (spec.Specifies(StyleSpec::Fore)) {
        words[2] = FormatText("\\cf%d", PlaceIn(colours_, spec.fore));
    }
    if (spec.Specifies(StyleSpec::Back)) {
        words[3] = FormatText("\\highlight%d", PlaceIn(colours_, spec.back));
    }
    if (spec.Specifies(StyleSpec::Bold) ? spec.bold : base_.bold) words[4] = "\\b";
    if (spec.Specifies(StyleSpec::Italics) ? spec.italics : base_.italics) words[5] = "\\i";
    return words;
}

std::string RtfExporter::Tables() const {
    std::string tables = "{\\fonttbl";
    for (size_t i = 0; i < fonts_.size(); ++i) {
        tables += FormatText("{\\f%d\\fnil\\fcharset%u %s;}", i, characterSet_, fonts_[i]);
    }
    tables += "}{\\colortbl";
    for (const std::string& colour : colours_) {
        uint32_t value = ParseColour(colour);
        tables +=
            FormatText("\\red%d\\green%d\\blue%d;", value & 0xFF, value >> 8 & 0xFF, value >> 16);
    }
    return tables + "}\n";
}

std::string RtfExporter::Export() {
    std::array<ControlWords, TextStyles> words;
    for (size_t style = 0; style < words.size(); ++style) words[style] = WordsOf(styles_[style]);

    out_ = "{\\rtf1\\ansi\\deff0\\deftab720" + Tables() + FormatText("\\f0\\fs%d\\cf0 ", baseSize_);
    current_ = Plain();
    for (const ExportedCharacter& each : document_.characters) {
        ChangeTo(words[each.style < TextStyles ? each.style : 0]);
        WriteCharacter(each.code);
    }
    return std::move(out_) + "}";
}

void RtfExporter::ChangeTo(const ControlWords& words) {
    if (words == current_) return;
    for (size_t i = 0; i < words.size(); ++i) {
        if (words[i] != current_[i]) out_ += words[i];
    }
    out_ += ' ';
    current_ = words;
}

void RtfExporter::WriteCharacter(char32_t code) {
    if (code == '\n') {
        out_ += "\\par\n";
        column_ = 0;
        return;
    }
    if (code == '\t') {
        int32_t toTabStop = tabSize_ - column_ % tabSize_;
        out_ += keepTabs_ ? "\\tab " : std::string(toTabStop, ' ');
        column_ += toTabStop;
        return;
    }
    ++column_;
    if (code >= 0x10000) {
        out_ += FormatText("\\u%d?\\u%d?", static_cast<int16_t>(0xD7C0 + (code >> 10)),
                           static_cast<int16_t>(0xDC00 + (code & 0x3FF)));
    } else if (code > 126) {
        out_ += FormatText("\\u%d?", static_cast<int16_t>(code));
    } else {
        if (code == '{' || code == '}' || code == '\\') out_ += '\\';
        out_ += static_cast<char>(code);
    }
}

}  // namespace

std::string ExportRtf(const ExportedDocument& document, const EditorPropertyFile& settings) {
    return RtfExporter(document, settings).Export();
}
