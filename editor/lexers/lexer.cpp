/*
 * Restyles a range widened to whole lines and then sets their fold levels. Colouring goes first
 * because folding reads the fresh styles. Both start from what the document holds for the text
 * above: the style of the character before, and the high half of the previous line's level.
 */
#include "editor/lexers/lexer.h"

#include <algorithm>

#include "editor/lexers/characters.h"

WordList::WordList(std::string_view text) {
    while (!text.empty()) {
        auto end = std::find_if(text.begin(), text.end(), IsBlank);
        if (end != text.begin()) words_.emplace(text.begin(), end);
        text = end == text.end() ? std::string_view() : std::string_view(end + 1, text.end());
    }
}

void StyleLines(LexedDocument& document, const LexerRules& rules, const LexerSettings& settings,
                int start, int end) {
    int line = document.LineOf(start);
    start = document.LineStart(line);
    // For an empty range, `end - 1` would lie before `start`, perhaps on the line above; the
    // maximum keeps the line of `start` in the range.
    end = document.LineStart(document.LineOf(std::max(start, end - 1)) + 1);
    uint8_t styleBefore = start > 0 ? document.StyleAt(start - 1) : ScriptStyle::Default;

    std::string text = document.Text(start, end);
    std::string styles = ColourText(rules, settings, text, styleBefore, &document);
    if (!styles.empty()) document.SetStyles(start, styles);
    if (!settings.fold) return;

    int level = line > 0 ? document.LevelOf(line - 1) >> 16 : FoldLevel::Base;
    for (int word : FoldText(rules, settings, text, styles, styleBefore, level)) {
        if (document.LevelOf(line) != word) document.SetLevel(line, word);
        ++line;
    }
    // An empty last line has no text to fold, but it may be in a block that is still open.
    if (line == 0 || end != document.Length() || document.LineOf(end) != line) return;
    level = document.LevelOf(line - 1) >> 16;
    int word = level | level << 16 | (settings.foldCompact ? FoldLevel::Blank : 0);
    if (document.LevelOf(line) != word) document.SetLevel(line, word);
}
