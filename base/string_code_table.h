// Texts with a number for each, in a tree that can be kept in a file.
//
// The tree is one array of small nodes that name each other by number, from 1; it has at most
// 65535. The file holds the array as it is, so it is checked before it is believed.
//
// For dictionaries that are made once and read by many. So far the product has none.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class StringCodeTable {
  public:
    // Counts below 1 take the usual ones.
    explicit StringCodeTable(int32_t initialNodes = 0, int32_t growNodes = 0)
        : initialNodes_(initialNodes < 1 ? 100 : initialNodes),
          growNodes_(growNodes < 1 ? 10 : growNodes) {}

    bool caseSensitive = false;

    // The root's number, or 0 when there is no room for the text. One that is there keeps its code;
    // `isDuplicate` tells of another one.
    int32_t Insert(std::string_view text, uint32_t code, bool* isDuplicate = nullptr);
    bool Lookup(std::string_view text, uint32_t* code) const;
    void Clear();

    // 0; -2 without a name, -1 when the file can't be opened, -3 or -4 when its head or its nodes
    // can't be written.
    int32_t Save(const char* path) const;
    // 0; -1 without such a file, -2 when it is too short, -3 when it is none of these, -4 when its
    // nodes are damaged. The table changes only when all is well.
    int32_t Load(const char* path);
    void Dump(bool withStrings) const;  // to the host's console

  private:
    struct Node {
        char ch;
        uint8_t isEnd;
        uint16_t low;
        uint16_t high;
        uint16_t next;
        uint32_t code;
    };
    static_assert(sizeof(Node) == 12);
    struct Head;

    char Folded(char character) const;

    std::vector<Node> nodes_;  // all that are allocated
    int32_t usedNodes_ = 0;
    int32_t initialNodes_;
    int32_t growNodes_;
};
