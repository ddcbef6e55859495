// The window procedures of the editor, and the windows inside its own.
#include "base/windows_api.h"

#include <commctrl.h>
#include <shellapi.h>
#include <windowsx.h>

#include <algorithm>

#include "base/encodings.h"
#include "base/guarded.h"
#include "dialogs/ids.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"
#include "editor/shell/command_line.h"
#include "editor/shell/zaroz_win.h"

namespace {

constexpr wchar_t MainClass[] = L"ZarOZWindow", ContentClass[] = L"ZarOZWindowContent";
constexpr INT_PTR ContentId = 2000;

HMENU AsMenu(INT_PTR id) {
    return reinterpret_cast<HMENU>(id);
}

Area ClientArea(HWND window) {
    RECT client;
    GetClientRect(window, &client);
    return {0, 0, client.right, client.bottom};
}

void Place(HWND window, const Area& area) {
    MoveWindow(window, area.left, area.top, area.width, area.height, true);
}

// A command may delete the editor while its message is still being handled.
template <intptr_t (ZarOZWin::*Handle)(uint32_t, uintptr_t, intptr_t)>
LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message == WM_NCCREATE) {
        const auto creation = reinterpret_cast<const CREATESTRUCTW*>(second);
        const auto editor = static_cast<ZarOZWin*>(creation->lpCreateParams);
        SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(editor));
        HWND& own = creation->hMenu == AsMenu(ContentId) ? editor->content : editor->window;
        own = window;
    }
    const auto editor = reinterpret_cast<ZarOZWin*>(GetWindowLongPtrW(window, 0));
    const auto holds = editor ? editor->weak_from_this().lock() : nullptr;
    if (!holds || !editor->window) return DefWindowProcW(window, message, first, second);
    // Without all its parts there is no window.
    return Guarded<LRESULT>(message == WM_CREATE ? -1 : 0,
                            [&] { return (editor->*Handle)(message, first, second); });
}

bool RegisterOne(HINSTANCE resources, const wchar_t* name, WNDPROC procedure, const wchar_t* menu) {
    WNDCLASSEXW type{.cbSize = sizeof type};
    if (GetClassInfoExW(resources, name, &type)) return true;
    type = {.cbSize = sizeof type, .lpfnWndProc = procedure, .cbWndExtra = sizeof(void*)};
    type.hInstance = resources;
    type.hIcon = LoadIconW(resources, L"ZarOZ");
    type.lpszMenuName = menu;
    type.lpszClassName = name;
    return RegisterClassExW(&type);
}

}  // namespace

bool ZarOZWin::RegisterWindowClasses(HINSTANCE resources) {
    return RegisterOne(resources, MainClass, WindowProcedure<&ZarOZWin::HandleMessage>, L"ZarOZ") &&
           RegisterOne(resources, ContentClass, WindowProcedure<&ZarOZWin::HandleContentMessage>,
                       nullptr);
}

void ZarOZWin::UnregisterWindowClasses(HINSTANCE resources) {
    UnregisterClassW(MainClass, resources);
    UnregisterClassW(ContentClass, resources);
}

// ---- The windows inside ----

HWND ZarOZWin::CreatePane(const wchar_t* name, int32_t id) {
    constexpr DWORD Style =
        WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_VSCROLL | WS_HSCROLL | WS_VISIBLE;
    HWND pane = CreateWindowExW(0, L"Scintilla", name, Style, 0, 0, 100, 100, content, AsMenu(id),
                                resources, nullptr);
    if (!pane) return nullptr;
    Pane& attached = id == IDM_SRCWIN ? panes.editor : panes.output;
    attached.Attach(pane);
    attached.Send(SCI_USEPOPUP, false);
    // Into all lines of a column selection.
    attached.Send(SCI_SETADDITIONALSELECTIONTYPING, true);
    return pane;
}

