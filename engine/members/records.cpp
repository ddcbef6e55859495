// Members of the small records: tabs, points, fonts, attributes, text items, catalogue entries.
#include "core/list_values.h"
#include "core/strings.h"
#include "engine/members/member_rows.h"
#include "engine/members/value_members.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"

namespace {

// ---- Tabs, points and fonts ----

int32_t SetLeader(const MemberAssignment& assignment) {
    const char* text = assignment.value->value.text;
    return ReplaceText(assignment.target.tab.leader, text && *text ? text : nullptr);
}

DPKTSTR* GetDecimal(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const char text[] = {static_cast<char>(value->value.tab.decimal), 0};
    return MakeResultString(run, value, text, error);
}

constexpr Member tabRows[] = {
    MetricMember<&Value::tab, &HostTab::position>("X", "Tab"),
    IntegerMember<&Value::tab, &HostTab::alignment>("Type", "TabType"),
    {"Leader", GetText<&Value::tab, &HostTab::leader>, DataType::String, SetLeader, "TabLeader"},
    {"Decimal", GetDecimal, DataType::String,
     [](const MemberAssignment& assignment) {
         const char* text = assignment.value->value.text;
         assignment.target.tab.decimal = text ? static_cast<uint8_t>(*text) : 0;
         return 0;
     },
     "TabDecimal"},
};

constexpr Member pointRows[] = {
    MetricMember<&Value::point, &HostPoint::x>("X"),
    MetricMember<&Value::point, &HostPoint::y>("Y"),
};

// Numbers of the session's lists of font names, as in the properties of paragraphs.
constexpr Member fontRows[] = {
    IntegerMember<&Value::font, &HostFont::family>("FontFamily"),
    IntegerMember<&Value::font, &HostFont::variation>("FontVariation"),
    IntegerMember<&Value::font, &HostFont::weight>("FontWeight"),
    IntegerMember<&Value::font, &HostFont::angle>("FontAngle"),
};

// ---- Attributes ----

constexpr Member attributeRows[] = {
    TextMember<&Value::attribute, &HostAttribute::name>("AttrName"),
    IntegerMember<&Value::attribute, &HostAttribute::allowed>("AttrAllowAsSpecial"),
    StringsMember<&Value::attribute, &HostAttribute::values>("AttrValues"),
    IntegerMember<&Value::attribute, &HostAttribute::flags>("AttrFlags"),
    {"OverriddenFlags"},
    {"OrigAttrFlags"},
};

constexpr Member attributeExRows[] = {
    TextMember<&Value::attributeEx, &HostAttributeEx::name>("AttrName"),
    IntegerMember<&Value::attributeEx, &HostAttributeEx::allowed>("AttrAllowAsSpecial"),
    StringsMember<&Value::attributeEx, &HostAttributeEx::values>("AttrValues"),
    IntegerMember<&Value::attributeEx, &HostAttributeEx::flags>("AttrFlags"),
    IntegerMember<&Value::attributeEx, &HostAttributeEx::overrideKind>("OverriddenFlags"),
    StringsMember<&Value::attributeEx, &HostAttributeEx::originalValues>("OrigAttrFlags"),
};

constexpr Member attributeDefRows[] = {
    TextMember<&Value::attributeDef, &HostAttributeDef::name>("AttrDefName"),
    StringsMember<&Value::attributeDef, &HostAttributeDef::choices>("AttrDefChoices"),
    StringsMember<&Value::attributeDef, &HostAttributeDef::defaults>("AttrDefDefaults"),
    {"AttrDefRequired", GetInteger<&Value::attributeDef, &HostAttributeDef::required>,
     DataType::Integer,
     [](const MemberAssignment& assignment) {
         assignment.target.attributeDef->required = assignment.value->value.integer != 0;
         return 0;
     }},
    IntegerMember<&Value::attributeDef, &HostAttributeDef::flags>("AttrDefFlags"),
    IntegerMember<&Value::attributeDef, &HostAttributeDef::type>("AttrDefType"),
    TextMember<&Value::attributeDef, &HostAttributeDef::rangeMinimum>("AttrDefRangeMin"),
    TextMember<&Value::attributeDef, &HostAttributeDef::rangeMaximum>("AttrDefRangeMax"),
};

// ---- Text items ----

DPKTSTR* GetTextType(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const char* name = TextItemNameByCode(static_cast<int32_t>(value->value.textItem.item.type));
    return name ? MakeResultString(run, value, name, error) : nullptr;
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
DPKTSTR* GetTextData(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const TextItemValue& item = value->value.textItem;
    switch (item.item.type) {
        case TextItemType::String:
            return MakeResultString(run, value, item.item.text, error);
        case TextItemType::LineBegin:
            return MakeResultInteger(run, value, 0, error);
        case TextItemType::LineEnd:
            return MakeResultInteger(run, value, static_cast<int32_t>(item.item.object), error);
        case TextItemType::CharPropsChange: {
            HostStringList names = ChangedCharacterProperties(item.item.object);
            return MakeResultAdoptStrings(run, value, &names, error);
        }
        default:
            return MakeResultId(run, value, {item.document, item.item.object}, error);
    }
}

constexpr Member textItemRows[] = {
    {"TextOffset", GetInteger<&Value::textItem, &TextItemValue::item, &HostTextItem::offset>},
    {"TextType", GetTextType},
    {"TextData", GetTextData},
};

// ---- Entries of an element catalogue ----

constexpr Member catalogEntryRows[] = {
    {"Doc",
     [](THRSTR* run, DPKTSTR* value, int32_t* error) {
         const uint32_t document = value->value.catalogEntry.document;
         return MakeResultId(run, value, {document, document}, error);
     }},
    {"Object",
     [](THRSTR* run, DPKTSTR* value, int32_t* error) {
         const ElementCatalogEntryValue& entry = value->value.catalogEntry;
         return MakeResultId(run, value, {entry.document, entry.entry.object}, error);
     }},
    {"EltFlags", GetInteger<&Value::catalogEntry, &ElementCatalogEntryValue::entry,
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
