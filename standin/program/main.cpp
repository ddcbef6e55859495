// FrameMaker as a program: with a script it runs that, prints what the console receives, and ends;
// without one it shows its window.
//
// Its exit codes tell that it came to its end: Wine ends a program with 0, too, when the server
// goes that both need.
#include <fcntl.h>
#include <io.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <memory>

#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/windows_api.h"
#include "hostkit/encodings.h"
#include "hostkit/record_copies.h"
#include "include/zym_client.h"
#include "hostkit/shortage.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/form_user.h"
#include "standin/framemaker/shell/lifetime.h"
#include "standin/framemaker/shell/menu_bar.h"
#include "standin/framemaker/shell/person.h"
#include "standin/framemaker/shell/window.h"
#include "standin/program/command_line.h"
#include "standin/program/profile.h"
#include "vm/library/function_table.h"

namespace {

using framemaker::TheSession;

namespace ExitCode {
constexpr int Ran = 10;
constexpr int ReportedError = 11;  // of the script, or a crash
constexpr int WrongCall = 12;      // standard error has a line that says how
}  // namespace ExitCode

// The client exchanges texts in the encoding that its options name, and the host speaks it, too.
uint32_t Speak(int32_t encodingIndex) {
    TheSession().self.SetEncoding(HostEncodingNames()[encodingIndex]);
    return GetConversionEncoding(encodingIndex);
}
// -1 when the option names none.
int32_t EncodingIndex(const std::wstring& option) {
    const char* name = FindAcceptedEncoding(HostTextFromWide(option, HostEncoding::Utf8));
    return name ? HostFindEncoding(name) : -1;
}
uint32_t ChooseEncoding(const CommandLine& line) {
    int32_t index = 0;
    for (const Assignment& option : line.options)
        if (!_wcsicmp(option.name.c_str(), L"General.Encoding"))
            index = EncodingIndex(option.value);
    if (index < 0) {
        std::string names;
        for (const char* name : HostEncodingNames()) names += std::string(" ") + name;
        throw UsageError("the encodings are" + names);
    }
    return Speak(index);
}

// The library stays loaded until the process ends, as FrameMaker keeps it.
class ClientLibrary {
  public:
    explicit ClientLibrary(const std::wstring& path, uint32_t encoding)
        : module_(LoadLibraryExW(path.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH)) {
        std::string name = HostTextFromWide(path, HostEncoding::Utf8);
        if (!module_) throw UsageError("can't load " + name);
        TheSession().clientDirectory =
            HostTextFromWide(path.substr(0, path.rfind(L'\\')), encoding);
        auto entry = Function<HostClientEntry>("F_ApiClientInit");
        if (!entry || !framemaker::ConnectClient(entry)) throw UsageError(name + " is no client");
    }

    template <class Type>
    Type Function(const char* name) const {
        return reinterpret_cast<Type>(GetProcAddress(module_, name));
    }

