/*
 * Builds a Markdown page in memory and writes it when the page object is destroyed. Calls append
 * to one body in the order they are made, and headings of level 2 also add a link to the contents.
 * The destructor puts title, introduction and contents before the body, so a file is complete only
 * after its page has gone.
 */
#include "reference/page.h"

#include <algorithm>
#include <fstream>

#include "base/ascii_case.h"
#include "base/numbers.h"

std::string Joined(const std::vector<std::string>& names, const char* separator) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : separator) + name;
    return text;
}

std::string Named(const Term& term) {
    std::string text = '`' + term.name + term.parameters.value_or("") + '`';
    for (const std::string& other : term.otherNames) text += ", `" + other + "`";
    return text;
}

// "FrameMaker's objects" becomes "framemakers-objects": letters are lowered, a space turns into a
// hyphen, and the apostrophe vanishes. Nothing is numbered, so two equal headings on a page get
// the same anchor.
std::string AnchorOf(std::string_view heading) {
    std::string anchor;
    for (const char character : AsciiLower(std::string(heading))) {
        const bool isKept = (character >= 'a' && character <= 'z') || IsDigit(character) ||
                            character == '-' || character == '_';
        if (isKept || character == ' ') anchor += isKept ? character : '-';
    }
    return anchor;
}

Page::Page(std::filesystem::path file, std::string title, std::string about)
    : file_(std::move(file)), title_(std::move(title)), about_(std::move(about)) {}

Page::~Page() {
    std::ofstream out(file_, std::ios::binary);
    out << "<!-- Made by the build: see reference/. -->\n# " << title_ << "\n\n" << about_ << "\n";
    // Contents appear from two entries on; a page with one heading of level 2 has none.
    if (contents_.size() > 1) out << '\n' << Joined(contents_, " ·\n") << "\n";
    out << body_;
}

void Page::Heading(int level, const std::string& text, const std::string& shortName) {
    body_ += '\n' + std::string(level, '#') + ' ' + text + "\n";
    if (level == 2)
        contents_.push_back("[" + (shortName.empty() ? text : shortName) + "](#" + AnchorOf(text) +
                            ")");
}

void Page::Text(const std::string& text) {
    if (!text.empty()) body_ += '\n' + text + (text.ends_with('\n') ? "" : "\n");
}

void Page::Example(const std::vector<std::string>& lines) {
    if (!lines.empty()) body_ += '\n';
    for (const std::string& line : lines) body_ += "    " + line + "\n";
}

void Page::Table(const std::string& title, const std::vector<Term>& terms, const char* typeTitle) {
    if (terms.empty()) return;
    // The argument picks a text member of Term, so one test serves both type and about.
    const auto has = [&](std::string Term::*part) {
        return std::ranges::any_of(terms, [&](const Term& term) { return !(term.*part).empty(); });
    };
    // If no term has a type, the column for descriptions stays even when it is empty, so a table
    // has at least two columns.
    const bool isTyped = has(&Term::type), isDescribed = has(&Term::about) || !isTyped;
    const auto row = [&](const std::string& name, const std::string& type,
                         const std::string& about) {
        const auto cell = [](const std::string& text) {
            return (text.empty() ? "" : ' ' + text) + " |";
        };
        body_ += '|' + cell(name) + (isTyped ? cell(type) : "") + (isDescribed ? cell(about) : "");
        body_ += '\n';
    };
    body_ += '\n';
    row(title, typeTitle, "");
    row("---", "---", "---");
    for (const Term& term : terms) row(Named(term), term.type, term.about);
}

void Page::BeginFolded(const std::string& title) {
    body_ += "\n<details><summary>" + title + "</summary>\n";
}
void Page::EndFolded() {
    body_ += "\n</details>\n";
}