void ZarOZWin::CreateChildWindows() {
    constexpr DWORD Child = WS_CHILD | WS_CLIPSIBLINGS;
    content = CreateWindowExW(WS_EX_CLIENTEDGE, ContentClass, L"Source",
                              Child | WS_CLIPCHILDREN | WS_VISIBLE, 0, 0, 100, 100, window,
                              AsMenu(ContentId), resources, this);
    focusedPane = CreatePane(L"Source", IDM_SRCWIN);
    if (!focusedPane || !CreatePane(L"Run", IDM_RUNWIN)) return;
    panes.output.Send(SCI_SETMARGINWIDTHN, 1);
    SetFocus(focusedPane);
    menuBar.Attach(window);
    toolbar.Create(window, resources, layout.Scaled(16) >= 24);

    const INITCOMMONCONTROLSEX controls{sizeof controls, ICC_TAB_CLASSES | ICC_BAR_CLASSES};
    InitCommonControlsEx(&controls);
    tabBar = CreateWindowExW(0, WC_TABCONTROLW, L"Tab",
                             Child | WS_CLIPCHILDREN | TCS_TOOLTIPS | TCS_FOCUSNEVER, 0, 0, 100, 24,
                             window, AsMenu(IDM_TABWIN), resources, nullptr);
    LOGFONTW font;
    SystemParametersInfoW(SPI_GETICONTITLELOGFONT, sizeof font, &font, 0);
    tabFont_ = CreateFontIndirectW(&font);
    SendMessageW(tabBar, WM_SETFONT, reinterpret_cast<WPARAM>(tabFont_), 0);
    statusBar = CreateWindowExW(0, STATUSCLASSNAMEW, L"", Child, 0, 0, 100, 20, window,
                                AsMenu(IDM_STATUSWIN), resources, nullptr);
    const int edge = 4000;
    SendMessageW(statusBar, SB_SETPARTS, 1, reinterpret_cast<LPARAM>(&edge));
    constexpr int32_t OptionsMenu = 6;
    DeleteMenuEntry(OptionsMenu, IDM_OPENLUAEXTERNALFILE);
}

// ---- Layout ----

int32_t ZarOZWin::TabRows() const {
    const int32_t least = options.tabbarHideOne ? 2 : 1;
    if (!options.tabbarVisible || buffers.IsSingle() || TabCtrl_GetItemCount(tabBar) < least)
        return 0;
    return options.tabbarMultiline ? std::max(TabCtrl_GetRowCount(tabBar), 1) : 1;
}

void ZarOZWin::LayoutMainWindow() {
    if (!statusBar) return;
    const Area client = ClientArea(window);
    const int32_t tabRows = TabRows();
    const WindowLayout::Bars bars = layout.PlaceBars(
        client.width, client.height, options.toolbarVisible, tabRows, options.statusbarVisible);
    // It is asked for at every change of a tab.
    if (bars == bars_) return;
    bars_ = bars;
    ShowWindow(toolbar.Window(), options.toolbarVisible ? SW_SHOW : SW_HIDE);
    ShowWindow(tabBar, tabRows ? SW_SHOW : SW_HIDE);
    ShowWindow(statusBar, options.statusbarVisible ? SW_SHOW : SW_HIDE);
    Place(toolbar.Window(), bars.toolbar);
    Place(tabBar, bars.tabBar);
    Place(content, bars.content);
    Place(statusBar, bars.statusBar);
    LayoutPanes();
}

void ZarOZWin::LayoutPanes() {
    const Area client = ClientArea(content);
    layout.SetContentSize(client.width, client.height);
    const WindowLayout::Panes places = layout.PlacePanes();
    Place(panes.editor.Window(), places.editor);
    Place(panes.output.Window(), places.output);
    InvalidateRect(content, nullptr, true);
}

void ZarOZWin::ShowOutputPane() {
    if (!layout.OutputSize()) ToggleOutputPane();
}

void ZarOZWin::ToggleOutputPane() {
    layout.ToggleOutput();
    LayoutPanes();
    if (!layout.OutputSize()) panes.editor.Send(SCI_GRABFOCUS);
    RedrawAll();
}

void ZarOZWin::RedrawAll() {
    for (HWND each : {window, panes.editor.Window(), panes.output.Window()})
        if (each) InvalidateRect(each, nullptr, true);
}

// ---- The bar between the panes ----

namespace {

void PaintSplitBar(HWND content, const WindowLayout& layout) {
    PAINTSTRUCT painting;
    const HDC device = BeginPaint(content, &painting);
    const WindowLayout::Panes places = layout.PlacePanes();
    const int32_t width = layout.SplitBar();
    for (int32_t line = 0; line < width; ++line) {
        const int colour = line == 1           ? COLOR_BTNHIGHLIGHT
                           : line == width - 2 ? COLOR_BTNSHADOW
                           : line == width - 1 ? COLOR_3DDKSHADOW
                                               : COLOR_BTNFACE;
        const Area& editor = places.editor;
        const RECT stripe =
            layout.SideBySide()
                ? RECT{editor.width + line, 0, editor.width + line + 1, editor.height}
                : RECT{0, editor.height + line, editor.width, editor.height + line + 1};
        FillRect(device, &stripe, GetSysColorBrush(colour));
    }
    EndPaint(content, &painting);
}

}  // namespace

