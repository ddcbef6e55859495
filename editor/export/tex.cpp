#include <utility>

#include "base/format.h"
#include "base/utf8.h"
#include "editor/export/exporters.h"
#include "editor/settings/property_file.h"

namespace {

constexpr std::string_view Preamble = R"(\documentclass[a4paper]{article}
\usepackage[a4paper,margin=2cm]{geometry}
\usepackage[T1]{fontenc}
\usepackage[utf8]{inputenc}
\usepackage{color}
\usepackage{alltt}
\usepackage{times}
)";

// Names of commands have letters only.
std::string StyleName(size_t style) {
    std::string name;
    do {
        name += static_cast<char>('a' + style % 24);
        style /= 24;
    } while (style);
    return name;
}

// "0.5, 0.0, 1.0"
std::string Colour(const std::string& text) {
    uint32_t colour = ParseColour(text);
    auto tenths = [](uint32_t part) {
        uint32_t value = ((part & 0xFF) * 10 + 128) / 256;
        return FormatText("%d.%d", value / 10, value % 10);
    };
    return tenths(colour) + ", " + tenths(colour >> 8) + ", " + tenths(colour >> 16);
}

std::string StyleCommand(size_t style, const StyleSpec& spec) {
    std::string begin, end;
    auto open = [&](const std::string& text) {
        begin += text + "{";
        end += "}";
    };
    if (spec.specified) {
        if (spec.italics) open("\\textit");
        if (spec.bold) open("\\textbf");
        if (!spec.fore.empty()) open("\\textcolor[rgb]{" + Colour(spec.fore) + "}");
        if (!spec.back.empty()) open("\\colorbox[rgb]{" + Colour(spec.back) + "}");
    }
    return "\\newcommand{\\zaroz" + StyleName(style) + "}[1]{\\noindent{\\ttfamily{" + begin +
           "#1" + end + "}}}\n";
}

// TeX joins some pairs into another character: two single quotes become a double one.
bool AreJoined(char32_t first, char32_t second) {
    constexpr std::string_view Doubled = "'`-,";
    if (second > 126) return false;
    return (first == second && Doubled.find(static_cast<char>(second)) != Doubled.npos) ||
           (second == '`' && (first == '?' || first == '!'));
}

class TexExporter {
  public:
    TexExporter(const ExportedDocument& document, const EditorPropertyFile& settings)
        : document_(document),
          styles_(settings, document.language),
          tabSize_(TabSize(settings, "tabsize", 4)),
          fullPath_(settings.LookupNumber("export.tex.title.fullpath", 0)) {}

    std::string Export();

  private:
    void WriteCharacter(char32_t code);
    void BeginStyle(uint8_t style) {
        style_ = style;
        out_ += "\\zaroz" + StyleName(style % ExportStyles::Count) + "{";
    }

    const ExportedDocument& document_;
    const ExportStyles styles_;
    const int32_t tabSize_;
    const bool fullPath_;
    std::string out_{Preamble};
    uint8_t style_ = 0;
    int32_t column_ = 0;
    char32_t before_ = 0;
};

std::string TexExporter::Export() {
    auto used = UsedStyles(document_);
    used[DefaultStyle] = true;
    const std::vector<ExportedCharacter>& characters = document_.characters;
    used[characters.empty() ? 0 : characters[0].style % ExportStyles::Count] = true;
    for (size_t style = 0; style < used.size(); ++style) {
        if (used[style]) out_ += StyleCommand(style, styles_[style]);
    }

    out_ += "\\begin{document}\n\nSource File: ";
    for (char32_t code : document_.Title(fullPath_)) WriteCharacter(code);
    out_ += "\n\n\\noindent\n\\tiny{\n";
    column_ = 0;
    BeginStyle(characters.empty() ? 0 : characters[0].style);
    for (size_t i = 0; i < characters.size(); ++i) {
        bool isLast = i + 1 == characters.size();
        if (characters[i].code == '\n') {
            out_ += "} \\\\\n";
            column_ = 0;
            BeginStyle(isLast ? style_ : characters[i + 1].style);
            continue;
        }
        if (characters[i].style != style_) {
            out_ += "}\n";
            BeginStyle(characters[i].style);
        }
        if (characters[i].code == ' ' && !isLast && characters[i + 1].code == ' ') {
            // Several blanks would become one.
            out_ += "{\\hspace*{1em}}";
            ++column_;
        } else {
            WriteCharacter(characters[i].code);
        }
    }
    return std::move(out_) + "}\n} %end tiny\n\n\\end{document}\n";
}

void TexExporter::WriteCharacter(char32_t code) {
    if (AreJoined(std::exchange(before_, code), code)) out_ += "{}";
    int32_t width = 1;
    switch (code) {
        case '\t':
            width = tabSize_ - column_ % tabSize_;
            out_ += FormatText("\\hspace*{%dem}", width);
            break;
        case '\\':
            out_ += "{\\textbackslash}";
            break;
        case '^':
        case '~':
            out_ += FormatText("\\%c{}", static_cast<char>(code));
            break;
        case '#':
        case '$':
        case '%':
        case '&':
        case '_':
        case '{':
        case '}':
            out_ += FormatText("\\%c", static_cast<char>(code));
            break;
        case '<':
        case '>':
        case '@':
            out_ += FormatText("$%c$", static_cast<char>(code));
            break;
        default:
            AppendUtf8(out_, code);
    }
    column_ += width;
}

}  // namespace

std::string ExportTex(const ExportedDocument& document, const EditorPropertyFile& settings) {
    return TexExporter(document, settings).Export();
}
