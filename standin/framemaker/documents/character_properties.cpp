#include "standin/framemaker/documents/character_properties.h"

#include <algorithm>
#include <span>
#include <utility>

#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/objects/names.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr HostObjectType textLocation = TextLocationProperties;

// ---- Which properties changes are told of ----

struct ChangeRow {
    HostProperty property;
    uint32_t flag;
};
constexpr ChangeRow changeRows[] = {
    {InCond, CharPropsFlag::CONDITIONTAG},
    {FontEncodingName, CharPropsFlag::ENCODING},
    {Tsume, CharPropsFlag::TSUME},
    {Language, CharPropsFlag::LANGUAGE},
    {Stretch, CharPropsFlag::STRETCH},
    {Position, CharPropsFlag::POSITION},
    {Capitalization, CharPropsFlag::CAPITALIZATION},
    {CharTag, CharPropsFlag::CHARTAG},
    {Color, CharPropsFlag::COLOR},
    {Spread, CharPropsFlag::SPREAD},
    {KernX, CharPropsFlag::KERNX},
    {KernY, CharPropsFlag::KERNY},
    {FontSize, CharPropsFlag::SIZE},
    {PairKern, CharPropsFlag::PAIRKERN},
    {Shadow, CharPropsFlag::SHADOW},
    {Outline, CharPropsFlag::OUTLINE},
    {ChangeBar, CharPropsFlag::CHANGEBAR},
    {Overline, CharPropsFlag::OVERLINE},
    {Strikethrough, CharPropsFlag::STRIKETHROUGH},
    {Underlining, CharPropsFlag::UNDERLINING},
    {FontAngle, CharPropsFlag::ANGLE},
    {FontWeight, CharPropsFlag::WEIGHT},
    {FontVariation, CharPropsFlag::VARIATION},
    {FontFamily, CharPropsFlag::FAMILY},
    {CombinedFontFamily, CharPropsFlag::FAMILY},
};

// Null when it was never set.
const Value* Look(const TextHolder& holder, const PropertyBag* look, HostProperty code) {
    const Value* own = look ? look->Find(code) : nullptr;
    return own ? own : holder.Find(code);
}

bool IsSame(const Value* one, const Value* other) {
    bool isEmpty = !one || one->IsEmpty();
    bool otherIsEmpty = !other || other->IsEmpty();
    return isEmpty || otherIsEmpty ? isEmpty == otherIsEmpty : *one == *other;
}

// ---- Reading ----

Value Read(HostId document, Place place, const Property& row) {
    if (row.get) return row.get({document, place.holder});
    const PropertyBag& look = place.holder->runs.PropertiesAt(place.offset);
    if (row.code == CondFmtIsShown) return Value::Integer(!IsHidden(*FindContents(document), look));
    const Value* value = Look(*place.holder, &look, row.code);
    return value ? *value : EmptyValue(row.type);
}

HostTypedValue GetTextProperty(HostId document, HostTextLocation location, HostProperty code) {
    Contents* contents = FindContents(document);
    Place place = contents ? FindPlace(*contents, location) : Place{};
    if (!place.holder) return {};
    const Property* row = FindProperty(textLocation, code);
    if (!row) return Fail(HostErrors::BadPropNum), HostTypedValue{};
    return Read(document, place, *row).Release();
}

HostPropValList GetTextProperties(HostId document, HostTextLocation location) {
    Contents* contents = FindContents(document);
    Place place = contents ? FindPlace(*contents, location) : Place{};
    if (!place.holder) return {};
    auto rows = PropertiesOf(textLocation);
    HostPropValList list = MakeParameterList(rows.size());
    for (const Property& row : rows) AppendParameter(list, row.code, Read(document, place, row));
    return list;
}

// ---- Character formats ----

// Which properties are part of a character format; those that aren't leave a text as it is.
struct UseRow {
    HostProperty property;
    HostProperty use;
};
constexpr UseRow useRows[] = {
    {BkColor, UseBkColor},       {Capitalization, UseCapitalization},
    {ChangeBar, UseChangeBar},   {Color, UseColor},
    {FontAngle, UseFontAngle},   {FontFamily, UseFontFamily},
    {FontSize, UseFontSize},     {FontVariation, UseFontVariation},
    {FontWeight, UseFontWeight}, {KernX, UseKernX},
    {KernY, UseKernY},           {Language, UseLanguage},
    {Outline, UseOutline},       {Overline, UseOverline},
    {PairKern, UsePairKern},     {Position, UsePosition},
    {Shadow, UseShadow},         {Spread, UseSpread},
    {Stretch, UseStretch},       {Strikethrough, UseStrikethrough},
    {Tsume, UseTsume},           {Underlining, UseUnderlining},
};

bool IsLeftOut(const HostPropValList& properties, HostProperty code) {
    auto row = std::ranges::find(useRows, code, &UseRow::property);
    if (row == std::end(useRows)) return false;
    for (const HostPropVal& entry : std::span(properties.items, properties.count))
        if (entry.identifier.number == row->use) return !entry.value.integer;
    return false;
}

// Whoever sets a property of a format wants it to be part of the format.
template <size_t index>
int32_t SetAndUse(const Target& target, const Value& value) {
    target.object->Set(useRows[index].property, value);
    target.object->Set(useRows[index].use, Value::Integer(1));
    return 0;
}

template <size_t... index>
void AddUses(PropertyRules& rules, std::index_sequence<index...>) {
    (rules.Derive(ObjectType::CharFmt, useRows[index].property, nullptr, SetAndUse<index>), ...);
}

// The tag of a format is its name.
Value GetTag(const Target& target) {
    return Value::String(target.object->Text(Name));
}

// ---- Setting ----

