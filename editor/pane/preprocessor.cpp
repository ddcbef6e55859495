#include "editor/pane/preprocessor.h"

#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"

namespace {

constexpr std::string_view Blanks = " \t\n\v\f\r";
constexpr int32_t BytesRead = 799;  // of a line
constexpr size_t LongestWord = 31;

std::string_view SkipBlanks(std::string_view text) {
    return text.substr(std::min(text.find_first_not_of(Blanks), text.size()));
}

bool HasWord(std::string_view words, std::string_view word) {
    for (size_t start = 0; start <= words.size();) {
        const size_t end = std::min(words.find(' ', start), words.size());
        if (words.substr(start, end - start) == word) return true;
        start = end + 1;
    }
    return false;
}

PreprocessorLine Classify(const ZedOVOved& editor, int32_t line) {
    return ClassifyPreprocessorLine(editor, CopyLineText(editor.panes.editor, line, BytesRead));
}

// From a line on, to the end of its block or the middle of it, or the other way round.
int32_t FindMatchingPreprocessorLine(const ZedOVOved& editor, int32_t line, bool forward) {
    const PreprocessorLine opens = forward ? PreprocessorLine::Start : PreprocessorLine::End;
    const PreprocessorLine closes = forward ? PreprocessorLine::End : PreprocessorLine::Start;
    const int32_t last = static_cast<int32_t>(editor.panes.editor.Send(SCI_GETLINECOUNT)) - 1;
    int32_t level = 0;
    while (line > 0 && line < last) {
        line += forward ? 1 : -1;
        const PreprocessorLine kind = Classify(editor, line);
        if (kind == opens)
            ++level;
        else if (level > 0 && kind == closes)
            --level;
        else if (level == 0 && (kind == closes || kind == PreprocessorLine::Middle))
            return line;
    }
    return -1;
}

}  // namespace

PreprocessorLine ClassifyPreprocessorLine(const ZedOVOved& editor, std::string_view line) {
    const EditorOptions& options = editor.options;
    line = SkipBlanks(line);
    if (!options.preprocessorSymbol || !line.starts_with(options.preprocessorSymbol))
        return PreprocessorLine::None;
    line = SkipBlanks(line.substr(1));
    const std::string_view word = line.substr(0, line.find_first_of(Blanks));
    if (word.empty() || word.size() > LongestWord) return PreprocessorLine::None;
    if (HasWord(options.preprocessorStart, word)) return PreprocessorLine::Start;
    if (HasWord(options.preprocessorMiddle, word)) return PreprocessorLine::Middle;
    if (HasWord(options.preprocessorEnd, word)) return PreprocessorLine::End;
    return PreprocessorLine::None;
}

void GoToMatchingPreprocessorCondition(ZedOVOved& editor, bool forward, bool select) {
    const Pane& pane = editor.panes.editor;
    const int32_t caret = static_cast<int32_t>(pane.Send(SCI_GETCURRENTPOS));
    const int32_t line = LineOfPosition(pane, caret);
    // At the block's end already.
    const bool isThere =
        Classify(editor, line) == (forward ? PreprocessorLine::End : PreprocessorLine::Start);
    const int32_t found = isThere ? line : FindMatchingPreprocessorLine(editor, line, forward);
    if (found < 0) return editor.SignalWarning(Warning::NotFound);
    int32_t match = isThere ? caret : LineStart(pane, found);
    RevealRange(editor, match, match, true);
    if (!select) return SetSelectionRange(pane, match, match);
    const TextRange selection = GetSelectionRange(pane);
    const int32_t pivot = caret == selection.start ? selection.end : selection.start;
    if (forward) match = LineStart(pane, LineOfPosition(pane, match) + 1);  // with the whole line
    SetSelectionRange(pane, pivot, match);
}
