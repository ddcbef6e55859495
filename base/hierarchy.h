// Trees and lists over objects that know nothing of each other.
//
// An object takes part in a tree through an `EDListCursor` member, which carries its links. Whoever
// goes first leaves the tree by itself: a child its parent, a parent its children.
//
// For objects that belong to several such orders. So far the product has none.
#pragma once

#include <cstdint>

struct EDList {
    explicit EDList(void* value) : value(value) {}
    EDList(const EDList&) = delete;
    EDList& operator=(const EDList&) = delete;
    ~EDList();

    void Unlink();
    // Without `after` the child becomes the first one.
    void InsertChildAfter(EDList* after, EDList* child);
    void RemoveChildren();
    bool HasChildValue(const void* child) const;

    void* value;
    EDList* next = nullptr;
    EDList* prev = nullptr;
    EDList* parent = nullptr;
    EDList* firstChild = nullptr;
    EDList* lastChild = nullptr;
    int32_t childCount = 0;
};

class EDListCursor {
  public:
    explicit EDListCursor(void* value) : node(value) {}

    // As the last child, or the first. It leaves the place that it had, with its own children.
    void AddChild(EDListCursor& child, bool atHead = false);
    // Leaves the parent; -2522 when there is none.
    int32_t Release();
    // They live on without a parent.
    void RemoveChildren() { node.RemoveChildren(); }

    void* ParentValue() const { return ValueOf(node.parent); }
    void* NextValue() const { return ValueOf(node.next); }
    void* PrevValue() const { return ValueOf(node.prev); }
    void* FirstChildValue() const { return ValueOf(node.firstChild); }
    void* LastChildValue() const { return ValueOf(node.lastChild); }
    bool HasChildValue(const void* child) const { return node.HasChildValue(child); }
    int32_t ChildCount() const { return node.childCount; }

    EDList node;

  private:
    static void* ValueOf(const EDList* node) { return node ? node->value : nullptr; }
};

// A plain list of records that begin with `next` and `prev`. It neither makes nor frees them.
struct CListNode {
    CListNode* next = nullptr;
    CListNode* prev = nullptr;
};

struct CListHeader {
    CListNode* first = nullptr;
    CListNode* last = nullptr;
    uint32_t count = 0;
};

void InitCList(CListHeader* list);
uint32_t GetCListCount(const CListHeader* list);
// Without `after` the node becomes the first one. -1 without list or node.
int32_t InsertIntoCList(CListHeader* list, CListNode* node, CListNode* after);
int32_t AppendToCList(CListHeader* list, CListNode* node);
int32_t UnlinkFromCList(CListHeader* list, CListNode* node);
CListNode* GetCListFirst(const CListHeader* list);
CListNode* GetCListLast(const CListHeader* list);
CListNode* GetCListNext(const CListHeader* list, const CListNode* node);
CListNode* GetCListPrev(const CListHeader* list, const CListNode* node);
