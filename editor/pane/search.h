// One search: a text as the document has it, and how it is to match. The editing component finds
// plain texts, and `RegularExpression` all others.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "editor/pane/pane_text.h"
#include "editor/pane/regular_expression.h"

class ZedOVOved;

class Search {
  public:
    // The editor's `find`, with its escapes resolved.
    explicit Search(ZedOVOved& editor);

    bool IsEmpty() const { return text_.empty(); }
    // Such as "^ ", which can be in every line but once.
    bool IsOfLineStarts() const { return expression_ && text_.starts_with('^'); }
    bool IsEveryLineStart() const { return expression_ && text_ == "^"; }

    // A start behind the end searches backwards. False when there is no match.
    bool SearchInTarget(int32_t start, int32_t end, TextRange& match);
    // Is this text a match?
    bool Matches(const TextRange& text);
    // What is to take the place of the last match.
    std::string Replacement() const;
    // Where to look on behind a match. An empty one would be found again and again.
    int32_t Behind(const TextRange& match) const;

  private:
    bool FindInTarget(int32_t start, int32_t end, TextRange& match);

    const Pane& pane_;
    std::string text_, replacement_;
    std::optional<RegularExpression> expression_;
    bool inStyle_;
    int32_t style_;
};
