#include "values/list_items.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/status.h"
#include "hostkit/memory.h"
#include "values/list_values.h"
#include "values/type_table.h"

namespace {

struct ListOperations {
    uint32_t elementType = 0;
    uint32_t (*count)(const Value& list) = nullptr;
    Value (*get)(const Value& list, uint32_t index) = nullptr;
    void (*set)(Value& list, uint32_t index, const Value& element) = nullptr;
    void (*insert)(Value& list, uint32_t index, const Value& element) = nullptr;
    void (*remove)(Value& list, uint32_t index) = nullptr;
    int32_t (*find)(const Value& list, const Value& element) = nullptr;
};

// Some lists know their document, and so do their elements.
template <class Content>
auto& ItemsOf(Content& content) {
    if constexpr (requires { content.document; })
        return content.list;
    else
        return content;
}
template <class Content>
auto& RecordOf(Content& content) {
    if constexpr (requires { content.font; })
        return content.font;
    else if constexpr (requires { content.entry; })
        return content.entry;
    else if constexpr (requires { content.property; })
        return content.property;
    else if constexpr (requires { content.document; })
        return content.item;
    else
        return content;
}

template <uint32_t List, uint32_t Element>
struct Operations {
    using Item =
        std::remove_reference_t<decltype(*ItemsOf(std::declval<ContentOf<List>&>()).items)>;

    static uint32_t Count(const Value& list) { return ItemsOf(list.As<List>()).count; }
    static Value Get(const Value& list, uint32_t index) {
        const Item& item = ItemsOf(list.As<List>()).items[index];
        if constexpr (Element == DataType::String)
            return Value(static_cast<const char*>(item));
        else if constexpr (requires { list.As<List>().document; })
            return Value::CopyOf<Element>({list.As<List>().document, item});
        else
            return Value::CopyOf<Element>(static_cast<ContentOf<Element>>(item));
    }
    static Item CopyOf(const Value& element) {
        Item item{};
        if constexpr (Element == DataType::String)
            item = const_cast<char*>(element.Characters());
        else
            item = static_cast<Item>(RecordOf(element.As<Element>()));
        MakeOwnContent(item);
        return item;
    }
    static void Set(Value& list, uint32_t index, const Value& element) {
        OwnedRecord<Item> item(CopyOf(element));
        std::swap(ItemsOf(list.Change<List>()).items[index], item.record);
    }
    static void Insert(Value& list, uint32_t index, const Value& element) {
        OwnedRecord<Item> item(CopyOf(element));
        if (!AdoptIntoList(ItemsOf(list.Change<List>()), item.record, static_cast<int32_t>(index)))
            throw std::bad_alloc();
        item.record = {};
    }
    static void Remove(Value& list, uint32_t index) {
        RemoveFromList(ItemsOf(list.Change<List>()), static_cast<int32_t>(index));
    }
    static int32_t Find(const Value& list, const Value& element) {
        // A font of another document is in no list, though it may have the same number.
        if constexpr (List == DataType::CombinedFontList)
            if (list.As<List>().document != element.As<Element>().document) return -1;
        for (uint32_t i = 0; i < Count(list); ++i)
            if (IsSame(ItemsOf(list.As<List>()).items[i], element)) return static_cast<int32_t>(i);
        return -1;
    }
    static bool IsSame(const Item& item, const Value& element) {
        if constexpr (Element == DataType::String)
            return IsSameItem(item, element.Characters());
        else if constexpr (requires { IsSameItem(item, item); })
            return IsSameItem(item, static_cast<Item>(RecordOf(element.As<Element>())));
        else
            return false;
    }
    static constexpr ListOperations Row() {
        return {Element, Count, Get, Set, Insert, Remove, Find};
    }
};

constexpr TypeTable<ListOperations> lists = {
    {DataType::Metrics, Operations<DataType::Metrics, DataType::Metric>::Row()},
    {DataType::Strings, Operations<DataType::Strings, DataType::String>::Row()},
    {DataType::Points, Operations<DataType::Points, DataType::Point>::Row()},
    {DataType::Tabs, Operations<DataType::Tabs, DataType::Tab>::Row()},
    {DataType::Ints, Operations<DataType::Ints, DataType::Integer>::Row()},
    {DataType::UBytes, Operations<DataType::UBytes, DataType::Integer>::Row()},
    {DataType::UInts, Operations<DataType::UInts, DataType::Integer>::Row()},
    {DataType::AttributeDefs, Operations<DataType::AttributeDefs, DataType::AttributeDef>::Row()},
    {DataType::Attributes, Operations<DataType::Attributes, DataType::Attribute>::Row()},
    {DataType::AttributesEx, Operations<DataType::AttributesEx, DataType::AttributeEx>::Row()},
    {DataType::FontList, Operations<DataType::FontList, DataType::Font>::Row()},
    {DataType::ElementCatalog,
     Operations<DataType::ElementCatalog, DataType::ElementCatalogEntry>::Row()},
    {DataType::PropertyList, Operations<DataType::PropertyList, DataType::Property>::Row()},
    {DataType::TextItemList, Operations<DataType::TextItemList, DataType::TextItem>::Row()},
    {DataType::CombinedFontList,
     Operations<DataType::CombinedFontList, DataType::CombinedFont>::Row()},
};

}  // namespace

