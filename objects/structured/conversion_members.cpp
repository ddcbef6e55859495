#include "objects/structured/conversion_members.h"

#include "values/list_values.h"

namespace StructMethods {

void AddText(Value& texts, const char* text) {
    const Value converted = ValueOfStruct(text ? text : "");
    if (!InsertIntoList(texts.Change<DataType::Strings>(), converted.Characters()))
        throw std::bad_alloc();
}

Value NamesOfProperties(HostConversionPropertyList properties) {
    const auto given = GiveBackLater<StructApiFreePropNameList>(properties);
    Value names = NoTexts();
    for (uint32_t i = 0; i < properties.count; ++i) {
        const HostConversionProperty& property = properties.items[i];
        const char* name = ConvPropNameByCode(static_cast<int32_t>(property.code));
        if (property.value && name) AddText(names, name);
    }
    return names.As<DataType::Strings>().count ? names : Value();
}

int32_t CountValues(const HostStructAttribute& attribute) {
    return StructApiStringListCount(attribute.values);
}
Value GetValueAt(const HostStructAttribute& attribute, std::optional<int32_t> position) {
    const int32_t index = position.value_or(1);
    const bool isThere = index >= 1 && index <= CountValues(attribute);
    return isThere ? ValueOfStruct(StructApiStringListItem(attribute.values, index - 1)) : Value();
}
Value GetValues(const HostStructAttribute& attribute) {
    Value values = NoTexts();
    for (int32_t i = 0; i < CountValues(attribute); ++i)
        AddText(values, StructApiStringListItem(attribute.values, i));
    return values;
}
Value GetFlags(const HostStructAttribute& attribute) {
    return Value::Adopt<DataType::Strings>(AttrFlagsToNameList(attribute.flags));
}
int32_t IsFlagSet(const HostStructAttribute& attribute, int32_t flag) {
    return (attribute.flags & static_cast<uint32_t>(flag)) != 0;
}

}  // namespace StructMethods
