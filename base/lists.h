// The engine's intrusive lists. An item carries its own links, so linking and unlinking never
// allocate and take constant time. A list does not own its items unless its class says so.
//
// Deleting an item of the double list does not unlink it: its owner removes it first.
#pragma once

#include <cstdint>

#include "base/object.h"

class EStrBuf;

// Walks a list's items as what they are: `for (ZymProc& procedure : Items<ZymProc>(list))`.
// The item at hand may leave the list or be deleted meanwhile, the one after it may not.
template <class Item>
class Items {
  public:
    template <class Header>
    explicit Items(const Header& list) : head_(static_cast<Item*>(list.head)) {}

    class Iterator {
      public:
        explicit Iterator(Item* item) : item_(item), next_(Following(item)) {}
        Item& operator*() const { return *item_; }
        Iterator& operator++() { return *this = Iterator(next_); }
        bool operator!=(const Iterator& other) const { return item_ != other.item_; }

      private:
        static Item* Following(Item* item) {
            return item ? static_cast<Item*>(item->next) : nullptr;
        }
        Item* item_;
        Item* next_;
    };
    Iterator begin() const { return Iterator(head_); }
    Iterator end() const { return Iterator(nullptr); }

  private:
    Item* head_;
};

// ---- Single lists ----

class ESingleListObject : public EObject {
  public:
    ESingleListObject* next = nullptr;
};

class ENamedSingleListObject : public ESingleListObject {
  public:
    ENamedSingleListObject() = default;
    ENamedSingleListObject(const ENamedSingleListObject&) = delete;
    ENamedSingleListObject& operator=(const ENamedSingleListObject&) = delete;
    ~ENamedSingleListObject() override;
    // Keeps a copy of the text; null leaves the name as it is.
    void SetName(const char* text);
    const char* Name() const { return name; }

    char* name = nullptr;
};

// Operations answer 0, or -1 for a missing item.
class ESingleListHeader : public EObject {
  public:
    ~ESingleListHeader() override { Reset(); }

    int32_t AddHead(ESingleListObject* item);
    int32_t AddTail(ESingleListObject* item);
    int32_t InsertAfter(ESingleListObject* item, ESingleListObject* after);
    ESingleListObject* RemoveHead();
    void RemoveAll();
    void DeleteAll();
    int32_t Reset();

    ESingleListObject* head = nullptr;
    ESingleListObject* tail = nullptr;
    int32_t count = 0;
};

// Deletes its items when it is destroyed.
class ETokenListHeader : public ESingleListHeader {
  public:
    ~ETokenListHeader() override { DeleteAll(); }
};

// ---- Error lists ----

class ErrorListItemBase : public ESingleListObject {
  public:
    ErrorListItemBase(int32_t code, const char* message);
    ErrorListItemBase(const ErrorListItemBase&) = delete;
    ErrorListItemBase& operator=(const ErrorListItemBase&) = delete;
    ~ErrorListItemBase() override;
    virtual const char* GetErrorText() { return nullptr; }
    virtual void FormatError(EStrBuf& out);

    char* message;
    int32_t code;
};

class ErrorListBase : public ESingleListHeader {
  public:
    ~ErrorListBase() override { DeleteAll(); }
    virtual void AddError(int32_t code, const char* message);
    virtual const char* GetErrorText(int32_t) { return nullptr; }
    virtual void ClearErrors() { DeleteAll(); }
};

// ---- A stack of pointers ----

class EStack : public EObject {
  public:
    EStack(uint32_t initialSize, uint32_t growStep);
    EStack(const EStack&) = delete;
    EStack& operator=(const EStack&) = delete;
    ~EStack() override;

    uint32_t Grow(uint32_t entries);
    void Push(void* item);
    void* Pop();
    void* Top() const { return count < 1 ? nullptr : items[count - 1]; }
    void* At(int32_t index) const { return index < 0 || index >= count ? nullptr : items[index]; }
    void Clear() { count = 0; }

    void** items = nullptr;
    int32_t count = 0;
    uint32_t growStep;
    uint32_t initialSize;
    uint32_t capacity = 0;
};

// ---- Double lists ----

class EDoubleListHeader;

class EDoubleListObject : public EObject {
  public:
    EDoubleListObject* Next() const { return next; }
    EDoubleListObject* Prev() const { return prev; }
    EDoubleListHeader* Owner() const { return owner; }

    EDoubleListObject* next = nullptr;
    EDoubleListObject* prev = nullptr;
    EDoubleListHeader* owner = nullptr;
};

class ENamedDoubleListObject : public EDoubleListObject {
  public:
    ENamedDoubleListObject() = default;
    ENamedDoubleListObject(const ENamedDoubleListObject&) = delete;
    ENamedDoubleListObject& operator=(const ENamedDoubleListObject&) = delete;
    ~ENamedDoubleListObject() override;
    void SetName(const char* text);
    const char* Name() const { return name; }

    char* name = nullptr;
};

// Operations answer the item, or null for a missing one.
class EDoubleListHeader : public EObject {
  public:
    EDoubleListHeader() = default;
    EDoubleListHeader(const EDoubleListHeader&) = delete;
    EDoubleListHeader& operator=(const EDoubleListHeader&) = delete;
    ~EDoubleListHeader() override { RemoveAll(); }

    // Without `after` the item becomes the head.
    EDoubleListObject* InsertAfter(EDoubleListObject* item, EDoubleListObject* after) {
        if (!item) return nullptr;
        EDoubleListObject*& link = after ? after->next : head;
        item->prev = after;
        item->next = link;
        link = item;
        (item->next ? item->next->prev : tail) = item;
        item->owner = this;
        ++count;
        return item;
    }
    // Without `before` the item becomes the head, too.
    EDoubleListObject* InsertBefore(EDoubleListObject* item, EDoubleListObject* before) {
        return InsertAfter(item, before ? before->prev : nullptr);
    }
    EDoubleListObject* AddHead(EDoubleListObject* item) { return InsertAfter(item, nullptr); }
    EDoubleListObject* AddTail(EDoubleListObject* item) { return InsertAfter(item, tail); }
    EDoubleListObject* Remove(EDoubleListObject* item) {
        if (!item) return nullptr;
        (item->prev ? item->prev->next : head) = item->next;
        (item->next ? item->next->prev : tail) = item->prev;
        item->next = item->prev = nullptr;
        item->owner = nullptr;
        --count;
        return item;
    }
    EDoubleListObject* RemoveHead() { return Remove(head); }
    void RemoveAll() {
        while (RemoveHead()) {
        }
    }
    EDoubleListObject* First() const { return head; }
    EDoubleListObject* Last() const { return tail; }
    bool Contains(const EDoubleListObject* item) const;
    // Among items that have names.
    ENamedDoubleListObject* FindByName(const char* name, bool ignoreCase) const;

    EDoubleListObject* head = nullptr;
    EDoubleListObject* tail = nullptr;
    int32_t count = 0;
};

class ENamedDoubleListHeader : public EDoubleListHeader {};
