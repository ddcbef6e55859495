// What clients read of elements, and the change of an element's definition.
#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/whole_structure.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/element_attributes.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The cast relies on AddElementRules, which registers these functions for elements only.
HostId ParentOf(const Target& target) {
    return ParentInStructure(*FindContents(target.document), static_cast<Element&>(*target.object));
}
// Forward answers the first child, Back the last one.
template <Way way>
HostId ChildOf(const Target& target) {
    return ChildInStructure(*FindContents(target.document), static_cast<Element&>(*target.object),
                            way);
}
// Forward answers the next sibling, Back the previous one.
template <Way way>
HostId SiblingOf(const Target& target) {
    return SiblingInStructure(*FindContents(target.document), static_cast<Element&>(*target.object),
                              way);
}
// Turns a search that answers an id into a getter. The searches stay usable by themselves, as
// NextOf and PreviousOf combine them.
template <HostId find(const Target&)>
Value Get(const Target& target) {
    return Value::Id(find(target));
}

// Parents come before their children.
HostId NextOf(const Target& target) {
    // Without a child, the next sibling of the element or of its nearest ancestor that has one
    // follows. In A(B(C), D), C has neither child nor sibling, so the search climbs to B and
    // answers D. Past the uppermost element it ends with 0.
    if (const HostId child = ChildOf<Way::Forward>(target)) return child;
    Target at = target;
    while (at.object) {
        if (const HostId next = SiblingOf<Way::Forward>(at)) return next;
        at.object = FindContents(at.document)->Find(ParentOf(at));
    }
    return 0;
}
// The reverse of NextOf: the last descendant of the previous sibling, or the parent if there is no
// such sibling. In A(B(C), D), D leads to B and from there down to C, while B leads to A.
HostId PreviousOf(const Target& target) {
    Target at = target;
    at.object = FindContents(at.document)->Find(SiblingOf<Way::Back>(target));
    if (!at.object) return ParentOf(target);
    while (const HostId last = ChildOf<Way::Back>(at))
        at.object = FindContents(at.document)->Find(last);
    return at.object->id;
}

// The uppermost element of a cell's text stands for the cell.
Value GetObject(const Target& target) {
    const auto& element = static_cast<const Element&>(*target.object);
    const bool isCell = element.root && element.root->Type() == ObjectType::Cell &&
                        element.root->Id(HighestLevelElement) == element.id;
    // The qualified name is the property; the bare one would be the class.
    return Value::Id(isCell ? element.root->id : element.Id(PropertyCode::Object));
}

// An element whose definition can't be found has type 0.
Value GetType(const Target& target) {
    const Object* definition = FindContents(target.document)->Find(target.object->Id(ElementDef));
    return Value::Integer(definition ? definition->Int(ElementDefType) : 0);
}

// Namespaces are declared by attributes such as xmlns:m="..."; the usual one has no name.
bool IsNamespace(const ConversionAttribute& attribute) {
    return attribute.name == "xmlns" || attribute.name.starts_with("xmlns:");
}

// Names and addresses alternate in the list, so two strings stand for each declaration.
Value GetNamespaces(const Target& target) {
    std::vector<std::string> texts;
    for (const ConversionAttribute& attribute : AttributesOf(*target.object)) {
        if (!IsNamespace(attribute)) continue;
        // The prefix "xmlns:" has 6 characters, so "xmlns:m" gives "m". Plain "xmlns" has only 5;
        // the minimum keeps substr within the string, and the name comes out empty.
        texts.push_back(attribute.name.substr(std::min<size_t>(attribute.name.size(), 6)));
        texts.push_back(attribute.Value());
    }
    return Value::Strings(texts);
}
// Counts declarations, which is half the number of strings that GetNamespaces answers.
Value CountNamespaces(const Target& target) {
    return Value::Integer(
        static_cast<int32_t>(std::ranges::count_if(AttributesOf(*target.object), IsNamespace)));
}
// Replaces all declarations by those of the list and leaves the other attributes alone. An empty
// list just removes them.
int32_t SetNamespaces(const Target& target, const Value& value) {
    const HostStringList& texts = value.Record().strings;
    // Names and addresses come in pairs; the loop relies on an even count when it reads the item
    // after the name.
    if (texts.count % 2) return HostErrors::BadParameter;
    std::vector<ConversionAttribute> attributes = AttributesOf(*target.object);
    std::erase_if(attributes, IsNamespace);
    for (uint32_t i = 0; i < texts.count; i += 2) {
        // A null name counts as empty and declares the usual namespace, as GetNamespaces would
        // answer it. A null address becomes an empty one.
        const std::string name = texts.items[i] ? texts.items[i] : "";
        const char* address = texts.items[i + 1];
        attributes.push_back({name.empty() ? "xmlns" : "xmlns:" + name, {address ? address : ""}});
    }
    StoreAttributes(*target.object, attributes);
    return 0;
}

