#include "editor/dialogs/search_dialogs.h"

#include "base/windows_api.h"

#include <objbase.h>
#include <shlobj.h>

#include <algorithm>
#include <utility>

#include "base/encodings.h"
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

enum Control {
    FindText = 222,
    FilePatterns = 223,
    Directory = 224,
    ReplaceText = 231,
    WholeWord = 232,
    MatchCase = 233,
    Up = 234,
    Down = 235,
    ReplaceButton = 236,
    ReplaceAllButton = 237,
    InSelectionButton = 238,
    RegExp = 239,
    WrapAround = 240,
    Escapes = 241,
    BrowseButton = 243,
    InBuffersButton = 244,
    MarkAllButton = 245,
    Replacements = 248,
    ParentButton = 249,
    InStyle = 250,
    Style = 251,
};

struct FlagControl {
    int32_t id;
    bool FindState::*flag;
};
constexpr FlagControl FlagControls[] = {
    {WholeWord, &FindState::wholeWord}, {MatchCase, &FindState::matchCase},
    {RegExp, &FindState::regExp},       {WrapAround, &FindState::wrap},
    {Escapes, &FindState::escapes},
};

class SearchDialog : public EditorDialog {
  protected:
    using EditorDialog::EditorDialog;

    void Initialise() override {
        FindState& find = *editor_.find;
        FillCombo(FindText, editor_.dialogs.findTexts.Entries(), false);
        WriteItemTextUtf8(FindText, find.what);
        for (const FlagControl& control : FlagControls) Check(control.id, find.*control.flag);
        if (!Item(InStyle)) return;
        const Pane& pane = editor_.panes.editor;
        Check(InStyle, find.inStyle);
        Enable(Style, find.inStyle);
        LimitText(Style, 3);
        WriteNumber(Style, static_cast<int32_t>(
                               pane.Send(SCI_GETSTYLEAT, pane.Send(SCI_GETCURRENTPOS)) & 0xFF));
    }
    void Command(int32_t id, int32_t) override {
        if (id != InStyle) return;
        editor_.find->inStyle = IsChecked(InStyle);
        Enable(Style, editor_.find->inStyle);
    }
    void TakeWhatToFind() const {
        FindState& find = *editor_.find;
        find.what = ReadItemTextUtf8(FindText);
        editor_.EditorProperties.Define("find.what", ReadItemText(FindText));
        editor_.dialogs.findTexts.PushFront(find.what);
        for (const FlagControl& control : FlagControls) find.*control.flag = IsChecked(control.id);
        if (!Item(InStyle)) return;
        find.inStyle = IsChecked(InStyle);
        find.style = ReadNumber(Style).value_or(0);
    }
};

class FindDialog : public SearchDialog {
  public:
    using SearchDialog::SearchDialog;

  private:
    void Initialise() override {
        SearchDialog::Initialise();
        Check(editor_.find->reverse ? Up : Down, true);
    }
    void Command(int32_t id, int32_t notification) override {
        if (id == IDCANCEL) return Close(id);
        if (id != IDOK && id != MarkAllButton) return SearchDialog::Command(id, notification);
        TakeWhatToFind();
        editor_.find->reverse = IsChecked(Up);
        DialogOwner& editor = editor_;
        Close(id);
        if (id == MarkAllButton) MarkAll(editor);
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
        FillCombo(ReplaceText, editor_.dialogs.replaceTexts.Entries(), false);
        WriteItemTextUtf8(ReplaceText, editor_.find->replacement);
        if (!editor_.find->what.empty() &&
            editor_.EditorProperties.LookupNumber("find.replacewith.focus", 1))
            SetFocus(Item(ReplaceText));
    }
    void Command(int32_t id, int32_t notification) override {
        switch (id) {
            case IDCANCEL:
                editor_.EditorProperties.Define("Replacements", "");
                editor_.UpdateStatusBar(false);
                return Close(id);
            case IDOK:
            case ReplaceButton:
            case ReplaceAllButton:
            case InSelectionButton:
            case InBuffersButton:
                return HandleReplaceButton(id);
            default:
                return SearchDialog::Command(id, notification);
        }
    }
    void HandleReplaceButton(int32_t id) const {
        TakeWhatToFind();
        if (id != IDOK) {
            editor_.find->replacement = ReadItemTextUtf8(ReplaceText);
            editor_.dialogs.replaceTexts.PushFront(editor_.find->replacement);
        }
        int32_t count = 0;
        switch (id) {
            case IDOK:
                FindNext(editor_, false, true);
                break;
            case ReplaceButton:
                ReplaceOrFind();
                break;
            case ReplaceAllButton:
                count = ReplaceAll(editor_, false);
                break;
            case InSelectionButton:
                count = ReplaceAll(editor_, true);
                break;
            case InBuffersButton:
                count = ReplaceInAllBuffers(editor_);
                break;
        }
        WriteNumber(Replacements, std::max(count, 0));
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
    enum { Text = 253, FindButton = 254 };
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
        SetFocus(Item(Text));
    }
    void Command(int32_t id, int32_t notification) override {
        if (id == Text && notification == EN_CHANGE && !changing_) return Search(true);
        if (id == FindButton || id == IDOK) return Search(false);
        if (id != IDCANCEL) return;
        editor_.EditorProperties.Define("Replacements", "");
        editor_.UpdateStatusBar(false);
        Close(id);
    }
    void HotKey(int32_t id) override { FindNext(editor_, id == Backwards, false); }

