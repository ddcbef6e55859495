#include "corvak/forms/controls/tree_control.h"

#include <commctrl.h>

#include <utility>
#include <vector>

#include "base/screen_scale.h"
#include "corvak/forms/controls/answers.h"

namespace corvak {

ETreeCtrl::ETreeCtrl(int32_t typeId) : ECancellingControl(typeId) {
    background_.value = 0x00FFFFFF;
}

void ETreeCtrl::MarkChildren() {
    EControl::MarkChildren();
    for (const EventHandler* handler : {&onSelChanged_, &onSelChanging_, &onNodeExpanding_,
                                        &onNodeExpanded_, &onBeginEditLabel_, &onEndEditLabel_})
        handler->MarkData();
}

// ---- Members ----

static int32_t RefuseAsUnknown(ExtObject&, const Value&) {
    return Status::UnknownProperty;
}

static const char* const shown[] = {"HasButtons",
                                    "HasLines",
                                    "LinesAtRoot",
                                    "EditLabels",
                                    "ShowSelAlways",
                                    "SingleExpand",
                                    "CheckBoxes",
                                    "NodeCount",
                                    "Indent",
                                    "NodeHeight",
                                    "VisibleCount",
                                    "FirstVisibleNode",
                                    "RootNode",
                                    "SelectedNode",
                                    "OnSelChanged",
                                    "OnSelChangingEvent",
                                    "OnNodeExpandingEvent",
                                    "OnNodeExpandedEvent",
                                    "OnBeginEditLabel",
                                    "OnEndEditLabel",
                                    "CancelOp",
                                    nullptr};

const Property ETreeCtrl::properties[] = {
    {"HasButtons", Reads<&ETreeCtrl::hasButtons_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::hasButtons_, TVS_HASBUTTONS>>},
    {"HasLines", Reads<&ETreeCtrl::hasLines_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::hasLines_, TVS_HASLINES>>},
    {"LinesAtRoot", Reads<&ETreeCtrl::linesAtRoot_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::linesAtRoot_, TVS_LINESATROOT>>},
    {"EditLabels", Reads<&ETreeCtrl::editLabels_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::editLabels_, TVS_EDITLABELS>>},
    {"ShowSelAlways", Reads<&ETreeCtrl::showSelAlways_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::showSelAlways_, TVS_SHOWSELALWAYS>>},
    {"CheckBoxes", Reads<&ETreeCtrl::checkBoxes_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::checkBoxes_, TVS_CHECKBOXES>>},
    {"SingleExpand", Reads<&ETreeCtrl::singleExpand_>,
     Writes<&ETreeCtrl::SetFlag<&ETreeCtrl::singleExpand_, TVS_SINGLEEXPAND>>},
    {"NodeCount", Reads<&ETreeCtrl::GetNodeCount>, RefuseAsUnknown},
    {"Indent", Reads<&ETreeCtrl::GetIndent>, Writes<&ETreeCtrl::SetIndent>},
    {"NodeHeight", Reads<&ETreeCtrl::GetNodeHeight>, Writes<&ETreeCtrl::SetNodeHeight>},
    {"VisibleCount", Reads<&ETreeCtrl::GetVisibleCount>},
    {"FirstVisibleNode", Reads<&ETreeCtrl::GetNode<TVGN_FIRSTVISIBLE>>},
    {"RootNode", Reads<&ETreeCtrl::GetNode<TVGN_ROOT>>},
    {"SelectedNode", Reads<&ETreeCtrl::GetNode<TVGN_CARET>>, Writes<&ETreeCtrl::SetSelectedNode>},
    {"OnSelChanged", Reads<&ETreeCtrl::onSelChanged_>, Writes<&ETreeCtrl::onSelChanged_>},
    {"OnSelChanging", Reads<&ETreeCtrl::onSelChanging_>, Writes<&ETreeCtrl::onSelChanging_>},
    {"OnNodeExpanding", Reads<&ETreeCtrl::onNodeExpanding_>, Writes<&ETreeCtrl::onNodeExpanding_>},
    {"OnNodeExpanded", Reads<&ETreeCtrl::onNodeExpanded_>, Writes<&ETreeCtrl::onNodeExpanded_>},
    {"OnBeginEditLabel", Reads<&ETreeCtrl::onBeginEditLabel_>,
     Writes<&ETreeCtrl::onBeginEditLabel_>},
    {"OnEndEditLabel", Reads<&ETreeCtrl::onEndEditLabel_>, Writes<&ETreeCtrl::onEndEditLabel_>},
};

template <auto function>
static constexpr Method NodeMethod(const char* name) {
    return {name, AnswersError<function>, "Node", RefuseUnknown};
}

const Method ETreeCtrl::methods[] = {
    {"DeleteAllNodes", Calls<&ETreeCtrl::DeleteAllNodes>},
    {"InsertNode", AnswersError<&ETreeCtrl::InsertNode>, "Text|NODETEXT, Parent, After",
     RefuseUnknown},
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::DeleteNode>>("DELETENODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetRelative<TVGN_CHILD>>>("GETFIRSTCHILD"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetRelative<TVGN_NEXT>>>("GETNEXTSIBLING"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetRelative<TVGN_PREVIOUS>>>("GETPREVSIBLING"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetRelative<TVGN_PARENT>>>("GETPARENT"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::IsChecked>>("ISCHECKED"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::HasChildren>>("HASCHILDREN"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetNodeText>>("GETNODETEXT"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::GetNodeData>>("GETNODEDATA"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::Expand<TVE_EXPAND>>>("EXPANDNODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::Expand<TVE_COLLAPSE>>>("COLLAPSENODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::Expand<TVE_TOGGLE>>>("TOGGLENODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::CollapseAndReset>>("COLLAPSEANDRESETNODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::SelectNode>>("SELECTNODE"),
    NodeMethod<&ETreeCtrl::OnNode<&ETreeCtrl::EnsureNodeVisible>>("ENSURENODEVISIBLE"),
    {"SetCheck", AnswersError<&ETreeCtrl::SetCheck>, "Node, Check", RefuseUnknown},
    {"SetNodeText", AnswersError<&ETreeCtrl::SetNodeText>, "Node, Text|NODETEXT", RefuseUnknown},
    {"SetNodeData", AnswersError<&ETreeCtrl::SetNodeData>, "Node, Data", RefuseUnknown},
};
const Members ETreeCtrl::members{properties, methods, shown, &ECancellingControl::members};

// ---- The window ----

DWORD ETreeCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_HSCROLL | WS_VSCROLL | WS_TABSTOP |
           (hasButtons_ ? TVS_HASBUTTONS : 0) | (hasLines_ ? TVS_HASLINES : 0) |
           (linesAtRoot_ ? TVS_LINESATROOT : 0) | (editLabels_ ? TVS_EDITLABELS : 0) |
           (showSelAlways_ ? TVS_SHOWSELALWAYS : 0) | (singleExpand_ ? TVS_SINGLEEXPAND : 0) |
           (checkBoxes_ && GetWindow() ? TVS_CHECKBOXES : 0);
}

int32_t ETreeCtrl::ContentHeight() const {
    if (numLines_ >= 2) return (GetFontMetrics().height + 4) * numLines_;
    return MeasureText("MMMMMM").cy + 6;
}

// A tree that is made with check boxes clears them when it is drawn first. One that gets them now
// keeps what a script checks before that.
void ETreeCtrl::OnWindowMade() {
    nodes_.clear();
    forgotten_.clear();
    behindForgotten_ = {};
    edited_ = nullptr;
    ReapplyStyle();
}

void ETreeCtrl::SaveWindowState() {
    ResumeDrawing(GetWindow());
    indent_ = GetIndent();
    nodeHeight_ = GetNodeHeight();
}

void ETreeCtrl::RestoreWindowState() {
    if (indent_) SetIndent(*indent_);
    if (nodeHeight_) SetNodeHeight(*nodeHeight_);
}

void ETreeCtrl::ApplyVisible() {
    ResumeDrawing(GetWindow());
    EControl::ApplyVisible();
}

int32_t ETreeCtrl::GetIndent() const {
    return ToScript(static_cast<int32_t>(Send(TVM_GETINDENT)));
}

void ETreeCtrl::SetIndent(int32_t indent) {
    if (GetWindow())
        Send(TVM_SETINDENT, ToScreen(indent));
    else
        indent_ = indent;
}

int32_t ETreeCtrl::GetNodeHeight() const {
    return ToScript(static_cast<int16_t>(Send(TVM_GETITEMHEIGHT)));
}

void ETreeCtrl::SetNodeHeight(int32_t height) {
    if (GetWindow())
        Send(TVM_SETITEMHEIGHT, static_cast<int16_t>(ToScreen(height)));
    else
        nodeHeight_ = height;
}

// ---- Nodes ----

ETreeCtrl::Node ETreeCtrl::FindNode(uint64_t handle) const {
    const auto node = reinterpret_cast<Node>(handle);
    return GetWindow() && Has(node) ? node : nullptr;
}

ETreeCtrl::Node ETreeCtrl::NextInWindow(uint32_t relation, Node node) const {
    return reinterpret_cast<Node>(Send(TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(node)));
}

ETreeCtrl::Node ETreeCtrl::Next(uint32_t relation, Node node) const {
    if (relation == TVGN_FIRSTVISIBLE) ResumeDrawing(GetWindow());
    Node next = NextInWindow(relation, node);
    if (relation == TVGN_CARET) return Has(next) ? next : nullptr;
    if (relation != TVGN_PREVIOUS && relation != TVGN_FIRSTVISIBLE) return SkipForgotten(next);
    const uint32_t onward = relation == TVGN_PREVIOUS ? TVGN_PREVIOUS : TVGN_NEXTVISIBLE;
    while (next && !Has(next)) next = NextInWindow(onward, next);
    return next;
}

// The node itself, or the first one behind it that scripts still have. A handler may delete
// thousands and ask for the next one each time: what was found before is the place to go on from.
ETreeCtrl::Node ETreeCtrl::SkipForgotten(Node node) const {
    std::vector<Node> passed;
    while (node && !Has(node)) {
        passed.push_back(node);
        const auto known = behindForgotten_.find(node);
        node = known != behindForgotten_.end() ? known->second : NextInWindow(TVGN_NEXT, node);
    }
    for (const Node forgotten : passed) behindForgotten_[forgotten] = node;
    return node;
}

int32_t ETreeCtrl::GetNodeCount() const {
    return GetWindow() ? static_cast<int32_t>(nodes_.size()) : 0;
}

int32_t ETreeCtrl::GetVisibleCount() const {
    ResumeDrawing(GetWindow());
    return static_cast<int32_t>(Send(TVM_GETVISIBLECOUNT));
}

void ETreeCtrl::SetSelectedNode(uint64_t node) {
    ResumeDrawing(GetWindow());
    if (GetWindow()) Send(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(FindNode(node)));
}

// Null for no node, and for one that is gone.
ETreeCtrl::Node ETreeCtrl::NodeOf(const Value& value) const {
    uint64_t handle = 0;
    int32_t number = 0;
    if (value.Is(extension::ZymTypeInteger) && !value.Get(number))
        handle = static_cast<uint32_t>(number);
    else
        value.Get(handle);
    return FindNode(handle);
}

// A node, or "ROOT".
int32_t ETreeCtrl::ReadParent(const Value& value, Node& parent) const {
    parent = TVI_ROOT;
    if (value.Is(extension::ZymTypeString)) {
        std::string text;
        value.Get(text);
        return IsOneOf("ROOT", text) ? 0 : Status::InvalidDataType;
    }
    if (const Node node = NodeOf(value)) parent = node;
    return 0;
}

// A node, or a word for a place among the parent's children.
int32_t ETreeCtrl::ReadPlace(const Value& value, Node& after) const {
    after = TVI_LAST;
    std::string text;
    if (!value.Cell()) return 0;
    switch (value.Type()) {
        case extension::ZymTypeNull:
            return 0;
        case extension::ZymTypeInteger:
        case extension::ZymTypeHandle:
            if (const Node node = NodeOf(value)) after = node;
            return 0;
        case extension::ZymTypeString:
            value.Get(text);
            if (IsOneOf("FIRST", text))
                after = TVI_FIRST;
            else if (IsOneOf("SORT", text))
                after = TVI_SORT;
            else if (!IsOneOf("LAST", text))
                return Status::InvalidDataType;
            return 0;
    }
    return Status::InvalidDataType;
}

int32_t ETreeCtrl::InsertNode(const std::string& text, const Value& parent, const Value& after,
                              Result& result) {
    TVINSERTSTRUCTW request{};
    if (const int32_t status = ReadParent(parent, request.hParent)) return status;
    if (const int32_t status = ReadPlace(after, request.hInsertAfter)) return status;
    if (!GetWindow()) return result.Set(0);
    // Windows takes a place among another node's children as it comes.
    if (Has(request.hInsertAfter)) {
        const Node real = Next(TVGN_PARENT, request.hInsertAfter);
        if (real != (request.hParent == TVI_ROOT ? nullptr : request.hParent))
            request.hInsertAfter = TVI_LAST;
    }
    std::wstring wide = TextToWide(text);
    request.item.mask = TVIF_TEXT;
    request.item.pszText = wide.data();
    PauseDrawing(GetWindow());
    const auto node =
        reinterpret_cast<Node>(Send(TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&request)));
    if (node) nodes_.insert(node);
    behindForgotten_ = {};
    return result.SetHandle(reinterpret_cast<uint64_t>(node));
}

void ETreeCtrl::DeleteAllNodes(Result& result) {
    ForgetSiblings(Next(TVGN_ROOT));
    RemoveForgotten();
    result.Set(0);
}

int32_t ETreeCtrl::DeleteNode(Node node, Result& result) {
    Forget(node);
    RemoveForgotten();
    return result.Set(1);
}

// The node and all below it, without a recursion that a deep tree could exhaust.
void ETreeCtrl::Forget(Node top) {
    Node node = top;
    while (node) {
        nodes_.erase(node);
        Node next = NextInWindow(TVGN_CHILD, node);
        while (!next && node != top) {
            next = NextInWindow(TVGN_NEXT, node);
            if (!next) node = NextInWindow(TVGN_PARENT, node);
        }
        node = next;
    }
    forgotten_.push_back(top);
}

void ETreeCtrl::ForgetSiblings(Node first) {
    for (Node node = first; node; node = Next(TVGN_NEXT, node)) Forget(node);
}

// The timer ticks until the window is no longer at work.
static constexpr UINT_PTR removalTimer = 0xF112;

void ETreeCtrl::RemoveForgotten() {
    if (!GetWindow()) return;
    if (IsCalledWithinCall()) {
        SetTimer(GetWindow(), removalTimer, USER_TIMER_MINIMUM, nullptr);
        return;
    }
    KillTimer(GetWindow(), removalTimer);
    PauseDrawing(GetWindow());
    if (nodes_.empty()) forgotten_ = {TVI_ROOT};  // sooner, and the selection goes only once
    // Handlers that run meanwhile may delete more, or show the form again without any node.
    for (size_t count = forgotten_.size(); count && !forgotten_.empty(); --count) {
        const Node node = forgotten_.front();
        forgotten_.pop_front();
        // Windows would write what the user typed into a node that is gone.
        if (edited_ && !Has(edited_)) Send(TVM_ENDEDITLABELNOW, true);
        Send(TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(node));
        behindForgotten_ = {};
    }
}

bool ETreeCtrl::OnTimer(WPARAM id) {
    if (id != removalTimer) return false;
    RemoveForgotten();
    return true;
}

static TVITEMW Item(HTREEITEM node, UINT mask) {
    TVITEMW item{};
    item.mask = mask | TVIF_HANDLE;
    item.hItem = node;
    return item;
}

// A check box is an image of the node's state: 1 for unchecked, 2 for checked.
int32_t ETreeCtrl::IsChecked(Node node, Result& result) {
    const LRESULT state =
        Send(TVM_GETITEMSTATE, reinterpret_cast<WPARAM>(node), TVIS_STATEIMAGEMASK);
    return result.Set(static_cast<int32_t>(state >> 12) == 2);
}

int32_t ETreeCtrl::SetCheck(uint64_t handle, const std::optional<int32_t>& check, Result& result) {
    const Node node = FindNode(handle);
    if (!node) return result.Set(0);
    TVITEMW item = Item(node, TVIF_STATE);
    item.stateMask = TVIS_STATEIMAGEMASK;
    item.state = INDEXTOSTATEIMAGEMASK(check.value_or(1) ? 2 : 1);
    return result.Set(static_cast<int32_t>(Send(TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item))));
}

int32_t ETreeCtrl::HasChildren(Node node, Result& result) {
    return result.Set(Next(TVGN_CHILD, node) != nullptr);
}

int32_t ETreeCtrl::GetNodeText(Node node, Result& result) {
    std::wstring text(100, 0);
    TVITEMW item = Item(node, TVIF_TEXT);
    do {
        text.assign(text.size() * 2, 0);
        item.pszText = text.data();
        item.cchTextMax = static_cast<int>(text.size());
        if (!Send(TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item))) return result.Set("");
    } while (wcslen(item.pszText) + 1 >= text.size());
    return result.Set(TextFromWide(item.pszText));
}

