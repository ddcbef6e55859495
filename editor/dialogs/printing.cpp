#include "editor/dialogs/printing.h"

#include "base/windows_api.h"

#include <commdlg.h>

#include <algorithm>

#include "editor/dialogs/dialog_owner.h"
#include "editor/dialogs/page_printer.h"
#include "editor/dialogs/page_setup.h"
#include "editor/pane/find.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"

namespace {

bool IsMetric() {
    wchar_t measure[2] = L"";
    GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_IMEASURE, measure, 2);
    return measure[0] == L'0';
}

// In pixels. What the user set counts, but no printer gets nearer to the edge than it can.
RECT DeviceMargins(HDC device, const PageSetup& setup) {
    const auto size = [&](int index) { return GetDeviceCaps(device, index); };
    const int32_t left = size(PHYSICALOFFSETX), top = size(PHYSICALOFFSETY);
    const RECT physical = {left, top, size(PHYSICALWIDTH) - size(HORZRES) - left,
                           size(PHYSICALHEIGHT) - size(VERTRES) - top};
    const int32_t perInch = IsMetric() ? 2540 : 1000;
    const auto wanted = [&](int32_t margin, int resolution) {
        return MulDiv(margin, size(resolution), perInch);
    };
    return {std::max<LONG>(physical.left, wanted(setup.left, LOGPIXELSX)),
            std::max<LONG>(physical.top, wanted(setup.top, LOGPIXELSY)),
            std::max<LONG>(physical.right, wanted(setup.right, LOGPIXELSX)),
            std::max<LONG>(physical.bottom, wanted(setup.bottom, LOGPIXELSY))};
}

std::wstring TitleOf(HWND window) {
    wchar_t title[300] = L"";
    GetWindowTextW(window, title, 300);
    return title;
}

}  // namespace

PageSetup::~PageSetup() {
    GlobalFree(printerMode);
    GlobalFree(printerNames);
}

void PrintDocument(DialogOwner& editor, bool showDialog) {
    ClearFindMarks(editor);
    PageSetup& setup = editor.pageSetup;
    const Pane& pane = editor.panes.editor;
    const TextRange selection = GetSelectionRange(pane);
    PRINTDLGW dialog{.lStructSize = sizeof dialog, .hwndOwner = editor.window};
    dialog.Flags = PD_USEDEVMODECOPIES | PD_ALLPAGES | PD_RETURNDC;
    dialog.Flags |= selection.IsEmpty() ? PD_NOSELECTION : PD_SELECTION;
    if (!showDialog) dialog.Flags |= PD_RETURNDEFAULT;
    dialog.nFromPage = dialog.nToPage = dialog.nMinPage = dialog.nCopies = 1;
    dialog.nMaxPage = 0xFFFF;
    dialog.hInstance = editor.resources;
    // The default printer can't be asked for together with another one.
    if (showDialog) {
        dialog.hDevMode = setup.printerMode;
        dialog.hDevNames = setup.printerNames;
    }
    if (!PrintDlgW(&dialog)) return;
    setup.printerMode = dialog.hDevMode;
    setup.printerNames = dialog.hDevNames;
    if (!dialog.hDC) return;

    const std::wstring title = TitleOf(editor.window);
    const DOCINFOW document{.cbSize = sizeof document, .lpszDocName = title.c_str()};
    if (StartDocW(dialog.hDC, &document) <= 0) {
        editor.ShowMessageBox(FormatTranslatedMessage(editor, "Can not start printer document."),
                              MB_OK);
    } else {
        PrintedPages pages{0, DocumentLength(pane), {}};
        if (dialog.Flags & PD_SELECTION) pages = {selection.start, selection.end, {}};
        if (dialog.Flags & PD_PAGENUMS) pages.range = {dialog.nFromPage, dialog.nToPage};
        PrintPages(editor, dialog.hDC, DeviceMargins(dialog.hDC, setup), pages);
        EndDoc(dialog.hDC);
    }
    DeleteDC(dialog.hDC);
}

void ShowPageSetup(DialogOwner& editor) {
    PageSetup& setup = editor.pageSetup;
    PAGESETUPDLGW dialog{.lStructSize = sizeof dialog, .hwndOwner = editor.window};
    dialog.hInstance = editor.resources;
    dialog.hDevMode = setup.printerMode;
    dialog.hDevNames = setup.printerNames;
    if (setup.left || setup.top || setup.right || setup.bottom) {
        dialog.Flags = PSD_MARGINS;
        dialog.rtMargin = {setup.left, setup.top, setup.right, setup.bottom};
    }
    if (!PageSetupDlgW(&dialog)) return;
    setup.left = dialog.rtMargin.left;
    setup.top = dialog.rtMargin.top;
    setup.right = dialog.rtMargin.right;
    setup.bottom = dialog.rtMargin.bottom;
    setup.printerMode = dialog.hDevMode;
    setup.printerNames = dialog.hDevNames;
}
