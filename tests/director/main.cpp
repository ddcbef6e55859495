// Another program that follows and steers the editor: director FOLDER
//
// It names its window in the properties of FOLDER, where the editor finds it at its start. Then it
// opens a script, records what is typed there, plays it, lets the user choose it once more, and
// closes the editor. What it hears stands in FOLDER's "heard.txt", line for line. It ends with 0,
// or with the number of the step for which it waited in vain.
#include "base/windows_api.h"

#include <algorithm>
#include <fstream>
#include <string>
#include <vector>

static HWND own, editor;
static std::string folder, macro;
static std::vector<std::string> heard;

static void Say(const std::string& line) {
    COPYDATASTRUCT data{0, static_cast<DWORD>(line.size()), const_cast<char*>(line.data())};
    SendMessageW(editor, WM_COPYDATA, reinterpret_cast<WPARAM>(own),
                 reinterpret_cast<LPARAM>(&data));
}

// "macro:record:2170;0;1;a" is played as "macrocommand:2170;00S;0;a".
static void Keep(const std::string& step) {
    const size_t number = step.find(';') + 1, kind = step.find(';', number) + 1;
    macro += "macrocommand:" + step.substr(0, number) + (step[kind] == '1' ? "00S;" : "000;") +
             step.substr(number, kind - number) + step.substr(kind + 2) + "\n";
}

static void Hear(const std::string& line) {
    constexpr char Recorded[] = "macro:record:";
    heard.push_back(line);
    if (line.starts_with("identity:")) editor = reinterpret_cast<HWND>(stoll(line.substr(9)));
    if (line.starts_with(Recorded)) Keep(line.substr(sizeof Recorded - 1));
    if (line.starts_with("macro:getlist:")) Say("macrolist:twice type");
    if (line.starts_with("macro:run:"))
        Say(macro + "macrocommand:2008;I00;0;");  // where is it now?
}

static LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message != WM_COPYDATA) return DefWindowProcW(window, message, first, second);
    const auto& data = *reinterpret_cast<const COPYDATASTRUCT*>(second);
    Hear({static_cast<const char*>(data.lpData), data.cbData});
    return 0;
}

[[noreturn]] static void End(int step) {
    std::ofstream file(folder + "/heard.txt");
    for (const std::string& line : heard) file << line << "\n";
    file.close();
    exit(step);
}

// For what comes behind that for which it waited last.
static void WaitFor(const std::string& line) {
    static size_t next = 0;
    static int step = 0;
    ++step;
    const ULONGLONG end = GetTickCount64() + 20000;
    for (;;) {
        while (next < heard.size())
            if (heard[next++].starts_with(line)) return;
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
        if (GetTickCount64() > end) End(step);
        MsgWaitForMultipleObjects(0, nullptr, FALSE, 20, QS_ALLINPUT);
    }
}

// The editor's window is named by the one that hears directors.
static HWND EditorPane() {
    const auto window = reinterpret_cast<HWND>(GetWindowLongPtrW(editor, GWLP_USERDATA));
    return GetDlgItem(GetDlgItem(window, 2000), 350);
}

int main(int, char** words) {
    folder = words[1];
    std::ranges::replace(folder, '\\', '/');  // a backslash would begin an escape
    own = CreateWindowW(L"STATIC", L"", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    SetWindowLongPtrW(own, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(HandleMessage));
    std::ofstream(folder + "/NorvStudioGlobal.properties")
        << "director.hwnd=" << reinterpret_cast<INT_PTR>(own) << "\n";

    WaitFor("identity:");
    Say("open:" + folder + "/a.dvq\nmacroenable:1\ncurrentmacro:type\nmenucommand:311");  // record
    // The editor is still about to start, and does it then.
    Say("askfilename:");
    WaitFor("filename:");
    for (const char character : {'a', 'b'}) {
        SendMessageW(EditorPane(), WM_KEYDOWN, toupper(character), 1);
        SendMessageW(EditorPane(), WM_CHAR, character, 1);
    }
    WaitFor("macro:record:2170;0;1;b");
    Say("menucommand:312");  // stop
    Say("menucommand:313");  // play
    WaitFor("macro:intinfo:");
    Say("macrocommand:2013;000;0;\nmacrocommand:2161;S00;0;");
    Say("menucommand:314");  // list
    for (const int key : {VK_DOWN, VK_RETURN}) SendMessageW(EditorPane(), WM_KEYDOWN, key, 1);
    WaitFor("macro:intinfo:");
    Say("menucommand:106\nquit:");  // save
    WaitFor("closing:");
    End(0);
}
