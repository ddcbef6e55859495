#include "vm/binding/connection.h"

#include <algorithm>
#include <cstring>

#include "base/format.h"
#include "base/guarded.h"
#include "base/program_info.h"
#include "base/windows_api.h"
#include "engine/language/script_settings.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/encodings.h"
#include "hostkit/memory.h"
#include "vm/values/names.h"

namespace KyxFm {

namespace {

constexpr char FileTypes[] = "ulx;kyxo;dll;kyxa";
constexpr char Label[] = "";  // of a second connection it would be its number

std::unique_ptr<KYxConnectT> connection;
HWND mainWindow = nullptr;
bool isEnding = false;
bool isAtLineStart = true;

std::string Folder(const wchar_t* variable, const std::string& end) {
    const wchar_t* value = _wgetenv(variable);
    return value ? WideToCodePage(value, 65001) + end : "";
}

const char* OrNull(const std::string& text) {
    return text.empty() ? nullptr : text.c_str();
}

std::string JoinSearchPath() {
    std::string path;
    for (const std::string& folder : scriptSettings.searchPath)
        path += (path.empty() ? "" : ";") + folder;
    return path;
}

// ---- What the library asks of its host ----

void Print(void*, const char16_t* given) {
    if (!given) return;
    Guarded([&] {
        const std::string text = FromVmText(given);
        if (isAtLineStart) HostPrintToConsole(FormatText("KyxFm%s-", Label).c_str());
        HostPrintToConsole(text.c_str());
        isAtLineStart = text.ends_with('\n');
    });
}

// The script that waits for the method ends with it.
int32_t IsCancelled() {
    if (!HostIsCancelPending()) return 0;
    if (THRSTR* run = RunAtWork()) run->Cancel();
    return 1;
}

void Prompt(const char16_t* prompt, const char* otherwise, char16_t* answer, int32_t capacity,
            bool isCharacter) {
    if (!answer || capacity < 1) return;
    *answer = 0;
    Guarded([&] {
        const std::string message = prompt ? FromVmText(prompt) : otherwise;
        char* given = nullptr;
        const bool isConfirmed = ConvPromptString(&given, message.c_str(), "") == 0;
        const HostOwned<char> owned(given);
        if (!isConfirmed || !given) return;
        std::u16string text = ToVmText(given);
        const bool isPair = (text[0] & 0xFC00) == 0xD800;
        if (isCharacter) text.resize(std::min<size_t>(isPair ? 2 : 1, text.size()));
        text.resize(std::min<size_t>(capacity - 1, text.size()));
        *std::ranges::copy(text, answer).out = 0;
    });
}

void PromptCharacter(void*, const char16_t* prompt, char16_t* answer, int32_t capacity) {
    Prompt(prompt, "Enter a character, then press OK", answer, capacity, true);
}

void PromptText(void*, const char16_t* prompt, char16_t* answer, int32_t capacity) {
    Prompt(prompt, "Enter text, then press OK", answer, capacity, false);
}

}  // namespace

// ---- The connection ----

KYxConnectT::KYxConnectT() {
    const bool isOldSystem = LOBYTE(GetVersion()) < 6;
    const std::string shared = isOldSystem ? "\\Application Data" : "";
    const std::string own = "\\Norvane\\KyxFm\\v1";
    const std::string version = FormatText("\\Fm%d", programInfo.hostVersion);
    userFolder_ = Folder(L"APPDATA", own);
    userVersionFolder_ = Folder(L"APPDATA", own + version);
    sharedFolder_ = Folder(L"ALLUSERSPROFILE", shared + own);
    sharedVersionFolder_ = Folder(L"ALLUSERSPROFILE", shared + own + version);
    if (const HostOwned<char> folder{ConvGetClientDirectory()}) clientFolder_ = folder.get();
    if (!clientFolder_.ends_with('\\')) clientFolder_ += '\\';
    host_ = {1,          2,           Print,
             Print,      IsCancelled, PromptCharacter,
             PromptText, nullptr,     clientFolder_.c_str()};
    host_.userFolder = OrNull(userFolder_);
    host_.userVersionFolder = OrNull(userVersionFolder_);
    host_.sharedFolder = OrNull(sharedFolder_);
    host_.sharedVersionFolder = OrNull(sharedVersionFolder_);
    SetSearchPath(JoinSearchPath());
}

KYxConnectT::~KYxConnectT() {
    const std::vector<KYxSessionT*> sessions = KYxSessionT::All();
    for (KYxSessionT* session : sessions) session->EndInstance();
    VmTerminate();
}

void KYxConnectT::SetSearchPath(std::string path) {
    searchPath_ = std::move(path);
    host_.searchPath = OrNull(searchPath_);
}

std::unique_ptr<KYxSessionT> KYxConnectT::NewSession(bool registersClasses, int32_t* status) {
    int32_t own = KyxStatus::InternalError;
    const KyxInstance instance = VmCreateInstance(&own, &host_, nullptr, 1, 0, 1, 0);
    if (!instance && !own) own = KyxStatus::InternalError;
    if (status) *status = own;
    if (own) return nullptr;
    auto session =
        std::make_unique<KYxSessionT>(*this, instance, FormatText("Run%ld", ++runCount_));
    if (!searchPath_.empty())
        VmSetOptionString(instance, u"SearchPath", ToVmText(searchPath_).c_str());
    VmSetOptionString(instance, u"SearchExt", ToVmText(FileTypes).c_str());
    if (registersClasses) session->RegisterFmClasses();
    return session;
}

int32_t KYxConnectT::GetOption(std::string_view name, std::string& text) const {
    const std::u16string option = ToVmText(name);
    std::u16string buffer(200, u'\0');
    int32_t status;
    do {
        status = VmGetOptionString(0, option.c_str(), buffer.data(),
                                   static_cast<int32_t>(buffer.size()));
        if (status == KyxStatus::BufferTooSmall) buffer.resize(buffer.size() * 2);
    } while (status == KyxStatus::BufferTooSmall && buffer.size() < (1u << 30));
    text = status ? "" : FromVmText(buffer.c_str());
    return status;
}

int32_t KYxConnectT::SetOption(std::string_view name, std::string_view text) const {
    return VmSetOptionString(0, ToVmText(name).c_str(), ToVmText(text).c_str());
}

KYxConnectT* Connection() {
    return connection.get();
}

HWND__* SetMainWindow(HWND__* window) {
    return std::exchange(mainWindow, window);
}

bool Disconnect() {
    if (!connection) return false;
    isEnding = true;
    FinishDisconnecting();
    return true;
}

void FinishDisconnecting() {
    if (!isEnding) return;
    for (const KYxSessionT* session : KYxSessionT::All())
        if (session->openCalls) return;
    isEnding = false;
    connection.reset();
}

}  // namespace KyxFm

int32_t ConnectToVM() {
    using namespace KyxFm;
    const int32_t status = KyxLoadLibrary();
    if (!status) {
        connection = std::make_unique<KYxConnectT>();
        const auto window = static_cast<int32_t>(reinterpret_cast<intptr_t>(mainWindow));
        VmSetOptionInt(0, u"MainWindowHandle", window);
        return 0;
    }
    const bool isMissing = status == KyxStatus::NotFound;
    const char* name = VmStatusName(status);
    HostPrintToConsole(
        (isMissing ? FormatText("KyxFm%s-Error: Cannot find KYX (%s)\n", Label, name)
                   : FormatText("KyxFm%s-Error in ConnectToVM-%ld %s\n", Label, status, name))
            .c_str());
    return isMissing ? -1 : -2;
}

int32_t SetVMSearchPath() {
    if (KyxFm::connection) KyxFm::connection->SetSearchPath(KyxFm::JoinSearchPath());
    return 0;
}
