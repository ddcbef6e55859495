/*
 * Reads property files into a map of texts and answers lookups along the chain of base sets.
 * LogicalLines joins the lines of a file; Read obeys "if" and "import" and hands the rest to
 * DefineLine. Values are stored as written and references are replaced at each lookup, so a later
 * definition changes what they give. One Expansion goes through a whole lookup and one Reading
 * through a file with its imports; both keep a stack of what is open, which stops circles.
 */
#include "editor/settings/property_file.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <vector>

#include "base/ascii_case.h"
#include "base/text.h"
#include "base/text_settings.h"
#include "base/utf8.h"
#include "base/whole_files.h"
#include "base/windows_text.h"

namespace {

constexpr int MostReplacements = 100;
constexpr int MostReplacementsByFile = 1000;
constexpr std::string_view Mark = "\xEF\xBB\xBF";

bool IsLineEnd(char character) {
    return character == '\r' || character == '\n';
}
bool IsBlank(char character) {
    return character == ' ' || character == '\t';
}

// An East Asian character may end with the same byte.
bool EndsWithBackslash(const std::string& line) {
    // No byte of a longer UTF-8 character equals a backslash, so there the last byte decides.
    // Otherwise GetPrevChar finds where the last character begins.
    return line.ends_with('\\') &&
           (IsUtf8(line) || *GetPrevChar(line.data() + line.size(), line.data()) == '\\');
}

// In the encoding of the engine. Users keep their files when that becomes UTF-8.
bool ReadSettings(const FilePath& path, std::string& text) {
    if (!ReadWholeFile(path, text)) return false;
    if (textSettings.EncodingMode == EncodingModes::Utf8) text = ReadAsUtf8(text);
    return true;
}

// Lines as they are meant: a backslash at a line's end joins the next one, unless that is empty.
class LogicalLines {
  public:
    explicit LogicalLines(std::string_view text) : rest_(text) {}

    // A line "a=1\" followed by "2" comes out as "a=12". A backslash at the very end of the text
    // stays, and a lone one before an empty line gives an empty `line`.
    bool Next(std::string& line) {
        line.clear();
        while (!rest_.empty() && IsLineEnd(rest_.front())) rest_.remove_prefix(1);
        if (rest_.empty()) return false;
        for (;;) {
            const size_t length = std::min(rest_.find_first_of("\r\n"), rest_.size());
            line += rest_.substr(0, length);
            rest_.remove_prefix(length);
            if (rest_.empty() || !EndsWithBackslash(line)) return true;
            line.pop_back();
            // "\r\n" has to go as one: a "\n" left over would look like an empty next line and end
            // the joining.
            rest_.remove_prefix(rest_.starts_with("\r\n") ? 2 : 1);
            if (rest_.empty() || IsLineEnd(rest_.front())) return true;
        }
    }

  private:
    std::string_view rest_;
};

}  // namespace

// ---- Definitions ----

void EditorPropertyFile::Define(std::string key, std::string value) {
    // This replaces the whole Value, so a key that DefineText had set is a setting again. A line
    // such as "=4" has no key and is dropped here.
    if (!key.empty()) values_[std::move(key)] = {std::move(value)};
}

void EditorPropertyFile::DefineText(std::string key, std::string text) {
    values_[std::move(key)] = {std::move(text), false};
}

void EditorPropertyFile::DefineNumber(std::string key, int32_t number) {
    Define(std::move(key), std::to_string(number));
}

void EditorPropertyFile::DefineLine(std::string_view line) {
    // Lines under an "if" are indented, and those blanks are not part of the name.
    line.remove_prefix(std::min(line.find_first_not_of(" \t\n\v\f\r"), line.size()));
    // Only the first one parts the line: "a=b=c" gives "a" the value "b=c".
    const size_t equals = line.find('=');
    if (equals == line.npos) return Define(std::string(line), "1");
    Define(std::string(line.substr(0, equals)), std::string(line.substr(equals + 1)));
}

// ---- Lookups ----

