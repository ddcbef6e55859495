/*
 * Puts a script's questions to a person through Windows dialogs and returns the choice as text
 * with a cancelled flag. AskPerson picks message boxes, the system's file and folder dialogs, or a
 * dialog built in memory for prompts and lists. Each call blocks until the dialog is closed, and a
 * dialog that cannot be shown mostly reads as cancelled. Apart from that, PersonCancels lets a
 * running script notice the Escape key and keeps windows painted meanwhile.
 */
#include "standin/framemaker/shell/person.h"

#include <cstdlib>

#include "base/libraries.h"
#include "base/windows_api.h"

#include <commdlg.h>
#include <shlobj.h>

#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"

namespace framemaker {

namespace {

constexpr const wchar_t* program = L"FrameMaker";

std::wstring Wide(const std::string& text) {
    return HostTextToWide(text, TextEncoding());
}
Answer Chosen(const std::wstring& text) {
    return {HostTextFromWide(text, TextEncoding()), false};
}
const Answer cancelled{"cancel", true};

HWND Owner() {
    // The active window of this thread, or null, in which case the dialog has no owner.
    return GetActiveWindow();
}

// ---- Alerts ----

Answer AskAlert(const Question& question) {
    // Indexed by the question's style: 4 gives Yes and No, for example. A style outside the table
    // falls back to a lone OK button.
    static constexpr UINT buttons[] = {MB_OKCANCEL,
                                       MB_OKCANCEL | MB_DEFBUTTON2,
                                       MB_OK | MB_ICONINFORMATION,
                                       MB_OK | MB_ICONWARNING,
                                       MB_YESNO,
                                       MB_YESNO | MB_DEFBUTTON2,
                                       MB_YESNOCANCEL,
                                       MB_OK};
    UINT style = question.style >= 0 && question.style < std::ssize(buttons)
                     ? buttons[question.style]
                     : MB_OK;
    switch (MessageBoxW(Owner(), Wide(question.text).c_str(), program, style)) {
        // The answer is the button's place as text, "0" for OK or Yes and "1" for No. Cancel, and
        // a box that could not be shown, end in the default case.
        case IDOK:
        case IDYES:
            return {"0", false};
        case IDNO:
            return {"1", false};
        default:
            return cancelled;
    }
}

Answer AskWhetherToSave(const Question& question) {
    switch (MessageBoxW(Owner(), Wide(question.text).c_str(), program, MB_YESNOCANCEL)) {
        case IDYES:
            return {"yes", false};
        case IDNO:
            return {"no", false};
        default:
            return cancelled;
    }
}

// ---- Prompts and lists: a text, one control, OK and Cancel ----

constexpr WORD inputId = 100;
// A dialog template may name a standard control class by such a number, after a word of 0xFFFF,
// instead of by a string.
constexpr WORD editClass = 0x0081;
constexpr WORD buttonClass = 0x0080;
constexpr WORD staticClass = 0x0082;
constexpr WORD listClass = 0x0083;

// Builds a DLGTEMPLATE with its controls as a run of 16-bit words, since its strings make the
// length vary. The header comes first, and AddControl appends items in the order in which Tab
// visits them.
class DialogTemplate {
  public:
    DialogTemplate(short width, short height) {
        Add(DWORD{DS_MODALFRAME | DS_CENTER | DS_SETFONT | WS_POPUP | WS_CAPTION | WS_SYSMENU});
        Add(DWORD{0});  // extended style
        Add(WORD{0});   // the number of controls, counted later
        for (short size : {short{0}, short{0}, width, height}) Add(static_cast<WORD>(size));
        Add(WORD{0});  // menu
        Add(WORD{0});  // class
        AddText(program);
        // DS_SETFONT makes Windows expect a point size and a font name here; without that style
        // they would be misread.
        Add(WORD{8});
        AddText(L"MS Shell Dlg");
    }

    // The rectangle's right and bottom carry the width and height, not the far edges.
    void AddControl(WORD windowClass, WORD id, DWORD style, RECT place, const std::wstring& text) {
        // Each control must start on a 32-bit boundary. The header takes 36 words, so the first
        // needs no padding, but a button with the text "OK" takes 15, and the control after it
        // gets one word.
        if (words_.size() % 2) words_.push_back(0);
        Add(DWORD{style | WS_CHILD | WS_VISIBLE});
        Add(DWORD{0});
        for (LONG number : {place.left, place.top, place.right, place.bottom})
            Add(static_cast<WORD>(number));
        Add(id);
        Add(WORD{0xFFFF});
        Add(windowClass);
        AddText(text);
        Add(WORD{0});  // no data
        ++words_[controlCount];
    }

