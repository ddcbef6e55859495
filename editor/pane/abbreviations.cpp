/*
 * Puts longer texts into the document for short words looked up in the user's properties. Both
 * entry points build an Expansion, which resolves escapes, takes the bars out as marks and turns
 * leading tabs into indentation. They then call IndentFirstLine and shift their positions by its
 * answer before they insert. One replaces the word before the caret; the other splits the text at
 * its last mark and puts the halves around the selection.
 */
#include "editor/pane/abbreviations.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/encodings.h"
#include "base/escapes.h"
#include "base/utf8.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/indentation.h"
#include "editor/pane/pane_text.h"

namespace {

// In bytes of the document's text, not in characters.
constexpr size_t LongestAbbreviation = 32;

// The user may have written the abbreviations in either encoding.
std::string FindAbbreviation(const ZedOVOved& editor, const std::string& utf8) {
    const std::string text = editor.AbbreviationProperties.Lookup(utf8);
    return text.empty() ? editor.AbbreviationProperties.Lookup(WideToText(Utf8ToWide(utf8))) : text;
}

// An abbreviation's text as it goes into a line of the document.
class Expansion {
  public:
    struct Mark {
        int32_t offset;  // in the text
        int32_t indent;  // columns that the line has got from tabs
    };

    Expansion(const ZedOVOved& editor, std::string written, int32_t line, bool tabsIndent)
        : pane_(editor.panes.editor), tabsIndent_(tabsIndent) {
        size_ = static_cast<int32_t>(pane_.Send(SCI_GETINDENT));
        if (editor.EditorProperties.LookupNumber("indent.automatic"))
            lineIndent_ = GetLineIndent(pane_, line);
        if (!IsUtf8(written)) written = WideToUtf8(TextToWide(written.c_str()));
        // Escapes are resolved after this, in the document's code page, so that the loop below
        // meets real line ends and tabs and can step over whole characters.
        written = editor.EncodeDialogText(written);
        const uint32_t codePage = editor.options.codePage;
        UnescapeText(written, codePage);
        for (std::string_view rest = written; !rest.empty();) {
            const size_t length = FirstCharacterLength(rest, codePage);
            // From "a||b|c" comes the text "a|bc" with a mark at offset 3: the double bar adds one
            // bar and skips two, the single one adds nothing.
            const bool isBar = rest[0] == '|', isDouble = rest.starts_with("||");
            if (isBar && !isDouble)
                marks.push_back({Length(), indent_});
            else
                Add(rest.substr(0, length));
            rest.remove_prefix(isDouble ? 2 : length);
        }
    }

    int32_t Length() const { return static_cast<int32_t>(text.size()); }
    // Tabs before the first text move the line that it goes into. Answers by how much.
    int32_t IndentFirstLine(int32_t line) const {
        // Zero also covers texts without leading tabs, whose line is left untouched.
        if (!firstLineIndent_) return 0;
        const int32_t before = GetLineIndentPos(pane_, line);
        pane_.Send(SCI_SETLINEINDENTATION, line, intptr_t{lineIndent_ + firstLineIndent_});
        return GetLineIndentPos(pane_, line) - before;
    }

    std::string text;
    std::vector<Mark> marks;

  private:
    void Add(std::string_view character) {
        // Dropping "\r" lets "\r\n" and "\n" both give one line end, in the form that LineEnd
        // supplies.
        if (character == "\r") return;
        if (character == "\n") {
            text += LineEnd(pane_);
            lineStart_ = Length();
            indent_ = 0;
            atLineStart_ = true;
            IndentLine();
        } else if (character == "\t" && atLineStart_) {
            // The tab vanishes, but atLineStart_ stays true, so further tabs are dropped too.
            if (!tabsIndent_) return;
            indent_ += size_;
            IndentLine();
        } else {
            text += character;
            atLineStart_ = false;
        }
    }
    void IndentLine() {
        // The first line's indentation belongs to the document and not to this text, so it is
        // merely noted until IndentFirstLine applies it.
        if (lineStart_ < 0) {
            firstLineIndent_ = indent_;
            return;
        }
        // The indentation is built anew for the whole width, not appended to, since tabs and
        // spaces may combine differently. With a line indent of 4 and a size of 4, two tabs after
        // a line end make it 4, 8 and then 12 columns wide.
        text.resize(lineStart_);
        text += MakeIndentation(lineIndent_ + indent_,
                                static_cast<int32_t>(pane_.Send(SCI_GETTABWIDTH)),
                                !pane_.Send(SCI_GETUSETABS));
        // Such a mark stood within the indentation just replaced, so its offset no longer fits; it
        // moves to the end of the new one.
        for (Mark& mark : marks)
            if (mark.offset > lineStart_) mark.offset = Length();
    }

