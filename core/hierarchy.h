// Trees and lists over objects that know nothing of each other.
//
// An object takes part in a tree through an `EDListCursor` member. The cursor owns the object's
// node, which is made when the object is put into the tree; a parent that goes leaves its
// children's nodes alive, without a parent.
#pragma once

#include <cstdint>

struct EDList {
    explicit EDList(void* value, EDList* parent = nullptr);
    EDList(const EDList&) = delete;
    EDList& operator=(const EDList&) = delete;
    ~EDList();

    void Unlink();
    // Without `after` the child becomes the first one.
    int32_t InsertChildAfter(EDList* after, EDList* child);
    int32_t AddFirstChild(EDList* child) { return InsertChildAfter(nullptr, child); }
    int32_t AppendChild(EDList* child) { return InsertChildAfter(lastChild, child); }
    EDList* RemoveFirstChild();
    int32_t RemoveChildren(bool deleteThem);
    bool HasChildValue(const void* value) const;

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
    explicit EDListCursor(void* value = nullptr) : value(value) {}
    EDListCursor(const EDListCursor&) = delete;
    EDListCursor& operator=(const EDListCursor&) = delete;
    ~EDListCursor() { Release(); }

    // The child leaves the place that it had.
    int32_t AddChild(EDListCursor& child, bool atHead = false);
    // -2522 when this object stands in no tree, or is to be the root's sibling.
    int32_t AddSibling(EDListCursor& sibling, bool before = false);
    int32_t Release();
    int32_t RemoveChildren(bool deleteThem) { return node ? node->RemoveChildren(deleteThem) : 0; }

    void* ParentValue() const { return ValueOf(&EDList::parent); }
    void* NextValue() const { return ValueOf(&EDList::next); }
    void* PrevValue() const { return ValueOf(&EDList::prev); }
    void* FirstChildValue() const { return ValueOf(&EDList::firstChild); }
    void* LastChildValue() const { return ValueOf(&EDList::lastChild); }
    bool HasChildValue(const void* child) const { return node && node->HasChildValue(child); }
    int32_t ChildCount() const { return node ? node->childCount : 0; }

    EDList* node = nullptr;
    void* value;

  private:
    void* ValueOf(EDList* EDList::*link) const {
        return node && node->*link ? (node->*link)->value : nullptr;
    }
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
