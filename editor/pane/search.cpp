#include "editor/pane/search.h"

#include <string_view>

#include "base/escapes.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/find_state.h"

namespace {

std::string AsInPane(const ZedOVOved& editor, const std::string& utf8) {
    const FindState& find = *editor.find;
    std::string text = editor.EncodeDialogText(utf8);
    if (find.escapes && find.regExp)
        UnescapeLowOctal(text);
    else if (find.escapes)
        UnescapeText(text, editor.options.codePage);
    return text;
}

std::string WordCharacters(const Pane& pane) {
    std::string characters(pane.Send(SCI_GETWORDCHARS), '\0');
    pane.Send(SCI_GETWORDCHARS, 0, characters.c_str());
    return characters;
}

// As it stands there, until it changes.
std::string_view TextInPane(const Pane& pane) {
    const intptr_t length = pane.Send(SCI_GETLENGTH);
    const auto text = reinterpret_cast<const char*>(pane.Send(SCI_GETRANGEPOINTER, 0, length));
    return {text, text ? static_cast<size_t>(length) : 0};
}

}  // namespace

Search::Search(ZedOVOved& editor)
    : pane_(editor.panes.editor),
      text_(AsInPane(editor, editor.find->what)),
      replacement_(AsInPane(editor, editor.find->replacement)),
      inStyle_(editor.find->inStyle),
      style_(editor.find->style) {
    const FindState& find = *editor.find;
    if (find.regExp) {
        const bool posix = editor.EditorProperties.LookupNumber("find.replace.regexp.posix") > 0;
        const Letters letters(editor.options.codePage, WordCharacters(pane_));
        expression_.emplace(text_, letters,
                            RegularExpression::Syntax{find.matchCase, find.wholeWord, posix});
    } else {
        pane_.Send(SCI_SETSEARCHFLAGS, (find.matchCase ? SCFIND_MATCHCASE : 0) |
                                           (find.wholeWord ? SCFIND_WHOLEWORD : 0));
    }
}

bool Search::FindInTarget(int32_t start, int32_t end, TextRange& match) {
    if (expression_) {
        if (!expression_->Search(TextInPane(pane_), start, end)) return false;
        const RegularExpression::Range found = expression_->Match();
        match = {static_cast<int32_t>(found.start), static_cast<int32_t>(found.end)};
        return true;
    }
    pane_.Send(SCI_SETTARGETSTART, start);
    pane_.Send(SCI_SETTARGETEND, end);
    if (pane_.Send(SCI_SEARCHINTARGET, text_.size(), text_.c_str()) < 0) return false;
    match = {static_cast<int32_t>(pane_.Send(SCI_GETTARGETSTART)),
             static_cast<int32_t>(pane_.Send(SCI_GETTARGETEND))};
    return true;
}

bool Search::SearchInTarget(int32_t start, int32_t end, TextRange& match) {
    const bool forwards = start <= end;
    while (FindInTarget(start, end, match)) {
        if (!inStyle_ || pane_.Send(SCI_GETSTYLEAT, match.start) == style_) return true;
        const bool atEnd = forwards ? match.start >= end : match.start <= end;
        if (atEnd) return false;
        if (forwards)
            start = static_cast<int32_t>(pane_.Send(SCI_POSITIONAFTER, match.start));
        else
            start = match.IsEmpty()
                        ? static_cast<int32_t>(pane_.Send(SCI_POSITIONBEFORE, match.start))
                        : match.start;
    }
    return false;
}

bool Search::Matches(const TextRange& text) {
    if (expression_)
        return expression_->Matches(
            TextInPane(pane_), {static_cast<size_t>(text.start), static_cast<size_t>(text.end)});
    TextRange match;
    return SearchInTarget(text.start, text.end, match) && match.start == text.start &&
           match.end == text.end;
}

std::string Search::Replacement() const {
    return expression_ ? expression_->Replacement(replacement_) : replacement_;
}

int32_t Search::Behind(const TextRange& match) const {
    return match.IsEmpty() ? static_cast<int32_t>(pane_.Send(SCI_POSITIONAFTER, match.end))
                           : match.end;
}
