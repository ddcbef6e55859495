// Message boxes, and the signals that need no answer: a flash of the editor pane and a sound.
#include <algorithm>
#include <cstdlib>

#include "base/encodings.h"
#include "base/libraries.h"
#include "base/strings.h"
#include "base/windows_api.h"
#include "editor/dialogs/dialog_owner.h"

namespace {

const char* PropertyOf(Warning warning) {
    switch (warning) {
        case Warning::FindWrapped:
            return "warning.findwrapped";
        case Warning::NotFound:
            return "warning.notfound";
        case Warning::WrongFile:
            return "warning.wrongfile";
        case Warning::ExecuteOk:
            return "warning.executeok";
        case Warning::ExecuteKo:
            return "warning.executeko";
        case Warning::NoOtherBookmark:
            return "warning.nootherbookmark";
    }
    return "";
}

// Paints straight on the screen, outside WM_PAINT, and holds the calling thread for the whole
// time. Without the invalidation at the end the black would stay until something else caused a
// repaint.
void FlashWindowBlack(HWND window, DWORD milliseconds) {
    RECT client;
    GetClientRect(window, &client);
    const HDC device = GetDC(window);
    FillRect(device, &client, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    ReleaseDC(window, device);
    Sleep(milliseconds);
    InvalidateRect(window, nullptr, true);
}

// A library that not every program needs.
bool PlaySoundFile(const std::string& path) {
    // With NoDefault a missing file makes the call fail instead of playing the system's sound, so
    // the caller can beep.
    constexpr DWORD AsynchronousFile = 0x20001, NoDefault = 2;
    using PlaySoundFunction = BOOL(WINAPI*)(const wchar_t*, HMODULE, DWORD);
    static const HMODULE library = LoadSystemLibrary(L"WINMM.DLL");
    const auto play = reinterpret_cast<PlaySoundFunction>(
        library ? GetProcAddress(library, "PlaySoundW") : nullptr);
    return play && play(TextToWide(path.c_str()).c_str(), nullptr, AsynchronousFile | NoDefault);
}

// A frequency in hertz, or the name of a file.
void PlayWarningSound(const std::string& sound, int32_t duration) {
    constexpr int32_t UsualFrequency = 440;
    if (sound.empty()) return;
    char* end;
    const long number = strtol(sound.c_str(), &end, 10);
    // "800" is read to its end and is a number; "800.wav" leaves ".wav" behind and is a file.
    const bool isNumber = !*end;
    // A negative number means silence. A file that plays ends the matter here; one that doesn't
    // goes on to the beep at the usual frequency.
    if (isNumber ? number < 0 : PlaySoundFile(sound)) return;
    const bool isFrequency = isNumber && number >= 37 && number <= 32767;
    // A missing duration arrives as 0 and becomes 50 milliseconds.
    Beep(isFrequency ? number : UsualFrequency, std::clamp(duration, 50, 5000));
}

}  // namespace

// "flash,sound,duration", each of which may be missing.
void DialogOwner::SignalWarning(Warning warning) {
    const std::string value = EditorProperties.Lookup(PropertyOf(warning));
    std::vector<std::string> items = SplitText(value, ",");
    // Makes the three items exist whatever the setting holds: "60" alone is a flash of 60
    // milliseconds and no sound.
    items.resize(3);
    const int32_t flash = atoi(items[0].c_str());
    if (flash > 0) FlashWindowBlack(panes.editor.Window(), flash);
    PlayWarningSound(items[1], atoi(items[2].c_str()));
}

int32_t DialogOwner::ShowMessageBox(const std::string& text, uint32_t style) {
    return ShowMessageOver(window, TextToWide(text.c_str()), style);
}

int32_t DialogOwner::ShowMessageOver(HWND owner, const std::wstring& text, uint32_t style) {
    // A message box runs a message loop of its own, so other code of this thread can run meanwhile
    // and find the count above 0. A count, unlike a flag, stays right when one box opens over
    // another.
    ++dialogs.onScreen;
    const int32_t answer =
        MessageBoxW(owner, text.c_str(), L"NorvStudio", style | MB_SETFOREGROUND);
    --dialogs.onScreen;
    return answer;
}