int32_t ETreeCtrl::SetNodeText(uint64_t handle, const std::string& text, Result& result) {
    const Node node = FindNode(handle);
    if (!node) return result.Set(0);
    std::wstring wide = TextToWide(text);
    TVITEMW item = Item(node, TVIF_TEXT);
    item.pszText = wide.data();
    return result.Set(static_cast<int32_t>(Send(TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item))));
}

int32_t ETreeCtrl::GetNodeData(Node node, Result& result) {
    TVITEMW item = Item(node, TVIF_PARAM);
    Send(TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item));
    return result.Set(static_cast<int32_t>(item.lParam));
}

int32_t ETreeCtrl::SetNodeData(uint64_t handle, int32_t data, Result& result) {
    const Node node = FindNode(handle);
    if (!node) return result.Set(0);
    TVITEMW item = Item(node, TVIF_PARAM);
    item.lParam = data;
    return result.Set(static_cast<int32_t>(Send(TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item))));
}

template <uint32_t action>
int32_t ETreeCtrl::Expand(Node node, Result& result) {
    ResumeDrawing(GetWindow());
    return result.Set(
        static_cast<int32_t>(Send(TVM_EXPAND, action, reinterpret_cast<LPARAM>(node))));
}

// The nodes below go, unless a handler refuses.
int32_t ETreeCtrl::CollapseAndReset(Node node, Result& result) {
    ResumeDrawing(GetWindow());
    const auto collapsed = Send(TVM_EXPAND, TVE_COLLAPSE, reinterpret_cast<LPARAM>(node));
    if (collapsed && Has(node)) {
        ForgetSiblings(Next(TVGN_CHILD, node));
        TVITEMW item = Item(node, TVIF_STATE);
        item.stateMask = TVIS_EXPANDEDONCE;
        Send(TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&item));
        RemoveForgotten();
    }
    return result.Set(static_cast<int32_t>(collapsed));
}

