// The variables and watched expressions of a paused run as a tree that the user opens level by
// level. It stays open from one stop to the next, and goes with the run.
#pragma once

#include <set>
#include <string>

#include "editor/catalogue/tool_window.h"
#include "editor/debugger/examine_items.h"

struct _TREEITEM;

class ExamineDataWindow : public ToolWindow {
  public:
    ExamineDataWindow(ZedOVOved& editor, THRSTR* run);
    ~ExamineDataWindow() override { Close(); }  // while there is still somebody to free the items

    // At every stop. What was open stays open.
    void Refresh();
    // An expression may call a function that shows a message. Until the user has read it, this
    // window can be closed, but neither opened again nor changed.
    bool IsBusy() const { return busy_; }

  private:
    using TreeItem = _TREEITEM*;

    void Initialise() override;
    void Finish() override;
    void Resize(int32_t width, int32_t height) override;
    void Command(int32_t id) override;
    void Notify(int32_t control, uint32_t code, intptr_t notification) override;

    // False when the window was closed meanwhile, and all items are gone.
    template <class Function>
    bool Evaluate(const Function& function);
    TreeItem Insert(TreeItem parent, ExamineItem item);
    void ShowLabel(TreeItem item);
    void Populate(TreeItem item);
    void Open(TreeItem item);
    void RefreshItem(TreeItem item);
    void AddWatch();
    const ExamineItem* ItemOf(TreeItem item) const;
    // The expressions that are open below an item.
    void CollectOpen(TreeItem parent, std::set<std::string>& open) const;

    THRSTR* run_;
    HWND__* tree_ = nullptr;
    TreeItem watches_ = nullptr;
    TreeItem opened_ = nullptr;  // by the user, and not yet filled
    bool busy_ = false;
};
