#include "editor/tools/file_search.h"

#include <algorithm>
#include <array>
#include <memory>
#include <utility>

#include "base/ascii_case.h"
#include "base/encodings.h"
#include "base/numbers.h"
#include "base/utf8.h"
#include "base/windows_api.h"
#include "base/windows_text.h"

namespace {

constexpr size_t LongestLine = 1000;

// Where files are read to, one after the other.
using Block = std::array<char, 65536>;

// Reads a file line by line. A line is cut where it gets too long.
class SearchLineReader {
  public:
    SearchLineReader(const FilePath& path, Block& block)
        : file_(path.OpenStream("rb"), fclose), block_(block) {
        ReadBlock();
    }

    bool IsBinary() const { return rest_.find('\0') != std::string_view::npos; }
    bool NextLine(std::string& line);
    int32_t LineNumber() const { return lineNumber_; }

  private:
    bool ReadBlock() {
        size_t length = file_ ? fread(block_.data(), 1, block_.size(), file_.get()) : 0;
        rest_ = {block_.data(), length};
        return length > 0;
    }

    std::unique_ptr<FILE, int (*)(FILE*)> file_;
    Block& block_;
    std::string_view rest_;  // of the block
    int32_t lineNumber_ = 0;
    bool afterReturn_ = false;  // the last line ended with a carriage return
};

bool SearchLineReader::NextLine(std::string& line) {
    line.clear();
    if (rest_.empty() && !ReadBlock()) return false;
    if (std::exchange(afterReturn_, false) && rest_[0] == '\n') {
        rest_.remove_prefix(1);
        if (rest_.empty() && !ReadBlock()) return false;
    }
    ++lineNumber_;
    do {
        size_t end = std::min(rest_.find_first_of("\r\n"), rest_.size());
        line.append(rest_, 0, std::min(end, LongestLine - line.size()));
        if (end < rest_.size()) {
            afterReturn_ = rest_[end] == '\r';
            rest_.remove_prefix(end + 1);
            return true;
        }
    } while (ReadBlock());
    return true;
}

bool IsWordCharacter(std::string_view line, size_t at) {
    if (at >= line.size()) return false;
    char letter = AsciiLower(line[at]);
    return (letter >= 'a' && letter <= 'z') || IsDigit(letter) || letter == '_';
}

bool Contains(std::string_view line, std::string_view text, bool wholeWord) {
    for (size_t at = line.find(text); at != std::string_view::npos; at = line.find(text, at + 1)) {
        bool inWord = IsWordCharacter(line, at - 1) || IsWordCharacter(line, at + text.size());
        if (!wholeWord || !inWord) return true;
    }
    return false;
}

// A line that was cut may end within a character.
bool IsUtf8Line(std::string_view line) {
    size_t most = line.size() == LongestLine ? 4 : 1;
    for (size_t cut = 0; cut < most; ++cut)
        if (IsUtf8(line.substr(0, line.size() - cut))) return true;
    return false;
}

class Searcher {
  public:
    explicit Searcher(const FileSearch& search)
        : search_(search),
          matchCase_(search.flags & SearchFlag::MatchCase),
          text_(Comparable(search.text)) {}

    void SearchFolder(const FilePath& directory);

  private:
    bool IsStopped() const { return search_.stopped && search_.stopped(); }
    void SearchFile(const FilePath& path, std::string& results);
    std::string Comparable(std::string_view text) const;

    const FileSearch& search_;
    const bool matchCase_;
    const std::string text_;
    std::unique_ptr<Block> block_ = std::make_unique<Block>();
};

// In UTF-8: bytes of other encodings can look like letters that aren't there.
std::string Searcher::Comparable(std::string_view text) const {
    if (std::ranges::all_of(text, [](char byte) { return static_cast<uint8_t>(byte) < 0x80; }))
        return matchCase_ ? std::string(text) : AsciiLower(text);
    std::wstring wide;
    if (IsUtf8Line(text))
        wide = Utf8ToWide(text);
    else if (search_.codePage == CP_UTF8)
        wide = Utf8ToWide(ReadAsUtf8(text));
    else
        wide = CodePageToWide(text, search_.codePage);
    if (!matchCase_) CharLowerBuffW(wide.data(), static_cast<DWORD>(wide.size()));
    return WideToUtf8(wide);
}

void Searcher::SearchFile(const FilePath& path, std::string& results) {
    SearchLineReader reader(path, *block_);
    if (!(search_.flags & SearchFlag::BinaryFiles) && reader.IsBinary()) return;
    for (std::string line; reader.NextLine(line);) {
        if (reader.LineNumber() % 4096 == 0 && IsStopped()) return;
        if (!Contains(Comparable(line), text_, search_.flags & SearchFlag::WholeWord)) continue;
        results += path.Text() + ':' + std::to_string(reader.LineNumber()) + ':' + line + '\n';
    }
}

void Searcher::SearchFolder(const FilePath& directory) {
    FilePathList directories, files;
    directory.ListDirectory(directories, files);

    std::string results;
    for (const FilePath& file : files) {
        if (IsStopped()) break;
        if (file.MatchesPatterns(search_.fileTypes)) SearchFile(file, results);
    }
    if (!results.empty()) search_.found(results);

    for (const FilePath& each : directories) {
        if (IsStopped()) return;
        const bool isHidden = each.NamePart().Text().starts_with('.');
        if (isHidden && !(search_.flags & SearchFlag::DotDirectories)) continue;
        if (!each.IsLink()) SearchFolder(each);
    }
}

}  // namespace

uint32_t SearchFlagsFromLetters(std::string_view letters) {
    constexpr std::pair<char, uint32_t> Letters[] = {{'w', SearchFlag::WholeWord},
                                                     {'c', SearchFlag::MatchCase},
                                                     {'d', SearchFlag::DotDirectories},
                                                     {'b', SearchFlag::BinaryFiles}};
    uint32_t flags = 0;
    for (size_t i = 0; i < std::min(letters.size(), std::size(Letters)); ++i)
        if (letters[i] == Letters[i].first) flags |= Letters[i].second;
    return flags;
}

// The lines have whole paths, so that they can be followed later, wherever the user is by then.
void SearchDirectory(const FileSearch& search, const FilePath& directory) {
    const FilePath folder = directory.HasPath() ? directory : FilePath(".");
    if (!search.text.empty()) Searcher(search).SearchFolder(folder.AbsoluteForm());
}
