#include "editor/dialogs/search_dialogs.h"

#include "base/windows_api.h"

#include <objbase.h>
#include <shlobj.h>

#include <algorithm>
#include <utility>

#include "base/encodings.h"
#include "base/scoped.h"
#include "dialogs/ids.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/dialogs/editor_dialog.h"
#include "editor/files/buffers.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"
#include "editor/tools/command_queue.h"

namespace {

// ---- Find and replace ----

struct FlagControl {
    int32_t id;
    bool FindState::*flag;
};
constexpr FlagControl FlagControls[] = {
    {IDC_WHOLE_WORD, &FindState::wholeWord},      {IDC_MATCH_CASE, &FindState::matchCase},
    {IDC_REGULAR_EXPRESSION, &FindState::regExp}, {IDC_WRAP_AROUND, &FindState::wrap},
    {IDC_ESCAPES, &FindState::escapes},
};

class SearchDialog : public EditorDialog {
  protected:
    using EditorDialog::EditorDialog;

    void Initialise() override {
        FindState& find = *editor_.find;
        FillCombo(IDC_FIND_TEXT, editor_.dialogs.findTexts.Entries(), false);
        WriteItemTextUtf8(IDC_FIND_TEXT, find.what);
        for (const FlagControl& control : FlagControls) Check(control.id, find.*control.flag);
        if (!Item(IDC_FIND_IN_STYLE)) return;
        const Pane& pane = editor_.panes.editor;
        Check(IDC_FIND_IN_STYLE, find.inStyle);
        Enable(IDC_STYLE, find.inStyle);
        LimitText(IDC_STYLE, 3);
        WriteNumber(IDC_STYLE, static_cast<int32_t>(
                                   pane.Send(SCI_GETSTYLEAT, pane.Send(SCI_GETCURRENTPOS)) & 0xFF));
    }
    void Command(int32_t id, int32_t) override {
        if (id != IDC_FIND_IN_STYLE) return;
        editor_.find->inStyle = IsChecked(IDC_FIND_IN_STYLE);
        Enable(IDC_STYLE, editor_.find->inStyle);
    }
    void TakeWhatToFind() const {
        FindState& find = *editor_.find;
        find.what = ReadItemTextUtf8(IDC_FIND_TEXT);
        editor_.EditorProperties.DefineText("find.what", ReadItemText(IDC_FIND_TEXT));
        editor_.dialogs.findTexts.PushFront(find.what);
        for (const FlagControl& control : FlagControls) find.*control.flag = IsChecked(control.id);
        if (!Item(IDC_FIND_IN_STYLE)) return;
        find.inStyle = IsChecked(IDC_FIND_IN_STYLE);
        find.style = ReadNumber(IDC_STYLE).value_or(0);
    }
};

class FindDialog : public SearchDialog {
  public:
    using SearchDialog::SearchDialog;

  private:
    void Initialise() override {
        SearchDialog::Initialise();
        Check(editor_.find->reverse ? IDC_UP : IDC_DOWN, true);
    }
    void Command(int32_t id, int32_t notification) override {
        if (id == IDCANCEL) return Close(id);
        if (id != IDOK && id != IDC_MARK_ALL) return SearchDialog::Command(id, notification);
        TakeWhatToFind();
        editor_.find->reverse = IsChecked(IDC_UP);
        DialogOwner& editor = editor_;
        Close(id);
        if (id == IDC_MARK_ALL) MarkAll(editor);
        FindNext(editor, editor.find->reverse, true);
    }
};

class ReplaceDialog : public SearchDialog {
  public:
    using SearchDialog::SearchDialog;
    ~ReplaceDialog() override { editor_.find->replacing = false; }

