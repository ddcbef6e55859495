// One search: a text as the document has it, and how it is to match. Every match becomes the
// component's target, which a replacement takes the place of.
#pragma once

#include <cstdint>
#include <string>

#include "editor/pane/pane_text.h"

class ZedOVOved;

class Search {
  public:
    // The editor's `find`, with its escapes resolved.
    explicit Search(ZedOVOved& editor);

    bool IsEmpty() const { return text_.empty(); }
    // In regular expressions the component compares bytes. Of a letter that has several, a set such
    // as "[ä]" or a repetition would match parts, and so find other letters.
    bool WouldMatchParts() const { return wouldMatchParts_; }
    static constexpr char PartsMessage[] =
        "In this encoding a regular expression can't have letters beyond A to Z in a set, nor "
        "repeat them.";
    const std::string& Text() const { return text_; }
    // A start behind the end searches backwards. False when there is no match.
    bool SearchInTarget(int32_t start, int32_t end, TextRange& match) const;
    // Puts the replacement in place of the target; answers its length.
    int32_t Replace() const;
    // Is this text a match? It becomes the target then.
    bool Matches(const TextRange& text) const;
    // Where to look on behind a match. An empty one would be found again and again.
    int32_t Behind(const TextRange& match) const;
    // An expression such as "^ " matches once in a line, and "\<a" once in a word, even when what
    // follows has moved to the start: the length of the rest of that line or word.
    int32_t RestBehind(const TextRange& match) const;

  private:
    bool BeginsInCharacter(const TextRange& match) const;

    const Pane& pane_;
    std::string text_, replacement_;
    bool regExp_, wouldMatchParts_, inStyle_;
    int32_t style_;
};
