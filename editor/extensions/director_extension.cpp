#include "editor/extensions/director_extension.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/escapes.h"
#include "base/file_path.h"
#include "base/guarded.h"
#include "base/scoped.h"
#include "base/strings.h"
#include "base/windows_api.h"
#include "editor/extensions/extension_api.h"

namespace {

constexpr wchar_t ClassName[] = L"DirectorExtension";
constexpr UINT MostMilliseconds = 1000;  // for a director that hangs
constexpr UINT_PTR WaitingTimer = 1;

// Handles have 32 bits that count, in programs of any kind.
HWND WindowOfNumber(const std::string& number) {
    return reinterpret_cast<HWND>(static_cast<INT_PTR>(strtoll(number.c_str(), nullptr, 10)));
}
std::string NumberOfWindow(HWND window) {
    return std::to_string(static_cast<int32_t>(reinterpret_cast<INT_PTR>(window)));
}

DWORD ProcessOf(HWND window) {
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    return process;
}
bool ShareProcess(HWND one, HWND other) {
    return ProcessOf(one) && ProcessOf(one) == ProcessOf(other);
}

// Programs ask a window by this message whether it speaks to directors.
UINT InterfaceMessage() {
    static const UINT message = RegisterWindowMessageW(L"ZarOZDirectorInterface");
    return message;
}

LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message == InterfaceMessage()) return message;
    if (message == WM_NCCREATE) {
        const void* extension = reinterpret_cast<const CREATESTRUCTW*>(second)->lpCreateParams;
        SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(extension));
    }
    const auto extension = reinterpret_cast<DirectorExtension*>(GetWindowLongPtrW(window, 0));
    if (!extension || (message != WM_COPYDATA && message != WM_TIMER))
        return DefWindowProcW(window, message, first, second);
    Guarded([=] {
        if (message == WM_TIMER) return extension->HandleWaitingLines();
        const auto& data = *reinterpret_cast<const COPYDATASTRUCT*>(second);
        const auto text = static_cast<const char*>(data.lpData);
        extension->Hear({text, text ? data.cbData : 0}, reinterpret_cast<HWND>(first));
    });
    return 0;
}

// What may be asked by anybody, and at any time.
bool IsQuestion(std::string_view command) {
    constexpr std::string_view Questions[] = {"askfilename:", "askproperty:", "enumproperties:"};
    return std::ranges::any_of(Questions, [&](auto verb) { return command.starts_with(verb); });
}

// ":4321:goto:5": the number, or 0, and the command.
std::pair<HWND, std::string> ReadCorrespondent(const std::string& line) {
    if (!line.starts_with(':')) return {nullptr, line};
    const size_t end = std::min(line.find(':', 1), line.size() - 1);
    return {WindowOfNumber(line.substr(1)), line.substr(end + 1)};
}

}  // namespace

// ---- Start and end ----

bool DirectorExtension::Start(ExtensionAPI& editor) {
    Finish();
    editor_ = &editor;
    const HINSTANCE library = editor.GetInstanceHandle();
    WNDCLASSW type{.lpfnWndProc = HandleMessage, .cbWndExtra = sizeof(void*)};
    type.hInstance = library;
    type.lpszClassName = ClassName;
    RegisterClassW(&type);  // fails harmlessly when another editor has done it
    window_ =
        CreateWindowExW(0, ClassName, ClassName, 0, 0, 0, 0, 0, nullptr, nullptr, library, this);
    if (!window_) return false;
    SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(editorWindow_));
    LookForDirector();
    return true;
}

bool DirectorExtension::Finish() {
    // Whatever is answered to "closing:" comes too late.
    ExtensionAPI* editor = std::exchange(editor_, nullptr);
    if (!editor) return true;
    Send("closing:");
    DestroyWindow(std::exchange(window_, nullptr));
    UnregisterClassW(ClassName, editor->GetInstanceHandle());
    waiting_.clear();
    LoseDirector();
    return true;
}

// ---- The director ----

HWND DirectorExtension::Director() {
    if (director_ && !IsWindow(director_)) LoseDirector();
    return director_;
}

void DirectorExtension::MeetDirector(HWND window) {
    // Another program didn't start the editor.
    if (!ShareProcess(window, Director())) startedByDirector_ = false;
    director_ = window;
}

void DirectorExtension::LoseDirector() {
    director_ = nullptr;
    startedByDirector_ = false;
}

