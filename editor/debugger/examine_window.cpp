#include "editor/debugger/examine_window.h"

#include "base/windows_api.h"

#include <commctrl.h>

#include <utility>

#include "base/encodings.h"
#include "base/strings.h"
#include "dialogs/ids.h"
#include "engine/state/execution.h"
#include "host/operations/host_calls.h"

namespace {

constexpr int32_t OpenItem = 1007;  // the window's own command, and no control's

bool IsOpen(HWND tree, HTREEITEM item) {
    return TreeView_GetItemState(tree, item, TVIS_EXPANDED) & TVIS_EXPANDED;
}

// Painting each of many changes would take long.
class WithoutPainting {
  public:
    explicit WithoutPainting(HWND window) : window_(window) {
        SendMessageW(window, WM_SETREDRAW, false, 0);
    }
    WithoutPainting(const WithoutPainting&) = delete;
    WithoutPainting& operator=(const WithoutPainting&) = delete;
    ~WithoutPainting() {
        SendMessageW(window_, WM_SETREDRAW, true, 0);
        InvalidateRect(window_, nullptr, true);
    }

  private:
    HWND window_;
};

}  // namespace

ExamineDataWindow::ExamineDataWindow(ZedOVOved& editor, THRSTR* run)
    : ToolWindow(editor, IDD_EXAMINE, "ExamineDataWin"), run_(run) {}

// ---- The tree ----

const ExamineItem* ExamineDataWindow::ItemOf(TreeItem item) const {
    TVITEMW data{.mask = TVIF_PARAM, .hItem = item};
    const bool found =
        item && SendMessageW(tree_, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&data));
    return found ? reinterpret_cast<const ExamineItem*>(data.lParam) : nullptr;
}

template <class Function>
bool ExamineDataWindow::Evaluate(const Function& function) {
    const Scoped busy(busy_, true);
    function();
    return Window();
}

void ExamineDataWindow::ShowLabel(TreeItem item) {
    const ExamineItem shown = *ItemOf(item);
    ExamineView view;
    if (!Evaluate([&] { view = ViewExamineItem(run_, shown); })) return;
    std::wstring text = TextToWide(view.text.c_str());
    TVITEMW data{.mask = TVIF_TEXT | TVIF_CHILDREN, .hItem = item, .pszText = text.data()};
    data.cChildren = view.hasChildren;
    SendMessageW(tree_, TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&data));
}

// The tree owns the item, and gives it back when it deletes its own.
ExamineDataWindow::TreeItem ExamineDataWindow::Insert(TreeItem parent, ExamineItem item) {
    TVINSERTSTRUCTW insert{.hParent = parent, .hInsertAfter = TVI_LAST};
    insert.item.mask = TVIF_PARAM;
    insert.item.lParam = reinterpret_cast<LPARAM>(new ExamineItem(std::move(item)));
    const auto inserted = reinterpret_cast<HTREEITEM>(
        SendMessageW(tree_, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insert)));
    ShowLabel(inserted);
    return inserted;
}

void ExamineDataWindow::CollectOpen(TreeItem parent, std::set<std::string>& open) const {
    for (HTREEITEM child = TreeView_GetChild(tree_, parent); child;
         child = TreeView_GetNextSibling(tree_, child)) {
        if (!IsOpen(tree_, child)) continue;
        open.insert(ItemOf(child)->expression);
        CollectOpen(child, open);
    }
}

void ExamineDataWindow::Populate(TreeItem item) {
    const ExamineItem parent = *ItemOf(item);
    // The user adds and removes these.
    if (parent.kind == ExamineItemKind::WatchGroup) return;
    std::vector<ExamineItem> children;
    if (!Evaluate([&] { children = ChildrenOfExamineItem(run_, parent); })) return;
    std::set<std::string> open;
    CollectOpen(item, open);
    while (HTREEITEM child = TreeView_GetChild(tree_, item)) TreeView_DeleteItem(tree_, child);
    for (ExamineItem& child : children) {
        if (!Window()) return;
        const bool wasOpen = !child.expression.empty() && open.contains(child.expression);
        const TreeItem inserted = Insert(item, std::move(child));
        if (wasOpen && Window()) Open(inserted);
    }
}

// Every opening shows the values of that moment.
void ExamineDataWindow::Open(TreeItem item) {
    Populate(item);
    const Scoped busy(busy_, true);
    TreeView_Expand(tree_, item, TVE_EXPAND);
}

