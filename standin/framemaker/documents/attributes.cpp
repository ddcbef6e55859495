// Attributes of elements and their definitions. An element keeps what was set on it; the others of
// its definition have their default values.
#include <algorithm>
#include <cstring>
#include <span>
#include <string_view>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/element_attributes.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// A view of the list's memory, not a copy. It must not be used after the list has grown or been
// freed.
template <class Item>
std::span<Item> Items(const HostList<Item>& list) {
    return {list.items, list.count};
}

// A null name counts as an empty one, so the comparisons below never touch a null pointer.
std::string_view Name(const char* name) {
    return name ? name : "";
}

// The first match, as a pointer into the list itself; it goes stale when Append moves the items.
template <class Item>
const Item* FindNamed(const HostList<Item>& list, const char* name) {
    for (const Item& item : Items(list))
        if (Name(item.name) == Name(name)) return &item;
    return nullptr;
}

// Grows the list by one and gives it its own copy of the item, so the caller's strings may go away
// afterwards. If there is no memory the list stays as it was, without the item. The item must not
// lie in the same list, as growing may move it before it is read.
template <class Item>
void Append(HostList<Item>& list, const Item& item) {
    void* grown = HostReallocate(list.items, (list.count + 1) * sizeof(Item));
    if (!grown) return;
    list.items = static_cast<Item*>(grown);
    list.items[list.count] = item;
    MakeOwnCopy(list.items[list.count++]);
}

HostAttributeDefList Definitions(const Object* definition) {
    const Value* value = definition ? definition->Find(AttributeDefs) : nullptr;
    return value ? value->Record().attributeDefs : HostAttributeDefList{};
}

const Object* DefinitionOf(HostId document, const Object& element) {
    return FindContents(document)->Find(element.Id(ElementDef));
}

// The list still belongs to the element's property. Whoever wants to change it has to make a copy
// first, as Change does.
HostAttributeExList Stored(const Object& element) {
    const Value* value = element.Find(AttributesEx);
    return value ? value->Record().attributesEx : HostAttributeExList{};
}

// Takes the list over, so the caller must not free it. It goes straight into the properties
// because the rule for AttributesEx leads to Change, which itself ends here.
void Store(Object& element, HostAttributeExList owned) {
    HostTypedValue value{.type = DataType::AttributesEx};
    value.attributesEx = owned;
    element.properties.Set(AttributesEx, Value(value));
}

// Those of the definition first, in its order.
HostAttributeExList AllAttributes(HostId document, const Object& element) {
    // The result is a list of its own for the caller to release. With A (default x) and B in the
    // definition, and B=2 and C=3 stored, it is A=x, B=2, C=3.
    HostAttributeExList all{};
    const HostAttributeExList stored = Stored(element);
    const HostAttributeDefList definitions = Definitions(DefinitionOf(document, element));
    for (const HostAttributeDef& definition : Items(definitions)) {
        const HostAttributeEx* set = FindNamed(stored, definition.name);
        HostAttributeEx usual{definition.name, definition.defaults, {}, 0, 0, 0};
        // An attribute that is stored without values counts as not set and shows the default.
        Append(all, set && set->values.count ? *set : usual);
    }
    const bool isTable = HostTypeOf(element.Id(PropertyCode::Object)) == ObjectType::Tbl;
    for (const HostAttributeEx& attribute : Items(stored)) {
        // Elements that stand for a table leave out stored names from tableMarkup, unless the
        // definition has them: then the loop above has added them already.
        const bool isMarkup = isTable && std::ranges::count(tableMarkup, Name(attribute.name));
        if (!isMarkup && !FindNamed(definitions, attribute.name)) Append(all, attribute);
    }
    return all;
}

// Copies what it takes, so the extended list still has to be freed by its owner.
HostAttributeList Plain(const HostAttributeExList& attributes) {
    HostAttributeList plain{};
    for (const HostAttributeEx& item : Items(attributes))
        Append(plain, HostAttribute{item.name, item.values, item.flags, item.allowed});
    return plain;
}

