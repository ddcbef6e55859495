/*
 * Reads a folder of text files into sections and looks up names, descriptions and examples in them
 * for terms and objects. A bracketed header opens a section, and the lines below it are sorted by
 * how they begin. Finding a section marks it as read, even through a const object, so the list of
 * unread ones means something only after all lookups. The same sections help to turn a joined name
 * into separate words.
 */
#include <algorithm>
#include <fstream>

#include "base/ascii_case.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "reference/language.h"

namespace {

// "Clear, Cut" -> "Clear", "Cut"
std::vector<std::string> SplitNames(const std::string& text) {
    std::vector<std::string> names;
    // At the last name find gives npos, substr takes the rest, and the loop ends before start is
    // used again. An empty text gives one empty name, so a section has at least one and
    // names.front() is valid.
    for (size_t start = 0, end = 0; end != std::string::npos; start = end + 2) {
        end = text.find(", ", start);
        names.push_back(text.substr(start, end - start));
    }
    return names;
}

// "SubString{text, first}: The characters ..."
Term ReadTerm(const std::string& line) {
    const size_t colon = line.find(": ");
    // Without ": " the whole line is the name: colon is npos, min picks size - 2, and substr
    // begins at the end. For a line of one character size - 2 wraps round, and adding 2 brings it
    // back to 1.
    Term term{.name = line.substr(0, colon),
              .about = line.substr(std::min(colon, line.size() - 2) + 2)};
    if (const size_t bracket = term.name.find_first_of("{("); bracket != std::string::npos) {
        term.parameters = term.name.substr(bracket);
        term.name.resize(bracket);
    }
    return term;
}

}  // namespace

Texts::Texts(const std::filesystem::path& folder) {
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        std::ifstream stream(file.path());
        for (std::string line; std::getline(stream, line);) {
            if (line.empty() || line.starts_with('#')) continue;
            if (line.starts_with('[')) {
                sections_.push_back({.names = SplitNames(line.substr(1, line.find(']') - 1))});
                continue;
            }
            Section& section = sections_.back();
            if (line.starts_with("> ")) {
                section.examples.push_back(line.substr(2));
            } else if (line.starts_with("!")) {
                // Drops the mark and the character behind it. A lone "!" has one character, so min
                // keeps substr in range, and an empty line is added.
                section.notes += line.substr(std::min<size_t>(line.size(), 2)) + '\n';
            } else if (section.about.empty() && section.terms.empty()) {
                // The first plain line is the description, even if it looks like a term.
                section.about = line;
            } else {
                section.terms.push_back(ReadTerm(line));
            }
        }
    }
}

const Texts::Section* Texts::Find(const std::string& name) const {
    const auto isName = [&](const std::string& each) { return EqualNoCase(each, name); };
    for (const Section& section : sections_)
        if (std::ranges::any_of(section.names, isName)) {
            section.isRead = true;
            return &section;
        }
    return nullptr;
}

std::vector<std::string> Texts::Unread() const {
    std::vector<std::string> names;
    for (const Section& section : sections_)
        if (!section.isRead) names.push_back(section.names.front());
    return names;
}

std::string Texts::Section::WrittenName(const std::string& name) const {
    for (const std::string& each : names)
        if (EqualNoCase(each, name)) return each;
    return name;
}

std::vector<Texts::Section> Texts::Group(const std::string& word) const {
    // The word must match exactly, unlike in Find. Sections are copied, so taking the word off
    // leaves the stored names whole: Group("event") returns [event Open] as "Open".
    std::vector<Section> group;
    for (const Section& section : sections_) {
        if (!section.names.front().starts_with(word + " ")) continue;
        section.isRead = true;
        group.push_back(section);
        group.back().names.front().erase(0, word.size() + 1);
    }
    return group;
}

// Returns the place in the list of the section that knew the term; earlier ones win. If none did,
// it returns the length of the list and leaves the term's name and description as they were.
size_t Texts::Describe(Term& term, const std::vector<std::string>& sections) const {
    if (const Section* spellings = Find("spellings"))
        for (std::string& other : term.otherNames)
            for (const Term& known : spellings->terms)
                if (EqualNoCase(known.name, other)) other = known.name;
    for (size_t i = 0; i < sections.size(); ++i) {
        const Section* section = Find(sections[i]);
        if (!section) continue;
        for (const Term& known : section->terms) {
            if (!EqualNoCase(known.name, term.name)) continue;
            term.name = known.name;
            term.about = known.about;
            if (known.parameters) term.parameters = known.parameters;
            return i;
        }
    }
    return sections.size();
}

void DescribeObject(ObjectEntry& object, const Texts& texts) {
    if (const Texts::Section* section = texts.Find(object.type.name)) {
        object.type.name = section->WrittenName(object.type.name);
        object.type.about = section->about;
        object.examples = section->examples;
    }
    if (const Texts::Section* section = texts.Find("New " + object.type.name))
        object.options = section->terms;
}

// ---- Names as words ----

namespace {

bool IsUpper(char character) {
    return character >= 'A' && character <= 'Z';
}

// "FirstPgfInDoc" -> "First", "Pgf", "In", "Doc"
std::vector<std::string> SplitName(const std::string& name) {
    std::vector<std::string> words;
    for (size_t i = 0; i < name.size(); ++i) {
        // A capital begins a word after a small letter or digit, and also before a small letter,
        // so "PDFFile" gives "PDF" and "File". Digits form a word of their own; the last test
        // keeps the F of "PDF2" with its "PD".
        const bool begins = i == 0 || (IsUpper(name[i]) && !IsUpper(name[i - 1])) ||
                            (IsDigit(name[i]) && !IsDigit(name[i - 1])) ||
                            (IsUpper(name[i]) && i + 1 < name.size() && !IsUpper(name[i + 1]) &&
                             !IsDigit(name[i + 1]));
        if (begins) words.emplace_back();
        words.back() += name[i];
    }
    return words;
}

}  // namespace

std::string WordsOfName(const std::string& name, const Texts& texts) {
    const std::vector<std::string> parts = SplitName(name);
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i) {
        const std::vector<std::string> sections{i == 0 ? "first parts" : "abbreviations",
                                                "abbreviations"};
        // "XRef" is one word, although it looks like two.
        Term word{.name = i + 1 < parts.size() ? parts[i] + parts[i + 1] : parts[i]};
        texts.Describe(word, sections);
        // A known pair uses up two parts. Otherwise the part is looked up alone.
        if (!word.about.empty() && i + 1 < parts.size()) {
            ++i;
        } else {
            word = {.name = parts[i]};
            texts.Describe(word, sections);
        }
        std::string written = word.about.empty() ? parts[i] : word.about;
        // "PDF" keeps its capitals, while "Doc" or a single letter begins small.
        const bool isInitials =
            written.size() > 1 && std::all_of(written.begin(), written.end(), IsUpper);
        if (!isInitials) written[0] = AsciiLower(written[0]);
        if (!text.empty()) text += ' ';
        text += written;
    }
    // If no part is known, "FirstPgfInDoc" ends as "First pgf in doc".
    if (!text.empty()) text[0] = UpperCase(text[0]);
    return text;
}
