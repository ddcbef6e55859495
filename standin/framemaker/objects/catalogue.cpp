// Finding, making and deleting objects by what all of them have: a type, a name, a number.
#include "host/symbols/numbers.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/services.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

namespace {

bool IsMenuItem(HostObjectType type) {
    return type == ObjectType::Menu || type == ObjectType::Command ||
           type == ObjectType::MenuItemSeparator;
}

// What the session holds belongs to document 0.
ObjectSpace* SpaceOf(HostId document) {
    return document ? FindContents(document) : &SessionObjects();
}

HostId GetNamedObject(HostId document, HostObjectType type, const char* name) {
    ObjectSpace* space = SpaceOf(IsMenuItem(type) ? 0 : document);
    if (!space) return 0;
    Object* object = space->FindNamed(type, name ? name : "");
    if (object) return object->id;
    if (!IsMenuItem(type)) Fail(HostErrors::NameNotFound);
    return 0;
}

HostId GetUniqueObject(HostId document, HostObjectType type, int32_t uniqueNumber) {
    ObjectSpace* space = SpaceOf(document);
    if (!space) return 0;
    for (Object* object = space->First(type); object; object = space->Next(object->id))
        if (object->Int(PropertyCode::Unique) == uniqueNumber) return object->id;
    Fail(HostErrors::NameNotFound);
    return 0;
}

HostId NewNamedObject(HostId document, HostObjectType type, const char* name) {
    ObjectSpace* space = SpaceOf(document);
    if (!space) return 0;
    if (!name || !*name) return Fail(HostErrors::BadName), 0;
    if (space->FindNamed(type, name)) return Fail(HostErrors::DupName), 0;
    Object& object = space->Make(type);
    object.Set(PropertyCode::Name, Value::String(name));
    if (document) MarkModified(document);
    return object.id;
}

int32_t DeleteObject(HostId document, HostId id) {
    if (!FindObject(document, id)) return TheSession().error;
    if (IsMenuItem(HostTypeOf(id))) return DeleteMenuItem(document, id);
    if (!document || document == id) return Fail(HostErrors::BadDelete);
    FindContents(document)->Delete(id);
    MarkModified(document);
    return 0;
}

}  // namespace

void ServeCatalogue(HostCallTable& calls) {
    calls.GetNamedObject = GetNamedObject;
    calls.GetUniqueObject = GetUniqueObject;
    calls.NewNamedObject = NewNamedObject;
    calls.DeleteObject = DeleteObject;
}

}  // namespace framemaker