  private:
    void Initialise() override {
        SearchDialog::Initialise();
        FillCombo(IDC_REPLACE_TEXT, editor_.dialogs.replaceTexts.Entries(), false);
        WriteItemTextUtf8(IDC_REPLACE_TEXT, editor_.find->replacement);
        if (!editor_.find->what.empty() &&
            editor_.EditorProperties.LookupNumber("find.replacewith.focus", 1))
            SetFocus(Item(IDC_REPLACE_TEXT));
    }
    void Command(int32_t id, int32_t notification) override {
        switch (id) {
            case IDCANCEL:
                editor_.EditorProperties.Define("Replacements", "");
                editor_.UpdateStatusBar(false);
                return Close(id);
            case IDOK:
            case IDC_REPLACE:
            case IDC_REPLACE_ALL:
            case IDC_REPLACE_IN_SELECTION:
            case IDC_REPLACE_IN_BUFFERS:
                return HandleReplaceButton(id);
            default:
                return SearchDialog::Command(id, notification);
        }
    }
    void HandleReplaceButton(int32_t id) const {
        TakeWhatToFind();
        if (id != IDOK) {
            editor_.find->replacement = ReadItemTextUtf8(IDC_REPLACE_TEXT);
            editor_.dialogs.replaceTexts.PushFront(editor_.find->replacement);
        }
        int32_t count = 0;
        switch (id) {
            case IDOK:
                FindNext(editor_, false, true);
                break;
            case IDC_REPLACE:
                ReplaceOrFind();
                break;
            case IDC_REPLACE_ALL:
                count = ReplaceAll(editor_, false);
                break;
            case IDC_REPLACE_IN_SELECTION:
                count = ReplaceAll(editor_, true);
                break;
            case IDC_REPLACE_IN_BUFFERS:
                count = ReplaceInAllBuffers(editor_);
                break;
        }
        WriteNumber(IDC_REPLACEMENTS, std::max(count, 0));
    }
    // What the last search found, or what the next one finds.
    void ReplaceOrFind() const {
        if (!editor_.find->found) {
            const Pane& pane = editor_.panes.editor;
            const int32_t start = GetSelectionRange(pane).start;
            SetSelectionRange(pane, start, start);
            FindNext(editor_, false, true);
        }
        if (editor_.find->found) ReplaceOnce(editor_);
    }
};

const wchar_t* Template(const DialogOwner& editor, int32_t plain, int32_t advanced) {
    const bool isAdvanced = editor.EditorProperties.LookupNumber("find.replace.advanced");
    return MAKEINTRESOURCEW(isAdvanced ? advanced : plain);
}

// ---- The strip at the window's lower edge ----

class SearchStrip : public EditorDialog {
    enum { Forwards = 1, Backwards = 2 };

  public:
    using EditorDialog::EditorDialog;
    ~SearchStrip() override { editor_.dialogs.searchStrip = nullptr; }

  private:
    void Initialise() override {
        editor_.dialogs.searchStrip = window_;
        RECT own, bar;
        GetWindowRect(window_, &own);
        GetWindowRect(editor_.statusBar, &bar);
        MoveWindow(window_, bar.left, bar.bottom - (own.bottom - own.top), own.right - own.left,
                   own.bottom - own.top, true);
        SetFocus(Item(IDC_SEARCH_TEXT));
    }
    void Command(int32_t id, int32_t notification) override {
        if (id == IDC_SEARCH_TEXT && notification == EN_CHANGE && !changing_) return Search(true);
        if (id == IDC_SEARCH_NEXT || id == IDOK) return Search(false);
        if (id != IDCANCEL) return;
        editor_.EditorProperties.Define("Replacements", "");
        editor_.UpdateStatusBar(false);
        Close(id);
    }
    void HotKey(int32_t id) override { FindNext(editor_, id == Backwards, false); }

