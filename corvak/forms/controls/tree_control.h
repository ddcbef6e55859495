// `ETreeCtrl`: a tree of texts.
//
// Nodes exist in the window only. Scripts hold them as handles, and may hold them longer than the
// nodes live; Windows would follow such a handle into freed memory. So the control knows its nodes,
// and takes any other handle for no node.
//
// The window itself goes on with a node when a handler has returned. What a script deletes while
// the window is at work is gone for scripts at once, and for the window a little later.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "corvak/forms/controls/cancelling_control.h"
#include "corvak/forms/controls/drawing_pause.h"

struct _TREEITEM;

namespace corvak {

class ETreeCtrl : public ECancellingControl {
  public:
    explicit ETreeCtrl(int32_t typeId);
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ETreeCtrl"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override { return L"SysTreeView32"; }
    DWORD WindowStyle() const override;
    DWORD ExtendedWindowStyle() const override { return WS_EX_CLIENTEDGE; }
    int32_t ContentHeight() const override;
    void OnWindowMade() override;
    void SaveWindowState() override;
    void RestoreWindowState() override;
    void ApplyVisible() override;
    bool OnNotify(NMHDR& notification, LRESULT& answer) override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override {
        return LettersForControl(character, ctrl);
    }
    bool OnTimer(WPARAM id) override;

  private:
    using Node = _TREEITEM*;

    template <bool ETreeCtrl::*flag, DWORD bit>
    int32_t SetFlag(const Value& value) {
        return ToggleStyleBit(value, this->*flag, bit);
    }

    // ---- Nodes ----

    bool Has(Node node) const { return nodes_.contains(node); }
    Node FindNode(uint64_t handle) const;
    Node NodeOf(const Value& value) const;
    Node Next(uint32_t relation, Node node = nullptr) const;
    Node NextInWindow(uint32_t relation, Node node) const;
    Node SkipForgotten(Node node) const;
    void Forget(Node node);
    void ForgetSiblings(Node first);
    void RemoveForgotten();

    int32_t GetNodeCount() const;
    int32_t GetVisibleCount() const;
    int32_t GetIndent() const;
    void SetIndent(int32_t indent);
    int32_t GetNodeHeight() const;
    void SetNodeHeight(int32_t height);
    template <uint32_t relation>
    int32_t GetNode(Result& result) {
        return result.SetHandle(reinterpret_cast<uint64_t>(Next(relation)));
    }
    void SetSelectedNode(uint64_t node);

    int32_t ReadParent(const Value& value, Node& parent) const;
    int32_t ReadPlace(const Value& value, Node& after) const;
    int32_t InsertNode(const std::string& text, const Value& parent, const Value& after,
                       Result& result);
    void DeleteAllNodes(Result& result);
    // Methods of one node: they answer 0 without it.
    template <auto function>
    int32_t OnNode(uint64_t handle, Result& result) {
        const Node node = FindNode(handle);
        return node ? (this->*function)(node, result) : result.Set(0);
    }
    int32_t DeleteNode(Node node, Result& result);
    template <uint32_t relation>
    int32_t GetRelative(Node node, Result& result) {
        return result.SetHandle(reinterpret_cast<uint64_t>(Next(relation, node)));
    }
    int32_t IsChecked(Node node, Result& result);
    int32_t HasChildren(Node node, Result& result);
    int32_t GetNodeText(Node node, Result& result);
    int32_t GetNodeData(Node node, Result& result);
    template <uint32_t action>
    int32_t Expand(Node node, Result& result);
    int32_t CollapseAndReset(Node node, Result& result);
    int32_t SelectNode(Node node, Result& result);
    int32_t EnsureNodeVisible(Node node, Result& result);
    int32_t SetCheck(uint64_t node, const std::optional<int32_t>& check, Result& result);
    int32_t SetNodeText(uint64_t node, const std::string& text, Result& result);
    int32_t SetNodeData(uint64_t node, int32_t data, Result& result);

    // ---- Events ----

    bool FireSelection(const EventHandler& handler, NMHDR& notification, LRESULT* refuses);
    bool FireNode(const EventHandler& handler, NMHDR& notification, LRESULT* refuses);
    bool FireLabel(const EventHandler& handler, NMHDR& notification, bool& refused);
    bool EndLabel(NMHDR& notification, LRESULT& answer);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    bool hasButtons_ = false;
    bool hasLines_ = false;
    bool linesAtRoot_ = false;
    bool editLabels_ = false;
    bool showSelAlways_ = false;
    bool checkBoxes_ = false;
    bool singleExpand_ = false;
    std::optional<int32_t> indent_, nodeHeight_;  // for the next window
    std::unordered_set<Node> nodes_;
    std::deque<Node> forgotten_;  // the window still has them, and what is below them
    mutable std::unordered_map<Node, Node> behindForgotten_;  // what `SkipForgotten` found last
    Node edited_ = nullptr;                                   // whose label the user is changing
    EventHandler onSelChanged_;
    EventHandler onSelChanging_;
    EventHandler onNodeExpanding_;
    EventHandler onNodeExpanded_;
    EventHandler onBeginEditLabel_;
    EventHandler onEndEditLabel_;
};

}  // namespace corvak
