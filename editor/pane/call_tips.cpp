#include "editor/pane/call_tips.h"

#include <algorithm>

#include "editor/core/zed_ovoved.h"
#include "editor/lexers/characters.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/typing_state.h"

namespace {

constexpr char UpArrow = '\001', DownArrow = '\002';  // the component draws them

bool Has(const std::string& characters, char character) {
    return character && characters.find(character) != characters.npos;
}

// The end of the function's name: out of the innermost open bracket before the caret, and over the
// blanks before it. 0 when there is none.
size_t FindNameEnd(const EditorOptions& options, const std::string& line, size_t caret) {
    size_t at = caret;
    do {
        int32_t brackets = 0;
        while (at > 0 && (brackets || !Has(options.callTipParametersStart, line[at - 1]))) {
            --at;
            brackets += Has(options.callTipParametersEnd, line[at]);
            brackets -= Has(options.callTipParametersStart, line[at]);
        }
        if (at == 0) return 0;
        --at;
        while (at > 0 && IsBlank(line[at - 1])) --at;
    } while (at > 0 && !Has(options.callTipWordCharacters, line[at - 1]));
    return at;
}

char Separator(const EditorOptions& options) {
    return options.callTipParametersStart.c_str()[0];
}

void AddArrows(std::string& definition, const std::string& end, bool hasOthers) {
    if (hasOthers) definition.insert(0, 1, UpArrow);
    if (end.empty()) {
        if (hasOthers) definition.insert(1, 1, DownArrow);
        return;
    }
    const size_t found = definition.find(end);
    if (found == definition.npos) return;
    const size_t behind = found + end.size();
    const bool goesOn = found > 1 && behind < definition.size();
    if (goesOn)
        definition.insert(behind, hasOthers ? std::string{'\n', DownArrow} : "\n");
    else if (hasOthers)
        definition += std::string{'\n', DownArrow};
}

void ShowCallTipDefinition(ZedOVOved& editor) {
    const EditorOptions& options = editor.options;
    CallTip& tip = editor.typing->tip;
    const ApiWordList::Query query{tip.word, options.callTipIgnoreCase};
    const std::string names = editor.api->NearestWords(query, Separator(options), true);
    if (names.empty()) return;
    tip.entries = static_cast<int32_t>(std::ranges::count(names, ' ')) + 1;
    tip.definition = editor.api->NearestWord(query, options.callTipWordCharacters, tip.entry);
    if (tip.definition.empty()) return;
    AddArrows(tip.definition, options.callTipEndDefinition, tip.entries > 1);
    const int32_t start = tip.position - static_cast<int32_t>(tip.word.size());
    editor.panes.editor.Send(SCI_CALLTIPSHOW, std::max(start, 0), tip.definition.c_str());
    UpdateCallTipHighlight(editor);
}

}  // namespace

void OpenCallTip(ZedOVOved& editor) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    const std::string text = GetPaneLine(pane, CaretLine(pane));
    const std::string line = WithoutSecondBytes(text, options.codePage);
    const size_t caret = std::min<size_t>(CaretOffsetInLine(pane), line.size());
    CallTip& tip = editor.typing->tip;
    tip.entry = 0;
    tip.word.clear();
    const size_t end = FindNameEnd(options, line, caret);
    if (end == 0) return;
    size_t start = end;
    while (start > 0 && Has(options.callTipWordCharacters, line[start - 1])) --start;
    tip.word = text.substr(start, end - start);
    tip.wordStart = static_cast<int32_t>(start);
    tip.definition.clear();
    tip.position = static_cast<int32_t>(pane.Send(SCI_GETCURRENTPOS) - (caret - end));
    ShowCallTipDefinition(editor);
}

void UpdateCallTipHighlight(ZedOVOved& editor) {
    const EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    const CallTip& tip = editor.typing->tip;
    const std::string line =
        WithoutSecondBytes(GetPaneLine(pane, CaretLine(pane)), options.codePage);
    const size_t caret = std::min<size_t>(CaretOffsetInLine(pane), line.size());
    int32_t brackets = 0, separators = 0;
    for (size_t i = tip.wordStart; i < caret; ++i) {
        if (Has(options.callTipParametersStart, line[i]))
            ++brackets;
        else if (Has(options.callTipParametersEnd, line[i]) && brackets > 0)
            --brackets;
        else if (Has(options.callTipParametersSeparators, line[i]) && brackets == 1)
            ++separators;
    }

    const std::string& definition = tip.definition;
    const auto ends = [&](size_t at) { return Has(options.callTipParametersEnd, definition[at]); };
    const auto parts = [&](size_t at) {
        return Has(options.callTipParametersSeparators, definition[at]);
    };
    size_t start =
        std::min(definition.find_first_of(options.callTipParametersStart) + 1, definition.size());
    // More arguments may have been typed than there are parameters.
    while (separators > 0 && start < definition.size() && !ends(start))
        separators -= parts(start++);
    if (start < definition.size() && parts(start)) ++start;
    size_t end = start;
    while (end < definition.size() && !parts(end) && !ends(end)) ++end;
    pane.Send(SCI_CALLTIPSETHLT, start, static_cast<intptr_t>(end));
}

void HandleCallTipClick(ZedOVOved& editor, int32_t arrow) {
    CallTip& tip = editor.typing->tip;
    if (arrow == UpArrow && tip.entry > 0)
        --tip.entry;
    else if (arrow == DownArrow && tip.entry + 1 < tip.entries)
        ++tip.entry;
    else
        return;
    ShowCallTipDefinition(editor);
}
