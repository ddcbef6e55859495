#include "host/operations/given_properties.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "base/data_types.h"
#include "base/status.h"
#include "base/strings.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "values/documents.h"
#include "values/list_values.h"

namespace {

constexpr HostObjectType namedTypes[] = {
    ObjectType::PgfFmt,      ObjectType::CharFmt,         ObjectType::CondFmt,
    ObjectType::Color,       ObjectType::RulingFmt,       ObjectType::XRefFmt,
    ObjectType::VarFmt,      ObjectType::ElementDef,      ObjectType::MarkerType,
    ObjectType::GraphicsFmt, ObjectType::CombinedFontDefn};

constexpr HostObjectType sessionTypes[] = {ObjectType::Menu, ObjectType::Command,
                                           ObjectType::MenuItemSeparator, ObjectType::KeyCatalog};

// Where an object stands, and what stands beside it and in it.
bool IsLink(const HostPropVal& entry) {
    constexpr std::string_view beginnings[] = {"First", "Last", "Next", "Prev", "Page"};
    const HostPropertyRow* property =
        entry.value.type == DataType::Id
            ? FindPropertyByCode(static_cast<int32_t>(entry.identifier.number))
            : nullptr;
    if (!property) return false;
    const std::string_view name = property->name;
    return name.ends_with("Parent") || name == "Flow" ||
           std::ranges::any_of(beginnings, [=](auto part) { return name.starts_with(part); });
}

void Replace(PropertyListValue& properties, const GivenProperties& given) {
    OwnedRecord<HostPropValList> copy(given.List());
    if (!MakeOwnCopy(copy.record)) throw std::bad_alloc();
    std::swap(properties.list, copy.record);
}

}  // namespace

int32_t FindInDocument(HostId document, IdValue id, HostId* found) {
    const HostObjectType type = HostTypeOf(id.object);
    *found = id.object;
    if (std::ranges::count(sessionTypes, type)) return 0;
    if (!std::ranges::count(namedTypes, type)) return Status::WrongDataType;
    HostSetError(0);
    const HeapText name(ConvGetString(id.document, id.object, PropertyCode::Name));
    if (!HostError()) *found = ConvGetNamedObject(document, type, name.get());
    if (HostError()) return HostError();
    return *found ? 0 : HostErrors::NameNotFound;
}

int32_t TakeIntoDocument(HostId document, IdValue id, HostId* taken) {
    *taken = id.object;
    const bool isElsewhere = document && id.object && id.document != document &&
                             IsDocumentOrBook(id.document) && !IsDocumentOrBook(id.object);
    return isElsewhere ? FindInDocument(document, id, taken) : 0;
}

GivenProperties::GivenProperties(const PropertyListValue& given, HostId document) {
    const std::span all(given.list.items, given.list.count);
    const bool isElsewhere = given.document && given.document != document;
    // A script that names a group itself means it; one that takes over all that an object has means
    // its look.
    const bool isWhole = std::ranges::any_of(all, [](const HostPropVal& entry) {
        return entry.identifier.number == PropertyCode::Unique;
    });
    const auto find = [&](HostId object, HostId* found) {
        const int32_t error = FindInDocument(document, {given.document, object}, found);
        if (error != Status::WrongDataType) KeepFirstFailure(error_, error);
        return !error;
    };
    for (HostPropVal entry : all) {
        if (entry.identifier.number == PropertyCode::Unique) continue;
        if ((isWhole || isElsewhere) && IsLink(entry)) continue;
        HostTypedValue& value = entry.value;
        if (isElsewhere && value.type == DataType::Id && value.object &&
            !find(value.object, &value.object))
            continue;
        if (isElsewhere && entry.identifier.number == PropertyCode::InCond &&
            !entry.identifier.name) {
            const std::span numbers(value.ints.items, value.ints.count);
            std::vector<int32_t>& conditions =
                conditions_.emplace_back(numbers.begin(), numbers.end());
            const bool areThere = std::ranges::all_of(conditions, [&](int32_t& condition) {
                HostId found = 0;
                const bool isThere = find(static_cast<HostId>(condition), &found);
                condition = static_cast<int32_t>(found);
                return isThere;
            });
            if (!areThere) continue;
            value.ints.items = conditions.data();
        }
        list_.push_back(entry);
    }
}

HostPropValList GivenProperties::ForHost() {
    for (HostPropVal& entry : list_)
        if (entry.identifier.number) entry.identifier.name = nullptr;
    return List();
}

static int32_t MoveToDocument(HostId document, PropertyListValue& properties) {
    if (!IsDocumentOrBook(document) || properties.document == document) return 0;
    int32_t error = 0;
    if (properties.document) {
        const GivenProperties given(properties, document);
        Replace(properties, given);
        error = given.Error();
    }
    properties.document = document;
    return error;
}

int32_t PutProperty(PropertyListValue& properties, HostPropVal& property, HostId document) {
    HostPropertyIdentifier& identifier = property.identifier;
    const auto find = [&]() -> HostPropVal* {
        for (HostPropVal& each : std::span(properties.list.items, properties.list.count))
            if (each.identifier.number == identifier.number) return &each;
        return nullptr;
    };
    OwnedRecord<HostTypedValue> former;  // which the other document needn't have
    if (HostPropVal* place = find()) std::swap(place->value, former.record);
    // Without the looks of the object that the list was read from, the place in it counts.
    if (IsLink(property)) Replace(properties, GivenProperties(properties, properties.document));
    const int32_t error = MoveToDocument(document, properties);
    // Conditions are plain numbers. The name tells that these aren't those of the list's document.
    if (!document && identifier.number == PropertyCode::InCond && !identifier.name)
        identifier.name = StrDup("InCond");
    if (HostPropVal* place = find()) {
        std::swap(*place, property);
        return error;
    }
    if (!AdoptIntoList(properties.list, property)) throw std::bad_alloc();
    property = {};
    return error;
}
