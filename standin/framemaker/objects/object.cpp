#include "standin/framemaker/objects/object.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

Object::Object(HostId id) : id(id) {}
Object::~Object() = default;

const Value* Object::Find(HostProperty property) const {
    auto entry = std::ranges::lower_bound(entries_, property, {}, &Entry::property);
    return entry != entries_.end() && entry->property == property ? &entry->value : nullptr;
}

void Object::Set(HostProperty property, Value value) {
    auto entry = std::ranges::lower_bound(entries_, property, {}, &Entry::property);
    if (entry != entries_.end() && entry->property == property)
        entry->value = std::move(value);
    else
        entries_.insert(entry, {property, std::move(value)});
}

int32_t Object::Int(HostProperty property) const {
    const Value* value = Find(property);
    return value ? value->Record().integer : 0;
}

std::string Object::Text(HostProperty property) const {
    const Value* value = Find(property);
    return value && value->Record().text ? value->Record().text : "";
}

Object& ObjectSpace::Add(std::unique_ptr<Object> object) {
    auto& objects = objects_[object->Type()];
    size_t place = object->id & 0xFFFFFF;
    if (objects.size() <= place) objects.resize(place + 1);
    objects[place] = std::move(object);
    return *objects[place];
}

Object* ObjectSpace::Find(HostId id) const {
    auto& objects = objects_[HostTypeOf(id)];
    size_t place = id & 0xFFFFFF;
    return place < objects.size() ? objects[place].get() : nullptr;
}

void ObjectSpace::Delete(HostId id) {
    if (Find(id)) objects_[HostTypeOf(id)][id & 0xFFFFFF].reset();
}

Object* ObjectSpace::Next(HostId id) const {
    auto& objects = objects_[HostTypeOf(id)];
    for (size_t place = (id & 0xFFFFFF) + 1; place < objects.size(); ++place)
        if (objects[place]) return objects[place].get();
    return nullptr;
}

Object* ObjectSpace::FindNamed(HostObjectType type, const std::string& name) const {
    Object* object = First(type);
    while (object && object->Text(PropertyCode::Name) != name) object = Next(object->id);
    return object;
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
    switch (HostTypeOf(object)) {
        case ObjectType::Session:
            if (object || document) break;
            return &SessionObject();
        case ObjectType::Doc:
        case ObjectType::Book:
            if (document && document != object) break;
            return found(SessionObjects().Find(object));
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

}  // namespace framemaker