const EditorPropertyFile::Value* EditorPropertyFile::Find(std::string_view key) const {
    // The nearest definition wins even when it is empty, so "key=" in one set hides the value in
    // its base.
    for (const EditorPropertyFile* set = this; set; set = set->base_)
        if (const auto found = set->values_.find(key); found != set->values_.end())
            return &found->second;
    return nullptr;
}

std::string EditorPropertyFile::Lookup(std::string_view key) const {
    const Value* value = Find(key);
    return value ? value->text : "";
}

struct EditorPropertyFile::Expansion {
    // All nested calls of a lookup share this count, so values that each name several others can't
    // multiply without end.
    int replacementsLeft = MostReplacements;
    std::vector<std::string> open;  // the keys that are being expanded
    // Keys are looked up with their patterns for this file.
    std::optional<std::string_view> fileName;
};

// The innermost reference comes first, so that one can name another. What has been put in isn't
// looked at again: it may be a text with the looks of a reference.
std::string EditorPropertyFile::Expand(std::string_view text, Expansion& expansion) const {
    std::string result;
    // Positions in `result`, as replacements change the length. With b=1, "$(a$(b))" first becomes
    // "$(a1)", and then the value of "a1" takes its place.
    std::vector<size_t> starts;  // of the references that are still open
    for (size_t i = 0; i < text.size(); ++i) {
        result += text[i];
        // This looks at `text`, not at `result`: a value that ends in "$" must not form a
        // reference with a "(" written after it.
        if (text.substr(0, i + 1).ends_with("$(")) starts.push_back(result.size() - 2);
        if (text[i] != ')' || starts.empty()) continue;
        const size_t start = starts.back();
        starts.pop_back();
        // With none left, the reference stays in the result as it was written.
        if (expansion.replacementsLeft <= 0) continue;
        --expansion.replacementsLeft;
        const std::string key = result.substr(start + 2, result.size() - start - 3);
        result.resize(start);
        // The reference has been cut from the result by now, so a key that is already being
        // expanded leaves nothing.
        if (std::ranges::find(expansion.open, key) != expansion.open.end()) continue;
        expansion.open.push_back(key);
        result += Expand(expansion.fileName ? FindByFile(key, *expansion.fileName) : Find(key),
                         expansion);
        expansion.open.pop_back();
    }
    return result;
}

std::string EditorPropertyFile::Expand(const Value* value, Expansion& expansion) const {
    if (!value) return "";
    return value->isSetting ? Expand(value->text, expansion) : value->text;
}

std::string EditorPropertyFile::Expand(std::string_view text) const {
    Expansion expansion;
    return Expand(text, expansion);
}

std::string EditorPropertyFile::LookupExpanded(std::string_view key) const {
    // The key counts as open from the start, so "a=x$(a)" gives "x".
    Expansion expansion{.open = {std::string(key)}};
    return Expand(Find(key), expansion);
}

int32_t EditorPropertyFile::LookupNumber(std::string_view key, int32_t otherwise) const {
    const std::string value = LookupExpanded(key);
    // `otherwise` serves for an empty value alone; a text that doesn't begin with a number gives
    // 0.
    return value.empty() ? otherwise : atoi(value.c_str());
}

bool EditorPropertyFile::MatchesFile(std::string_view patterns, std::string_view fileName) const {
    std::string expanded;
    // Keys keep "$(file.patterns.script)" as written. It is expanded here from the set that was
    // asked, so a nearer set can change the patterns of a key in its base. LookupExpanded passes
    // no file name on, so this doesn't lead back into FindByFile.
    if (patterns.starts_with("$(")) {
        const size_t close = patterns.find(')');
        if (close != patterns.npos) {
            expanded = LookupExpanded(patterns.substr(2, close - 2));
            patterns = expanded;
        }
    }
    while (true) {
        const size_t end = std::min(patterns.find(';'), patterns.size());
        std::string_view pattern = patterns.substr(0, end);
        // "*.dvq" fits names with that ending in any ASCII case, and "*" fits every name. Without
        // the star the whole name must be equal, case included.
        if (pattern.starts_with('*')) {
            pattern.remove_prefix(1);
            if (fileName.size() >= pattern.size() &&
                EqualAsciiNoCase(fileName.substr(fileName.size() - pattern.size()), pattern))
                return true;
        } else if (pattern == fileName) {
            return true;
        }
        if (end == patterns.size()) return false;
        patterns.remove_prefix(end + 1);
    }
}