void DirectorExtension::LookForDirector() {
    if (!editor_ || shuttingDown_) return;
    const std::string value = Director() ? "" : editor_->ReadProperty("director.hwnd");
    if (!value.empty() && std::exchange(lastValue_, value) != value) {
        director_ = WindowOfNumber(value);
        startedByDirector_ = Director() != nullptr;
        const Scoped notifying(notifying_, notifying_ + 1);
        if (startedByDirector_) SendTo(director_, "identity:" + NumberOfWindow(window_));
    }
    if (editor_) editor_->ChangeProperty("WindowID", NumberOfWindow(window_));
}

// ---- To the director ----

void DirectorExtension::SendTo(HWND receiver, const std::string& text) const {
    std::string escaped = EscapeText(text);
    COPYDATASTRUCT data{0, static_cast<DWORD>(escaped.size()), escaped.data()};
    DWORD_PTR answer = 0;
    SendMessageTimeoutW(receiver, WM_COPYDATA, reinterpret_cast<WPARAM>(window_),
                        reinterpret_cast<LPARAM>(&data), SMTO_ABORTIFHUNG, MostMilliseconds,
                        &answer);
}

void DirectorExtension::Send(const std::string& text) {
    if (correspondent_)
        SendTo(correspondent_, ":" + NumberOfWindow(correspondent_) + ":" + text);
    else if (Director())
        SendTo(director_, text);
}

// Out of the middle of something.
bool DirectorExtension::Notify(const std::string& verb, const std::string& text) {
    const Scoped notifying(notifying_, notifying_ + 1);
    if (!text.empty()) Send(verb + ":" + text);
    return false;
}

bool DirectorExtension::FileOpened(const FilePath& path) {
    LookForDirector();
    return Notify("opened", path.Text());
}
bool DirectorExtension::FileSwitched(const FilePath& path) {
    LookForDirector();
    return Notify("switched", path.Text());
}
bool DirectorExtension::FileSaved(const FilePath& path) {
    LookForDirector();
    return Notify("saved", path.Text());
}
bool DirectorExtension::PropertyChanged(const std::string& text) {
    LookForDirector();
    return Notify("property", text);
}
bool DirectorExtension::CommandRun(const std::string& command) {
    LookForDirector();
    Send("macro:run:" + command);
    return false;
}
bool DirectorExtension::MacroEvent(const std::string& verb, const std::string& text) {
    if (verb == "macro:record") return Notify(verb, text);
    Send(verb + ":" + text);
    return false;
}

// ---- From the director ----

bool DirectorExtension::IsBusy() const {
    return notifying_ || !IsWindowEnabled(editorWindow_);
}

void DirectorExtension::Hear(std::string_view text, HWND sender) {
    if (!editor_) return;
    const auto holds = shared_from_this();
    std::string lines(text.substr(0, text.find('\0')));
    std::ranges::replace(lines, '\r', '\n');
    bool waits = !waiting_.empty();
    for (std::string& line : SplitText(lines, "\n")) {
        if (!editor_) return;
        if (line.empty()) continue;
        waits = waits || (IsBusy() && !IsQuestion(ReadCorrespondent(line).second));
        if (waits)
            waiting_.push_back({std::move(line), sender});
        else
            HandleLine({std::move(line), sender});
    }
    if (!waiting_.empty()) SetTimer(window_, WaitingTimer, USER_TIMER_MINIMUM, nullptr);
}

void DirectorExtension::HandleWaitingLines() {
    if (!editor_ || IsBusy()) return;
    const auto holds = shared_from_this();
    KillTimer(window_, WaitingTimer);
    // What comes while they are handled belongs to them.
    for (const Line& line : std::exchange(waiting_, {})) HandleLine(line);
}

void DirectorExtension::HandleLine(const Line& line) {
    const auto [correspondent, command] = ReadCorrespondent(line.text);
    if (!editor_ || !MayCommand(line.sender, correspondent, command)) return;
    const Scoped<HWND> answersTo(correspondent_, correspondent);
    Perform(command);
}

bool DirectorExtension::MayCommand(HWND sender, HWND correspondent, std::string_view command) {
    if (ShareProcess(sender, Director())) return true;
    if (command.starts_with("identity:")) return !director_;
    return IsQuestion(command) && ShareProcess(sender, correspondent);
}

void DirectorExtension::Perform(const std::string& command) {
    if (command.starts_with("identity:")) {
        MeetDirector(WindowOfNumber(command.substr(command.find(':') + 1)));
    } else if (command.starts_with("closing:")) {
        const bool quits = startedByDirector_;
        LoseDirector();
        const Scoped shuttingDown(shuttingDown_, true);
        if (quits) editor_->QuitEditor();
    } else {
        editor_->PerformActions(command);
    }
}
