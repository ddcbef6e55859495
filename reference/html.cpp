// The same pages for people who press F1 in the editor: Windows opens them in a browser.
#include <fstream>

#include "base/ascii_case.h"
#include "base/format.h"
#include "base/numbers.h"
#include "reference/language.h"

namespace {

// Finish puts the title in place of the first "%", so no other one may stand before it.
constexpr char Head[] =
    "<!DOCTYPE html>\n<html lang=\"en\"><head><meta charset=\"utf-8\"><title>%</title><style>\n"
    "body { font: 16px/1.5 Segoe UI, sans-serif; max-width: 60em; margin: 2em auto; padding: 0 1em;"
    " color: #222 }\n"
    "code, pre { font: 14px/1.4 Consolas, monospace; background: #f3f4f6 }\n"
    "pre { padding: .7em 1em }\n"
    "table { border-collapse: collapse; margin: 1em 0 }\n"
    "td, th { text-align: left; vertical-align: top; padding: .25em .8em .25em 0;"
    " border-bottom: 1px solid #ddd }\n"
    "h2 { margin-top: 2em }\n"
    "</style></head><body>\n<p><a href=\"README.html\">Reference</a></p>\n";

// Quotes are left alone, as the results stand between tags and not in attributes.
std::string Escaped(char character) {
    return character == '<'   ? "&lt;"
           : character == '>' ? "&gt;"
           : character == '&' ? "&amp;"
                              : std::string(1, character);
}
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char character : text) escaped += Escaped(character);
    return escaped;
}

// "What every form, panel and control has" -> "what-every-form-panel-and-control-has"
std::string Anchor(std::string_view heading) {
    std::string anchor;
    for (const char character : AsciiLower(heading)) {
        const bool isLetter = character >= 'a' && character <= 'z';
        if (isLetter || IsDigit(character) || character == '_') anchor += character;
        if (character == ' ' || character == '-') anchor += '-';
    }
    return anchor;
}

// `code` and [links](page.md#anchor).
std::string Inline(std::string_view text) {
    std::string html;
    for (size_t at = 0; at < text.size(); ++at) {
        // A mark without its partner gives npos here or below, and the character is then written
        // as plain text.
        const size_t quote = text[at] == '`' ? text.find('`', at + 1) : text.npos;
        const size_t middle = text[at] == '[' ? text.find("](", at) : text.npos;
        const size_t end = middle == text.npos ? middle : text.find(')', middle);
        if (quote != text.npos) {
            // Code is escaped but not searched for further marks, so brackets in it stay as they
            // are.
            html += "<code>" + Escaped(text.substr(at + 1, quote - at - 1)) + "</code>";
            // This is the closing mark; the loop's own step then goes past it.
            at = quote;
        } else if (end != text.npos) {
            std::string target(text.substr(middle + 2, end - middle - 2));
            // "forms.md#size" becomes "forms.html#size", which fits the file names that WriteHelp
            // gives. A target without ".md" stays as it is.
            if (const size_t page = target.find(".md"); page != target.npos)
                target.replace(page, 3, ".html");
            // The text of a link may contain code, so it goes through Inline again. It is shorter
            // each time, which ends the recursion.
            html += "<a href=\"" + target + "\">" + Inline(text.substr(at + 1, middle - at - 1)) +
                    "</a>";
            at = end;
        } else {
            html += Escaped(text[at]);
        }
    }
    return html;
}

// "| a | b |"
std::string TableRow(std::string_view line, const char* cell) {
    std::string row = "<tr>";
    // Starting at 1 skips the first bar, and each further bar ends a cell. In "| a | b |" the bars
    // at 4 and 8 give two cells, and what follows the last bar is ignored. A cell can't contain a
    // bar itself.
    for (size_t start = 1, end; (end = line.find('|', start)) != line.npos; start = end + 1)
        row += FormatText("<%s>%s</%s>", cell, Inline(line.substr(start, end - start)), cell);
    return row + "</tr>\n";
}

// Lines must be added in the order of the page, since a line may continue the element that the one
// before it opened. Finish comes last and closes what is still open.
class HtmlPage {
  public:
    void Add(const std::string& line) {
        // The rule below a table's head would pass for a row, so it is dropped before that test.
        // It leaves the table open, so the next row continues it.
        if (line.starts_with("<!--") || line.starts_with("| ---")) return;
        if (line.starts_with("| ")) {
            // The row that opens a table is its head; the later ones are ordinary cells.
            const bool begins = Open("table");
            html_ += TableRow(line, begins ? "th" : "td");
        } else if (line.starts_with("    ")) {
            Open("pre");
            // Marks mean nothing in an example, so the text is just escaped, without its four
            // blanks.
            html_ += Escaped(line.substr(4)) + "\n";
        } else if (line.starts_with("- ")) {
            Open("ul");
            html_ += "<li>" + Inline(line.substr(2)) + "</li>\n";
        } else if (line.starts_with('#')) {
            AddHeading(line);
        } else if (!line.empty()) {
            // Each line becomes a paragraph of its own; neighbouring lines aren't joined.
            Open("");
            html_ += "<p>" + Inline(line) + "</p>\n";
        } else {
            // An empty line ends a table, a list or an example, so the next one starts anew.
            Open("");
        }
    }
    std::string Finish() {
        Open("");
        std::string page = Head;
        // The title is put in before the text is appended, so a "%" in the page isn't touched. It
        // stays empty if the page has no heading of the first level.
        page.replace(page.find('%'), 1, Escaped(title_));
        return page + html_ + "</body></html>\n";
    }

  private:
    // What several lines belong to. True when it begins here.
    bool Open(const std::string& element) {
        // An empty name means that nothing is open, so Open("") closes the last element and starts
        // none.
        if (element == open_) return false;
        if (!open_.empty()) html_ += "</" + open_ + ">\n";
        if (!element.empty()) html_ += "<" + element + ">\n";
        open_ = element;
        return true;
    }
    void AddHeading(const std::string& line) {
        Open("");
        // The place of the first blank is the number of marks before it: "## Size" gives level 2
        // and the text "Size".
        const size_t level = line.find(' ');
        const std::string text = line.substr(level + 1);
        if (level == 1) title_ = text;
        html_ += FormatText("<h%d id=\"%s\">%s</h%d>\n", level, Anchor(text), Inline(text), level);
    }

    std::string html_, open_, title_;
};

}  // namespace

void WriteHelp(const std::filesystem::path& pages, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    for (const auto& page : std::filesystem::directory_iterator(pages)) {
        // Subfolders aren't entered, and other files are passed over.
        if (page.path().extension() != ".md") continue;
        HtmlPage html;
        std::ifstream in(page.path(), std::ios::binary);
        for (std::string line; std::getline(in, line);) html.Add(line);
        // The temporary stream is closed at the end of the statement, so each page is written out
        // before the next is read.
        std::ofstream(folder / page.path().stem().concat(".html"), std::ios::binary)
            << html.Finish();
    }
}