int32_t ETreeCtrl::SelectNode(Node node, Result& result) {
    ResumeDrawing(GetWindow());
    return result.Set(
        static_cast<int32_t>(Send(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(node))));
}

int32_t ETreeCtrl::EnsureNodeVisible(Node node, Result& result) {
    ResumeDrawing(GetWindow());
    return result.Set(
        static_cast<int32_t>(Send(TVM_ENSUREVISIBLE, 0, reinterpret_cast<LPARAM>(node))));
}

// ---- Events ----

static void AddNode(NamedVarArray& variables, const char* name, HTREEITEM node) {
    variables.AddHandle(name, reinterpret_cast<uint64_t>(node));
}

bool ETreeCtrl::FireSelection(const EventHandler& handler, NMHDR& notification, LRESULT* refuses) {
    const auto& change = reinterpret_cast<NMTREEVIEWW&>(notification);
    // The window goes on to the next node, which may have to go, too.
    if (change.itemNew.hItem && !Has(change.itemNew.hItem)) return false;
    NamedVarArray variables;
    AddVariables(variables, "EFormVar", "EControlVar");
    AddNode(variables, "EOldNodeHdl", change.itemOld.hItem);
    AddNode(variables, "ENewNodeHdl", change.itemNew.hItem);
    bool refused = false;
    const bool fired = AskHandler(handler, variables, refused);
    if (refuses) *refuses = refused;
    return fired;
}

