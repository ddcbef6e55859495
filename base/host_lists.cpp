// The host's lists of strings and numbers: one routine for each operation, whatever the items are.
#include <algorithm>

#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"
#include "hostkit/record_copies.h"

namespace {

char* Copy(const char* text) {
    return StrDup(text);
}
int32_t Copy(int32_t value) {
    return value;
}

bool Less(const char* a, const char* b) {
    return View(a) < View(b);
}
bool Less(int32_t a, int32_t b) {
    return a < b;
}

template <class List>
int32_t Count(const List* list) {
    return list ? static_cast<int32_t>(list->count) : 0;
}

template <class Item>
void New(HostList<Item>* list, int32_t count) {
    if (!list) return;
    *list = {};
    if (count < 1) return;
    list->items = static_cast<Item*>(AllocZeroedArray(count, sizeof(Item)));
    if (list->items) list->count = count;
}

template <class Item>
void FreeList(HostList<Item>* list) {
    if (list) FreeRecord(*list);
}

// A list whose item i is a copy of what `source(i)` names.
template <class Item, class Source>
void Build(HostList<Item>* out, int32_t count, Source source) {
    New(out, count);
    for (uint32_t i = 0; i < out->count; ++i) out->items[i] = Copy(source(i));
}

template <class Item>
void CopyList(HostList<Item>* out, const HostList<Item>* list) {
    *out = list ? *list : HostList<Item>{};
    MakeOwnCopy(*out);
}

template <class Item, class Value>
void Insert(HostList<Item>* out, const HostList<Item>* list, Value value, int32_t position,
            bool sorted) {
    int32_t count = Count(list);
    if (position < 0 || position > count) position = count;
    if (sorted && count > 0) {
        auto isNotLess = [&](const Item& item) { return !Less(item, value); };
        position = static_cast<int32_t>(std::find_if(list->items, list->items + count, isNotLess) -
                                        list->items);
    }
    Build(out, count + 1, [&](int32_t i) -> Value {
        return i == position ? value : list->items[i - (i > position)];
    });
}

template <class Item>
void Delete(HostList<Item>* out, const HostList<Item>* list, int32_t index) {
    int32_t count = index >= 0 && index < Count(list) ? Count(list) - 1 : 0;
    Build(out, count, [&](int32_t i) { return list->items[i + (i >= index)]; });
}

}  // namespace

void InitStringsList(HostStringList* list, int32_t count) {
    New(list, count);
}
int32_t NewHostStringList(int32_t count, HostStringList* list) {
    return New(list, count), 0;
}
int32_t NewHostIntList(int32_t count, HostIntList* list) {
    return New(list, count), 0;
}
int32_t NewHostUIntList(int32_t count, HostUIntList* list) {
    return New(list, count), 0;
}
void FreeHostStringList(HostStringList* list) {
    FreeList(list);
}
void FreeHostIntList(HostIntList* list) {
    FreeList(list);
}
void FreeHostUIntList(HostUIntList* list) {
    FreeList(list);
}
void CopyHostStringList(HostStringList* out, const HostStringList* list) {
    CopyList(out, list);
}
void CopyHostIntList(HostIntList* out, const HostIntList* list) {
    CopyList(out, list);
}
void CopyHostUIntList(HostUIntList* out, const HostUIntList* list) {
    CopyList(out, list);
}

HostStringList MakeHostStringList(const std::vector<std::string>& texts) {
    HostStringList list;
    Build(&list, static_cast<int32_t>(texts.size()), [&](int32_t i) { return texts[i].c_str(); });
    return list;
}

int32_t FindStringInList(const HostStringList* list, const char* text) {
    for (int32_t i = 0; i < Count(list); ++i)
        if (StrEqual(list->items[i], text)) return i;
    return -1;
}

int32_t FindIntInList(const HostIntList* list, int32_t value) {
    for (int32_t i = 0; i < Count(list); ++i)
        if (list->items[i] == value) return i;
    return -1;
}

void InsertStringInList(HostStringList* out, const HostStringList* list, const char* text,
                        int32_t position, bool sorted) {
    Insert(out, list, text, position, sorted);
}
void InsertIntInList(HostIntList* out, const HostIntList* list, int32_t value, int32_t position,
                     bool sorted) {
    Insert(out, list, value, position, sorted);
}
void DeleteStringFromList(HostStringList* out, const HostStringList* list, int32_t index) {
    Delete(out, list, index);
}
void DeleteIntFromList(HostIntList* out, const HostIntList* list, int32_t index) {
    Delete(out, list, index);
}

// ---- Texts and lists ----

std::vector<std::string> SplitText(std::string_view text, std::string_view separator,
                                   bool skipLeadingBlanks) {
    std::vector<std::string> items;
    for (size_t from = 0; from < text.size();) {
        size_t end = separator.empty() ? text.size() : FindInText(text, separator, from);
        end = std::min(end, text.size());
        items.emplace_back(TrimBlanks(text.substr(from, end - from), skipLeadingBlanks, false));
        from = end + separator.size();
    }
    return items;
}

void SplitDelimitedText(HostStringList* out, const char* text, const char* separator,
                        bool skipLeadingBlanks) {
    *out = MakeHostStringList(SplitText(View(text), View(separator), skipLeadingBlanks));
}

char* JoinHostStrings(const HostStringList* list, const char* separator) {
    std::string text;
    for (int32_t i = 0; i < Count(list); ++i) {
        if (i > 0) text += View(separator);
        text += View(list->items[i]);
    }
    return StrDup(text);
}
