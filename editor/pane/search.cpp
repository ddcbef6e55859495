#include "editor/pane/search.h"

#include <algorithm>
#include <string_view>

#include "base/encodings.h"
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

int32_t SearchFlags(const ZedOVOved& editor) {
    const FindState& find = *editor.find;
    return (find.matchCase ? SCFIND_MATCHCASE : 0) | (find.wholeWord ? SCFIND_WHOLEWORD : 0) |
           (find.regExp ? SCFIND_REGEXP : 0) |
           (editor.EditorProperties.LookupNumber("find.replace.regexp.posix") > 0 ? SCFIND_POSIX
                                                                                  : 0);
}

bool HasPartsToMatch(std::string_view expression, uint32_t codePage) {
    bool inSet = false, isLong = false;  // the last character has several bytes
    while (!expression.empty()) {
        const char first = expression[0];
        if (isLong && (inSet || first == '*' || first == '+' || first == '?')) return true;
        size_t length = FirstCharacterLength(expression, codePage);
        isLong = length > 1 || (codePage == SC_CP_UTF8 && static_cast<uint8_t>(first) >= 0x80);
        if (length == 1 && first == '[') inSet = true;
        if (length == 1 && first == ']') inSet = false;
        if (first == '\\') length = 2;
        expression.remove_prefix(std::min(length, expression.size()));
    }
    return false;
}

}  // namespace

Search::Search(ZedOVOved& editor)
    : pane_(editor.panes.editor),
      text_(AsInPane(editor, editor.find->what)),
      replacement_(AsInPane(editor, editor.find->replacement)),
      regExp_(editor.find->regExp),
      wouldMatchParts_(regExp_ && HasPartsToMatch(text_, editor.options.codePage)),
      inStyle_(editor.find->inStyle),
      style_(editor.find->style) {
    pane_.Send(SCI_SETSEARCHFLAGS, SearchFlags(editor));
}

bool Search::SearchInTarget(int32_t start, int32_t end, TextRange& match) const {
    const bool forwards = start <= end;
    for (;;) {
        pane_.Send(SCI_SETTARGETSTART, start);
        pane_.Send(SCI_SETTARGETEND, end);
        if (pane_.Send(SCI_SEARCHINTARGET, text_.size(), text_.c_str()) < 0) return false;
        match = {static_cast<int32_t>(pane_.Send(SCI_GETTARGETSTART)),
                 static_cast<int32_t>(pane_.Send(SCI_GETTARGETEND))};
        const bool isWhole = !regExp_ || !BeginsInCharacter(match);
        if (isWhole && (!inStyle_ || pane_.Send(SCI_GETSTYLEAT, match.start) == style_))
            return true;
        const bool atEnd = forwards ? match.start >= end : match.start <= end;
        if (atEnd) return false;
        if (forwards)
            start = static_cast<int32_t>(pane_.Send(SCI_POSITIONAFTER, match.start));
        else
            start = match.IsEmpty()
                        ? static_cast<int32_t>(pane_.Send(SCI_POSITIONBEFORE, match.start))
                        : match.start;
    }
}

bool Search::BeginsInCharacter(const TextRange& match) const {
    return match.start > 0 &&
           pane_.Send(SCI_POSITIONAFTER, pane_.Send(SCI_POSITIONBEFORE, match.start)) > match.start;
}

int32_t Search::Replace() const {
    return static_cast<int32_t>(pane_.Send(regExp_ ? SCI_REPLACETARGETRE : SCI_REPLACETARGET,
                                           replacement_.size(), replacement_.c_str()));
}

bool Search::Matches(const TextRange& text) const {
    TextRange match;
    return SearchInTarget(text.start, text.end, match) && match.start == text.start &&
           match.end == text.end;
}

int32_t Search::Behind(const TextRange& match) const {
    return match.IsEmpty() ? static_cast<int32_t>(pane_.Send(SCI_POSITIONAFTER, match.end))
                           : match.end;
}

int32_t Search::RestBehind(const TextRange& match) const {
    if (regExp_ && text_.starts_with('^'))
        return LineStart(pane_, LineOfPosition(pane_, match.end) + 1) - match.end;
    const bool isInWord = regExp_ && text_.starts_with("\\<") &&
                          pane_.Send(SCI_WORDSTARTPOSITION, match.end, true) < match.end;
    return isInWord ? pane_.Send(SCI_WORDENDPOSITION, match.end, true) - match.end : 0;
}
