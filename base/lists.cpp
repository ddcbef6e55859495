#include "base/lists.h"

#include <algorithm>
#include <new>

#include "base/string_buffer.h"
#include "base/strings.h"

namespace {

void ReplaceName(char*& name, const char* text) {
    if (!text) return;
    char* copy = StrDup(text);  // before the old one goes: the text may be a part of it
    FreeMemory(name);
    name = copy;
}

}  // namespace

ENamedSingleListObject::~ENamedSingleListObject() {
    FreeMemory(name);
}
void ENamedSingleListObject::SetName(const char* text) {
    ReplaceName(name, text);
}
ENamedDoubleListObject::~ENamedDoubleListObject() {
    FreeMemory(name);
}
void ENamedDoubleListObject::SetName(const char* text) {
    ReplaceName(name, text);
}

int32_t ESingleListHeader::AddHead(ESingleListObject* item) {
    if (!item) return -1;
    item->next = head;
    head = item;
    if (!tail) tail = item;
    ++count;
    return 0;
}

int32_t ESingleListHeader::AddTail(ESingleListObject* item) {
    if (!item) return -1;
    item->next = nullptr;
    (tail ? tail->next : head) = item;
    tail = item;
    ++count;
    return 0;
}

int32_t ESingleListHeader::InsertAfter(ESingleListObject* item, ESingleListObject* after) {
    if (!item || !after) return -1;
    item->next = after->next;
    after->next = item;
    if (tail == after) tail = item;
    ++count;
    return 0;
}

ESingleListObject* ESingleListHeader::RemoveHead() {
    ESingleListObject* item = head;
    if (!item) return nullptr;
    head = item->next;
    if (!head) tail = nullptr;
    --count;
    return item;
}

void ESingleListHeader::RemoveAll() {
    while (RemoveHead()) {
    }
}

void ESingleListHeader::DeleteAll() {
    while (ESingleListObject* item = RemoveHead()) delete item;
}

int32_t ESingleListHeader::Reset() {
    head = tail = nullptr;
    count = 0;
    return 0;
}

ErrorListItemBase::ErrorListItemBase(int32_t code, const char* message)
    : message(StrDup(message)), code(code) {}

ErrorListItemBase::~ErrorListItemBase() {
    FreeMemory(message);
}

void ErrorListItemBase::FormatError(EStrBuf& out) {
    out.Clear();
    out.AppendFormat("Error %ld-%s", code, message);
}

void ErrorListBase::AddError(int32_t code, const char* message) {
    AddTail(new (std::nothrow) ErrorListItemBase(code, message));
}

EStack::EStack(uint32_t initialSize, uint32_t growStep)
    : growStep(std::max(growStep, 1u)), initialSize(initialSize) {
    Grow(initialSize);
}

EStack::~EStack() {
    FreeMemory(items);
}

uint32_t EStack::Grow(uint32_t entries) {
    auto** larger = static_cast<void**>(AllocZeroedArray(capacity + entries, sizeof(void*)));
    if (!larger) return capacity;
    std::copy(items, items + count, larger);
    FreeMemory(items);
    items = larger;
    return capacity += entries;
}

void EStack::Push(void* item) {
    if (static_cast<uint32_t>(count) >= capacity) Grow(growStep);
    if (static_cast<uint32_t>(count) < capacity) items[count++] = item;
}

void* EStack::Pop() {
    return count < 1 ? nullptr : items[--count];
}

bool EDoubleListHeader::Contains(const EDoubleListObject* item) const {
    for (const EDoubleListObject* each = head; each; each = each->next)
        if (each == item) return item != nullptr;
    return false;
}

ENamedDoubleListObject* EDoubleListHeader::FindByName(const char* name, bool ignoreCase) const {
    for (EDoubleListObject* each = head; each; each = each->next) {
        auto* item = static_cast<ENamedDoubleListObject*>(each);
        if (ignoreCase ? StrEqualNoCase(item->name, name) : StrEqual(item->name, name)) return item;
    }
    return nullptr;
}
