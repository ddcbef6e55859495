#include "editor/catalogue/catalogue_window.h"

#include "base/encodings.h"
#include "base/windows_api.h"
#include "dialogs/ids.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffer_text.h"

#include <commctrl.h>

namespace {

struct Tab {
    const wchar_t* label;
    const char* file;  // none: the names that the editor knows itself
};
constexpr Tab TabRows[] = {
    {L"Command List", "Commands.xml"}, {L"Property List", "FmProps.xml"},
    {L"Value List", nullptr},          {L"Zym Objects", "ZymObjects.xml"},
    {L"Forms", "Forms.xml"},           {L"Structured Import/Export", "Struct.xml"}};

void AddToTree(HWND tree, HTREEITEM parent, const CatalogueNode& node) {
    for (const auto& child : node.children) {
        std::wstring label = Utf8ToWide(child->label);
        TVINSERTSTRUCTW insert{};
        insert.hParent = parent;
        insert.hInsertAfter = TVI_LAST;
        insert.item.mask = TVIF_TEXT | TVIF_PARAM;
        insert.item.pszText = label.data();
        insert.item.lParam = reinterpret_cast<LPARAM>(child.get());
        const LRESULT item =
            SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insert));
        AddToTree(tree, reinterpret_cast<HTREEITEM>(item), *child);
    }
}

}  // namespace

CatalogWindow::CatalogWindow(ZedOVOved& editor) : ToolWindow(editor, IDD_CATALOGUE, "QuarlowWin") {}

void CatalogWindow::Initialise() {
    const HWND tabs = Item(IDC_CATALOGUE_TABS);
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(TabRows)); ++i) {
        TCITEMW item{};
        item.mask = TCIF_TEXT;
        item.pszText = const_cast<wchar_t*>(TabRows[i].label);
        SendMessageW(tabs, TCM_INSERTITEMW, i, reinterpret_cast<LPARAM>(&item));
    }
    ShowTab(0);
}

void CatalogWindow::ShowTab(int32_t tab) {
    tab_ = tab;
    const HWND tree = Item(IDC_CATALOGUE_TREE);
    // Thousands of names would be painted one by one.
    SendMessageW(tree, WM_SETREDRAW, FALSE, 0);
    TreeView_DeleteAllItems(tree);
    const char* file = TabRows[tab].file;
    const FilePath folder(editor_.homeDirectory, "Quarlow");
    root_ = file ? ReadCatalogueFile({folder, file}) : ValueCatalogue();
    AddToTree(tree, TVI_ROOT, root_);
    SendMessageW(tree, WM_SETREDRAW, TRUE, 0);
    InvalidateRect(tree, nullptr, TRUE);
}

// The buttons stand on top, and the tabs join the tree below them.
void CatalogWindow::Resize(int32_t width, int32_t height) {
    const int32_t button = ItemHeight(IDC_CLOSE_WINDOW);
    int32_t left = 5;
    for (int32_t id : {IDC_CATALOGUE_INSERT, IDC_CLOSE_WINDOW}) {
        RECT place;
        GetWindowRect(Item(id), &place);
        MoveItem(id, left, 7, place.right - place.left, button);
        left += place.right - place.left + 5;
    }
    RECT tab{};
    SendMessageW(Item(IDC_CATALOGUE_TABS), TCM_GETITEMRECT, 0, reinterpret_cast<LPARAM>(&tab));
    const int32_t tabs = tab.bottom + 3, tree = button + 10 + tabs;
    MoveItem(IDC_CATALOGUE_TABS, 5, button + 13, width - 10, tabs);
    MoveItem(IDC_CATALOGUE_TREE, 5, tree, width - 10, height - tree - 5);
}

void CatalogWindow::Command(int32_t id) {
    if (id == IDC_CATALOGUE_INSERT) InsertSelected();
}

void CatalogWindow::Notify(int32_t control, uint32_t code, intptr_t) {
    if (control == IDC_CATALOGUE_TREE && code == static_cast<uint32_t>(NM_DBLCLK)) InsertSelected();
    if (control != IDC_CATALOGUE_TABS || code != static_cast<uint32_t>(TCN_SELCHANGE)) return;
    const int32_t tab = TabCtrl_GetCurSel(Item(IDC_CATALOGUE_TABS));
    if (tab >= 0 && tab != tab_) ShowTab(tab);
}

void CatalogWindow::InsertSelected() {
    TVITEMW item{};
    item.mask = TVIF_PARAM;
    item.hItem = TreeView_GetSelection(Item(IDC_CATALOGUE_TREE));
    if (!item.hItem ||
        !SendMessageW(Item(IDC_CATALOGUE_TREE), TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item)))
        return;
    constexpr int32_t LongestLine = 80;
    const auto node = reinterpret_cast<const CatalogueNode*>(item.lParam);
    if (!node->isGroup) InsertTextWithEscapes(editor_, node->value, true, true, LongestLine);
}
