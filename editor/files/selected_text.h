// The selected text of the current buffer, to be replaced later: by what a tool makes of it. The
// user may meanwhile write, select something else, and show or close files.
#pragma once

#include <cstdint>
#include <string>

#include "base/file_path.h"
#include "editor/pane/pane_text.h"

class ZedOVOved;

class SelectedText {
  public:
    explicit SelectedText(const ZedOVOved& editor);
    // False when its text has changed, can't be changed, or isn't open any more.
    bool Replace(ZedOVOved& editor, const std::string& text) const;

  private:
    bool ReplaceInShown(const ZedOVOved& editor, const std::string& text) const;

    intptr_t document_;
    FilePath path_;
    std::string all_;  // the whole document
    TextRange range_;
    intptr_t mode_;  // such as a rectangle
};