    // While the text changes, the search stays where the last match began.
    void Search(bool typed) {
        FindState& find = *editor_.find;
        const std::string before = std::exchange(find.what, ReadItemTextUtf8(IDC_SEARCH_TEXT));
        if (typed && !before.empty()) {
            const Pane& pane = editor_.panes.editor;
            const int32_t start = GetSelectionRange(pane).start;
            SetSelectionRange(pane, start, start);
        }
        find.wholeWord = false;
        if (find.what.empty() || FindNext(editor_, false, false) >= 0) return;
        if (!find.what.starts_with(before)) return;
        find.what = before;
        {
            const Scoped changing(changing_, true);
            WriteItemTextUtf8(IDC_SEARCH_TEXT, before);
        }
        SendMessageW(Item(IDC_SEARCH_TEXT), EM_SETSEL, before.size(), before.size());
        if (!before.empty()) FindNext(editor_, false, false);
    }

    bool changing_ = false;
};

// ---- Find in files ----

void StartFindInFiles(DialogOwner& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    PublishSelectionProperties(editor);
    CommandJob job{.command = properties.LookupByFileExpanded("find.command", ""),
                   .directory = properties.Lookup("find.directory"),
                   .isExpanded = true};
    if (!properties.Lookup("find.input").empty()) {
        job.input = properties.LookupByFileExpanded("find.input", "");
        job.flags = JobFlag::HasInput;
    }
    if (job.command.empty()) {
        const auto letter = [](bool on, char name) { return on ? name : '~'; };
        job.subsystem = Subsystem::FindInFiles;
        job.command = {letter(editor.find->wholeWord, 'w'), letter(editor.find->matchCase, 'c'),
                       letter(properties.LookupNumber("find.in.dot"), 'd'),
                       letter(properties.LookupNumber("find.in.binary"), 'b'), '\0'};
        job.command += properties.Lookup("find.files") + '\0' + editor.find->what;
    }
    editor.commands->QueueCommand(std::move(job));
    editor.commands->PrepareExecution();
}

class FindInFilesDialog : public EditorDialog {
  public:
    using EditorDialog::EditorDialog;

  private:
    struct Field {
        int32_t id;
        HistoryList DialogWindows::*history;
        const char* property;
    };
    static constexpr Field Fields[] = {
        {IDC_FIND_TEXT, &DialogWindows::findTexts, "find.what"},
        {IDC_FILE_PATTERNS, &DialogWindows::filePatterns, "find.files"},
        {IDC_DIRECTORY, &DialogWindows::directories, "find.directory"},
    };

    void Initialise() override {
        const EditorPropertyFile& properties = editor_.EditorProperties;
        for (const Field& field : Fields)
            FillCombo(field.id, (editor_.dialogs.*field.history).Entries(), true);
        WriteItemTextUtf8(IDC_FIND_TEXT, editor_.find->what);
        WriteItemText(IDC_DIRECTORY, properties.Lookup("find.directory"));
        // A command of the user's own knows nothing of these.
        const bool isBuiltIn = properties.LookupByFileExpanded("find.command", "").empty();
        for (const int32_t id : {IDC_WHOLE_WORD, IDC_MATCH_CASE}) Enable(id, isBuiltIn);
        Check(IDC_WHOLE_WORD, isBuiltIn && editor_.find->wholeWord);
        Check(IDC_MATCH_CASE, isBuiltIn && editor_.find->matchCase);
    }
    void Command(int32_t id, int32_t) override {
        switch (id) {
            case IDCANCEL:
                return Close(id);
            case IDC_PARENT_DIRECTORY:
                return WriteItemText(IDC_DIRECTORY,
                                     FilePath(ReadItemText(IDC_DIRECTORY)).DirectoryPart().Text());
            case IDC_BROWSE:
                return Browse();
            case IDOK:
                return Find();
        }
    }
    void Find() {
        editor_.find->what = ReadItemTextUtf8(IDC_FIND_TEXT);
        for (const Field& field : Fields) {
            editor_.EditorProperties.DefineText(field.property, ReadItemText(field.id));
            HistoryList& history = editor_.dialogs.*field.history;
            history.PushFront(ReadItemTextUtf8(field.id));
            FillCombo(field.id, history.Entries(), true);
        }
        editor_.find->wholeWord = IsChecked(IDC_WHOLE_WORD);
        editor_.find->matchCase = IsChecked(IDC_MATCH_CASE);
        StartFindInFiles(editor_);
        if (editor_.EditorProperties.LookupNumber("find.in.files.close.on.find", 1)) Close(IDOK);
    }
    void Browse() const;
};

int CALLBACK SelectStart(HWND window, UINT message, LPARAM, LPARAM start) {
    if (message == BFFM_INITIALIZED) SendMessageW(window, BFFM_SETSELECTIONW, true, start);
    return 0;
}

void FindInFilesDialog::Browse() const {
    const std::wstring title =
        TextToWide(Translate(editor_, "Select a folder to search from").c_str());
    const std::wstring start = TextToWide(FilePath(ReadItemText(IDC_DIRECTORY), "").AsText());
    BROWSEINFOW info{.hwndOwner = window_, .lpszTitle = title.c_str()};
    info.ulFlags = BIF_RETURNONLYFSDIRS;
    info.lpfn = SelectStart;
    info.lParam = reinterpret_cast<LPARAM>(start.c_str());
    PIDLIST_ABSOLUTE chosen = SHBrowseForFolderW(&info);
    wchar_t path[MAX_PATH];
    if (chosen && SHGetPathFromIDListW(chosen, path))
        WriteItemText(IDC_DIRECTORY, WideToText(path));
    CoTaskMemFree(chosen);
}

}  // namespace

