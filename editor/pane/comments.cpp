#include "editor/pane/comments.h"

#include <string>

#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"

namespace {

void Tell(ZedOVOved& editor, const char* message, const std::string& first,
          const std::string& second = "", const std::string& third = "") {
    editor.ShowMessageBox(
        FormatTranslatedMessage(editor, message, first.c_str(), second.c_str(), third.c_str()),
        MB_OK | MB_ICONWARNING);
}

// Changes the text and keeps the selection on it, with the caret at the end where it was.
class CommentedSelection {
  public:
    explicit CommentedSelection(ZedOVOved& editor)
        : pane(editor.panes.editor), range(GetSelectionRange(pane)) {
        caretAtStart_ = pane.Send(SCI_GETCURRENTPOS) < range.end;
        pane.Send(SCI_BEGINUNDOACTION);
    }
    CommentedSelection(const CommentedSelection&) = delete;
    ~CommentedSelection() {
        if (caretAtStart_)
            SetSelectionRange(pane, range.end, range.start);
        else
            SetSelectionRange(pane, range.start, range.end);
        pane.Send(SCI_ENDUNDOACTION);
    }

    // A line that the selection only touches with its end isn't selected.
    int32_t FirstLine() const { return LineOfPosition(pane, range.start); }
    int32_t LastLine() const {
        const int32_t last = LineOfPosition(pane, range.end);
        return last > FirstLine() && range.end == LineStart(pane, last) ? last - 1 : last;
    }

    bool HasAt(int32_t position, const std::string& mark) const {
        return GetPaneRange(pane, position, position + Length(mark)) == mark;
    }
    void Insert(int32_t position, const std::string& mark) const {
        pane.Send(SCI_INSERTTEXT, position, mark.c_str());
    }
    static int32_t Length(const std::string& text) { return static_cast<int32_t>(text.size()); }

    const Pane& pane;
    TextRange range;

  private:
    bool caretAtStart_;
};

// Answers by how much the line has grown.
int32_t ToggleLineComment(const CommentedSelection& selection, int32_t start, int32_t end,
                          const std::string& mark) {
    const std::string markAndBlank = mark + " ";
    const std::string text = GetPaneRange(selection.pane, start, end);
    if (text.empty()) return 0;
    if (!text.starts_with(mark)) {
        selection.Insert(start, markAndBlank);
        return selection.Length(markAndBlank);
    }
    const int32_t length = selection.Length(text.starts_with(markAndBlank) ? markAndBlank : mark);
    selection.pane.Send(SCI_DELETERANGE, start, intptr_t{length});
    return -length;
}

}  // namespace

void ToggleBlockComment(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    const std::string key = "comment.block." + editor.language;
    const std::string mark = properties.Lookup(key);
    if (mark.empty())
        return Tell(editor, "Block comment variable '^0' is not defined in property files", key);
    const bool atLineStart =
        properties.LookupNumber("comment.block.at.line.start." + editor.language);

    CommentedSelection selection(editor);
    const Pane& pane = selection.pane;
    TextRange& range = selection.range;
    const int32_t first = selection.FirstLine(), last = selection.LastLine();
    const int32_t firstStart = LineStart(pane, first);
    for (int32_t line = first; line <= last; ++line) {
        const int32_t lineStart = LineStart(pane, line);
        const int32_t start = atLineStart ? lineStart : GetLineIndentPos(pane, line);
        const int32_t grown =
            ToggleLineComment(selection, start, lineStart + LineLength(pane, line), mark);
        range.end += grown;
        if (line == first) range.start += grown;
    }
    if (range.start >= firstStart) return;
    // What was selected of the first line went with the mark.
    if (range.start >= range.end - selection.Length(mark)) range.end = firstStart;
    range.start = firstStart;
}

void InsertBoxComment(ZedOVOved& editor) {
    const auto key = [&](const char* which) { return which + editor.language; };
    const std::string startKey = key("comment.box.start."), middleKey = key("comment.box.middle."),
                      endKey = key("comment.box.end.");
    const EditorPropertyFile& properties = editor.EditorProperties;
    std::string start = properties.Lookup(startKey), middle = properties.Lookup(middleKey);
    const std::string end = properties.Lookup(endKey);
    if (start.empty() || middle.empty() || end.empty())
        return Tell(editor,
                    "Box comment variables '^0', '^1' and '^2' are not defined in property files",
                    startKey, middleKey, endKey);
    start += ' ';
    middle += ' ';

    CommentedSelection selection(editor);
    const Pane& pane = selection.pane;
    TextRange& range = selection.range;
    const int32_t first = selection.FirstLine(), last = selection.LastLine();
    const int32_t lastEnd = LineStart(pane, last) + LineLength(pane, last);
    if (range.end > lastEnd) range.end = lastEnd;

    if (!selection.HasAt(LineStart(pane, first), start)) {
        selection.Insert(LineStart(pane, first), start);
        range.start += selection.Length(start);
        range.end += selection.Length(start);
    }
    if (first == last) {
        const int32_t lineEnd = LineStart(pane, first) + LineLength(pane, first);
        if (!selection.HasAt(lineEnd - selection.Length(end), end))
            selection.Insert(lineEnd, " " + end);
        return;
    }
    const auto addMiddle = [&](int32_t line) {
        if (selection.HasAt(LineStart(pane, line), middle)) return;
        selection.Insert(LineStart(pane, line), middle);
        range.end += selection.Length(middle);
    };
    for (int32_t line = first + 1; line < last; ++line) addMiddle(line);
    if (selection.HasAt(LineStart(pane, last), end)) return;
    addMiddle(last);
    const int32_t behind = LineStart(pane, last) + LineLength(pane, last);
    if (last + 1 == pane.Send(SCI_GETLINECOUNT))
        selection.Insert(behind, LineEnd(pane) + end);
    else if (!selection.HasAt(LineStart(pane, last + 1), end))
        selection.Insert(LineStart(pane, last + 1), end + LineEnd(pane));
}

namespace {

// False when the caret isn't in a word, or before one.
bool WidenToWord(const ZedOVOved& editor, const Pane& pane, TextRange& range) {
    const int32_t caret = range.start;
    GrabExtendedRange(editor, pane, range, IsLexerWordCharForSelection, false);
    return range.start < caret && caret < range.end;
}

}  // namespace

void InsertStreamComment(ZedOVOved& editor) {
    const std::string startKey = "comment.stream.start." + editor.language,
                      endKey = "comment.stream.end." + editor.language;
    const std::string start = editor.EditorProperties.Lookup(startKey),
                      end = editor.EditorProperties.Lookup(endKey);
    if (start.empty() || end.empty())
        return Tell(editor,
                    "Stream comment variables '^0' and '^1' are not defined in property files.",
                    startKey, endKey);
    const Pane& pane = editor.panes.editor;
    TextRange range = GetSelectionRange(pane);
    if (range.IsEmpty() && !WidenToWord(editor, pane, range)) return;
    CommentedSelection selection(editor);
    selection.Insert(range.end, " " + end);
    selection.Insert(range.start, start + " ");
    const int32_t moved = selection.Length(start) + 1;
    selection.range = {range.start + moved, range.end + moved};
}
