/*
 * Works out indentation in columns from the blocks around a line and writes it into the editor
 * pane. A line is cut into pieces of one style, these are matched with the language's block words
 * to give the line a state, and the nearest state at or above a line yields the width. Typing
 * comes in through KeepIndentation, which copies the width above, or AutoIndent, which uses that
 * search. Since states rest on styles, lines have to be coloured before they are classified.
 */
#include "editor/pane/indentation.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "base/ascii_case.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_lexer.h"
#include "editor/pane/pane_text.h"

namespace {

constexpr size_t MostParts = 20;       // looked at in a line
constexpr int32_t WidestIndent = 999;  // wider ones are no indentation but a layout

bool IsLetter(char character) {
    return isalpha(static_cast<uint8_t>(character)) && !(character & 0x80);
}

// Words stand between blanks, and mean what they mean to the language; else the first character is
// a symbol.
bool StyleWordSetIncludes(const ZedOVOved& editor, const StyleWordSet& set, std::string_view text) {
    const std::string_view words = set.words;
    if (words.empty()) return false;
    // A symbol may stand anywhere in the piece, as neighbours of one style run together: "})"
    // contains "}". A word has to be the whole piece.
    if (!IsLetter(words[0])) return text.find(words[0]) != text.npos;
    const bool mindsCase = editor.lexer->WordsMindCase();
    for (size_t start = 0; start < words.size();) {
        const size_t end = std::min(words.find(' ', start), words.size());
        const std::string_view word = words.substr(start, end - start);
        if (mindsCase ? word == text : EqualAsciiNoCase(word, text)) return true;
        start = end + 1;
    }
    return false;
}

bool IsSymbol(const StyleWordSet& set) {
    return set.words.size() == 1;
}

// What stands in this style, each piece for itself.
std::vector<std::string> CollectStyledParts(const Pane& pane, int32_t line, int32_t style,
                                            size_t capacity) {
    std::vector<std::string> parts;
    const int32_t start = LineStart(pane, line), end = LineStart(pane, line + 1);
    const std::string text = GetPaneRange(pane, start, end);
    bool inPart = false;
    for (int32_t i = 0; i < static_cast<int32_t>(text.size()); ++i) {
        const bool belongs = pane.Send(SCI_GETSTYLEAT, start + i) == style;
        if (belongs && !inPart) {
            // Checked when another piece begins, so the last one kept is still whole.
            if (parts.size() == capacity) break;
            parts.emplace_back();
        }
        if (belongs) parts.back() += text[i];
        inPart = belongs;
    }
    return parts;
}

// What was typed last may not have its colours yet.
void ColourUpTo(const Pane& pane, int32_t line) {
    if (line < 0) return;
    const intptr_t coloured = pane.Send(SCI_GETENDSTYLED);
    const int32_t end = LineStart(pane, line + 1);
    if (coloured < end) pane.Send(SCI_COLOURISE, coloured, intptr_t{end});
}

}  // namespace

// Later findings overwrite earlier ones, so the words or symbols of blocks count more than a
// statement's keyword, and the last matching piece decides. With braces, "} else {" ends as
// BlockStart, and so does a piece "}{", because the opening is tested after the closing.
IndentState ClassifyIndentLine(const ZedOVOved& editor, int32_t line) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    IndentState state = IndentState::None;
    for (const std::string& part :
         CollectStyledParts(pane, line, options.statementIndent.style, MostParts))
        if (StyleWordSetIncludes(editor, options.statementIndent, part))
            state = IndentState::KeywordStart;
    for (const std::string& part :
         CollectStyledParts(pane, line, options.blockEnd.style, MostParts)) {
        if (StyleWordSetIncludes(editor, options.blockEnd, part)) state = IndentState::BlockEnd;
        if (StyleWordSetIncludes(editor, options.blockStart, part)) state = IndentState::BlockStart;
    }
    return state;
}

// Goes up from the line itself to the first one with a state. With steps of 4, "{" at column 8
// gives 12, or 8 where opening braces are indented themselves; "}" at 8 gives 8, or 4 where
// closing ones are.
int32_t BlockIndentFor(const ZedOVOved& editor, int32_t line) {
    if (line < 0) return 0;
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    if (options.statementIndent.words.empty() && options.blockStart.words.empty() &&
        options.blockEnd.words.empty())
        return GetLineIndent(pane, line);
    ColourUpTo(pane, line);
    const int32_t size = static_cast<int32_t>(pane.Send(SCI_GETINDENT));
    // A lookback of 20 means up to 21 lines, this one included. If none of them has a state, the
    // line's own width is used.
    const int32_t limit = std::max(line - options.statementLookback, 0);
    for (int32_t back = line; back >= limit; --back) {
        const IndentState state = ClassifyIndentLine(editor, back);
        if (state == IndentState::None) continue;
        const int32_t indent = GetLineIndent(pane, back);
        if (state == IndentState::BlockStart) return options.indentOpening ? indent : indent + size;
        if (state == IndentState::BlockEnd)
            return options.indentClosing ? std::max(indent - size, 0) : indent;
        // A keyword such as "if" indents just the line below it. Found further up, its single
        // statement is over, and the width goes back to the keyword's.
        return back == line ? indent + size : indent;
    }
    return GetLineIndent(pane, line);
}

