#include "editor/dialogs/small_dialogs.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/utf8.h"
#include "base/windows_api.h"
#include "dialogs/ids.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/dialogs/editor_dialog.h"
#include "editor/pane/indentation.h"
#include "editor/pane/pane_text.h"

namespace {

constexpr const char* ParameterKeys[] = {"1", "2", "3", "4"};

class GoToLineDialog : public EditorDialog {
    using EditorDialog::EditorDialog;
    void Initialise() override {
        const Pane& pane = editor_.panes.editor;
        LimitText(IDC_LINE, 10);
        LimitText(IDC_COLUMN, 10);
        const int32_t line = CaretLine(pane);
        const intptr_t start = LineStart(pane, line);
        int32_t column = 1;
        for (intptr_t at = pane.Send(SCI_GETCURRENTPOS); at > start;
             at = pane.Send(SCI_POSITIONBEFORE, at))
            ++column;
        WriteNumber(IDC_CURRENT_LINE, line + 1);
        WriteNumber(IDC_CURRENT_COLUMN, column);
        WriteNumber(IDC_LINE_COUNT, static_cast<int32_t>(pane.Send(SCI_GETLINECOUNT)));
    }
    void Command(int32_t id, int32_t) override {
        if (id == IDOK) Go(ReadNumber(IDC_LINE), ReadNumber(IDC_COLUMN));
        if (id == IDOK || id == IDCANCEL) Close(id);
    }
    void Go(std::optional<int32_t> line, std::optional<int32_t> column) const {
        if (!line && !column) return;
        const Pane& pane = editor_.panes.editor;
        const int32_t target = line ? std::max(*line, 1) - 1 : CaretLine(pane);
        GoToLineRevealed(editor_, target);
        if (!column || *column < 2 || target >= pane.Send(SCI_GETLINECOUNT)) return;
        intptr_t position = LineStart(pane, target);
        const intptr_t end = pane.Send(SCI_GETLINEENDPOSITION, target);
        for (int32_t i = 1; i < *column && position < end; ++i)
            position = pane.Send(SCI_POSITIONAFTER, position);
        pane.Send(SCI_GOTOPOS, position);
    }
};

class TabSizeDialog : public EditorDialog {
    using EditorDialog::EditorDialog;
    void Initialise() override {
        const Pane& pane = editor_.panes.editor;
        const auto ask = [&](uint32_t message) {
            return std::min(static_cast<int32_t>(pane.Send(message)), 99);
        };
        LimitText(IDC_TAB_SIZE, 2);
        LimitText(IDC_INDENT_SIZE, 2);
        WriteNumber(IDC_TAB_SIZE, ask(SCI_GETTABWIDTH));
        WriteNumber(IDC_INDENT_SIZE, ask(SCI_GETINDENT));
        Check(IDC_USE_TABS, pane.Send(SCI_GETUSETABS));
    }
    void Command(int32_t id, int32_t) override {
        if (id == IDCANCEL) return Close(id);
        if (id != IDOK && id != IDC_CONVERT_INDENTATION) return;
        const Pane& pane = editor_.panes.editor;
        const int32_t tabSize = ReadNumber(IDC_TAB_SIZE).value_or(0);
        const int32_t indent = ReadNumber(IDC_INDENT_SIZE).value_or(0);
        // For this file and for those that have no indentation of their own.
        const auto choose = [&](const char* key, uint32_t message, int32_t value) {
            pane.Send(message, value);
            editor_.UserProperties.DefineNumber(key, value);
        };
        if (tabSize > 0) choose("tabsize", SCI_SETTABWIDTH, tabSize);
        if (indent > 0) choose("indent.size", SCI_SETINDENT, indent);
        choose("use.tabs", SCI_SETUSETABS, IsChecked(IDC_USE_TABS));
        if (id == IDC_CONVERT_INDENTATION)
            ConvertLineIndentation(editor_, tabSize, IsChecked(IDC_USE_TABS));
        Close(id);
    }
};

class AbbreviationDialog : public EditorDialog {
  public:
    using EditorDialog::EditorDialog;
    std::string chosen;

  private:
    void Initialise() override {
        std::vector<std::string> keys;
        for (const auto& [key, value] : editor_.AbbreviationProperties.Values())
            keys.push_back(IsUtf8(key) ? key : WideToUtf8(TextToWide(key.c_str())));
        FillCombo(IDC_ABBREVIATION, keys, false);
    }
    void Command(int32_t id, int32_t) override {
        if (id == IDOK) chosen = ReadItemTextUtf8(IDC_ABBREVIATION);
        if (id == IDOK || id == IDCANCEL) Close(id);
    }
};

// The arguments of scripts and tools.
class ParametersDialog : public EditorDialog {
    using EditorDialog::EditorDialog;
    void Initialise() override {
        editor_.dialogs.parameters = window_;
        if (Item(IDC_COMMAND)) WriteItemText(IDC_COMMAND, editor_.dialogs.parametersFor);
        for (int32_t i = 0; i < 4; ++i)
            WriteItemText(IDC_PARAMETER_1 + i, editor_.EditorProperties.Lookup(ParameterKeys[i]));
    }
    void Command(int32_t id, int32_t) override {
        if (id == IDOK) editor_.StoreParameters();
        if (id == IDOK || id == IDCANCEL) Close(id);
    }
};

class AboutDialog : public EditorDialog {
  public:
    AboutDialog(DialogOwner& editor, const std::string& version)
        : EditorDialog(editor), version_(version) {}