// ---- Opening and closing ----

void DialogOwner::ShowFindDialog() {
    if (dialogs.findReplace || dialogs.searchStrip) return;
    TakeSelectionAsFindText(*this, true);
    EditorDialog::Open(std::make_unique<FindDialog>(*this),
                       Template(*this, IDD_FIND, IDD_FIND_ADVANCED), dialogs.findReplace);
}

void ShowReplaceDialog(DialogOwner& editor) {
    if (editor.dialogs.findReplace) return;
    TakeSelectionAsFindText(editor, false);
    const bool opened = EditorDialog::Open(std::make_unique<ReplaceDialog>(editor),
                                           Template(editor, IDD_REPLACE, IDD_REPLACE_ADVANCED),
                                           editor.dialogs.findReplace);
    editor.find->replacing = opened;
    editor.find->found = false;
}

void DialogOwner::CloseFindReplace() {
    if (dialogs.findReplace) DestroyWindow(dialogs.findReplace);
}

void DialogOwner::ShowIncrementalSearch() {
    if (dialogs.searchStrip) return;
    find->what.clear();
    find->replacing = false;
    SearchStrip(*this).RunModal(MAKEINTRESOURCEW(IDD_INCREMENTAL_SEARCH));
    if (window) panes.editor.Send(SCI_GRABFOCUS);
}

void ShowFindInFilesDialog(DialogOwner& editor) {
    if (editor.dialogs.findInFiles) return;
    TakeSelectionAsFindText(editor, true);
    editor.EditorProperties.DefineText("find.what", WideToText(Utf8ToWide(editor.find->what)));
    editor.EditorProperties.DefineText("find.directory", editor.currentPath.DirectoryPart().Text());
    EditorDialog::Open(std::make_unique<FindInFilesDialog>(editor), L"Grep",
                       editor.dialogs.findInFiles);
}

void DialogOwner::ShowFindMessage(const std::string& message, const std::string& text) {
    const HWND owner = dialogs.findReplace ? dialogs.findReplace : window;
    std::wstring shown = TextToWide(FormatTranslatedMessage(*this, message, nullptr).c_str());
    const size_t place = shown.find(L"^0");
    if (place != shown.npos) shown.replace(place, 2, Utf8ToWide(text));
    ShowMessageOver(owner, shown, MB_OK | MB_ICONWARNING);
}
