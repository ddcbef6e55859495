#include "core/list_items.h"

#include <type_traits>

#include "core/data_type_rows.h"
#include "core/type_table.h"

using Value = DPKTSTR::Value;

namespace {

// Setters take an element as it is or by its address, those of document lists its document first.
template <auto Setter, class Item, class... Document>
int32_t Call(DPKTSTR* cell, const Item& item, Document... document) {
    if constexpr (std::is_invocable_v<decltype(Setter), DPKTSTR*, Document..., const Item*>)
        return (cell->*Setter)(document..., &item);
    else
        return (cell->*Setter)(document..., item);
}

template <auto List, auto Setter>
int32_t SetItem(DPKTSTR* cell, const Value& value, uint32_t index) {
    const auto& list = value.*List;
    if constexpr (requires { list.document; })
        return Call<Setter>(cell, list.list.items[index], list.document);
    else
        return Call<Setter>(cell, list.items[index]);
}

constexpr TypeTable<int32_t (*)(DPKTSTR* cell, const Value& value, uint32_t index)> items = {
    {DataType::Metrics, SetItem<&Value::metrics, &DPKTSTR::SetMetric>},
    {DataType::Strings, SetItem<&Value::strings, &DPKTSTR::SetString>},
    {DataType::Points, SetItem<&Value::points, &DPKTSTR::SetPoint>},
    {DataType::Tabs, SetItem<&Value::tabs, &DPKTSTR::SetTab>},
    {DataType::ElementCatalog, SetItem<&Value::elementCatalog, &DPKTSTR::SetElementCatalogEntry>},
    {DataType::Ints, SetItem<&Value::ints, &DPKTSTR::SetInteger>},
    {DataType::UBytes, SetItem<&Value::bytes, &DPKTSTR::SetInteger>},
    {DataType::UInts, SetItem<&Value::uints, &DPKTSTR::SetInteger>},
    {DataType::AttributeDefs, SetItem<&Value::attributeDefs, &DPKTSTR::SetAttributeDef>},
    {DataType::Attributes, SetItem<&Value::attributes, &DPKTSTR::SetAttribute>},
    {DataType::AttributesEx, SetItem<&Value::attributesEx, &DPKTSTR::SetAttributeEx>},
    {DataType::PropertyList, SetItem<&Value::propertyList, &DPKTSTR::SetProperty>},
    {DataType::TextItemList, SetItem<&Value::textItems, &DPKTSTR::SetTextItem>},
    {DataType::FontList, SetItem<&Value::fonts, &DPKTSTR::SetFont>},
    {DataType::CombinedFontList, SetItem<&Value::combinedFonts, &DPKTSTR::SetCombinedFont>},
};

}  // namespace

bool IsHostList(uint32_t type) {
    return items[type] != nullptr;
}

uint32_t CountListItems(const DPKTSTR& list) {
    return static_cast<uint32_t>(RowOfDataType(list.typeCode).children(list.value));
}

int32_t SetToListItem(DPKTSTR* cell, const DPKTSTR& list, uint32_t index) {
    return items[list.typeCode](cell, list.value, index);
}
