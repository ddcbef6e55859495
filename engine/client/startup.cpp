#include "engine/client/startup.h"

#include <utility>

#include "base/encodings.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/paths.h"
#include "base/platform.h"
#include "base/program_info.h"
#include "base/script_search.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/windows_api.h"
#include "engine/client/dde_server.h"
#include "engine/client/events.h"
#include "engine/client/options_file.h"
#include "engine/client/script_requests.h"
#include "engine/language/errors.h"
#include "engine/language/loaded_scripts.h"
#include "engine/language/report_output.h"
#include "engine/run/offer_engine_services.h"
#include "engine/services/editor_services.h"
#include "engine/services/vm_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/notifications.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "values/object_manager.h"

namespace {

constexpr char Maker[] = "Norvane";
constexpr char DataFolder[] = "\\Norvane\\Zym\\v7";
constexpr char OptionsFileName[] = "\\dorvis.ini";
constexpr int32_t IconId = 202;

std::string TakeText(char* text) {
    return std::string(View(HeapText(text).get()));
}
std::string SessionText(int32_t property) {
    return TakeText(HostGetString(0, 0, property));
}
std::vector<std::string> SessionNames(int32_t property) {
    HostStringList list = HostGetStrings(0, 0, property);
    std::vector<std::string> names;
    for (uint32_t i = 0; i < list.count; ++i) names.emplace_back(View(list.items[i]));
    FreeHostStringList(&list);
    return names;
}

// ---- The steps of the start ----

void ReadSystemVersion(EngineState& state) {
    const WindowsVersion version = GetWindowsVersion();
    state.windowsMajor = version.major;
    state.windowsMinor = version.minor;
    state.windowsName = GetWindowsVersionName(version.major, version.minor);
}

void MakeDataFolders(EngineState& state) {
    state.userDataDirectory = CopyEnvironmentVariable("APPDATA") + DataFolder +
                              FormatText("\\Fm%d", programInfo.hostVersion);
    if (!PathExists(state.userDataDirectory.c_str()))
        CreateDirectoryPath(state.userDataDirectory.c_str());
    const bool hasProgramData = state.windowsMajor >= 6;
    state.sharedDataDirectory = CopyEnvironmentVariable("ALLUSERSPROFILE") +
                                (hasProgramData ? "" : "\\Application Data") + DataFolder;
    if (PathExists(state.sharedDataDirectory.c_str())) return;
    if (hasProgramData)
        CreateSharedDirectory(state.sharedDataDirectory.c_str());
    else
        CreateDirectoryPath(state.sharedDataDirectory.c_str());
}

// The user's own file, else that of the version before, else the one beside the engine.
void ReadOptions(EngineState& state, const std::string& clientDirectory) {
    state.userOptionsPath = state.userDataDirectory + OptionsFileName;
    const std::string former = CopyEnvironmentVariable("APPDATA") + DataFolder + OptionsFileName;
    if (ReadOptionsFile(state, state.userOptionsPath.c_str()) == 0) return;
    const bool isUnread = FileExists(state.userOptionsPath.c_str());
    if (ReadOptionsFile(state, former.c_str()) != 0)
        ReadOptionsFile(state, (clientDirectory + OptionsFileName).c_str());
    if (isUnread) {
        ReportToConsole(FormatText("%s--%s can't be read. It stays as it is.\n",
                                   programInfo.productName, state.userOptionsPath));
        state.userOptionsPath.clear();
        return;
    }
    // Where there can't be a file of the user's, the next start finds the same options again.
    programInfo.choicesChanged = true;
    SaveOptionsIfDirty(state);
}

void LoadDialogLibrary(EngineState& state) {
    const std::string path = LocateProgramFile("ZymDlgs_64.dll");
    if (path.empty()) return;
    state.dialogLibrary = LoadLibraryLogged(path.c_str());
    if (state.dialogLibrary) state.icon = LoadIconW(state.dialogLibrary, MAKEINTRESOURCEW(IconId));
}

// Never deleted: script objects live until the process ends.
void MakeObjectManager(EngineState& state) {
    static ZymObjectManager* manager = nullptr;
    if (!manager) {
        manager = new ZymObjectManager;
        registerObjectTypes(*manager);
    }
    state.objectManager = manager;
}

void InitEngineState(EngineState& state) {
    // The host's, until the options choose another: they are found by a path already.
    state.SetEncoding(SessionText(PropertyCode::DialogEncodingName));
    const std::string clientDirectory = FromHostCharset(TakeText(HostGetClientDirectory()));
    ReadSystemVersion(state);
    const std::string productName = ReadProductName(clientDirectory);
    if (!productName.empty()) programInfo.productName = productName;
    state.menus.main.label = programInfo.productName;
    programInfo.engineDirectory = clientDirectory + "\\";
    MakeDataFolders(state);
    ReadOptions(state, clientDirectory);
    state.clientName = TakeText(HostGetClientName());
    if (programInfo.scriptFolder.empty()) programInfo.scriptFolder = programInfo.engineDirectory;
    state.fontFamilies = SessionNames(PropertyCode::FontFamilyNames);
    state.fontVariations = SessionNames(PropertyCode::FontVariationNames);
    state.fontWeights = SessionNames(PropertyCode::FontWeightNames);
    state.fontAngles = SessionNames(PropertyCode::FontAngleNames);
    LoadDialogLibrary(state);

    OfferEngineServices();
    StartDdeServer();
    MakeObjectManager(state);
    state.hostMainWindow = GetHostMainWindow();
    SetVMMainWindowHandle(state.hostMainWindow);
    EditorStartup(state.dialogLibrary, programInfo.majorVersion, programInfo.minorVersion,
                  programInfo.engineDirectory.c_str(), state.userDataDirectory.c_str());
}

// ---- The banner ----

std::string VersionText() {
    return FormatText("%d.%d%sp%d", programInfo.majorVersion, programInfo.minorVersion,
                      programInfo.revisionText, programInfo.buildNumber);
}

std::string WindowsProductName() {
    wchar_t name[180] = {};
    DWORD size = sizeof name;
    RegGetValueW(HKEY_LOCAL_MACHINE, L"SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion",
                 L"ProductName", RRF_RT_REG_SZ, nullptr, name, &size);
    return WideToText(name);
}

std::string HostLine() {
    const std::string host = SessionText(PropertyCode::ProductName);
    std::string line = FormatText("%s--Starting on %s-%s", programInfo.productName,
                                  WindowsProductName(), host.empty() ? "Product " : host);
    line += FormatText(" Version %d.%d", HostGetInt(0, 0, PropertyCode::VersionMajor),
                       HostGetInt(0, 0, PropertyCode::VersionMinor));
    if (const int32_t revision = HostGetInt(0, 0, PropertyCode::VersionRevision))
        line += FormatText(".%d", revision);
    return line + "\n";
}

void PrintBanner(const EngineState& state) {
    const std::string& product = programInfo.productName;
    ReportToConsole(FormatText("%s--Version %s  %s\n", product, VersionText(), Maker));
    ReportToConsole(HostLine());
    const struct {
        const char* format;
        const std::string& text;
    } lines[] = {{"%s--Start Folder %s\n", programInfo.engineDirectory},
                 {"%s--Using Client Name--%s\n", state.clientName},
                 {"%s--Initial Script-%s\n", state.initialScript},
                 {"%s--Log File-%s\n", programInfo.logFile}};
    for (const auto& line : lines)
        if (!line.text.empty()) ReportToConsole(FormatText(line.format, product, line.text));
}

void ShowSignon() {
    ReportInAlert(FormatText("%s--Version %s  %s\nCopyright %s. All rights reserved.",
                             programInfo.productName, VersionText(), Maker, Maker),
                  AlertStyle::Note);
}

}  // namespace

