#include "base/hierarchy.h"

#include "base/status.h"

// ---- Trees ----

EDList::~EDList() {
    RemoveChildren();
    Unlink();
}

void EDList::Unlink() {
    if (!parent) return;
    (prev ? prev->next : parent->firstChild) = next;
    (next ? next->prev : parent->lastChild) = prev;
    --parent->childCount;
    next = prev = parent = nullptr;
}

void EDList::InsertChildAfter(EDList* after, EDList* child) {
    EDList*& link = after ? after->next : firstChild;
    child->parent = this;
    child->prev = after;
    child->next = link;
    link = child;
    (child->next ? child->next->prev : lastChild) = child;
    ++childCount;
}

void EDList::RemoveChildren() {
    while (firstChild) firstChild->Unlink();
}

bool EDList::HasChildValue(const void* child) const {
    for (const EDList* each = firstChild; each; each = each->next)
        if (each->value == child) return true;
    return false;
}

void EDListCursor::AddChild(EDListCursor& child, bool atHead) {
    child.node.Unlink();
    node.InsertChildAfter(atHead ? nullptr : node.lastChild, &child.node);
}

int32_t EDListCursor::Release() {
    if (!node.parent) return Status::MissingObject;
    node.Unlink();
    return 0;
}

// ---- Plain lists ----

void InitCList(CListHeader* list) {
    if (list) *list = {};
}

uint32_t GetCListCount(const CListHeader* list) {
    return list ? list->count : 0;
}

int32_t InsertIntoCList(CListHeader* list, CListNode* node, CListNode* after) {
    if (!list || !node) return -1;
    CListNode*& link = after ? after->next : list->first;
    node->prev = after;
    node->next = link;
    link = node;
    (node->next ? node->next->prev : list->last) = node;
    ++list->count;
    return 0;
}

int32_t AppendToCList(CListHeader* list, CListNode* node) {
    return list ? InsertIntoCList(list, node, list->last) : -1;
}

int32_t UnlinkFromCList(CListHeader* list, CListNode* node) {
    if (!list || !node) return -1;
    (node->prev ? node->prev->next : list->first) = node->next;
    (node->next ? node->next->prev : list->last) = node->prev;
    --list->count;
    return 0;
}

CListNode* GetCListFirst(const CListHeader* list) {
    return list ? list->first : nullptr;
}
CListNode* GetCListLast(const CListHeader* list) {
    return list ? list->last : nullptr;
}
CListNode* GetCListNext(const CListHeader* list, const CListNode* node) {
    return list && node ? node->next : nullptr;
}
CListNode* GetCListPrev(const CListHeader* list, const CListNode* node) {
    return list && node ? node->prev : nullptr;
}