// The two overloads let Change work on either kind of list. Nothing is copied deeply here; the
// strings still belong to the caller's attribute.
HostAttributeEx Extended(const HostAttributeEx& attribute) {
    return attribute;
}
HostAttributeEx Extended(const HostAttribute& attribute) {
    return {attribute.name, attribute.values, {}, attribute.flags, attribute.allowed, 0};
}

// Those that aren't in the list stay as they are.
template <class Item>
int32_t Change(HostId document, HostId id, const HostList<Item>& attributes) {
    // Checked before the client is asked or anything is written, so one nameless attribute leaves
    // the whole element unchanged.
    for (const Item& attribute : Items(attributes))
        if (Name(attribute.name).empty()) return HostErrors::InvalidAttribute;
    auto parameter = static_cast<int32_t>(id);
    // The client may refuse, which is an error, or have the change skipped, which answers 0
    // although nothing is written. In both cases no note follows afterwards.
    switch (AskClient(Notification::NotePreSetAttrValue, document, {}, parameter)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    // Looked up after the client has had its turn, since a client might have deleted the object in
    // the meantime.
    Object* element = FindObject(document, id);
    if (!element) return HostErrors::BadObjId;
    HostAttributeExList changed = Stored(*element);
    // From here on the work is done on a copy, and the element keeps its old list until Store.
    // Changing B=3 and C=4 on a stored A=1, B=2 gives A=1, B=3, C=4. If a name comes twice, the
    // later one wins.
    MakeOwnCopy(changed);
    for (const Item& attribute : Items(attributes)) {
        HostAttributeEx copy = Extended(attribute);
        auto* old = const_cast<HostAttributeEx*>(FindNamed(changed, attribute.name));
        if (!old) {
            Append(changed, copy);
            continue;
        }
        // The old strings are freed before they are overwritten, or nobody could free them any
        // more. MakeOwnCopy then replaces the borrowed pointers with copies that belong to the
        // list.
        FreeRecord(*old);
        *old = copy;
        MakeOwnCopy(*old);
    }
    Store(*element, changed);
    MarkModified(document);
    // Told last, so a client that reads the attributes now finds the new ones.
    TellClient(Notification::NotePostSetAttrValue, document, {}, parameter);
    return 0;
}

// ---- As properties ----

Value GetPlainValue(const Target& target) {
    // Needed just until Plain has made its copies; the OwnedRecord frees it at the end.
    OwnedRecord<HostAttributeExList> all(AllAttributes(target.document, *target.object));
    HostTypedValue value{.type = DataType::Attributes};
    value.attributes = Plain(all.record);
    return Value(value);
}
Value GetExtendedValue(const Target& target) {
    HostTypedValue value{.type = DataType::AttributesEx};
    value.attributesEx = AllAttributes(target.document, *target.object);
    return Value(value);
}
int32_t SetPlainValue(const Target& target, const Value& value) {
    return Change(target.document, target.object->id, value.Record().attributes);
}
int32_t SetExtendedValue(const Target& target, const Value& value) {
    return Change(target.document, target.object->id, value.Record().attributesEx);
}

Value GetIdValue(const Target& target) {
    return Value::String(IdValueOf(*FindContents(target.document), *target.object));
}

// ---- Calls ----

template <uint32_t type, HostProperty property, auto member>
auto Get(HostId document, HostId object) {
    // Release takes the record out of the Value, so the list lives on for the caller.
    return ReadProperty(document, object, property, type).Release().*member;
}
template <uint32_t type, HostProperty property, auto member, class List>
int32_t Set(HostId document, HostId object, const List& list) {
    // Written as a property, so SetAttributes and SetAttributesEx reach Change by way of the rules
    // and the client is asked there.
    HostTypedValue record{.type = type};
    record.*member = list;
    return WriteProperty(document, object, property, Value::Of(record));
}

// Only what no definition knows can be deleted.
void DeleteFromElement(HostId document, Object& element, const char* name) {
    // An attribute the definition knows is left alone without an error.
    if (FindNamed(Definitions(DefinitionOf(document, element)), name)) return;
    HostAttributeExList kept{};
    for (const HostAttributeEx& attribute : Items(Stored(element)))
        if (Name(attribute.name) != Name(name)) Append(kept, attribute);
    // Stored after the loop, because the loop reads the very list that is replaced here.
    Store(element, kept);
}

int32_t DeleteUndefinedAttribute(HostId document, const char* name, int32_t scope, HostId id) {
    constexpr int32_t oneElement = 0, oneDefinition = 1;
    Contents* contents = FindContents(document);
    // Scope 2 means the whole document and needs no id. For the others the id has to exist, as an
    // element for scope 0 and as a definition to compare with for scope 1.
    if (!contents || (scope != 2 && !FindObject(document, id))) return TheSession().error;
    if (scope == oneElement) {
        // The check above accepts any kind of object, so this one makes sure that it is an
        // element.
        if (!FindElement(*contents, id)) return Fail(HostErrors::BadElementId);
        DeleteFromElement(document, *contents->Find(id), name);
    } else {
        for (Object* element = contents->First(ObjectType::Element); element;
             element = contents->Next(element->id))
            if (scope != oneDefinition || element->Id(ElementDef) == id)
                DeleteFromElement(document, *element, name);
    }
    MarkModified(document);
    return 0;
}

// No rule of a definition is checked, so each may stand anywhere.
Value GetCatalogue(const Target& target) {
    HostTypedValue value{.type = DataType::ElementCatalog};
    // Taken from the object itself, so the same rule serves documents and books.
    const Contents& contents = *target.object->contents;
    for (Object* definition = contents.First(ObjectType::ElementDef); definition;
         definition = contents.Next(definition->id))
        Append(value.elementCatalog,
               HostElementCatalogEntry{definition->id, HostConstant::STRICTLYVALID});
    return Value(value);
}

HostElementCatalogList GetElementCatalog(HostId document) {
    // The document's id stands for the object as well, as the catalogue is a property of the
    // document itself.
    return ReadProperty(document, document, ElementCatalog, DataType::ElementCatalog)
        .Release()
        .elementCatalog;
}

}  // namespace

