#include "editor/shell/zaroz_win.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "base/encodings.h"
#include "base/text.h"
#include "base/windows_api.h"

#include <commctrl.h>

#include "base/text_settings.h"
#include "base/whole_files.h"
#include "editor/extensions/director_extension.h"
#include "editor/extensions/extension.h"
#include "editor/extensions/multiplex_extension.h"
#include "editor/files/buffers.h"
#include "editor/files/property_commands.h"
#include "editor/files/saving.h"
#include "editor/pane/markers.h"
#include "editor/settings/localisation.h"
#include "editor/shell/command_line.h"
#include "editor/shell/settings_pass.h"
#include "editor/tools/command_queue.h"

namespace {

FilePath OrProgramDirectory(FilePath directory) {
    if (directory.HasPath()) return directory;
    wchar_t program[MAX_PATH] = L"";
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    return FilePath(WideToText(program)).DirectoryPart();
}

std::string_view EmbeddedText(HMODULE resources) {
    const HRSRC found = FindResourceW(resources, L"Embedded", L"Properties");
    const HGLOBAL loaded = found ? LoadResource(resources, found) : nullptr;
    if (!loaded) return {};
    return {static_cast<const char*>(LockResource(loaded)), SizeofResource(resources, found)};
}

int32_t ScreenResolution() {
    const HDC screen = GetDC(nullptr);
    const int32_t dots = GetDeviceCaps(screen, LOGPIXELSY);
    ReleaseDC(nullptr, screen);
    return dots;
}

}  // namespace

ZarOZWin::ZarOZWin(HINSTANCE resources, FilePath home, FilePath user)
    : DialogOwner(resources, OrProgramDirectory(std::move(home)),
                  OrProgramDirectory(std::move(user))),
      layout(ScreenResolution()) {
    LoadEmbeddedDefaults(EmbeddedText(resources));
    // Scripts are written in the encoding in which the engine reads them, and so are its reports.
    // Those of one byte a character are in the code page of Windows.
    const uint32_t encoding = GetConversionEncoding(textSettings.HostEncodingIndex);
    for (const char* key : {"code.page", "output.code.page"})
        EmbeddedProperties.DefineNumber(key, encoding ? WindowsCodePage(encoding) : CP_ACP);
    AbbreviationFile = DefaultAbbreviationFile();
    LoadGlobalAndUserFiles();
    LoadTranslations(*this);
    ReadStartupFlags(*this);
    LoadAbbreviationFile();
    sscanf(EditorProperties.Lookup("print.margins").c_str(), "%d,%d,%d,%d", &pageSetup.left,
           &pageSetup.right, &pageSetup.top, &pageSetup.bottom);
}

ZarOZWin::~ZarOZWin() {
    DestroyMainWindow();
}

// ---- Start and end ----

bool ZarOZWin::Start(const std::string& commandLine) {
    const std::vector<std::string> arguments = SplitCommandLine(commandLine);
    EvaluateCommandLine(*this, arguments, CommandLinePhase::BeforeWindow);
    if (options.checkIfAlreadyOpen) uniqueInstance.Initialise();
    CreateMainWindow();
    if (!window) return false;
    if (options.checkIfAlreadyOpen && uniqueInstance.HandOver(window, commandLine)) {
        DestroyMainWindow();
        return false;
    }
    LayoutMainWindow();
    ShowWindow(window, SW_SHOW);
    if (EditorProperties.LookupNumber("position.showmax")) ShowWindow(window, SW_SHOWMAXIMIZED);
    EvaluateCommandLine(*this, arguments, CommandLinePhase::WithWindow);
    RedrawAll();
    return true;
}

namespace {

constexpr int32_t AnyPlace = static_cast<int32_t>(CW_USEDEFAULT);

// Where the window was last, unless the screen that it was on has gone.
Area SavedPlace(const EditorPropertyFile& properties) {
    const auto read = [&](const char* key) { return properties.LookupNumber(key, AnyPlace); };
    Area place{read("position.left"), read("position.top"), read("position.width"),
               read("position.height")};
    const RECT corner{place.left, place.top, place.left + 100, place.top + 20};
    if (!MonitorFromRect(&corner, MONITOR_DEFAULTTONULL)) place.left = place.top = AnyPlace;
    return place;
}

}  // namespace

void ZarOZWin::CreateMainWindow() {
    AllocateBufferTable(*this);
    const Area place = SavedPlace(EditorProperties);
    window = CreateWindowExW(WS_EX_ACCEPTFILES, L"ZarOZWindow", L"NorvStudio",
                             WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, place.left, place.top,
                             place.width, place.height, nullptr, nullptr, resources, this);
    if (!window) return void(panes = {});
    menuBar.Translate([this](const std::string& text) { return ::Translate(*this, text); });
    RebuildImportMenu(*this);
    StartExtensions();
}

void ZarOZWin::Show() {
    if (trayIcon.IsShown()) trayIcon.Restore(window);
    ShowWindow(window, IsIconic(window) ? SW_RESTORE : SW_SHOW);
    // One of its own windows may be in front of it, and in use.
    if (GetAncestor(GetForegroundWindow(), GA_ROOTOWNER) != window) SetForegroundWindow(window);
}

bool ZarOZWin::CloseEditorWindow() {
    if (!window) return true;
    if (AskSaveAllOnExit(*this) == IDCANCEL) return !window;
    fullScreen.Leave(window);
    SaveWindowSettings();
    DestroyMainWindow();
    return true;
}

