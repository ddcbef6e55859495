// The base of all object types of the library.
//
// A type derives from `ExtObject`, says in `GetMembers` which properties and methods it has
// (corvak/iface/members.h), and has a row in the table of types (corvak/iface/ext_types.h). Without
// more it can do what every object can: it has eight properties of its own, and its text is the
// name of its type. The virtual functions below are for what differs.
//
// Scripts hold the engine's object that stands for this one, the handle. When no value refers to
// that any more, or when a script deletes it, this object goes. So while code of an object runs
// that can run a script, an `ObjectCall` holds the object; and an object keeps another one
//  - with an `ObjectLink` that reads null once the other is gone, and in addition
//  - with `MarkHostObject` in its `MarkChildren`, if the other shall live as long as this one; or
//  - with an `OwnedObject`, if it belongs to this one alone.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/status.h"
#include "corvak/iface/members.h"

namespace corvak {

class ExtObject;

// Where everybody finds an object who refers to it. Empty once it is gone.
using ObjectPlace = std::shared_ptr<ExtObject*>;

class ExtObject {
  public:
    // Unlisted objects belong to another object of the library, not to the scripts.
    explicit ExtObject(int32_t typeId, bool listed = true);
    ExtObject(const ExtObject&) = delete;
    ExtObject& operator=(const ExtObject&) = delete;
    virtual ~ExtObject();

    // ---- What a type defines ----

    // 0, or why the object can't begin with these values; it is destroyed then. Without more each
    // is the value of a property.
    virtual int32_t Create(Arguments values);
    // 0, or the error of a text that can't be read, such as a date that there isn't. The object has
    // begun without it.
    int32_t UnreadValue() const { return unreadValue_; }
    virtual const Members& GetMembers() const { return baseMembers; }
    virtual std::string Text() const;
    virtual void MarkChildren() {}
    virtual bool CanDelete() const { return true; }

    virtual int32_t GetProperty(std::string_view name, Result& result);
    virtual int32_t SetProperty(std::string_view name, const Value& value);
    virtual int32_t Run(std::string_view method, Arguments arguments, Result& result);
    virtual int32_t GetByIndex(const Value&, Result&) { return Status::InvalidOperation; }
    virtual int32_t SetByIndex(const Value&, const Value&) { return Status::InvalidOperation; }
    virtual int32_t GetFlags() const { return 0; }
    virtual int32_t GetDefaultValue(Result&) { return NotSupported; }
    virtual int32_t SetDefaultValue(const Value&) { return NotSupported; }
    virtual int32_t GetDataPointer(Result&) { return NotSupported; }
    virtual int32_t ToText(int32_t type, Result& result);
    virtual int32_t CopyFrom(Result&) { return Status::MissingSubroutine; }
    virtual int32_t Clear() { return 0; }
    // The order of the two: -1, 0 or 1, or -2 when they have none.
    virtual int32_t CompareTo(const ExtObject&) const { return EOBJ_USE_DEFAULT; }
    // The properties of the class, then those of its bases.
    virtual const char* const* PropertyNameList(int32_t kind) const;

    static constexpr int32_t NotSupported = EOBJ_NOT_SUPPORTED;

    // ---- What every object has ----

    // -2527 when the name is none of the eight.
    int32_t GetBaseProperty(std::string_view name, Result& result);
    int32_t SetBaseProperty(std::string_view name, const Value& value);
    // One of the eight, or one of the type's own.
    int32_t Assign(std::string_view name, const Value& value);

    void ClearError() { SetError(0, ""); }
    void SetError(int32_t code, std::string text);
    void SetSystemError(int32_t code);  // with the message that Windows has for it

    int32_t TypeId() const { return typeId_; }
    std::string TypeName() const;
    ZymObjectInterface* Handle() const { return handle_; }  // null when scripts can't reach it
    // The run and the script that used the object last; its events run there.
    const CallContext& Context() const { return context_; }
    void SetContext(const CallContext& context) { context_ = context; }
    ObjectPlace Place();
    void MarkUserData() const { userData_.MarkData(); }

    // Destroys the object, or leaves that to the last `ObjectCall`. Scripts lose it at once.
    static void Destroy(ExtObject* object);

    static const Members baseMembers;

  protected:
    // For `Create`: the option is a property. The object does without one that it can't set.
    void AssignInitial(extension::NamedArg& option);
    // Asked in a call of the object: does another one wait for it to return?
    bool IsCalledWithinCall() const { return callsInProgress_ > 1; }
    // Answers the method as a value, if the class has it.
    int32_t MakePropertyReference(std::string_view name, Result& result);

  private:
    friend class ObjectCall;
    friend struct ExtObjectList;
    static void Delete(ExtObject* object);

    static const Property baseProperties[];
    void Register();
    void Unregister();
    int32_t SetErrorCode(int32_t code);
    std::string ErrorText() const;
    int32_t ObjectSize() const { return 1; }

    const int32_t typeId_;
    int32_t errorCode_ = 0;
    std::string errorMessage_;
    EVarData userData_;
    std::string userString_;
    std::string tempString_;
    int32_t userInteger_ = 0;

    CallContext context_ = callContext;
    ZymObjectInterface* handle_ = nullptr;
    ObjectPlace place_;
    int32_t callsInProgress_ = 0;
    int32_t unreadValue_ = 0;
    bool destroyed_ = false;
    ExtObject* next_ = nullptr;
    ExtObject** link_ = nullptr;  // what points here in the list of live objects
};

// The objects that scripts made and that are still there.
struct ExtObjectList {
    void Add(ExtObject& object);
    void Remove(ExtObject& object);
    void Forget();  // the objects live on, unlisted

    ExtObject* first = nullptr;
    int32_t count = 0;
};
inline ExtObjectList liveObjects;

// Keeps an object whole while its code runs: one that is deleted meanwhile goes afterwards.
class ObjectCall {
  public:
    explicit ObjectCall(ExtObject& object) : object_(object) { ++object_.callsInProgress_; }
    ObjectCall(const ObjectCall&) = delete;
    ObjectCall& operator=(const ObjectCall&) = delete;
    ~ObjectCall() {
        if (--object_.callsInProgress_ == 0 && object_.destroyed_) ExtObject::Delete(&object_);
    }

  private:
    ExtObject& object_;
};

// Refers to an object that may go first.
template <class Object>
class ObjectLink {
  public:
    ObjectLink() = default;
    ObjectLink(Object* object) : place_(object ? object->Place() : nullptr) {}
    Object* Get() const { return place_ ? static_cast<Object*>(*place_) : nullptr; }
    Object* operator->() const { return Get(); }
    explicit operator bool() const { return Get(); }

  private:
    ObjectPlace place_;
};

struct ObjectDestroyer {
    void operator()(ExtObject* object) const { ExtObject::Destroy(object); }
};
template <class Object>
using OwnedObject = std::unique_ptr<Object, ObjectDestroyer>;

// The library's object behind a handle; null when it is gone. The status is the engine's.
ExtObject* ResolveObjectHandle(ZymObjectInterface* handle, int32_t* status = nullptr);

}  // namespace corvak