  private:
    HMODULE module_;
};

void CheckOptions(const CommandLine& line, const ClientLibrary& client) {
    auto find = client.Function<decltype(&ZYMfindoption)>("ZYMfindoption");
    for (const Assignment& option : line.options) {
        const std::string name = HostTextFromWide(option.name, HostEncoding::Utf8);
        const HostOwned<char> nearest(find ? find(name.c_str()) : nullptr);
        if (nearest && !EqualNoCase(name, nearest.get()))
            throw UsageError("there is no option " + name + "; the nearest is " + nearest.get());
    }
}

// The client names files in the Windows code page while it exchanges texts in single bytes. A path
// that its encoding can't express goes by its short name.
std::string ClientPath(const std::wstring& path, uint32_t encoding) {
    if (encoding == HostEncoding::FrameRoman) encoding = HostEncoding::Ansi;
    std::string text = HostTextFromWide(path, encoding);
    if (HostTextToWide(text, encoding) == path) return text;
    std::wstring brief(GetShortPathNameW(path.c_str(), nullptr, 0), 0);
    brief.resize(GetShortPathNameW(path.c_str(), brief.data(), static_cast<DWORD>(brief.size())));
    return HostTextFromWide(brief, encoding);
}

// Numbers come as Integers: a script that compares or adds texts gets other answers.
framemaker::Value ArgumentValue(const std::wstring& text, uint32_t encoding) {
    int32_t number = static_cast<int32_t>(std::wcstol(text.c_str(), nullptr, 10));
    return std::to_wstring(number) == text
               ? framemaker::Value::Integer(number)
               : framemaker::Value::String(HostTextFromWide(text, encoding));
}

HostPropValList MakeArguments(const std::vector<Assignment>& assignments, uint32_t encoding) {
    HostPropValList list = framemaker::MakeParameterList(assignments.size());
    if (!list.items) return list;
    for (const Assignment& assignment : assignments)
        list.items[list.count++] = {{0, StrDup(HostTextFromWide(assignment.name, encoding))},
                                    ArgumentValue(assignment.value, encoding).Release()};
    return list;
}

void QueueAnswers(const std::vector<Assignment>& answers, uint32_t encoding) {
    for (const Assignment& answer : answers) {
        std::string kind = HostTextFromWide(answer.name, HostEncoding::Utf8);
        auto dialog = framemaker::DialogByName(kind);
        if (!dialog)
            throw UsageError("there is no dialog of the kind " + kind + "; the kinds are " +
                             framemaker::DialogNames());
        const std::string text = HostTextFromWide(answer.value, encoding);
        const std::string known = framemaker::WhatCanBeAnswered(*dialog, text);
        if (!known.empty())
            throw UsageError("a dialog of the kind " + kind + " can't be answered with '" +
                             HostTextFromWide(answer.value, HostEncoding::Utf8) + "', but with " +
                             known);
        TheSession().answers.Queue(*dialog, text);
    }
}

// False when it is lost. Nobody is told when the one who read it has gone.
bool WriteOutput(const char* text) {
    const auto length = static_cast<DWORD>(std::strlen(text));
    DWORD written = 0;
    if (WriteFile(GetStdHandle(STD_OUTPUT_HANDLE), text, length, &written, nullptr)) return true;
    const DWORD error = GetLastError();
    if (error != ERROR_PIPE_NOT_CONNECTED && error != ERROR_NO_DATA && error != ERROR_BROKEN_PIPE)
        std::fprintf(stderr, "framemaker: can't write the output (error %lu)\n", error);
    return false;
}

// The virtual machine of the second language tells its errors itself, and keeps count.
bool HasErrorsOfMachine() {
    const HMODULE machine = GetModuleHandleW(L"kyx64.dll");
    const auto initialize = reinterpret_cast<KyxInitialize>(
        reinterpret_cast<void*>(machine ? GetProcAddress(machine, KyxInitializeName) : nullptr));
    if (!initialize) return false;
    constexpr size_t getOptionString = 4;
    using GetOption = int32_t (*)(KyxInstance, const char16_t* name, char16_t* text, int32_t size);
    const auto getOption =
        reinterpret_cast<GetOption>(const_cast<void*>(initialize(nullptr)[getOptionString]));
    char16_t count[20] = u"0";
    getOption(0, u"Errors", count, std::size(count));
    return std::u16string_view(count) != u"0";
}

int RunScript(CommandLine line) {
    const std::wstring usual = DeliveredOption(L"General", L"Encoding", line.client);
    if (!usual.empty()) line.options.insert(line.options.begin(), {L"General.Encoding", usual});
    const uint32_t encoding = ChooseEncoding(line);
    // The size counts the text's end, and an empty name is no display.
    const bool hasDisplay = GetEnvironmentVariableW(L"DISPLAY", nullptr, 0) > 1;
    RunProfile profile(line.options, encoding, hasDisplay);
    QueueAnswers(line.answers, encoding);
    framemaker::MainWindow window(false);
    const framemaker::FormUser user(encoding, hasDisplay);
    ClientLibrary client(line.client, encoding);
    auto run = client.Function<decltype(&ZYMrunfilescript)>("ZYMrunfilescript");
    auto reportedErrors = client.Function<decltype(&ZYMreportederrors)>("ZYMreportederrors");
    if (!run || !reportedErrors) throw UsageError("the client can't run scripts");
    // What installed scripts and the options have to say is no output of the script.
    const auto tell = [](const char* text) { std::fputs(text, stderr); };
    TheSession().consoleOutput = tell;
    CheckOptions(line, client);
    framemaker::StartClient();

    auto reserve = std::make_unique<char[]>(1 << 20);  // to end with, whatever the script has left
    OwnedRecord<HostPropValList> arguments(MakeArguments(line.arguments, encoding));
    std::string path = ClientPath(line.script, encoding);
    int32_t status = 0;
    bool outputIsLost = false;
    framemaker::CallBack([&] {
        // Whoever reads the output may have gone, and the script may never end: it is cancelled.
        TheSession().consoleOutput = [&](const char* text) {
            outputIsLost = outputIsLost || !WriteOutput(text);
            TheSession().cancelPending |= outputIsLost;
        };
        status = run(path.c_str(), &arguments.record);
        framemaker::ReturnToUser();
        TheSession().consoleOutput = tell;
    });
    if (status == Status::MemoryFailure) std::fputs("framemaker: out of memory\n", stderr);
    bool failed = status != 0 || reportedErrors() != 0 || outputIsLost || HasErrorsOfMachine();

    reserve.reset();
    framemaker::QuitSession(true);
    return failed ? ExitCode::ReportedError : ExitCode::Ran;
}

int ShowWindow(const CommandLine& line) {
    const std::wstring named = UsersOption(L"General", L"Encoding", line.client);
    const uint32_t encoding = Speak(std::max(EncodingIndex(named), 0));
    framemaker::MainWindow window(true);
    TheSession().person = framemaker::AskPerson;
    TheSession().consoleOutput = [&](const char* text) { window.ShowOnConsole(text); };
    ClientLibrary client(line.client, encoding);
    framemaker::RefreshMenuBar(window.Handle());
    framemaker::StartClient();
    framemaker::RefreshMenuBar(window.Handle());
    framemaker::RunMessageLoop();
    return ExitCode::Ran;
}

LONG WINAPI ReportCrash(EXCEPTION_POINTERS* crash) {
    const EXCEPTION_RECORD& record = *crash->ExceptionRecord;
    std::fprintf(stderr, "framemaker: crashed with %08lX at %p\n", record.ExceptionCode,
                 record.ExceptionAddress);
    TerminateProcess(GetCurrentProcess(), ExitCode::ReportedError);
    return EXCEPTION_EXECUTE_HANDLER;
}

}  // namespace

int wmain(int count, wchar_t** words) {
    SetUnhandledExceptionFilter(ReportCrash);
    _setmode(_fileno(stderr), _O_BINARY);
    PrepareForShortage();
    try {
        CommandLine line = ReadCommandLine({words + 1, words + count});
        if (line.wantsHelp) {
            std::fputs(usage, stdout);
            return ExitCode::Ran;
        }
        return line.script.empty() ? ShowWindow(line) : RunScript(line);
    } catch (const UsageError& error) {
        std::fprintf(stderr, "framemaker: %s\n", error.what());
        return ExitCode::WrongCall;
    }
}