    // While the text changes, the search stays where the last match began.
    void Search(bool typed) {
        FindState& find = *editor_.find;
        const std::string before = std::exchange(find.what, ReadItemTextUtf8(Text));
        if (typed && !before.empty()) {
            const Pane& pane = editor_.panes.editor;
            const int32_t start = GetSelectionRange(pane).start;
            SetSelectionRange(pane, start, start);
        }
        find.wholeWord = false;
        if (find.what.empty() || FindNext(editor_, false, false) >= 0) return;
        if (before.empty() || !find.what.starts_with(before)) return;
        find.what = before;
        changing_ = true;
        WriteItemTextUtf8(Text, before);
        changing_ = false;
        SendMessageW(Item(Text), EM_SETSEL, before.size(), before.size());
        FindNext(editor_, false, false);
    }

    bool changing_ = false;
};

// ---- Find in files ----

void StartFindInFiles(DialogOwner& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    PublishSelectionProperties(editor);
    CommandJob job{.command = properties.LookupByFileExpanded("find.command", ""),
                   .directory = properties.Lookup("find.directory")};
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
        {FindText, &DialogWindows::findTexts, "find.what"},
        {FilePatterns, &DialogWindows::filePatterns, "find.files"},
        {Directory, &DialogWindows::directories, "find.directory"},
    };

    void Initialise() override {
        const EditorPropertyFile& properties = editor_.EditorProperties;
        for (const Field& field : Fields)
            FillCombo(field.id, (editor_.dialogs.*field.history).Entries(), true);
        WriteItemTextUtf8(FindText, editor_.find->what);
        WriteItemText(Directory, properties.Lookup("find.directory"));
        // A command of the user's own knows nothing of these.
        const bool isBuiltIn = properties.LookupByFileExpanded("find.command", "").empty();
        for (const int32_t id : {WholeWord, MatchCase}) Enable(id, isBuiltIn);
        Check(WholeWord, isBuiltIn && editor_.find->wholeWord);
        Check(MatchCase, isBuiltIn && editor_.find->matchCase);
    }
    void Command(int32_t id, int32_t) override {
        switch (id) {
            case IDCANCEL:
                return Close(id);
            case ParentButton:
                return WriteItemText(Directory,
                                     FilePath(ReadItemText(Directory)).DirectoryPart().Text());
            case BrowseButton:
                return Browse();
            case IDOK:
                return Find();
        }
    }
    void Find() {
        editor_.find->what = ReadItemTextUtf8(FindText);
        for (const Field& field : Fields) {
            editor_.EditorProperties.Define(field.property, ReadItemText(field.id));
            HistoryList& history = editor_.dialogs.*field.history;
            history.PushFront(ReadItemTextUtf8(field.id));
            FillCombo(field.id, history.Entries(), true);
        }
        editor_.find->wholeWord = IsChecked(WholeWord);
        editor_.find->matchCase = IsChecked(MatchCase);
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
    const std::wstring start = TextToWide(FilePath(ReadItemText(Directory), "").AsText());
    BROWSEINFOW info{.hwndOwner = window_, .lpszTitle = title.c_str()};
    info.ulFlags = BIF_RETURNONLYFSDIRS;
    info.lpfn = SelectStart;
    info.lParam = reinterpret_cast<LPARAM>(start.c_str());
    PIDLIST_ABSOLUTE chosen = SHBrowseForFolderW(&info);
    wchar_t path[MAX_PATH];
    if (chosen && SHGetPathFromIDListW(chosen, path)) WriteItemText(Directory, WideToText(path));
    CoTaskMemFree(chosen);
}

}  // namespace

// ---- Opening and closing ----

void DialogOwner::ShowFindDialog() {
    if (dialogs.findReplace || dialogs.searchStrip) return;
    TakeSelectionAsFindText(*this, true);
    EditorDialog::Open(std::make_unique<FindDialog>(*this), Template(*this, 400, 403),
                       dialogs.findReplace);
}

void ShowReplaceDialog(DialogOwner& editor) {
    if (editor.dialogs.findReplace) return;
    TakeSelectionAsFindText(editor, false);
    const bool opened = EditorDialog::Open(std::make_unique<ReplaceDialog>(editor),
                                           Template(editor, 401, 404), editor.dialogs.findReplace);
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
    SearchStrip(*this).RunModal(MAKEINTRESOURCEW(255));
    if (window) panes.editor.Send(SCI_GRABFOCUS);
}

void ShowFindInFilesDialog(DialogOwner& editor) {
    if (editor.dialogs.findInFiles) return;
    TakeSelectionAsFindText(editor, true);
    editor.EditorProperties.Define("find.what", WideToText(Utf8ToWide(editor.find->what)));
    editor.EditorProperties.Define("find.directory", editor.currentPath.DirectoryPart().Text());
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