// Looks at what is stored, not at defaults, so an ID that was never set gives an empty string. The
// first attribute of the unique kind that has a value decides, and of its values the first: a
// stored "sec1" gives "sec1".
std::string IdValueOf(const Contents& contents, const Object& element) {
    const Object* definition = contents.Find(element.Id(ElementDef));
    for (const HostAttributeDef& row : Items(Definitions(definition)))
        if (row.type == HostConstant::ATUNIQUEID)
            if (const HostAttributeEx* found = FindNamed(Stored(element), row.name))
                if (found->values.count) return std::string(Name(found->values.items[0]));
    return {};
}

void AddAttributeRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Element, Attributes, GetPlainValue, SetPlainValue);
    rules.Derive(ObjectType::Element, AttributesEx, GetExtendedValue, SetExtendedValue);
    rules.Derive(ObjectType::Element, IDAttrValue, GetIdValue);
    rules.Derive(ObjectType::Doc, ElementCatalog, GetCatalogue);
    rules.Derive(ObjectType::Book, ElementCatalog, GetCatalogue);
}

void ServeAttributes(HostCallTable& calls) {
    using Record = HostTypedValue;
    // The three arguments belong together: the data type, the property, and the member of the
    // record that this type fills. With a member that doesn't fit the type, the wrong part of the
    // record would be read.
    calls.GetAttributeDefs = Get<DataType::AttributeDefs, AttributeDefs, &Record::attributeDefs>;
    calls.SetAttributeDefs = Set<DataType::AttributeDefs, AttributeDefs, &Record::attributeDefs>;
    calls.GetAttributes = Get<DataType::Attributes, Attributes, &Record::attributes>;
    calls.SetAttributes = Set<DataType::Attributes, Attributes, &Record::attributes>;
    calls.GetAttributesEx = Get<DataType::AttributesEx, AttributesEx, &Record::attributesEx>;
    calls.SetAttributesEx = Set<DataType::AttributesEx, AttributesEx, &Record::attributesEx>;
    calls.GetElementCatalog = GetElementCatalog;
    calls.DeleteUndefinedAttribute = DeleteUndefinedAttribute;
}

}  // namespace framemaker