    const Pane& pane_;
    const bool tabsIndent_;
    int32_t size_ = 0, lineIndent_ = 0, firstLineIndent_ = 0;
    int32_t lineStart_ = -1;  // in the text; -1: still in the first line
    int32_t indent_ = 0;
    bool atLineStart_ = true;
};

// Answers by how much the text up to `end` has grown.
int32_t IndentLinesBelow(const Pane& pane, int32_t start, int32_t end, int32_t columns) {
    if (!columns) return 0;
    int32_t grown = 0;
    const int32_t last = LineOfPosition(pane, end);
    // The first line is left out: its beginning stands before the selected text.
    for (int32_t line = LineOfPosition(pane, start) + 1; line <= last; ++line) {
        const int32_t before = GetLineIndentPos(pane, line);
        pane.Send(SCI_SETLINEINDENTATION, line, intptr_t{GetLineIndent(pane, line) + columns});
        // Measured in positions and not taken from `columns`, because a tab may cover several
        // columns with one byte.
        grown += GetLineIndentPos(pane, line) - before;
    }
    return grown;
}

}  // namespace

void ExpandAbbreviation(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const int32_t caret = static_cast<int32_t>(pane.Send(SCI_GETCURRENTPOS));
    const std::string before = CopyLineText(pane, -1, CaretOffsetInLine(pane));
    std::string_view abbreviation = before;
    const auto find = [&] {
        return FindAbbreviation(editor, editor.DecodeDialogText(std::string(abbreviation)));
    };
    // Takes characters off the front until the rest is known, so the longest known ending wins:
    // for "x for" it tries "x for", " for" and "for". Endings above the limit are cut without a
    // lookup, and whole characters go so that none is split.
    while (!abbreviation.empty() && (abbreviation.size() > LongestAbbreviation || find().empty()))
        abbreviation.remove_prefix(FirstCharacterLength(abbreviation, editor.options.codePage));
    if (abbreviation.empty()) return editor.SignalWarning(Warning::NotFound);

    const int32_t line = CaretLine(pane);
    const Expansion expansion(editor, find(), line, true);
    const UndoGroup undo(pane);
    const int32_t length = static_cast<int32_t>(abbreviation.size());
    // The word moves along with its line. With the caret at 10, a word of 3 bytes and a line moved
    // by 4, it now starts at 11.
    const int32_t start = caret - length + expansion.IndentFirstLine(line);
    pane.Send(SCI_DELETERANGE, start, intptr_t{length});
    pane.Send(SCI_INSERTTEXT, start, expansion.text.c_str());
    pane.Send(SCI_GOTOPOS, start + (expansion.marks.empty() ? expansion.Length()
                                                            : expansion.marks.front().offset));
}

void InsertAbbreviation(ZedOVOved& editor) {
    const std::string written = FindAbbreviation(editor, editor.ShowInsertAbbreviationDialog());
    if (written.empty()) return;
    const Pane& pane = editor.panes.editor;
    TextRange selected = GetSelectionRange(pane);
    const int32_t line = LineOfPosition(pane, selected.start);
    const Expansion expansion(editor, written, line,
                              editor.EditorProperties.LookupNumber("indent.automatic"));
    const auto& marks = expansion.marks;
    // Without a mark the whole text goes before the selection, and the lines below get no further
    // indentation.
    const Expansion::Mark place =
        marks.empty() ? Expansion::Mark{expansion.Length(), 0} : marks.back();

    const UndoGroup undo(pane);
    const int32_t moved = expansion.IndentFirstLine(line);
    const int32_t start = selected.start + moved;
    pane.Send(SCI_INSERTTEXT, start, expansion.text.substr(0, place.offset).c_str());
    selected = {start + place.offset, selected.end + moved + place.offset};
    // This must come before the second half is inserted, as that goes to the end of the selected
    // text, which the indentation pushes on.
    selected.end += IndentLinesBelow(pane, selected.start, selected.end, place.indent);
    pane.Send(SCI_INSERTTEXT, selected.end, expansion.text.substr(place.offset).c_str());
    // With several marks the caret goes to the first. It lies in the first half, so neither the
    // indenting nor the second insertion has moved it. Otherwise the text stays selected.
    if (marks.size() > 1) selected.start = selected.end = start + marks.front().offset;
    SetSelectionRange(pane, selected.start, selected.end);
}
