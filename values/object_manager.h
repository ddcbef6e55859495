// Script object types by name: `New EVector`, and names such as `eSys` that stand for an object.
//
// A factory makes the objects of one type. The manager owns the factories and the service objects,
// of which there is one each; scripts can neither delete nor lose those.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/status.h"
#include "values/zym_object.h"

// A library that has brought object types.
class ObjectLibrary {
  public:
    virtual ~ObjectLibrary() = default;
    // A run has ended: it may delete what it made in it.
    virtual int32_t DeleteAll(THRSTR* run) const = 0;
};

class ZymObjectFactory : public ENamedDoubleListObject {
  public:
    explicit ZymObjectFactory(const char* typeName) { SetName(typeName); }

    virtual int32_t GetTypeId() { return -1; }
    // A new object, set up from the arguments.
    virtual Result NewObject(THRSTR*, Arguments) { return Failure{Status::InvalidObject}; }
    // The object that the type's bare name stands for.
    virtual Result GetDefaultObject(THRSTR*, Arguments) { return Failure{Status::InvalidObject}; }
    // A container of that size; `increment` is how it grows.
    virtual Result NewObjectWithCount(THRSTR*, int32_t, int32_t) {
        return Failure{Status::InvalidObject};
    }
};

// Makes objects that scripts create. `Object` has a constructor without arguments and a member
// `SetUp(run, arguments)`, which takes the initial values.
template <class Object>
class NewObjectFactory : public ZymObjectFactory {
  public:
    using ZymObjectFactory::ZymObjectFactory;

    Result NewObject(THRSTR* run, Arguments arguments) override {
        const ObjectReference<Object> object(new Object);  // setting it up may run scripts
        const int32_t status = object->SetUp(run, arguments);
        return status ? Result(Failure{status}) : object.AsValue();
    }
};

// Gives the one object of a service type.
class ServiceObjectFactory : public ZymObjectFactory {
  public:
    ServiceObjectFactory(const char* typeName, ZymObjectInterface* service)
        : ZymObjectFactory(typeName), service_(service) {}

    Result GetDefaultObject(THRSTR*, Arguments) override { return Value(service_); }

  private:
    ZymObjectInterface* service_;
};

// Does not own its factories.
class ZymObjectFactoryManager : public ENamedDoubleListHeader {
  public:
    ZymObjectFactory* Find(std::string_view typeName) const {
        return static_cast<ZymObjectFactory*>(FindByName(std::string(typeName).c_str(), true));
    }
};

class ZymObjectManager : public EObject {
  public:
    ZymObjectManager() = default;
    ZymObjectManager(const ZymObjectManager&) = delete;
    ZymObjectManager& operator=(const ZymObjectManager&) = delete;
    ~ZymObjectManager() override;

    // The first type of a name wins, so that a library cannot replace one.
    int32_t AddFactory(ZymObjectFactory* factory);
    void AddLibrary(std::unique_ptr<ObjectLibrary> library) {
        libraries_.push_back(std::move(library));
    }
    // The file of one that could not be loaded: its types are missing.
    std::string missingLibrary;
    // The object is the manager's from now on, pinned, and named like its type.
    int32_t AddService(std::unique_ptr<ZymObjectInterface> service);
    // The service object of that kind, or null.
    ZymObjectInterface* FindService(int32_t kind) const;

    void MarkSingletons();
    // A run has ended.
    void DeleteAllExtensionObjects(THRSTR* run);
    bool IsObjectType(std::string_view typeName) const;
    // Null when there is no such type.
    Result NewObject(THRSTR* run, std::string_view typeName, Arguments arguments);
    Result GetDefaultObject(THRSTR* run, std::string_view typeName, Arguments arguments);
    Result NewObjectWithCount(THRSTR* run, std::string_view typeName, int32_t count,
                              int32_t increment);
    int32_t DeleteObject(THRSTR* run, ZymObjectInterface* object) {
        return DeleteZymObject(run, object);
    }

  private:
    ZymObjectFactoryManager factories_;
    std::vector<std::unique_ptr<ZymObjectInterface>> services_;
    std::vector<std::unique_ptr<ObjectLibrary>> libraries_;
};