intptr_t ZarOZWin::HandleContentMessage(uint32_t message, uintptr_t first, intptr_t second) {
    switch (message) {
        case WM_LBUTTONDOWN:
            layout.StartDrag(GET_X_LPARAM(second), GET_Y_LPARAM(second));
            SetCapture(content);
            return 0;
        case WM_MOUSEMOVE:
            if (GetCapture() == content &&
                layout.DragSplit(GET_X_LPARAM(second), GET_Y_LPARAM(second)))
                LayoutPanes();
            return 0;
        case WM_LBUTTONUP:
            if (GetCapture() == content) ReleaseCapture();
            return 0;
        case WM_SETCURSOR:
            if (LOWORD(second) != HTCLIENT || reinterpret_cast<HWND>(first) != content) break;
            SetCursor(LoadCursorA(nullptr, layout.SideBySide() ? IDC_SIZEWE : IDC_SIZENS));
            return true;
        case WM_PAINT:
            PaintSplitBar(content, layout);
            return 0;
        case WM_NOTIFY:
        case WM_COMMAND:
            return HandleMessage(message, first, second);
    }
    return DefWindowProcW(content, message, first, second);
}

// ---- Notifications of the bars ----

namespace {

void ShowToolTip(ZarOZWin& editor, NMTTDISPINFOW& tip) {
    static std::wstring text;  // must outlive the message
    const int32_t id = static_cast<int32_t>(tip.hdr.idFrom);
    if (const char* command = ToolTipOf(id)) {
        text = TextToWide(Translate(editor, command).c_str());
    } else if (tip.hdr.hwndFrom == TabCtrl_GetToolTips(editor.tabBar) &&
               id < editor.buffers.Length()) {
        text = TextToWide(DoubleAmpersands(editor.buffers[id].path.Text()).c_str());
    } else {
        return;
    }
    tip.lpszText = text.data();
}

int32_t TabUnderCursor(HWND tabBar) {
    TCHITTESTINFO hit{};
    GetCursorPos(&hit.pt);
    ScreenToClient(tabBar, &hit.pt);
    return TabCtrl_HitTest(tabBar, &hit);
}

void ShowTabMenu(ZarOZWin& editor) {
    struct Item {
        const char* text;
        int32_t command;
        bool whileRunning;
    };
    constexpr Item Items[] = {
        {"Close", IDM_CLOSE, true},
        {nullptr, 0, true},
        {"Save", IDM_SAVE, true},
        {"Save As", IDM_SAVEAS, true},
        {nullptr, 0, true},
        {"Run Script", IDM_GO, false},
        {"Run Script With Debug", IDM_DEBUG_START, false},
        {nullptr, 0, false},
        {"Print", IDM_PRINT, true},
    };
    const HMENU menu = CreatePopupMenu();
    for (const Item& item : Items) {
        if (editor.running && !item.whileRunning) continue;
        const std::wstring text =
            item.text ? TextToWide(Translate(editor, item.text).c_str()) : L"";
        AppendMenuW(menu, item.text ? MF_STRING : MF_SEPARATOR, item.command, text.c_str());
    }
    POINT cursor;
    GetCursorPos(&cursor);
    TrackPopupMenu(menu, TPM_RIGHTBUTTON, cursor.x - 4, cursor.y, 0, editor.window, nullptr);
    DestroyMenu(menu);
}

}  // namespace

void ZarOZWin::HandleNotification(intptr_t notification) {
    auto& header = *reinterpret_cast<NMHDR*>(notification);
    if (header.hwndFrom == panes.editor.Window() || header.hwndFrom == panes.output.Window())
        return HandlePaneNotification(*reinterpret_cast<const SCNotification*>(notification));
    if (header.code == static_cast<UINT>(TTN_GETDISPINFOW))
        return ShowToolTip(*this, reinterpret_cast<NMTTDISPINFOW&>(header));
    if (header.hwndFrom == tabBar && header.code == static_cast<UINT>(TCN_SELCHANGE)) {
        SwitchToBuffer(*this, TabCtrl_GetCurSel(tabBar));
        ReloadIfChanged(*this);
        panes.editor.Send(SCI_GRABFOCUS);
    } else if (header.hwndFrom == tabBar && header.code == static_cast<UINT>(NM_RCLICK)) {
        SwitchToBuffer(*this, TabUnderCursor(tabBar));
        ShowTabMenu(*this);
    } else if (header.hwndFrom == statusBar && header.code == static_cast<UINT>(NM_CLICK)) {
        const int32_t count = std::max(EditorProperties.LookupNumber("statusbar.number"), 1);
        statusTextNumber = statusTextNumber % count + 1;
        UpdateStatusBar(true);
    }
}