    // Points into the vector, so another AddControl may invalidate it.
    const DLGTEMPLATE* Get() const { return reinterpret_cast<const DLGTEMPLATE*>(words_.data()); }

  private:
    // Two words of style and two of extended style come before the count.
    static constexpr size_t controlCount = 4;

    void Add(WORD word) { words_.push_back(word); }
    void Add(DWORD number) {
        // The low word goes first, as a 32-bit number lies in memory on Windows.
        Add(LOWORD(number));
        Add(HIWORD(number));
    }
    void AddText(const std::wstring& text) {
        words_.insert(words_.end(), text.begin(), text.end());
        Add(WORD{0});
    }

    std::vector<WORD> words_;
};

struct Input {
    const Question& question;
    // Stays cancelled unless the input is accepted, which also covers a dialog that could not be
    // created.
    Answer answer = cancelled;
};

Answer ReadInput(HWND dialog, const Question& question) {
    HWND control = GetDlgItem(dialog, inputId);
    if (question.dialog == Dialog::List) {
        // A list is answered by the index of the chosen line, from 0, written as text; with no
        // line chosen it counts as cancelled.
        LRESULT index = SendMessageW(control, LB_GETCURSEL, 0, 0);
        return index == LB_ERR ? cancelled : Answer{std::to_string(index), false};
    }
    std::wstring text(GetWindowTextLengthW(control) + 1, 0);
    text.resize(GetWindowTextW(control, text.data(), static_cast<int>(text.size())));
    return Chosen(text);
}

INT_PTR CALLBACK HandleDialog(HWND dialog, UINT message, WPARAM first, LPARAM second) {
    if (message == WM_INITDIALOG) {
        // Only this first message carries the Input, so its address is stored for the commands
        // that follow.
        SetWindowLongPtrW(dialog, DWLP_USER, second);
        const Question& question = reinterpret_cast<Input*>(second)->question;
        HWND control = GetDlgItem(dialog, inputId);
        for (const std::string& item : question.items)
            SendMessageW(control, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(Wide(item).c_str()));
        if (question.dialog == Dialog::List)
            SendMessageW(control, LB_SETCURSEL, std::atoi(question.initial.c_str()), 0);
        return TRUE;
    }
    if (message != WM_COMMAND) return FALSE;
    auto* input = reinterpret_cast<Input*>(GetWindowLongPtrW(dialog, DWLP_USER));
    // A double click on a line counts as OK. The close box arrives as IDCANCEL, because the
    // default dialog handling turns WM_CLOSE into that command.
    bool takeIt = LOWORD(first) == IDOK || HIWORD(first) == LBN_DBLCLK;
    if (!takeIt && LOWORD(first) != IDCANCEL) return FALSE;
    if (takeIt) input->answer = ReadInput(dialog, input->question);
    EndDialog(dialog, 0);
    return TRUE;
}

// As wide as the dialog is, with room to spare.
int CountLines(const std::string& text) {
    constexpr int charactersInLine = 45;
    int lines = 1, length = 0;
    for (char character : text) {
        // Text of 45 characters stays on one line, and the 46th starts another; a line break does
        // so at once. Empty text still counts as one line.
        if (character != '\n' && ++length <= charactersInLine) continue;
        ++lines;
        length = 0;
    }
    return lines;
}

Answer AskForInput(const Question& question) {
    bool list = question.dialog == Dialog::List;
    const int textHeight = 10 * CountLines(question.text);
    const int inputHeight = list ? 100 : 14;
    // In dialog units: a prompt with one line of text has its input at 20, its buttons at 42 and a
    // height of 64. A list moves the buttons to 128 and the height to 150.
    const int inputTop = 10 + textHeight, buttonTop = inputTop + inputHeight + 8;
    DialogTemplate dialog(220, static_cast<short>(buttonTop + 22));
    dialog.AddControl(staticClass, 0xFFFF, 0, {7, 7, 206, textHeight}, Wide(question.text));
    dialog.AddControl(
        list ? listClass : editClass, inputId,
        WS_BORDER | WS_TABSTOP | (list ? DWORD{LBS_NOTIFY | WS_VSCROLL} : DWORD{ES_AUTOHSCROLL}),
        {7, inputTop, 206, inputHeight}, list ? L"" : Wide(question.initial));
    dialog.AddControl(buttonClass, IDOK, BS_DEFPUSHBUTTON | WS_TABSTOP, {109, buttonTop, 50, 14},
                      L"OK");
    dialog.AddControl(buttonClass, IDCANCEL, WS_TABSTOP, {163, buttonTop, 50, 14}, L"Cancel");
    Input input{question};
    // Returns only after the dialog has ended, so the template and the local Input outlive their
    // use.
    DialogBoxIndirectParamW(GetModuleHandleW(nullptr), dialog.Get(), Owner(), HandleDialog,
                            reinterpret_cast<LPARAM>(&input));
    return input.answer;
}

// ---- Files and folders ----

Answer AskForFolder(const Question& question) {
    std::wstring title = Wide(question.text);
    BROWSEINFOW browse{.hwndOwner = Owner(), .lpszTitle = title.c_str()};
    browse.ulFlags = BIF_RETURNONLYFSDIRS;
    PIDLIST_ABSOLUTE chosen = SHBrowseForFolderW(&browse);
    if (!chosen) return cancelled;
    wchar_t path[MAX_PATH] = {};
    SHGetPathFromIDListW(chosen, path);
    // The caller owns the returned id list and frees it once the path has been read.
    CoTaskMemFree(chosen);
    return Chosen(path);
}

// Its library is loaded when somebody is there to see the dialog. At its start it asks for the
// desktop, and to make one Wine starts a program, which takes longer than most scripts.
bool ShowFileDialog(const char* function, OPENFILENAMEW* dialog) {
    const HMODULE library = LoadSystemLibrary(L"comdlg32.dll");
    // A missing library or function gives false, which the caller treats like a cancel.
    if (!library) return false;
    const auto show =
        reinterpret_cast<decltype(&GetOpenFileNameW)>(GetProcAddress(library, function));
    return show && show(dialog);
}

Answer AskForFile(const Question& question) {
    enum { select, open, save, folder = 4 };
    if (question.style == folder) return AskForFolder(question);
    std::wstring title = Wide(question.text);
    std::wstring start = Wide(question.folder);
    std::wstring path = Wide(question.initial);
    // Leaves room for long paths. The added characters are nulls, so the initial name still ends
    // where it should.
    path.resize(32768);
    OPENFILENAMEW dialog{.lStructSize = sizeof dialog, .hwndOwner = Owner()};
    // The filter is a list of pairs that ends with two nulls; the literal supplies the second
    // itself.
    dialog.lpstrFilter = L"All Files\0*\0";
    dialog.lpstrFile = path.data();
    dialog.nMaxFile = static_cast<DWORD>(path.size());
    dialog.lpstrInitialDir = start.c_str();
    dialog.lpstrTitle = title.c_str();
    // OFN_NOCHANGEDIR keeps browsing from changing the process's current directory, on which
    // relative paths depend.
    dialog.Flags = OFN_EXPLORER | OFN_HIDEREADONLY | OFN_NOCHANGEDIR;
    if (question.style == save) dialog.Flags |= OFN_OVERWRITEPROMPT;
    if (question.style == open) dialog.Flags |= OFN_FILEMUSTEXIST;
    const char* function = question.style == save ? "GetSaveFileNameW" : "GetOpenFileNameW";
    // Going through c_str() cuts the buffer at the first null, so the answer holds the path
    // without the padding.
    return ShowFileDialog(function, &dialog) ? Chosen(path.c_str()) : cancelled;
}

}  // namespace

bool PersonCancels() {
    // Scripts ask after every few statements, and Windows takes longer to answer than those.
    constexpr ULONGLONG interval = 20;  // milliseconds
    static ULONGLONG next = 0;
    // After a check at tick 1000, calls before tick 1020 return false without looking at the
    // keyboard.
    if (GetTickCount64() < next) return false;
    next = GetTickCount64() + interval;

    MSG message;
    // Only paint messages are taken, so windows redraw while clicks and keys stay in the queue.
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE | PM_QS_PAINT))
        DispatchMessageW(&message);
    auto isPressed = [] { return (GetAsyncKeyState(VK_ESCAPE) & 0x8000) != 0; };
    DWORD process = 0;
    // The key state belongs to the whole desktop, so Escape counts only while a window of this
    // process is in front.
    GetWindowThreadProcessId(GetForegroundWindow(), &process);
    if (!isPressed() || process != GetCurrentProcessId()) return false;
    // Or the key would also close the alert that follows.
    while (PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE) || isPressed())
        Sleep(1);
    return true;
}

Answer AskPerson(const Question& question) {
    switch (question.dialog) {
        case Dialog::Alert:
            return AskAlert(question);
        case Dialog::Close:
            return AskWhetherToSave(question);
        case Dialog::File:
            return AskForFile(question);
        // Prompts for text and lists share one dialog, which tells them apart by the question's
        // kind.
        default:
            return AskForInput(question);
    }
}

}  // namespace framemaker