bool ETreeCtrl::FireNode(const EventHandler& handler, NMHDR& notification, LRESULT* refuses) {
    const auto& change = reinterpret_cast<NMTREEVIEWW&>(notification);
    NamedVarArray variables;
    AddVariables(variables, "EFormVar", "EControlVar");
    AddNode(variables, "ENodeHdl", change.itemNew.hItem);
    bool refused = false;
    const bool fired = AskHandler(handler, variables, refused);
    if (refuses) *refuses = refused;
    return fired;
}

bool ETreeCtrl::FireLabel(const EventHandler& handler, NMHDR& notification, bool& refused) {
    const TVITEMW& item = reinterpret_cast<NMTVDISPINFOW&>(notification).item;
    NamedVarArray variables;
    AddVariables(variables, "EFormVar", "EControlVar");
    variables.Add("ENodeText", item.pszText ? TextFromWide(item.pszText) : "");
    AddNode(variables, "ENodeHdl", item.hItem);
    return AskHandler(handler, variables, refused);
}

// The label takes the new text, unless a handler refuses or the user gave up.
bool ETreeCtrl::EndLabel(NMHDR& notification, LRESULT& answer) {
    bool refused = false;
    edited_ = nullptr;
    FireLabel(onEndEditLabel_, notification, refused);
    answer = !refused && reinterpret_cast<NMTVDISPINFOW&>(notification).item.pszText;
    return true;
}

bool ETreeCtrl::OnNotify(NMHDR& notification, LRESULT& answer) {
    bool refused = false, fired = false;
    switch (notification.code) {
        case TVN_SELCHANGINGW:
            return FireSelection(onSelChanging_, notification, &answer);
        case TVN_SELCHANGEDW:
            return FireSelection(onSelChanged_, notification, nullptr);
        case TVN_ITEMEXPANDINGW:
            return FireNode(onNodeExpanding_, notification, &answer);
        case TVN_ITEMEXPANDEDW:
            return FireNode(onNodeExpanded_, notification, nullptr);
        case TVN_BEGINLABELEDITW:
            edited_ = reinterpret_cast<NMTVDISPINFOW&>(notification).item.hItem;
            fired = FireLabel(onBeginEditLabel_, notification, refused);
            if (refused) edited_ = nullptr;
            answer = refused;
            return fired;
        case TVN_ENDLABELEDITW:
            return EndLabel(notification, answer);
    }
    return false;
}

}  // namespace corvak
