/*
 * Looks up a factory by type name and passes the request for an object on to it. An unknown name
 * gives an empty Value, whereas a known type that does not support the request answers with the
 * factory's own Failure. Services are kept twice: the object in a vector that owns it, and a
 * factory that hands out a plain pointer to it.
 */
#include "values/object_manager.h"

#include "base/status.h"

// The list does not own its factories, so they are deleted here. The services are members and go
// after this body, so no service factory outlives its object.
ZymObjectManager::~ZymObjectManager() {
    while (EDoubleListObject* factory = factories_.RemoveHead()) delete factory;
}

void ZymObjectManager::DeleteAllExtensionObjects(THRSTR* run) {
    for (const auto& library : libraries_) library->DeleteAll(run);
}

int32_t ZymObjectManager::AddFactory(ZymObjectFactory* factory) {
    factories_.AddTail(factory);
    return 0;
}

int32_t ZymObjectManager::AddService(std::unique_ptr<ZymObjectInterface> service) {
    if (!service) return Status::InternalError;
    service->pinned = 1;
    // Must come before the move, which empties `service`. The object itself stays where it is, so
    // the factory's pointer remains valid.
    AddFactory(new ServiceObjectFactory(service->name.c_str(), service.get()));
    services_.push_back(std::move(service));
    return 0;
}

ZymObjectInterface* ZymObjectManager::FindService(int32_t kind) const {
    for (const auto& service : services_)
        if (service->kind == kind) return service.get();
    return nullptr;
}

void ZymObjectManager::MarkSingletons() {
    for (const auto& service : services_) service->Mark();
}

bool ZymObjectManager::IsObjectType(std::string_view typeName) const {
    return factories_.Find(typeName);
}

Result ZymObjectManager::NewObject(THRSTR* run, std::string_view typeName, Arguments arguments) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->NewObject(run, arguments) : Value();
}
Result ZymObjectManager::GetDefaultObject(THRSTR* run, std::string_view typeName,
                                          Arguments arguments) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->GetDefaultObject(run, arguments) : Value();
}
Result ZymObjectManager::NewObjectWithCount(THRSTR* run, std::string_view typeName, int32_t count,
                                            int32_t increment) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->NewObjectWithCount(run, count, increment) : Value();
}