const EditorPropertyFile::Value* EditorPropertyFile::FindByFile(std::string_view keyBase,
                                                                std::string_view fileName) const {
    for (const EditorPropertyFile* set = this; set; set = set->base_) {
        // Keys are sorted, so those with this beginning stand together, the bare one first. The
        // first that fits in this order wins, and a nearer set comes before its base however broad
        // its pattern is.
        for (auto row = set->values_.lower_bound(keyBase);
             row != set->values_.end() && row->first.starts_with(keyBase); ++row) {
            const std::string_view patterns = std::string_view(row->first).substr(keyBase.size());
            if (patterns.empty() || MatchesFile(patterns, fileName)) return &row->second;
        }
    }
    return nullptr;
}

std::string EditorPropertyFile::LookupByFile(std::string_view keyBase,
                                             std::string_view fileName) const {
    const Value* value = FindByFile(keyBase, fileName);
    return value ? value->text : "";
}

std::string EditorPropertyFile::LookupByFileExpanded(std::string_view keyBase,
                                                     std::string_view fileName) const {
    Expansion expansion{MostReplacementsByFile, {std::string(keyBase)}, fileName};
    return Expand(FindByFile(keyBase, fileName), expansion);
}

// ---- Files ----

struct EditorPropertyFile::Reading {
    const FilePath& importDirectory;
    FilePathList* imported;
    FilePathList open;  // a file that imports itself is not read again
};

void EditorPropertyFile::Import(std::string_view name, Reading& reading) {
    if (!reading.importDirectory.HasPath()) return;
    const FilePath path(reading.importDirectory, std::string(name) + ".properties");
    const FilePath whole = path.AbsoluteForm();
    const auto isOpen = [&](const FilePath& open) { return open.SamePathAs(whole); };
    // Only the files on the way to this import count, so two files may both import a third.
    if (std::ranges::any_of(reading.open, isOpen)) return;
    std::string text;
    if (!ReadSettings(path, text)) return;
    reading.open.push_back(whole);
    Read(text, reading);
    reading.open.pop_back();
    if (reading.imported) reading.imported->push_back(path);
}

void EditorPropertyFile::Read(std::string_view text, Reading& reading) {
    // The byte order mark would otherwise become part of the first name.
    if (text.starts_with(Mark)) text.remove_prefix(Mark.size());
    // Tells whether indented lines count. After an "if" that gives 0 they are skipped, until a
    // line without a blank in front sets this again.
    bool holds = true;
    std::string line;
    for (LogicalLines lines(text); lines.Next(line);) {
        if (lowerKeys_) {
            const auto end = std::ranges::find(line, '=');
            std::transform(line.begin(), end, line.begin(),
                           [](char character) { return AsciiLower(character); });
        }
        if (line.empty() || !IsBlank(line.front())) holds = true;
        if (line.starts_with("if ")) {
            // The condition is decided while reading, so it can use the base sets and the lines
            // above, but not a definition that follows.
            holds = LookupNumber(std::string_view(line).substr(3)) != 0;
        } else if (line.starts_with("import ")) {
            Import(std::string_view(line).substr(7), reading);
        } else if (holds) {
            const size_t first = line.find_first_not_of(" \t");
            if (first != line.npos && line[first] != '#') DefineLine(line);
        }
    }
}

bool EditorPropertyFile::ReadPropertyFile(const FilePath& path, const FilePath& importDirectory,
                                          FilePathList* imported) {
    std::string text;
    if (!ReadSettings(path, text)) return false;
    // The file itself counts as open, so an import that leads back to it is ignored. Nothing is
    // cleared: several files can be read into one set, and the later definitions win.
    Reading reading{importDirectory, imported, {path.AbsoluteForm()}};
    Read(text, reading);
    return true;
}

void EditorPropertyFile::ReadPropertyText(std::string_view text, const FilePath& importDirectory,
                                          FilePathList* imported) {
    Reading reading{importDirectory, imported, {}};
    Read(text, reading);
}