  private:
    void Initialise() override {
        Pane pane;
        pane.Attach(Item(IDC_ABOUT_TEXT));
        WriteAboutText(pane);
    }
    void Command(int32_t id, int32_t) override {
        if (id == IDOK || id == IDCANCEL) Close(id);
    }

    void WriteAboutText(const Pane& pane) const {
        struct Look {
            int style, size;
            bool bold, italic;
        };
        constexpr Look Looks[] = {
            {0, 8, false, false}, {1, 14, true, false},  {2, 8, false, false},
            {3, 8, false, true},  {4, 12, false, false}, {5, 20, true, false},
        };
        pane.Send(SCI_STYLERESETDEFAULT);
        pane.Send(SCI_SETCODEPAGE, SC_CP_UTF8);
        pane.Send(SCI_STYLESETSIZE, STYLE_DEFAULT, intptr_t{8});
        pane.Send(SCI_STYLESETBACK, STYLE_DEFAULT, intptr_t{0xFFFFFF});
        pane.Send(SCI_STYLECLEARALL);
        for (const Look& look : Looks) {
            pane.Send(SCI_STYLESETSIZE, look.style, intptr_t{look.size});
            pane.Send(SCI_STYLESETBOLD, look.style, intptr_t{look.bold});
            pane.Send(SCI_STYLESETITALIC, look.style, intptr_t{look.italic});
        }
        for (int margin = 0; margin < 3; ++margin)
            pane.Send(SCI_SETMARGINWIDTHN, margin, intptr_t{0});
        const auto append = [&](const std::string& text, int style) {
            const intptr_t start = pane.Send(SCI_GETLENGTH);
            pane.Send(SCI_APPENDTEXT, text.size(), text.c_str());
            pane.Send(SCI_STARTSTYLING, start, intptr_t{31});
            pane.Send(SCI_SETSTYLING, text.size(), intptr_t{style});
        };
        append("NorvStudio Version " + version_ + "\n", 1);
        append("Norvane\n", 2);
        append("Texts are edited with the component Scintilla.\n", 3);
        pane.Send(SCI_SETHSCROLLBAR, false);
        pane.Send(SCI_SETREADONLY, true);
    }

    const std::string version_;
};

void Run(EditorDialog&& dialog, const wchar_t* name, const DialogOwner& editor) {
    dialog.RunModal(name);
    if (editor.window) editor.panes.editor.Send(SCI_GRABFOCUS);
}

}  // namespace

void ShowGoToLineDialog(DialogOwner& editor) {
    Run(GoToLineDialog(editor), L"GoLine", editor);
}
void ShowTabSizeDialog(DialogOwner& editor) {
    Run(TabSizeDialog(editor), L"TabSize", editor);
}
void ShowAboutDialog(DialogOwner& editor, const std::string& version) {
    Run(AboutDialog(editor, version), L"About", editor);
}

std::string DialogOwner::ShowInsertAbbreviationDialog() {
    AbbreviationDialog dialog(*this);
    dialog.RunModal(L"InsAbbrev");
    panes.editor.Send(SCI_GRABFOCUS);
    return dialog.chosen;
}

// ---- Parameters ----

void DialogOwner::StoreParameters() {
    if (!dialogs.parameters) return;
    for (int32_t i = 0; i < 4; ++i)
        EditorProperties.Define(ParameterKeys[i],
                                DialogItemText(dialogs.parameters, IDC_PARAMETER_1 + i));
    UpdateStatusBar(false);
}

void ToggleParametersDialog(DialogOwner& editor) {
    if (editor.dialogs.parameters) {
        editor.StoreParameters();
        DestroyWindow(editor.dialogs.parameters);
        return;
    }
    EditorDialog::Open(std::make_unique<ParametersDialog>(editor), L"PARAMETERSNONMODAL",
                       editor.dialogs.parameters);
}

bool DialogOwner::AskForParameters(const std::string& command) {
    if (dialogs.parameters) {
        StoreParameters();
        return true;
    }
    dialogs.parametersFor = command;
    const int32_t answer = ParametersDialog(*this).RunModal(L"PARAMETERS");
    dialogs.parameters = nullptr;
    return answer == IDOK;
}