static int32_t Start() {
    engineState = std::make_unique<EngineState>();
    ForgetNotificationUsers();
    InitEngineState(*engineState);
    if (engineState->signonMessage) PrintBanner(*engineState);
    if (engineState->signonScreen) ShowSignon();
    for (const int32_t code : {Notification::NotePreQuitSession, Notification::NotePostQuitSession,
                               Notification::NoteClientCall})
        AddNotificationUser(code);
    return 0;
}

int32_t ClientStartup() {
    programServices.tellThrown = ReportThrown;
    const int32_t status = GuardedStatus(Start);
    if (status) engineState.reset();
    return status;
}

int32_t RunInitialScripts() {
    const struct {
        std::string path;
        const char* runName;
    } scripts[] = {{programInfo.engineDirectory + "esysinit.dv", "InitialSysScript"},
                   {engineState->initialScript, "InitialScript"}};
    int32_t status = 0;
    for (const auto& script : scripts)
        if (FileExists(script.path.c_str()))
            status = RunScriptFile(script.path.c_str(),
                                   {.runName = script.runName, .runMode = RunMode::InitialScript});
    LockGlobalVars();
    return status;
}

int32_t HostPreQuit() {
    if (!engineState) return Status::SignonFailure;
    if (!EditorShutdown()) return Status::Cancelled;
    const bool agreed = PollCanTerminate();
    SaveOptionsOrTell(*engineState);
    return agreed ? 0 : Status::Cancelled;
}

// Installed scripts go while there is an engine for them.
static void Teardown(EngineState& state) {
    StopDdeServer();
    while (EDoubleListObject* run = state.scriptManager.installedRuns.RemoveHead()) delete run;
}

static bool endsAfterRun = false;

static void EndEngine() {
    if (engineState) {
        SaveOptionsIfDirty(*engineState);
        Teardown(*engineState);
        engineState.reset();
        DeleteAllLoadedScripts();
    }
    DisconnectFromVM();
}

int32_t HostQuit() {
    if (engineState) {
        SaveOptionsIfDirty(*engineState);
        TerminateInstalledScripts();
    }
    endsAfterRun = execution.run != nullptr;
    if (!endsAfterRun) EndEngine();
    return 0;
}

void EndEngineAfterRun() {
    if (!execution.run && std::exchange(endsAfterRun, false)) EndEngine();
}
