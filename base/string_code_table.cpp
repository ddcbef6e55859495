/*
 * Keeps texts and their codes in a ternary search tree. At each node a smaller character leads to
 * `low`, a greater one to `high`, and an equal one to `next`, together with the next character of
 * the text. Insert and Lookup walk it by the same comparison, Save and Load move the node array as
 * one block behind a head, and Dump prints the texts in order.
 */
#include "base/string_code_table.h"

#include <cstring>
#include <string>

#include "base/format.h"
#include "base/program_info.h"
#include "base/streams.h"
#include "base/strings.h"

namespace {

// The highest number that a 16-bit link can hold; 0 means no node.
constexpr size_t MostNodes = 65535;

}  // namespace

// The order of the tree rests on this, so caseSensitive has to be settled before the first Insert.
char StringCodeTable::Folded(char character) const {
    return caseSensitive ? character : UpperCase(character);
}

// ---- The tree ----

int32_t StringCodeTable::Insert(std::string_view text, uint32_t code, bool* isDuplicate) {
    // Counts a new node for each character, even where the text shares nodes with others, so the
    // walk below can't run out of numbers.
    if (text.empty() || usedNodes_ + text.size() > MostNodes) return 0;
    uint16_t link = usedNodes_ ? 1 : 0;
    uint16_t Node::*from = nullptr;  // which link of `parent` leads here
    // A number, not a pointer, because resizing moves the nodes. After "cat" (nodes 1 to 3), "car"
    // gets node 4 for its "r", linked from `low` of node 3.
    int32_t parent = 0;
    while (true) {
        if (!link) {
            if (static_cast<size_t>(usedNodes_) == nodes_.size())
                nodes_.resize(nodes_.empty() ? initialNodes_ : nodes_.size() + growNodes_);
            link = static_cast<uint16_t>(++usedNodes_);
            nodes_[link - 1].ch = text[0];
            if (from) nodes_[parent - 1].*from = link;
        }
        Node& node = nodes_[link - 1];
        const auto own = static_cast<uint8_t>(Folded(text[0]));
        const auto there = static_cast<uint8_t>(Folded(node.ch));
        if (own == there && text.size() == 1) {
            // Only ever sets the flag, so the caller clears it first. The same text with the same
            // code is not reported.
            if (isDuplicate && node.isEnd && node.code != code) *isDuplicate = true;
            if (!node.isEnd) node.code = code;
            node.isEnd = 1;
            return 1;
        }
        if (own == there) text.remove_prefix(1);
        from = own < there ? &Node::low : own > there ? &Node::high : &Node::next;
        parent = link;
        link = node.*from;
    }
}

bool StringCodeTable::Lookup(std::string_view text, uint32_t* code) const {
    *code = 0;
    for (uint16_t link = usedNodes_ ? 1 : 0; link && !text.empty();) {
        const Node& node = nodes_[link - 1];
        const auto own = static_cast<uint8_t>(Folded(text[0]));
        const auto there = static_cast<uint8_t>(Folded(node.ch));
        link = own < there ? node.low : own > there ? node.high : node.next;
        // A sideways step uses up no character.
        if (own != there) continue;
        text.remove_prefix(1);
        if (!text.empty()) continue;
        if (node.isEnd) *code = node.code;
        // False for a mere beginning, such as "ca" when only "cat" was inserted.
        return node.isEnd;
    }
    return false;
}

void StringCodeTable::Clear() {
    nodes_.clear();
    usedNodes_ = 0;
}

// ---- The file ----

struct StringCodeTable::Head {
    char letters[4] = "TTH";
    int32_t headSize = sizeof(Head);
    int32_t version = 1;
    int32_t usedNodes;
    int32_t allocNodes;
    int32_t initialNodes;
    int32_t growNodes;
    int32_t nodeSize = sizeof(Node);
    int32_t caseSensitive;
    int32_t dataSize;
};

