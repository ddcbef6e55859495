// What clients read of elements, and the change of an element's definition.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

Tree TreeOf(const Target& target) {
    Contents& contents = *FindContents(target.document);
    TextObject* root = static_cast<Element&>(*target.object).root;
    return ElementsOf(contents, root ? *root : contents.file);
}

Value GetNext(const Target& target) {
    return Value::Id(TreeOf(target).NextInOrder(target.object->id));
}
Value GetPrevious(const Target& target) {
    return Value::Id(TreeOf(target).PreviousInOrder(target.object->id));
}

Value GetType(const Target& target) {
    const Object* definition = FindContents(target.document)->Find(target.object->Id(ElementDef));
    return Value::Integer(definition ? definition->Int(ElementDefType) : 0);
}

// The client hears of it only when there is a change.
int32_t SetDefinition(const Target& target, const Value& value) {
    HostId id = target.object->id, definition = value.Record().object;
    const Object* found = FindContents(target.document)->Find(definition);
    if (!found || found->Type() != ObjectType::ElementDef) return HostErrors::BadElementDefId;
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
    Object* element = FindObject(target.document, id);
    if (!element) return HostErrors::BadElementId;
    element->Set(ElementDef, Value::Id(definition));
    TellClient(Notification::NotePostChangeElement, target.document, {}, parameter);
    return 0;
}

}  // namespace

void AddElementRules(PropertyRules& rules) {
    constexpr HostObjectType element = ObjectType::Element;
    rules.Derive(element, NextElementDFS, GetNext);
    rules.Derive(element, PrevElementDFS, GetPrevious);
    rules.Derive(element, ElementType, GetType);
    rules.Derive(element, ElementDef, nullptr, SetDefinition);
    rules.Protect(element, ParentElement);
    rules.Protect(element, PropertyCode::Object);
    for (HostObjectType type : {ObjectType::Marker, ObjectType::Fn, ObjectType::AFrame,
                                ObjectType::Tbl, ObjectType::XRef, ObjectType::Var})
        rules.Protect(type, PropertyCode::Element);
    for (HostObjectType root :
         {ObjectType::Flow, ObjectType::Cell, ObjectType::Tbl, ObjectType::Book})
        rules.Protect(root, HighestLevelElement);
}

}  // namespace framemaker