void ExamineDataWindow::RefreshItem(TreeItem item) {
    const ExamineItemKind kind = ItemOf(item)->kind;
    if (kind == ExamineItemKind::Watch) ShowLabel(item);
    if (!Window() || !IsOpen(tree_, item)) return;
    if (kind != ExamineItemKind::DataSpace && kind != ExamineItemKind::WatchGroup)
        return Populate(item);
    for (HTREEITEM child = TreeView_GetChild(tree_, item); child && Window();
         child = TreeView_GetNextSibling(tree_, child))
        RefreshItem(child);
}

void ExamineDataWindow::Refresh() {
    if (!Window() || busy_) return;
    // Lists made anew would scroll away from what the user watches from stop to stop.
    const int32_t top = GetScrollPos(tree_, SB_VERT);
    {
        const WithoutPainting quiet(tree_);
        for (HTREEITEM root = TreeView_GetRoot(tree_); root && Window();
             root = TreeView_GetNextSibling(tree_, root))
            RefreshItem(root);
    }
    if (Window()) SendMessageW(tree_, WM_VSCROLL, MAKEWPARAM(SB_THUMBPOSITION, top), 0);
}

// ---- The window ----

void ExamineDataWindow::Initialise() {
    tree_ = Item(IDC_EXAMINE_TREE);
    const TreeItem space = Insert(TVI_ROOT, {ExamineItemKind::DataSpace, "Data Space", ""});
    Open(space);
    watches_ = Insert(TVI_ROOT, {ExamineItemKind::WatchGroup, "WatchList", ""});
}

// Nobody hears any more of what the tree deletes with itself.
void ExamineDataWindow::Finish() {
    TreeView_DeleteAllItems(tree_);
}

void ExamineDataWindow::Resize(int32_t width, int32_t height) {
    RECT button;
    GetWindowRect(Item(IDC_EXAMINE_CLOSE), &button);
    POINT below{button.left, button.bottom};
    ScreenToClient(Window(), &below);
    const int32_t top = below.y + 10;
    MoveItem(IDC_EXAMINE_TREE, 5, top, width - 10, height - top - 5);
}

void ExamineDataWindow::Command(int32_t id) {
    if (id == IDC_EXAMINE_CLOSE) return Close();
    if (busy_) return;
    if (id == OpenItem && opened_) return Open(std::exchange(opened_, nullptr));
    if (id == IDC_ADD_WATCH) return AddWatch();
    const HTREEITEM selected = TreeView_GetSelection(tree_);
    const ExamineItem* item = ItemOf(selected);
    if (id == IDC_REMOVE_WATCH && item && item->kind == ExamineItemKind::Watch)
        TreeView_DeleteItem(tree_, selected);
}

void ExamineDataWindow::AddWatch() {
    char* typed = nullptr;
    const int32_t cancelled = ConvPromptString(&typed, "Enter a variable name or expression", "");
    const HeapText owned(typed);
    const std::string expression(View(typed));
    if (cancelled || expression.empty() || !Window()) return;
    const TreeItem watch = Insert(watches_, {ExamineItemKind::Watch, expression, expression});
    if (!Window()) return;
    Open(watches_);
    TreeView_SelectItem(tree_, watch);
}

void ExamineDataWindow::Notify(int32_t control, uint32_t code, intptr_t notification) {
    if (control != IDC_EXAMINE_TREE) return;
    const auto& change = *reinterpret_cast<const NMTREEVIEWW*>(notification);
    switch (code) {
        case TVN_ITEMEXPANDINGW:
            // Not at once: the tree must be there when it goes on.
            if (change.action != TVE_EXPAND || busy_) break;
            opened_ = change.itemNew.hItem;
            PostMessageW(Window(), WM_COMMAND, OpenItem, 0);
            break;
        case TVN_SELCHANGEDW: {
            const ExamineItem* item = ItemOf(change.itemNew.hItem);
            EnableWindow(Item(IDC_REMOVE_WATCH), item && item->kind == ExamineItemKind::Watch);
            break;
        }
        case TVN_DELETEITEMW:
            if (opened_ == change.itemOld.hItem) opened_ = nullptr;
            delete reinterpret_cast<ExamineItem*>(change.itemOld.lParam);
            break;
    }
}
