// Script object types by name: `New EVector`, and names such as `eSys` that stand for an object.
//
// A factory makes the objects of one type. The manager owns the factories and the service objects,
// of which there is one each; scripts can neither delete nor lose those.
#pragma once

#include <memory>
#include <vector>

#include "core/status.h"
#include "core/typed_values.h"

class ZymObjectFactory : public ENamedDoubleListObject {
  public:
    explicit ZymObjectFactory(const char* typeName) { SetName(typeName); }

    virtual int32_t GetTypeId() { return -1; }
    // A new object, set up from the list, which may be null. The result holds it.
    virtual int32_t NewObject(THRSTR*, NamedArgList*, DataPacket*) { return Status::InvalidObject; }
    // The object that the type's bare name stands for.
    virtual int32_t GetDefaultObject(THRSTR*, NamedArgList*, DataPacket*) {
        return Status::InvalidObject;
    }
    // A container of that size; `increment` is how it grows.
    virtual int32_t NewObjectWithCount(THRSTR*, int32_t, int32_t, DataPacket*) {
        return Status::InvalidObject;
    }
};

// An object with its name, or null without memory.
template <class Object>
Object* MakeScriptObject() {
    std::unique_ptr<Object> object(new (std::nothrow) Object);
    return object && object->name ? object.release() : nullptr;
}

// Makes objects that scripts create. `Object` has a constructor without arguments and a member
// `SetUp(run, list)`, which takes the initial values.
template <class Object>
class NewObjectFactory : public ZymObjectFactory {
  public:
    using ZymObjectFactory::ZymObjectFactory;

    int32_t NewObject(THRSTR* run, NamedArgList* list, DataPacket* result) override {
        auto* object = MakeScriptObject<Object>();
        if (!object) return Status::InternalError;
        const ObjectReference held(object);  // setting it up may run scripts
        const int32_t status = object->SetUp(run, list);
        const int32_t error = result->SetObject(run, object);
        return error ? error : status;
    }
};

// Gives the one object of a service type.
class ServiceObjectFactory : public ZymObjectFactory {
  public:
    ServiceObjectFactory(const char* typeName, ZymObjectInterface* service)
        : ZymObjectFactory(typeName), service_(service) {}

    int32_t GetDefaultObject(THRSTR* run, NamedArgList*, DataPacket* result) override {
        return result->SetObject(run, service_);
    }

  private:
    ZymObjectInterface* service_;
};

// Does not own its factories.
class ZymObjectFactoryManager : public ENamedDoubleListHeader {
  public:
    ZymObjectFactory* Find(const char* typeName) const {
        return static_cast<ZymObjectFactory*>(FindByName(typeName, true));
    }
};

class ZymObjectManager : public EObject {
  public:
    ZymObjectManager();
    ZymObjectManager(const ZymObjectManager&) = delete;
    ZymObjectManager& operator=(const ZymObjectManager&) = delete;
    ~ZymObjectManager() override;

    // Registers the built-in types. The first type of a name wins, so that an extension cannot
    // replace one.
    void Init();
    int32_t AddFactory(ZymObjectFactory* factory);
    // The object is the manager's from now on, pinned, and named like its type.
    int32_t AddService(std::unique_ptr<ZymObjectInterface> service);
    // The service object of that kind, or null.
    ZymObjectInterface* FindService(int32_t kind) const;

    void MarkSingletons();
    int32_t IsObjectType(const char* typeName) const;
    // Both answer 0 and leave the result as it is when there is no such type.
    int32_t NewObject(THRSTR* run, const char* typeName, NamedArgList* list, DataPacket* result);
    int32_t GetDefaultObject(THRSTR* run, const char* typeName, NamedArgList* list,
                             DataPacket* result);
    int32_t DeleteObject(THRSTR* run, ZymObjectInterface* object) {
        return DeleteZymObject(run, object);
    }

    int32_t NewArray(THRSTR* run, int32_t count, DataPacket* result);
    int32_t NewVector(THRSTR* run, int32_t capacity, int32_t increment, DataPacket* result);
    int32_t NewStackList(THRSTR* run, int32_t capacity, int32_t increment, DataPacket* result);
    int32_t NewCollection(THRSTR* run, DataPacket* result);
    int32_t NewStructure(THRSTR* run, DataPacket* result);

  private:
    int32_t NewWithCount(THRSTR* run, const char* typeName, int32_t count, int32_t increment,
                         DataPacket* result);

    ZymObjectFactoryManager factories_;
    std::vector<std::unique_ptr<ZymObjectInterface>> services_;
};