void ZarOZWin::DestroyMainWindow() {
    if (!window) return;
    if (const auto finished = std::exchange(extension, nullptr)) finished->Finish();
    ++breakpointRevision;
    // A script that waits for this window would wait for ever.
    while (!pausedRuns.empty()) {
        PausedRun* run = pausedRuns.back().run;
        pausedRuns.pop_back();
        run->Stop();
    }
    pausedRun = nullptr;
    commands->AbortExecution();
    dialogs.DestroyAll();
    catalogue.Close();
    caretCommand.Close();
    trayIcon.Remove(window);
    panes.editor.Detach();
    panes.output.Detach();
    toolbar.Forget();
    content = tabBar = statusBar = focusedPane = nullptr;
    DestroyWindow(std::exchange(window, nullptr));
    if (tabFont_) DeleteObject(std::exchange(tabFont_, nullptr));
}

// ---- Extensions ----

// The one that there is lets other programs follow the editor. Register others beside it.
void ZarOZWin::StartExtensions() {
    if (!window || EditorProperties.Lookup("director.hwnd").empty()) return;
    if (director_) return director_->LookForDirector();
    director_ = std::make_shared<DirectorExtension>(window);
    const auto extensions = std::make_shared<MultiplexExtension>();
    extensions->Register(director_);
    extension = extensions;
    EditorProperties.DefineText("RorudAdivuvaZira", homeDirectory.Text());
    EditorProperties.DefineText("ZarozUserHome", userDirectory.Text());
    extension->Start(*this);
}

// ---- What is kept between two runs of the editor ----

void ZarOZWin::SaveWindowSettings() {
    if (!window) return;
    WINDOWPLACEMENT placement{.length = sizeof placement};
    GetWindowPlacement(window, &placement);
    const RECT& normal = placement.rcNormalPosition;
    const auto ask = [&](uint32_t message) {
        return static_cast<int32_t>(panes.editor.Send(message));
    };
    const std::pair<const char*, int32_t> settings[] = {
        {"position.left", normal.left},
        {"position.top", normal.top},
        {"position.width", normal.right - normal.left},
        {"position.height", normal.bottom - normal.top},
        {"position.showmax", placement.showCmd == SW_SHOWMAXIMIZED},
        {"split.vertical", layout.SideBySide()},
        {"tabbar.visible", options.tabbarVisible},
        {"toolbar.visible", options.toolbarVisible},
        {"statusbar.visible", options.statusbarVisible},
        {"line.margin.visible", options.lineNumbers},
        {"margin.width", options.margin ? options.marginWidth : 0},
        {"fold.margin.width", options.foldMargin ? options.foldMarginWidth : 0},
        {"wrap", options.wrap},
        {"output.wrap", options.wrapOutput},
        {"usemonofont", buffers.ShownBuffer().monospaced},
        {"view.eol", ask(SCI_GETVIEWEOL)},
        {"view.whitespace", ask(SCI_GETVIEWWS)},
        {"view.indentation.guides", ask(SCI_GETINDENTATIONGUIDES)},
        // As the user chose it, and not as the text in the pane has it.
        {"tabsize", UserProperties.LookupNumber("tabsize")},
        {"indent.size", std::min(UserProperties.LookupNumber("indent.size"), 99)},
        {"use.tabs", UserProperties.LookupNumber("use.tabs", 1)},
    };
    std::string text;
    for (const auto& [key, value] : settings) text += key + ("=" + std::to_string(value)) + "\n";
    WriteWholeFile(WindowSettingsFile(), text);
}

void ZarOZWin::ApplyAllSettings() {
    const bool isFirstPass = std::exchange(firstPass_, false);
    // The folder of the first file may have settings of its own.
    if (isFirstPass) ReadStartupFlags(*this);
    ::ApplyAllSettings(*this);
    const std::string patterns = EditorProperties.LookupByFileExpanded("find.files", "");
    dialogs.filePatterns.AppendSeparated(WideToUtf8(TextToWide(patterns.c_str())), "|");
    if (!isFirstPass) return;
    ApplyStartupSettings(*this);
    layout.SetSideBySide(options.splitVertical);
    const int32_t size = EditorProperties.LookupNumber(
        layout.SideBySide() ? "output.horizontal.size" : "output.vertical.size");
    if (size > layout.OutputSize())
        layout.SetOutputSize(size, !EditorProperties.LookupNumber("output.initial.hide"));
    userShortcuts = ParseUserShortcuts(EditorProperties.LookupByFileExpanded("user.shortcuts", ""));
    if (options.tabbarMultiline && tabBar)
        SetWindowLongPtrW(tabBar, GWL_STYLE, GetWindowLongPtrW(tabBar, GWL_STYLE) | TCS_MULTILINE);
    LayoutMainWindow();
    LayoutPanes();
}

// ---- Texts between dialogs and the document ----

uint32_t ZarOZWin::DefaultCodePage() const {
    CHARSETINFO info;
    const auto set = reinterpret_cast<DWORD*>(static_cast<UINT_PTR>(options.characterSet));
    const bool known =
        TranslateCharsetInfo(set, &info, TCI_SRCCHARSET) && IsValidCodePage(info.ciACP);
    return known ? info.ciACP : EditorProperties.LookupNumber("code.page");
}

std::string ZarOZWin::EncodeDialogText(const std::string& utf8) const {
    if (options.codePage == SC_CP_UTF8) return utf8;
    return WideToCodePage(Utf8ToWide(utf8), DefaultCodePage());
}
std::string ZarOZWin::DecodeDialogText(const std::string& text) const {
    if (options.codePage == SC_CP_UTF8) return text;
    return WideToUtf8(CodePageToWide(text, DefaultCodePage()));
}
