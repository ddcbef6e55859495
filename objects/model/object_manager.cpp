#include "objects/model/object_manager.h"

#include "objects/model/built_in_types.h"

ZymObjectManager::ZymObjectManager() = default;

ZymObjectManager::~ZymObjectManager() {
    while (EDoubleListObject* factory = factories_.RemoveHead()) delete factory;
}

void ZymObjectManager::Init() {
    RegisterBuiltInTypes(*this);
}

int32_t ZymObjectManager::AddFactory(ZymObjectFactory* factory) {
    factories_.AddTail(factory);
    return 0;
}

int32_t ZymObjectManager::AddService(std::unique_ptr<ZymObjectInterface> service) {
    if (!service) return Status::InternalError;
    service->pinned = 1;
    AddFactory(new (std::nothrow) ServiceObjectFactory(service->name, service.get()));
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

int32_t ZymObjectManager::IsObjectType(const char* typeName) const {
    return factories_.Find(typeName) != nullptr;
}

int32_t ZymObjectManager::NewObject(THRSTR* run, const char* typeName, NamedArgList* list,
                                    DataPacket* result) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->NewObject(run, list, result) : 0;
}

int32_t ZymObjectManager::GetDefaultObject(THRSTR* run, const char* typeName, NamedArgList* list,
                                           DataPacket* result) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->GetDefaultObject(run, list, result) : 0;
}

int32_t ZymObjectManager::NewWithCount(THRSTR* run, const char* typeName, int32_t count,
                                       int32_t increment, DataPacket* result) {
    ZymObjectFactory* factory = factories_.Find(typeName);
    return factory ? factory->NewObjectWithCount(run, count, increment, result) : 0;
}

int32_t ZymObjectManager::NewArray(THRSTR* run, int32_t count, DataPacket* result) {
    return NewWithCount(run, "EArray", count, 0, result);
}
int32_t ZymObjectManager::NewVector(THRSTR* run, int32_t capacity, int32_t increment,
                                    DataPacket* result) {
    return NewWithCount(run, "EVector", capacity, increment, result);
}
int32_t ZymObjectManager::NewStackList(THRSTR* run, int32_t capacity, int32_t increment,
                                       DataPacket* result) {
    return NewWithCount(run, "EStackList", capacity, increment, result);
}
int32_t ZymObjectManager::NewCollection(THRSTR* run, DataPacket* result) {
    return NewObject(run, "ECollection", nullptr, result);
}
int32_t ZymObjectManager::NewStructure(THRSTR* run, DataPacket* result) {
    return NewObject(run, "EStructure", nullptr, result);
}
