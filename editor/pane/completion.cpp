#include "editor/pane/completion.h"

#include <algorithm>
#include <cctype>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/pane_text.h"

namespace {

bool Has(const std::string& characters, char character) {
    return character && characters.find(character) != characters.npos;
}

// What stands before the caret, as far as it has such characters only.
std::string RunBeforeCaret(const ZedOVOved& editor, const std::string& characters) {
    const Pane& pane = editor.panes.editor;
    const std::string text = CopyLineText(pane, -1, CaretOffsetInLine(pane));
    const std::string line = WithoutSecondBytes(text, editor.options.codePage);
    size_t start = line.size();
    while (start > 0 && Has(characters, line[start - 1])) --start;
    return text.substr(start);
}

void ShowList(const Pane& pane, size_t typedLength, const std::string& words) {
    pane.Send(SCI_AUTOCSHOW, typedLength, words.c_str());
}

// Goes through the words of a text that begin with a root and are longer.
class WordsWithRoot {
  public:
    WordsWithRoot(std::string_view text, std::string_view root, const EditorOptions& options)
        : text_(text),
          changed_(HasTwoByteCharacters(options.codePage)
                       ? WithoutSecondBytes(std::string(text), options.codePage)
                       : ""),
          bytes_(changed_.empty() ? text : changed_),
          root_(root),
          ignoreCase_(options.autoCompleteIgnoreCase) {
        for (const char character : options.wordCharacters)
            isWord_[static_cast<uint8_t>(character)] = true;
    }

    // Empty at the end of the text.
    std::string_view Next() {
        while ((at_ = FindRoot(at_)) != text_.npos) {
            const size_t start = at_;
            const bool startsWord = start == 0 || !IsWord(bytes_[start - 1]);
            at_ += root_.size();
            if (!startsWord) continue;
            while (at_ < text_.size() && IsWord(bytes_[at_])) ++at_;
            if (at_ - start > root_.size()) return text_.substr(start, at_ - start);
        }
        at_ = text_.size();
        return {};
    }

  private:
    bool IsWord(char character) const { return isWord_[static_cast<uint8_t>(character)]; }

    size_t FindRoot(size_t from) const {
        if (!ignoreCase_) return text_.find(root_, from);
        const auto equal = [](char one, char other) {
            return tolower(static_cast<uint8_t>(one)) == tolower(static_cast<uint8_t>(other));
        };
        const char lower = static_cast<char>(tolower(static_cast<uint8_t>(root_[0])));
        const char upper = static_cast<char>(toupper(static_cast<uint8_t>(root_[0])));
        for (; from < text_.size(); ++from)
            if ((text_[from] == lower || text_[from] == upper) &&
                std::ranges::equal(text_.substr(from, root_.size()), root_, equal))
                return from;
        return text_.npos;
    }

    const std::string_view text_;
    const std::string changed_;
    const std::string_view bytes_;  // the same text, for looking at single ones
    const std::string_view root_;
    bool ignoreCase_;
    bool isWord_[256] = {};
    size_t at_ = 0;
};

std::string Join(const std::vector<std::string_view>& words) {
    std::string joined;
    for (const std::string_view word : words) {
        if (!joined.empty()) joined += ' ';
        joined += word;
    }
    return joined;
}

}  // namespace

void RemoveAdjacentDuplicateWords(std::string& words) {
    std::vector<std::string_view> kept;
    const std::string_view all = words;
    for (size_t start = 0; start < all.size();) {
        const size_t end = std::min(all.find(' ', start), all.size());
        const std::string_view word = all.substr(start, end - start);
        if (kept.empty() || kept.back() != word) kept.push_back(word);
        start = end + 1;
    }
    words = Join(kept);
}

void StartApiCompletion(ZedOVOved& editor) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    const std::string run =
        RunBeforeCaret(editor, options.callTipWordCharacters + options.autoCompleteStartCharacters);
    std::string_view root = run;
    const auto find = [&] {
        return editor.api->NearestWords({root, options.autoCompleteIgnoreCase},
                                        options.callTipParametersStart.c_str()[0], false);
    };
    std::string names = find();
    // A member is known by its own name, whatever stands before it.
    const size_t last = root.find_last_of(options.autoCompleteStartCharacters);
    if (names.empty() && last + 1 < root.size() && last != root.npos) {
        root.remove_prefix(last + 1);
        names = find();
    }
    if (names.empty()) return;
    RemoveAdjacentDuplicateWords(names);
    ShowList(pane, root.size(), names);
}

void StartWordCompletion(ZedOVOved& editor, bool onlyOneWord) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    const std::string root = RunBeforeCaret(editor, options.wordCharacters);
    if (root.find_first_not_of("0123456789") == root.npos) return;

    const bool ignoreCase = options.autoCompleteIgnoreCase;
    const int32_t length = DocumentLength(pane);
    const auto text = reinterpret_cast<const char*>(
        pane.Send(SCI_GETRANGEPOINTER, 0, static_cast<intptr_t>(length)));
    const char* own = text + pane.Send(SCI_GETCURRENTPOS) - root.size();
    std::unordered_set<std::string_view> found;
    WordsWithRoot search({text, static_cast<size_t>(length)}, root, options);
    for (std::string_view word; !(word = search.Next()).empty();) {
        if (word.data() == own) continue;
        found.insert(word);
        if (onlyOneWord && found.size() > 1) return;
    }
    if (found.empty()) {
        pane.Send(SCI_AUTOCCANCEL);
        return;
    }
    std::vector<std::string_view> words(found.begin(), found.end());
    std::ranges::sort(words,
                      [&](auto one, auto other) { return ComesBefore(one, other, ignoreCase); });
    ShowList(pane, root.size(), Join(words));
}