// `change` gets the properties of all text in the range. At a mere place that is the text there.
template <class Change>
void ChangeLook(Place begin, Place end, Change change) {
    int32_t length = begin.holder->runs.Length();
    if (begin.holder == end.holder && begin.offset == end.offset) {
        begin.offset = std::min(begin.offset, std::max(length - 1, 0));
        end.offset = std::min(begin.offset + 1, length);
    }
    // What ends where a paragraph begins ends with the one before.
    if (begin.holder != end.holder && end.offset == 0) {
        end.holder = static_cast<Paragraph*>(end.holder)->previous;
        end.offset = end.holder->runs.Length();
    }
    while (begin.holder != end.holder) {
        begin.holder->runs.ChangeProperties(begin.offset, begin.holder->runs.Length(), change);
        begin = {static_cast<Paragraph*>(begin.holder)->next, 0};
    }
    begin.holder->runs.ChangeProperties(begin.offset, end.offset, change);
}

using Entries = std::vector<PropertyBag::Entry>;

int32_t FindTextToChange(HostId document, const HostTextRange& range, Place& begin, Place& end) {
    const Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    const int32_t error = FindRange(*contents, range, begin, end);
    return error ? error : CheckLock(*contents, begin, end);
}

int32_t Apply(HostId document, Place begin, Place end, const Entries& entries) {
    // Text that looked the same shares one set of properties again.
    PropertyBag old, changed;
    const Contents& contents = *FindContents(document);
    ChangeLook(begin, end, [&](PropertyBag& look) {
        if (changed.Entries().empty() || !(look == old)) {
            old = changed = look;
            for (const auto& [code, value] : entries) changed.Set(code, value);
            KeepTracked(contents, old, changed);
        }
        look = changed;
    });
    MarkModified(document);
    return 0;
}

// Integers and ids stand for each other.
Value Typed(const Property& row, HostTypedValue value) {
    value.type = row.type;
    return Value::Of(value);
}

int32_t SetTextProperty(HostId document, const HostTextRange& range, const HostPropVal& property) {
    Place begin, end;
    if (int32_t error = FindTextToChange(document, range, begin, end)) return error;
    const Property* row = FindProperty(textLocation, property.identifier.number);
    if (!row) return Fail(HostErrors::BadPropNum);
    if (!Fits(row->type, property.value.type)) return Fail(HostErrors::BadPropType);
    if (row->readOnly) return Fail(HostErrors::ReadOnly);
    return Apply(document, begin, end, {{row->code, Typed(*row, property.value)}});
}

Entries EntriesFrom(const HostPropValList& properties) {
    Entries entries;
    for (const HostPropVal& entry : std::span(properties.items, properties.count)) {
        HostProperty code = entry.identifier.number;
        const Property* row = FindProperty(textLocation, code == Name ? CharTag : code);
        if (!row || row->readOnly || !Fits(row->type, entry.value.type)) continue;
        if (!IsLeftOut(properties, code)) entries.push_back({row->code, Typed(*row, entry.value)});
    }
    return entries;
}

int32_t SetTextProperties(HostId document, const HostTextRange& range,
                          const HostPropValList& properties) {
    Place begin, end;
    if (int32_t error = FindTextToChange(document, range, begin, end)) return error;
    return Apply(document, begin, end, EntriesFrom(properties));
}

}  // namespace

uint32_t CharacterChanges(const TextHolder& holder, const PropertyBag* before,
                          const PropertyBag& look) {
    uint32_t changes = 0;
    if (before && *before == look) return changes;
    for (const ChangeRow& row : changeRows)
        if (!IsSame(Look(holder, before, row.property), Look(holder, &look, row.property)))
            changes |= row.flag;
    return changes;
}

PropertyBag LookOfFormat(HostId document, HostId characterFormat) {
    const OwnedRecord properties(Services().GetProps(document, characterFormat));
    PropertyBag look;
    for (const auto& [code, value] : EntriesFrom(properties.record)) look.Set(code, value);
    return look;
}

bool HasLook(const TextHolder& holder, const PropertyBag& look, HostProperty code,
             const Value& value) {
    return IsSame(Look(holder, &look, code), &value);
}

bool HasOwnLook(const Contents& contents, const TextHolder& holder, const PropertyBag& look) {
    const Value* tag = look.Find(CharTag);
    const Object* format = tag && !tag->IsEmpty()
                               ? contents.FindNamed(ObjectType::CharFmt, tag->Record().text)
                               : nullptr;
    const PropertyBag usual = format ? LookOfFormat(contents.file.id, format->id) : PropertyBag();
    return std::ranges::any_of(look.Entries(), [&](const PropertyBag::Entry& entry) {
        return entry.property != CharTag && entry.property != InCond &&
               !IsSame(&entry.value, Look(holder, &usual, entry.property));
    });
}

void AddCharacterRules(PropertyRules& rules) {
    AddUses(rules, std::make_index_sequence<std::size(useRows)>());
    rules.Derive(ObjectType::CharFmt, CharTag, GetTag, Rename);
    rules.Derive(ObjectType::GraphicsFmt, StyleTag, GetTag, Rename);
    for (HostProperty measured :
         {CondFmtIsShown, DesktopHeight, DesktopWidth, DesktopX, DesktopY, Height, LineAscent,
          LineBaseline, LineDescent, LocX, LocY, ResolvedDirection, ScreenHeight, ScreenWidth,
          ScreenX, ScreenY, Width})
        rules.Protect(textLocation, measured);
}

void ServeTextProperties(HostCallTable& calls) {
    calls.GetTextProperty = GetTextProperty;
    calls.GetTextProperties = GetTextProperties;
    calls.SetTextProperty = SetTextProperty;
    calls.SetTextProperties = SetTextProperties;
}

}  // namespace framemaker