// ---- The main window ----

namespace {

void OpenDroppedFiles(ZarOZWin& editor, HDROP drop) {
    const UINT count = DragQueryFileW(drop, 0xFFFFFFFF, nullptr, 0);
    FilePathList files;
    for (UINT i = 0; i < count; ++i) {
        std::wstring name(DragQueryFileW(drop, i, nullptr, 0) + 1, L'\0');
        name.resize(DragQueryFileW(drop, i, name.data(), static_cast<UINT>(name.size())));
        if (FilePath file = TakeChosenPath(editor, name); file.HasPath())
            files.push_back(std::move(file));
    }
    DragFinish(drop);
    for (const FilePath& file : files)
        if (!editor.OpenDocument(file)) break;
    if (editor.window) editor.Show();
}

void TakeCommandLine(ZarOZWin& editor, const COPYDATASTRUCT& data) {
    editor.trayIcon.Restore(editor.window);
    // Another program says how long it is; without its end it is no command line.
    const auto text = static_cast<const char*>(data.lpData);
    if (!text || !data.cbData || text[data.cbData - 1]) return;
    const std::vector<std::string> arguments = SplitCommandLine(text);
    EvaluateCommandLine(editor, arguments, CommandLinePhase::BeforeWindow);
    EvaluateCommandLine(editor, arguments, CommandLinePhase::WithWindow);
}

}  // namespace

intptr_t ZarOZWin::HandleMessage(uint32_t message, uintptr_t first, intptr_t second) {
    if (const intptr_t answer = uniqueInstance.HandleMessage(message, second)) {
        UpdateCommandStates();
        return answer;
    }
    switch (message) {
        case WM_CREATE:
            CreateChildWindows();
            return 0;
        case WM_MOVE:
            panes.editor.Send(SCI_CALLTIPCANCEL);
            return 0;
        case WM_SIZE:
            if (first != SIZE_MINIMIZED) LayoutMainWindow();
            return 0;
        case WM_ACTIVATE:
            if (LOWORD(first) == WA_INACTIVE) return 0;
            if (focusedPane) SetFocus(focusedPane);
            // From another window of the host, whose scripts may have written files.
            PostMessageW(window, WM_COMMAND, IDM_ACTIVATE, true);
            return 0;
        case WM_CLOSE:
            CloseEditorWindow();
            return 0;
        case WM_QUERYENDSESSION:
            return CloseEditorWindow();
        case WM_SYSCOLORCHANGE:
        case WM_SETTINGCHANGE:
            panes.editor.SendAsWindowMessage(message, first, second);
            panes.output.SendAsWindowMessage(message, first, second);
            return 0;
        case WM_ACTIVATEAPP:
            panes.editor.Send(SCI_HIDESELECTION, !first);
            PostMessageW(window, WM_COMMAND, IDM_ACTIVATE, first);
            return 0;
        case WM_GETMINMAXINFO:
            fullScreen.AllowSize(reinterpret_cast<MINMAXINFO*>(second));
            return 0;
        case WM_COPYDATA:
            TakeCommandLine(*this, *reinterpret_cast<const COPYDATASTRUCT*>(second));
            return 1;
        case WM_NOTIFY:
            HandleNotification(second);
            return 0;
        case WM_CONTEXTMENU:
            // The title bar has a menu of its own.
            if (ShowContextMenu(GET_X_LPARAM(second), GET_Y_LPARAM(second))) return 0;
            break;
        case WM_COMMAND:
            HandleCommand(first, second);
            return 0;
        case WM_SYSCOMMAND:
            if ((first & 0xFFF0) == SC_MINIMIZE &&
                EditorProperties.LookupNumber("minimize.to.tray") &&
                trayIcon.Minimise(window, resources))
                return 0;
            break;
        case WM_TIMER:
            ShowStatusText();
            return 0;
        case WM_INITMENU:
            UpdateCommandStates();
            return 0;
        case WM_ENTERMENULOOP:
            if (!first) commandSource = 0;
            return 0;
        case WM_PARENTNOTIFY:
            if (LOWORD(first) == WM_MBUTTONDOWN)
                if (const int32_t tab = TabUnderCursor(tabBar); tab >= 0)
                    CloseBufferAtTab(*this, tab);
            return 0;
        case WM_DROPFILES:
            OpenDroppedFiles(*this, reinterpret_cast<HDROP>(first));
            return 0;
        case WM_APP:
            if (second == WM_LBUTTONDBLCLK) trayIcon.Restore(window);
            return 0;
    }
    return DefWindowProcW(window, message, first, second);
}