bool IsHostList(uint32_t type) {
    return lists[type].count;
}
uint32_t CountListItems(const Value& list) {
    return lists[list.Type()].count(list);
}
Value ListItem(const Value& list, uint32_t index) {
    return lists[list.Type()].get(list, index);
}
uint32_t ElementTypeOf(uint32_t listType) {
    return lists[listType].elementType;
}
void SetListItem(Value& list, uint32_t index, const Value& element) {
    lists[list.Type()].set(list, index, element);
}
void InsertListItem(Value& list, uint32_t index, const Value& element) {
    lists[list.Type()].insert(list, index, element);
}
void RemoveListItem(Value& list, uint32_t index) {
    lists[list.Type()].remove(list, index);
}
void AppendToListItem(Value& list, uint32_t index, std::string_view text) {
    char*& item = list.Change<DataType::Strings>().items[index];
    const size_t length = item ? std::strlen(item) : 0;
    char* grown = static_cast<char*>(HostReallocate(item, length + text.size() + 1));
    if (!grown) throw std::bad_alloc();
    std::memcpy(grown + length, text.data(), text.size());
    grown[length + text.size()] = 0;
    item = grown;
}
int32_t FindListItem(const Value& list, const Value& element) {
    return lists[list.Type()].find(list, element);
}

int32_t NormalizeListIndex(const Value& value, int32_t count, int32_t* index, bool* notAnElement) {
    if (value.Is(DataType::Integer)) {
        const int32_t position = value.AsInteger();
        const int64_t place = position < 0 ? int64_t{position} + count + 1 : position;
        *notAnElement = place < 1 || place > count;
        *index = static_cast<int32_t>(std::clamp<int64_t>(place, 1, int64_t{count} + 1));
        return 0;
    }
    if (!value.Is(DataType::Real)) return Status::WrongDataType;
    const double position = value.AsReal();
    double place = std::trunc(position);
    bool isBetween = place != position;
    if (place < 0) place += count + 1.0;  // from the end
    if (isBetween) place += 1;            // k.5 stands behind element k
    *notAnElement = isBetween || place < 1 || place > count;
    *index = place < 1 ? 1 : place <= count ? static_cast<int32_t>(place) : count + 1;
    return 0;
}

int32_t FindListPosition(const Value& index, uint32_t count) {
    int32_t position = 0;
    bool notAnElement = false;
    const int32_t error =
        NormalizeListIndex(index, static_cast<int32_t>(count), &position, &notAnElement);
    return error || notAnElement ? 0 : position;
}
