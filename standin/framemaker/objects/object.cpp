#include "standin/framemaker/objects/object.h"

#include <utility>

#include "host/symbols/numbers.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

Object::Object(HostId id) : id(id) {}
Object::~Object() = default;

// What isn't there reads as empty anyway.
void Object::Set(HostProperty property, Value value) {
    if (!value.IsEmpty() || Find(property)) properties.Set(property, std::move(value));
}

int32_t Object::Int(HostProperty property) const {
    const Value* value = Find(property);
    return value ? value->Record().integer : 0;
}

std::string Object::Text(HostProperty property) const {
    const Value* value = Find(property);
    return value && value->Record().text ? value->Record().text : "";
}

Object& ObjectSpace::Add(std::unique_ptr<Object> made, Object* previous) {
    const HostId id = made->id;
    Object& object = *objects_.emplace(id, std::move(made)).first->second;
    Link(object, previous ? previous : chains_[object.Type()].last);
    return object;
}

void ObjectSpace::MoveAfter(Object& object, Object* previous) {
    Unlink(object);
    Link(object, previous);
}

void ObjectSpace::Link(Object& object, Object* previous) {
    Chain& chain = chains_[object.Type()];
    Object* next = previous ? previous->next_ : chain.first;
    object.previous_ = previous;
    object.next_ = next;
    (previous ? previous->next_ : chain.first) = &object;
    (next ? next->previous_ : chain.last) = &object;
}

void ObjectSpace::Unlink(Object& object) {
    Chain& chain = chains_[object.Type()];
    (object.previous_ ? object.previous_->next_ : chain.first) = object.next_;
    (object.next_ ? object.next_->previous_ : chain.last) = object.previous_;
}

Object* ObjectSpace::Find(HostId id) const {
    auto object = objects_.find(id);
    return object != objects_.end() ? object->second.get() : nullptr;
}

namespace {

struct DeletedObjects {
    int32_t walks = 0;
    std::vector<std::unique_ptr<Object>> kept;
};
DeletedObjects& Deleted() {
    static DeletedObjects deleted;
    return deleted;
}

}  // namespace

DelayedDeletion::DelayedDeletion() {
    ++Deleted().walks;
}
DelayedDeletion::~DelayedDeletion() {
    if (--Deleted().walks == 0) Deleted().kept.clear();
}

void ObjectSpace::Delete(HostId id) {
    auto object = objects_.find(id);
    if (object == objects_.end()) return;
    Object& going = *object->second;
    if (Deleted().walks) Deleted().kept.push_back(std::move(object->second));
    Unlink(going);
    objects_.erase(object);
}

Object* ObjectSpace::Next(HostId id) const {
    Object* object = Find(id);
    return object ? object->next_ : nullptr;
}
Object* ObjectSpace::Previous(HostId id) const {
    Object* object = Find(id);
    return object ? object->previous_ : nullptr;
}

Object* ObjectSpace::FindNamed(HostObjectType type, std::string_view name) const {
    for (Object* object = First(type); object; object = object->next_) {
        const Value* itsName = object->Find(PropertyCode::Name);
        const char* text = itsName ? itsName->Record().text : nullptr;
        if (name == (text ? text : "")) return object;
    }
    return nullptr;
}

ObjectSpace& SessionObjects() {
    return TheSession().objects;
}
Object& SessionObject() {
    return TheSession().self;
}

Contents* FindContents(HostId document) {
    Object* holder = SessionObjects().Find(document);
    if (holder && holder->contents) return holder->contents.get();
    Fail(HostErrors::BadDocId);
    return nullptr;
}

Object* FindObject(HostId document, HostId object) {
    auto found = [](Object* object) {
        if (!object) Fail(HostErrors::BadObjId);
        return object;
    };
    if (!document && !object) return &SessionObject();
    switch (HostTypeOf(object)) {
        case ObjectType::Doc:
        case ObjectType::Book:
            if (document && document != object) break;
            if (Object* file = SessionObjects().Find(object)) return file;
            break;
        case ObjectType::Menu:
        case ObjectType::Command:
        case ObjectType::MenuItemSeparator:
            if (document && !MenuHolds(document, object)) break;
            return found(SessionObjects().Find(object));
        default: {
            Contents* contents = FindContents(document);
            return contents ? found(contents->Find(object)) : nullptr;
        }
    }
    Fail(HostErrors::BadDocId);
    return nullptr;
}

Object* FindObject(HostId document, HostId id, HostObjectType type) {
    Object* object = FindObject(document, id);
    if (!object || object->Type() == type) return object;
    Fail(HostErrors::BadObjId);
    return nullptr;
}

void DeleteFrom(HostId document, std::vector<HostId> doomed) {
    Contents* contents = FindContents(document);
    for (size_t i = 0; i < doomed.size(); ++i) {
        Object* object = contents->Find(doomed[i]);
        if (!object || std::exchange(object->isGoing, true)) continue;
        object->Detach(document, doomed);
    }
    for (HostId one : doomed) contents->Delete(one);
    HostTextRange& selected = contents->selection.text;
    if (!contents->Find(selected.begin.object) || !contents->Find(selected.end.object))
        selected = {};
}

}  // namespace framemaker
