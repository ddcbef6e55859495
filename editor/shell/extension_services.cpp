/*
 * Answers extensions and directors from the editor's panes and property sets. Requests for a pane
 * go by its number, and changes of settings go into EditorProperties and leave a flag that an
 * extension made them. Lists of actions are cut into lines and run as director commands. In the
 * other direction, settings are reported to the extension through Tell.
 */
#include "editor/shell/extension_services.h"

#include <algorithm>
#include <map>
#include <utility>

#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/pane/pane_text.h"
#include "editor/shell/command_line.h"
#include "editor/tools/command_queue.h"

// ---- What extensions can ask (extension_api.h) ----

namespace {

// 1 is the editor pane; every other number means the output pane.
const Pane& PaneOfNumber(const ZedOVOved& editor, int32_t number) {
    return number == 1 ? editor.panes.editor : editor.panes.output;
}

}  // namespace

intptr_t ZedOVOved::PaneSend(int32_t pane, uint32_t message, uintptr_t first, intptr_t second) {
    return PaneOfNumber(*this, pane).Send(message, first, second);
}
std::string ZedOVOved::PaneRange(int32_t pane, int32_t start, int32_t end) {
    return GetPaneRange(PaneOfNumber(*this, pane), start, end);
}
// SCI_CLEAR works on the selection, so the range has to be selected first; whatever the user had
// selected is given up.
void ZedOVOved::PaneRemove(int32_t pane, int32_t start, int32_t end) {
    SetSelectionRange(PaneOfNumber(*this, pane), start, end);
    PaneOfNumber(*this, pane).Send(SCI_CLEAR);
}
void ZedOVOved::PaneInsert(int32_t pane, int32_t position, const std::string& text) {
    PaneOfNumber(*this, pane).Send(SCI_INSERTTEXT, position, text.c_str());
}
// The text goes out as it is, without the line end that EditorAppendOutput adds.
void ZedOVOved::AppendTrace(const std::string& text) {
    ShowOutputPane();
    AppendOutputText(*this, text);
}

std::string ZedOVOved::ReadProperty(const std::string& key) {
    return EditorProperties.LookupExpanded(key);
}
void ZedOVOved::ChangeProperty(const std::string& key, const std::string& value) {
    // Compared with the expanded value. Setting an equal one changes and reports nothing, so an
    // extension that sets the same value again while being told of it doesn't go round in circles.
    if (EditorProperties.LookupExpanded(key) == value) return;
    EditorProperties.Define(key, value);
    extensionChangedSettings = true;
    // Sent after the definition, so that whoever hears of it already reads the new value.
    SendPropertyToExtension(*this, "dyn", key, value);
}
void ZedOVOved::RemoveProperty(const std::string& key) {
    EditorProperties.Remove(key);
    extensionChangedSettings = true;
}

// The hold keeps the editor in being until this call has returned, even if closing lets go of it
// elsewhere.
void ZedOVOved::QuitEditor() {
    const auto holds = Hold();
    CloseEditorWindow();
}
// "goto:3\nclose:" runs "goto:3" and then, from index 7, "close:". Lines are cut before they are
// unescaped, so an escaped line end stays within its command. The hold covers the lines that
// follow one that closes the editor.
void ZedOVOved::PerformActions(const std::string& text) {
    const auto holds = Hold();
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        PerformDirectorCommand(*this, text.substr(start, end - start));
        start = end + 1;
    }
}

// ---- What a director asks ----

void SendPropertyToExtension(ZedOVOved& editor, const std::string& kind, const std::string& key,
                             const std::string& value) {
    // For example "dyn:tabsize=4".
    editor.Tell(&Extension::PropertyChanged, kind + ":" + key + "=" + value);
}

void EnumerateProperties(ZedOVOved& editor, const std::string& kind) {
    constexpr std::pair<std::string_view, EditorPropertyFile PropertySets::*> Kinds[] = {
        {"dyn", &PropertySets::EditorProperties},
        {"local", &PropertySets::LocalProperties},
        {"directory", &PropertySets::DirectoryProperties},
        {"user", &PropertySets::UserProperties},
        {"base", &PropertySets::GlobalProperties},
        {"embed", &PropertySets::EmbeddedProperties},
        {"abbrev", &PropertySets::AbbreviationProperties},
    };
    if (!editor.extension) return;
    // Properties of the selection are brought up to date first, so that they are listed with the
    // others.
    if (kind == "dyn") PublishSelectionProperties(editor);
    for (const auto& [name, set] : Kinds) {
        if (name != kind) continue;
        // A copy: whoever hears of one may change another.
        for (const auto& [key, value] : std::map((editor.*set).Values()))
            SendPropertyToExtension(editor, kind, key, value.text);
    }
}

// Lookup leaves references in the value unexpanded, unlike ReadProperty.
void SendPropertyToDirector(ZedOVOved& editor, const std::string& key) {
    if (!editor.extension) return;
    PublishSelectionProperties(editor);
    editor.Tell(&Extension::MacroEvent, "macro:stringinfo", editor.EditorProperties.Lookup(key));
}