// The client hears of it only when there is a change.
int32_t SetDefinition(const Target& target, const Value& value) {
    // The id is kept because the object is looked up again after the client was asked.
    HostId id = target.object->id, definition = value.Record().object;
    const Object* found = FindContents(target.document)->Find(definition);
    if (!found || found->Type() != ObjectType::ElementDef) return HostErrors::BadElementDefId;
    // Setting the same definition again succeeds without a notification.
    if (target.object->Id(ElementDef) == definition) return 0;
    auto parameter = static_cast<int32_t>(id);
    switch (AskClient(Notification::NotePreChangeElement, target.document, {}, parameter)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    // The client may have deleted the element while it was asked, so the pointer in the target
    // isn't used from here on.
    Object* element = FindObject(target.document, id);
    if (!element) return HostErrors::BadElementId;
    // An element that is repeated in a footnote must have the same definition as its counterpart.
    // There may be none, hence the test in the loop.
    Element* repeated =
        RepeatedInFootnote(*FindContents(target.document), static_cast<Element&>(*element));
    for (Object* one : {element, static_cast<Object*>(repeated)})
        if (one) one->Set(ElementDef, Value::Id(definition));
    TellClient(Notification::NotePostChangeElement, target.document, {}, parameter);
    return 0;
}

}  // namespace

// The links are answered by searches in the whole structure and not from the stored properties of
// the element. Only the namespaces and the definition come with a setter here.
void AddElementRules(PropertyRules& rules) {
    constexpr HostObjectType element = ObjectType::Element;
    rules.Derive(element, FirstChildElement, Get<ChildOf<Way::Forward>>);
    rules.Derive(element, LastChildElement, Get<ChildOf<Way::Back>>);
    rules.Derive(element, NextSiblingElement, Get<SiblingOf<Way::Forward>>);
    rules.Derive(element, PrevSiblingElement, Get<SiblingOf<Way::Back>>);
    rules.Derive(element, NextElementDFS, Get<NextOf>);
    rules.Derive(element, PrevElementDFS, Get<PreviousOf>);
    rules.Derive(element, ParentElement, Get<ParentOf>);
    rules.Derive(element, ElementType, GetType);
    rules.Derive(element, Namespace, GetNamespaces, SetNamespaces);
    rules.Derive(element, NumNamespaces, CountNamespaces);
    rules.Derive(element, ElementDef, nullptr, SetDefinition);
    rules.Derive(element, PropertyCode::Object, GetObject);
    for (HostObjectType type : {ObjectType::Marker, ObjectType::Fn, ObjectType::AFrame,
                                ObjectType::Tbl, ObjectType::XRef, ObjectType::Var})
        rules.Protect(type, PropertyCode::Element);
    // Every kind of object that can be the root of a tree. The link to its uppermost element is
    // kept by the tree code and has to agree with the parent links of the elements.
    for (HostObjectType root :
         {ObjectType::Flow, ObjectType::Cell, ObjectType::Tbl, ObjectType::Book})
        rules.Protect(root, HighestLevelElement);
}

}  // namespace framemaker
