// Members of the small records: tabs, points, fonts, attributes, text items, catalogue entries.
#include "engine/members/value_members.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "values/list_values.h"

namespace {

// ---- Tabs, points and fonts ----

int32_t SetLeader(THRSTR*, Value& target, const Value& value) {
    char*& leader = target.Change<DataType::Tab>().leader;
    value.AsText().empty() ? FreeRecord(leader) : ReplaceText(leader, value);
    return 0;
}

Result GetDecimal(THRSTR*, const Value& value) {
    const char text[] = {static_cast<char>(value.As<DataType::Tab>().decimal), 0};
    return Value(static_cast<const char*>(text));
}
int32_t SetDecimal(THRSTR*, Value& target, const Value& value) {
    target.Change<DataType::Tab>().decimal = static_cast<uint8_t>(*value.Characters());
    return 0;
}

constexpr Member tabRows[] = {
    MetricMember<DataType::Tab, &HostTab::position>("X", "Tab"),
    IntegerMember<DataType::Tab, &HostTab::alignment>("Type", "TabType"),
    {"Leader", GetText<DataType::Tab, &HostTab::leader>, DataType::String, SetLeader, "TabLeader"},
    {"Decimal", GetDecimal, DataType::String, SetDecimal, "TabDecimal"},
};

constexpr Member pointRows[] = {
    MetricMember<DataType::Point, &HostPoint::x>("X"),
    MetricMember<DataType::Point, &HostPoint::y>("Y"),
};

// Numbers of the session's lists of font names, as in the properties of paragraphs.
constexpr Member fontRows[] = {
    IntegerMember<DataType::Font, &HostFont::family>("FontFamily"),
    IntegerMember<DataType::Font, &HostFont::variation>("FontVariation"),
    IntegerMember<DataType::Font, &HostFont::weight>("FontWeight"),
    IntegerMember<DataType::Font, &HostFont::angle>("FontAngle"),
};

// ---- Attributes ----

constexpr Member attributeRows[] = {
    TextMember<DataType::Attribute, &HostAttribute::name>("AttrName"),
    IntegerMember<DataType::Attribute, &HostAttribute::allowed>("AttrAllowAsSpecial"),
    StringsMember<DataType::Attribute, &HostAttribute::values>("AttrValues"),
    IntegerMember<DataType::Attribute, &HostAttribute::flags>("AttrFlags"),
    {"OverriddenFlags"},
    {"OrigAttrFlags"},
};

constexpr Member attributeExRows[] = {
    TextMember<DataType::AttributeEx, &HostAttributeEx::name>("AttrName"),
    IntegerMember<DataType::AttributeEx, &HostAttributeEx::allowed>("AttrAllowAsSpecial"),
    StringsMember<DataType::AttributeEx, &HostAttributeEx::values>("AttrValues"),
    IntegerMember<DataType::AttributeEx, &HostAttributeEx::flags>("AttrFlags"),
    IntegerMember<DataType::AttributeEx, &HostAttributeEx::overrideKind>("OverriddenFlags"),
    StringsMember<DataType::AttributeEx, &HostAttributeEx::originalValues>("OrigAttrFlags"),
};

int32_t SetRequired(THRSTR*, Value& target, const Value& value) {
    target.Change<DataType::AttributeDef>().required = value.AsInteger() != 0;
    return 0;
}

constexpr Member attributeDefRows[] = {
    TextMember<DataType::AttributeDef, &HostAttributeDef::name>("AttrDefName"),
    StringsMember<DataType::AttributeDef, &HostAttributeDef::choices>("AttrDefChoices"),
    StringsMember<DataType::AttributeDef, &HostAttributeDef::defaults>("AttrDefDefaults"),
    {"AttrDefRequired", GetInteger<DataType::AttributeDef, &HostAttributeDef::required>,
     DataType::Integer, SetRequired},
    IntegerMember<DataType::AttributeDef, &HostAttributeDef::flags>("AttrDefFlags"),
    IntegerMember<DataType::AttributeDef, &HostAttributeDef::type>("AttrDefType"),
    TextMember<DataType::AttributeDef, &HostAttributeDef::rangeMinimum>("AttrDefRangeMin"),
    TextMember<DataType::AttributeDef, &HostAttributeDef::rangeMaximum>("AttrDefRangeMax"),
};

// ---- Text items ----

Result GetTextType(THRSTR*, const Value& value) {
    const uint32_t type = value.As<DataType::TextItem>().item.type;
    const char* name = TextItemNameByCode(static_cast<int32_t>(type));
    return name ? Result(Value(name)) : NoMember;
}

HostStringList ChangedCharacterProperties(uint32_t flags) {
    HostStringList names{};
    for (int32_t i = 0; i < CharPropsFlagCount(); ++i) {
        int32_t code = 0;
        const char* name = CharPropsFlagRow(i, &code);
        // "ALL" stands for the others together.
        if (name && flags & static_cast<uint32_t>(code) && !StrEqualNoCase(name, "ALL"))
            InsertIntoList(names, name);
    }
    return names;
}

// What the data of an item means depends on its type.
Result GetTextData(THRSTR*, const Value& value) {
    const auto& [document, item] = value.As<DataType::TextItem>();
    switch (item.type) {
        case TextItemType::String:
            return Value(static_cast<const char*>(item.text));
        case TextItemType::LineBegin:
            return Value(0);
        case TextItemType::LineEnd:
            return Value(static_cast<int32_t>(item.object));
        case TextItemType::CharPropsChange:
            return Value::Adopt<DataType::Strings>(ChangedCharacterProperties(item.object));
        default:
            return Value(IdValue{document, item.object});
    }
}

constexpr Member textItemRows[] = {
    {"TextOffset", GetInteger<DataType::TextItem, &TextItemValue::item, &HostTextItem::offset>},
    {"TextType", GetTextType},
    {"TextData", GetTextData},
};

// ---- Entries of an element catalogue ----

constexpr Member catalogEntryRows[] = {
    {"Doc",
     [](THRSTR*, const Value& value) {
         const uint32_t document = value.As<DataType::ElementCatalogEntry>().document;
         return Result(Value(IdValue{document, document}));
     }},
    {"Object",
     [](THRSTR*, const Value& value) {
         const auto& [document, entry] = value.As<DataType::ElementCatalogEntry>();
         return Result(Value(IdValue{document, entry.object}));
     }},
    {"EltFlags", GetInteger<DataType::ElementCatalogEntry, &ElementCatalogEntryValue::entry,
                            &HostElementCatalogEntry::flags>},
};

}  // namespace

constinit const ValueMembers tabMembers{"Tab", tabRows};
constinit const ValueMembers pointMembers{"Point", pointRows};
constinit const ValueMembers fontMembers{"Font", fontRows};
constinit const ValueMembers attributeMembers{"Attribute", attributeRows};
constinit const ValueMembers attributeExMembers{"AttributeEx", attributeExRows};
constinit const ValueMembers attributeDefMembers{"AttributeDef", attributeDefRows};
constinit const ValueMembers textItemMembers{"TextItem", textItemRows};
constinit const ValueMembers catalogEntryMembers{"EltCat", catalogEntryRows};
