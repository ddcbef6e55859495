#include "editor/pane/typing.h"

#include <algorithm>
#include <vector>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/call_tips.h"
#include "editor/pane/completion.h"
#include "editor/pane/indentation.h"
#include "editor/pane/macros.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/typing_state.h"
#include "editor/tools/command_queue.h"

namespace {

bool Has(const std::string& characters, char character) {
    return character && characters.find(character) != characters.npos;
}

void TypeInCallTip(ZedOVOved& editor, char typed) {
    const EditorOptions& options = editor.options;
    int32_t& brackets = editor.typing->tip.brackets;
    if (Has(options.callTipParametersEnd, typed)) {
        if (--brackets < 1)
            editor.panes.editor.Send(SCI_CALLTIPCANCEL);
        else
            OpenCallTip(editor);
    } else if (Has(options.callTipParametersStart, typed)) {
        ++brackets;
        OpenCallTip(editor);
    } else {
        UpdateCallTipHighlight(editor);
    }
}

void TypeInList(ZedOVOved& editor, char typed) {
    const EditorOptions& options = editor.options;
    int32_t& brackets = editor.typing->tip.brackets;
    if (Has(options.callTipParametersStart, typed)) {
        ++brackets;
        OpenCallTip(editor);
    } else if (Has(options.callTipParametersEnd, typed)) {
        --brackets;
    } else if (Has(options.wordCharacters, typed)) {
        if (editor.typing->listOpenedByTyping) StartWordCompletion(editor, true);
    } else {
        editor.panes.editor.Send(SCI_AUTOCCANCEL);
        if (Has(options.autoCompleteStartCharacters, typed)) StartApiCompletion(editor);
    }
}

void TypeInText(ZedOVOved& editor, char typed) {
    const EditorOptions& options = editor.options;
    if (Has(options.callTipParametersStart, typed)) {
        editor.typing->tip.brackets = 1;
        OpenCallTip(editor);
        return;
    }
    editor.typing->listOpenedByTyping = false;
    if (options.indentMaintain)
        KeepIndentation(editor, typed);
    else if (editor.EditorProperties.LookupNumber("indent.automatic"))
        AutoIndent(editor, typed);
    if (Has(options.autoCompleteStartCharacters, typed)) {
        StartApiCompletion(editor);
    } else if (Has(options.wordCharacters, typed) &&
               editor.EditorProperties.LookupNumber("autocompleteword.automatic")) {
        StartWordCompletion(editor, true);
        editor.typing->listOpenedByTyping = editor.panes.editor.Send(SCI_AUTOCACTIVE);
    }
}

}  // namespace

void HandleCharAdded(ZedOVOved& editor, int32_t character) {
    // Sets of characters hold single bytes. Letters of several count as any beyond ASCII.
    const char typed = static_cast<char>(std::min(character, 0xFF));
    const Pane& pane = editor.panes.editor;
    const TextRange selection = GetSelectionRange(pane);
    if (editor.macros->recording || !selection.IsEmpty() || selection.start == 0) return;
    if (pane.Send(SCI_CALLTIPACTIVE))
        TypeInCallTip(editor, typed);
    else if (pane.Send(SCI_AUTOCACTIVE))
        TypeInList(editor, typed);
    else
        TypeInText(editor, typed);
}

void HandleOutputCharAdded(ZedOVOved& editor, int32_t character) {
    if (character == '\n') return editor.commands->RunOutputLineCommand();
    const Pane& pane = editor.panes.output;
    const int32_t caret = GetSelectionRange(pane).start;
    if (character != '(' || caret < 2 || pane.Send(SCI_GETCHARAT, caret - 2) != '$') return;
    std::vector<std::string> names;
    for (const auto& [key, value] : editor.EditorProperties.Values()) names.push_back(key + ")");
    std::ranges::sort(names, [](const std::string& one, const std::string& other) {
        return ComesBefore(one, other, true);
    });
    std::string list;
    for (const std::string& name : names) (list += list.empty() ? "" : " ") += name;
    if (!list.empty()) pane.Send(SCI_AUTOCSHOW, 0, list.c_str());
}