void KeepIndentation(ZedOVOved& editor, char typed) {
    const Pane& pane = editor.panes.editor;
    // With line ends of two characters only the second one counts, so the work is done once.
    if (typed != (pane.Send(SCI_GETEOLMODE) == SC_EOL_CR ? '\r' : '\n')) return;
    const int32_t line = CaretLine(pane);
    int32_t above = line - 1;
    if (editor.EditorProperties.LookupNumber("indent.automatic"))
        while (above >= 0 && LineLength(pane, above) == 0) --above;
    const int32_t indent = above < 0 ? 0 : GetLineIndent(pane, above);
    if (indent > 0) SetLineIndent(pane, line, indent);
}

namespace {

// "EndIf" on the line that was just finished: it goes where its block began.
void OutdentFinishedBlock(ZedOVOved& editor, int32_t line, int32_t size) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    if (options.indentClosing || IsSymbol(options.blockEnd) || line < 0) return;
    const auto parts = CollectStyledParts(pane, line, options.blockEnd.style, 1);
    if (!parts.empty() && StyleWordSetIncludes(editor, options.blockEnd, parts[0]))
        SetLineIndent(pane, line, BlockIndentFor(editor, line - 1) - size);
}

}  // namespace

void AutoIndent(ZedOVOved& editor, char typed) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    const int32_t caret = GetSelectionRange(pane).start;
    const int32_t line = CaretLine(pane), start = LineStart(pane, line);
    const int32_t size = static_cast<int32_t>(pane.Send(SCI_GETINDENT));
    ColourUpTo(pane, line - 1);
    // The typed character stands at caret - 1, so this asks whether only blanks come before it. A
    // brace behind other text leaves the line as it is.
    const auto isFirst = [&] { return IsBlankRange(pane, start, caret - 1); };
    const auto isThe = [&](const StyleWordSet& set) {
        return IsSymbol(set) && typed == set.words[0];
    };
    if (isThe(options.blockEnd)) {
        if (!options.indentClosing && isFirst())
            SetLineIndent(pane, line, BlockIndentFor(editor, line - 1) - size);
    } else if (!IsSymbol(options.blockEnd) && typed == ' ') {
        return;
    } else if (isThe(options.blockStart)) {
        // After "if" at 4 the new line had got 8, and the brace takes it back to 4. Without a
        // keyword above, the brace stays where it was typed.
        if (!options.indentOpening && line > 0 &&
            ClassifyIndentLine(editor, line - 1) == IndentState::KeywordStart && isFirst())
            SetLineIndent(pane, line, BlockIndentFor(editor, line - 1) - size);
    } else if ((typed == '\r' || typed == '\n') && caret == start) {
        // The finished line has to move first, as the width of the new one is worked out from it.
        OutdentFinishedBlock(editor, line - 1, size);
        SetLineIndent(pane, line, BlockIndentFor(editor, line - 1));
    }
}

std::string MakeIndentation(int32_t columns, int32_t tabSize, bool spacesOnly) {
    // A tab size of 0 can't be divided by, so it gives blanks. With tabs of 4, 10 columns become
    // two tabs and two blanks.
    if (spacesOnly || tabSize <= 0) return std::string(std::max(columns, 0), ' ');
    return std::string(columns / tabSize, '\t') + std::string(columns % tabSize, ' ');
}

void ConvertLineIndentation(ZedOVOved& editor, int32_t tabSize, bool useTabs) {
    const Pane& pane = editor.panes.editor;
    if (tabSize <= 0) tabSize = static_cast<int32_t>(pane.Send(SCI_GETTABWIDTH));
    const UndoGroup undo(pane);
    const int32_t lines = static_cast<int32_t>(pane.Send(SCI_GETLINECOUNT));
    for (int32_t line = 0; line < lines; ++line) {
        const int32_t indent = GetLineIndent(pane, line);
        if (indent > WidestIndent) continue;
        const int32_t start = LineStart(pane, line), end = GetLineIndentPos(pane, line);
        const std::string wanted = MakeIndentation(indent, tabSize, !useTabs);
        // Lines that are right already are left out, so they add nothing to the undo history.
        if (GetPaneRange(pane, start, end) == wanted) continue;
        pane.Send(SCI_SETTARGETSTART, start);
        pane.Send(SCI_SETTARGETEND, end);
        pane.Send(SCI_REPLACETARGET, wanted.size(), wanted.c_str());
    }
}
