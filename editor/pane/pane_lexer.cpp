/*
 * Puts the pane behind the LexedDocument interface, so that text is read and styles and fold
 * levels are written without knowledge of the component's messages. A request names the position
 * up to which styles are needed; where to begin comes from what the component has styled so far.
 * PaneLexer uses the rules found for the language, while StyleByExtension hands the work to an
 * extension.
 */
#include "editor/pane/pane_lexer.h"

#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"

namespace {

class PaneDocument : public LexedDocument {
  public:
    // The code page is read once and the pane is held by reference, so an object serves a single
    // request and isn't kept.
    explicit PaneDocument(const Pane& pane)
        : pane_(pane), codePage_(static_cast<uint32_t>(pane.Send(SCI_GETCODEPAGE))) {}

    int Length() const override { return Ask(SCI_GETLENGTH); }
    int LineOf(int position) const override { return Ask(SCI_LINEFROMPOSITION, position); }
    int LineStart(int line) const override {
        // A line behind the last one starts at the end of the text, so the last line has an end
        // like the others.
        return line < Ask(SCI_GETLINECOUNT) ? Ask(SCI_POSITIONFROMLINE, line) : Length();
    }
    std::string Text(int start, int end) const override {
        // The pointer leads into the component's own memory and holds only until the next change,
        // so the text is copied.
        auto text = reinterpret_cast<const char*>(
            pane_.Send(SCI_GETRANGEPOINTER, start, intptr_t{end - start}));
        return text ? std::string(text, end - start) : std::string();
    }
    uint8_t StyleAt(int position) const override {
        return static_cast<uint8_t>(Ask(SCI_GETSTYLEAT, position));
    }
    int LevelOf(int line) const override { return Ask(SCI_GETFOLDLEVEL, line); }
    void SetStyles(int start, const std::string& styles) override {
        // The start has to be set first: the styles are written from there, one byte for each byte
        // of text.
        pane_.Send(SCI_STARTSTYLING, start, intptr_t{0xFF});
        pane_.Send(SCI_SETSTYLINGEX, styles.size(), styles.data());
    }
    void SetLevel(int line, int level) override {
        pane_.Send(SCI_SETFOLDLEVEL, line, intptr_t{level});
    }
    bool IsLeadByte(uint8_t byte) const override {
        // Code page 0 means single bytes to the component, but the system's code page to Windows,
        // so it is ruled out first.
        return codePage_ && codePage_ != SC_CP_UTF8 && IsDBCSLeadByteEx(codePage_, byte);
    }

  private:
    int Ask(uint32_t message, int argument = 0) const {
        return static_cast<int>(pane_.Send(message, argument));
    }

    const Pane& pane_;
    const uint32_t codePage_;
};

}  // namespace

void PaneLexer::ReadSettings(const ZedOVOved& editor) {
    rules_ = FindLexer(editor.language);
    const EditorPropertyFile& settings = editor.EditorProperties;
    constexpr const char* KeywordKeys[] = {"keywords.", "keywords2.", "keywords3.", "keywords4."};
    for (size_t list = 0; list < std::size(KeywordKeys); ++list)
        settings_.keywords[list] = WordList(editor.ByFile(KeywordKeys[list]));
    settings_.directiveEndsAtBlank = settings.LookupNumber("styling.within.preprocessor");
    settings_.fold = settings.LookupNumber("fold");
    settings_.foldComments = settings.LookupNumber("fold.comment");
    settings_.foldCompact = settings.LookupNumber("fold.compact", 1);
    settings_.foldAtElse = settings.LookupNumber("fold.at.else");
}

void StyleByExtension(ZedOVOved& editor, int position) {
    if (!editor.extension) return;
    const Pane& pane = editor.panes.editor;
    PaneDocument document(pane);
    const int styled = static_cast<int>(pane.Send(SCI_GETENDSTYLED));
    // Styling may have ended within a line, so it starts over at the line's beginning, and the
    // style before that tells what goes on from above, such as a comment. If it ended at 120 in a
    // line from 100, and 180 is asked for, the extension gets start 100, length 80 and the style
    // at 99.
    const int start = document.LineStart(document.LineOf(styled));
    const int style = start ? document.StyleAt(start - 1) : 0;
    editor.Tell(&Extension::StyleNeeded, start, position - start, style, document);
}

void PaneLexer::StyleNeeded(const Pane& pane, int position) const {
    if (!rules_) return;
    PaneDocument document(pane);
    StyleLines(document, *rules_, settings_, static_cast<int>(pane.Send(SCI_GETENDSTYLED)),
               position);
}
