// Brings the lexers and a pane of the editing component together. The component knows neither of
// the languages, so the pane has its container's lexer (SCI_SETLEXER 0), and asks for colours when
// it is about to paint: that is SCN_STYLENEEDED.
#pragma once

#include "editor/lexers/lexer.h"

class Pane;
class ZedOVOved;

class PaneLexer {
  public:
    // For the current file and its language ("lexer."), from the property files.
    void ReadSettings(const ZedOVOved& editor);
    // Otherwise the component may have a lexer for the language.
    bool HasOwnLexer() const { return rules_; }
    bool WordsMindCase() const { return !rules_ || rules_->wordsMindCase; }
    // `position` is that of the notification.
    void StyleNeeded(const Pane& pane, int position) const;

  private:
    const LexerRules* rules_ = nullptr;
    LexerSettings settings_;
};

// An extension may colour the files that have no language.
void StyleByExtension(ZedOVOved& editor, int position);