int32_t StringCodeTable::Save(const char* path) const {
    static_assert(sizeof(Head) == 40);
    if (View(path).empty()) return -2;
    // All allocated nodes are written, as Load expects: 105 used of 110 give 1320 bytes behind the
    // head's 40.
    const size_t size = nodes_.size() * sizeof(Node);
    const Head head{.usedNodes = usedNodes_,
                    .allocNodes = static_cast<int32_t>(nodes_.size()),
                    .initialNodes = initialNodes_,
                    .growNodes = growNodes_,
                    .caseSensitive = caseSensitive,
                    .dataSize = static_cast<int32_t>(size)};
    FileOutputTextStream file;
    if (file.Open(path, 4000, false)) return -1;
    // Flushed at once so that a failure with the head is told apart from one with the nodes.
    if (file.WriteBlock(&head, sizeof head) != sizeof head || file.Flush()) return -3;
    return file.WriteBlock(nodes_.data(), size) != size || file.Close() ? -4 : 0;
}

int32_t StringCodeTable::Load(const char* path) {
    FileInputTextStream file;
    if (file.Open(path, 4000)) return -1;
    Head head{};
    if (file.ReadBlock(&head, sizeof head) != sizeof head) return -2;
    if (std::memcmp(head.letters, "TTH", 3) != 0) return -3;
    // Comes before the allocation, so the file's real size bounds it. The product is taken in 64
    // bits, where it can't overflow.
    const bool fits = head.nodeSize == sizeof(Node) && head.usedNodes >= 0 &&
                      head.usedNodes <= head.allocNodes &&
                      head.usedNodes <= static_cast<int32_t>(MostNodes) &&
                      head.dataSize == int64_t{head.allocNodes} * head.nodeSize &&
                      file.TotalSize() >= sizeof head + static_cast<uint64_t>(head.dataSize);
    if (!fits) return -4;
    std::vector<Node> nodes(head.allocNodes);
    file.ReadBlock(nodes.data(), head.dataSize);
    // A link leads to a node that was made later, so nobody can walk in circles.
    for (int32_t i = 0; i < head.usedNodes; ++i)
        for (uint16_t link : {nodes[i].low, nodes[i].high, nodes[i].next})
            if (link && (link <= i + 1 || link > head.usedNodes)) return -4;
    *this = StringCodeTable(head.initialNodes, head.growNodes);
    // Set after the assignment above, which has put back the default.
    caseSensitive = head.caseSensitive;
    usedNodes_ = head.usedNodes;
    nodes_ = std::move(nodes);
    return 0;
}

// ---- For a look inside ----

void StringCodeTable::Dump(bool withStrings) const {
    const auto print = [](const std::string& line) {
        programServices.printToConsole(line.c_str());
    };
    print(FormatText(
        "DumpStrings AllocDataSize(%d) Alloc Nodes(%d) UsedDataSize(%d) Used Nodes(%d)\n",
        nodes_.size() * sizeof(Node), nodes_.size(), usedNodes_ * sizeof(Node), usedNodes_));
    if (!withStrings || !usedNodes_) return;

    struct Step {
        uint16_t link;
        size_t depth;
        bool isOpen;  // what stands before it has been printed
    };
    std::vector<Step> steps{{1, 0, false}};
    std::string text;
    while (!steps.empty()) {
        const Step step = steps.back();
        steps.pop_back();
        if (!step.link) continue;
        const Node& node = nodes_[step.link - 1];
        if (!step.isOpen) {
            // Pushed in reverse: `low` is popped first, then the node itself, `next` and `high`.
            // So "car" is printed before "cat".
            steps.push_back({node.high, step.depth, false});
            steps.push_back({node.next, step.depth + 1, false});
            steps.push_back({step.link, step.depth, true});
            steps.push_back({node.low, step.depth, false});
            continue;
        }
        // Cuts off what deeper or neighbouring nodes added, leaving the characters that lead to
        // this one.
        text.resize(step.depth);
        text += node.ch;
        if (node.isEnd)
            print(FormatText("String(%s)  Code(%d)  Type(%d)\n", text, node.code, node.isEnd));
    }
}
