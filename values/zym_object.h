// The base of every object that scripts can hold.
//
// Collectable objects stand in the list of live objects and are freed by the collector
// (values/collector.h) alone; the others belong to whoever made them. Values refer to an object
// through its link, so a deleted one reads Null.
//
// A class shows its members to scripts as tables: one row a property, one a method.
//
//     const ObjectMembers& ZymVectorObject::Members() const {
//         using Vector = ZymVectorObject;
//         static constexpr ObjectProperty properties[] = {
//             {"ObjectName", Get<&Vector::GetObjectName>},
//             {"SlotCount", Get<&Vector::GetSlotCount>, Set<&Vector::SetSlotCount>},
//         };
//         static constexpr ObjectMethod methods[] = {{"PopBack", Call<&Vector::PopBack>}};
//         static constexpr ObjectMembers members{properties, methods};
//         return members;
//     }
//
// A property without a setter is read only. A method that is read like a property gives a value
// that can be called later.
//
// Call an object only through `ObjectCall`: it counts the calls that are running, and an object
// whose method, property or event is running is neither swept nor deleted under it. A Delete that
// comes meanwhile is carried out when the last call has returned, or at once by those who look
// after their calls themselves.
#pragma once

#include <span>
#include <vector>

#include "base/link.h"
#include "base/lists.h"
#include "values/arguments.h"
#include "values/value.h"

namespace ObjectKind {
inline constexpr int32_t Base = 1;
inline constexpr int32_t ZymSession = 3;
inline constexpr int32_t EArray = 4;
inline constexpr int32_t EStackList = 6;
inline constexpr int32_t EVector = 7;
inline constexpr int32_t ECollection = 8;
inline constexpr int32_t EStructure = 9;
inline constexpr int32_t eUtl = 10;
inline constexpr int32_t eSys = 11;
inline constexpr int32_t EXmlNode = 12;
inline constexpr int32_t EXmlNodeList = 13;
inline constexpr int32_t eStr = 15;
inline constexpr int32_t eDebug = 16;
inline constexpr int32_t eSrw = 19;
inline constexpr int32_t eXRCvt = 20;
inline constexpr int32_t eXWCvt = 21;
inline constexpr int32_t ETextParser = 22;
inline constexpr int32_t EExPatXml = 23;
inline constexpr int32_t KyxVM = 24;
inline constexpr int32_t KyxObject = 25;
}  // namespace ObjectKind

inline constexpr int32_t ObjectLiveMarker = 12345;
inline constexpr int32_t ObjectDeletedMarker = 52719;
// The answer of an operation that the object has no facility for. It is no error code.
inline constexpr int32_t ObjectHasNone = 5;

// ---- Members ----

struct ObjectProperty {
    const char* name;
    Result (*get)(ZymObjectInterface& object, THRSTR* run);
    int32_t (*set)(ZymObjectInterface& object, THRSTR* run, Value value) = nullptr;
};
struct ObjectMethod {
    const char* name;
    Result (*call)(ZymObjectInterface& object, THRSTR* run, Arguments arguments);
};
struct ObjectMembers {
    const ObjectProperty* FindProperty(std::string_view name) const;
    const ObjectMethod* FindMethod(std::string_view name) const;

    std::span<const ObjectProperty> properties;
    std::span<const ObjectMethod> methods;
    std::span<const char* const> shown{};  // properties that the debugger lists
};

// The functions of the rows, made of the class's own.
template <auto Function>
struct ObjectFunction;
template <class Object, class Answer, class... Values, Answer (Object::*Function)(Values...)>
struct ObjectFunction<Function> {
    static Answer Run(ZymObjectInterface& object, Values... values) {
        return (static_cast<Object&>(object).*Function)(std::move(values)...);
    }
};

// ---- Objects ----

class ZymObjectInterface : public EDoubleListObject {
  public:
    explicit ZymObjectInterface(std::string_view name, bool collectable = true);
    ZymObjectInterface(const ZymObjectInterface&) = delete;
    ZymObjectInterface& operator=(const ZymObjectInterface&) = delete;
    ~ZymObjectInterface() override;

    // The values that New gives. Without more each is that of a property.
    int32_t SetUp(THRSTR* run, Arguments arguments);

    virtual const ObjectMembers& Members() const;
    // For methods that have no row: expressions call the function of a row without asking here.
    virtual Result RunMethod(THRSTR* run, std::string_view method, Arguments arguments);
    virtual int32_t Delete(THRSTR* run, uint32_t reserved);
    virtual Result GetValueByIndex(THRSTR* run, const Value& index);
    virtual Result GetValueByProperty(THRSTR* run, const Value& name);
    virtual int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value);
    virtual int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value);
    // What the object stands for where a plain value is wanted. Failure: ObjectHasNone.
    virtual Result GetDefaultValue(THRSTR* run);
    virtual int32_t SetDefaultValue(THRSTR* run, Value value, uint32_t reserved);
    // A value that takes the indices and names that the object itself has no member for.
    virtual Result GetDataPointer(THRSTR* run);
    // The value comes back with a part changed, from an object that has no place for it below.
    virtual int32_t SetDataPointer(THRSTR* run, Value value);
    // Where the object keeps the value of a member, or that of `GetDataPointer` without a key, so
    // that a part of it can be changed in place; null when it keeps none that may be.
    virtual Value* FindPlace(const Value* key, bool isIndex);
    // The object that stands at the index, for a container that keeps its values in such.
    virtual ZymObjectInterface* FindMemberObject(const Value& index);
    virtual ZymObjectInterface* CopyObject(int32_t* error);
    virtual int32_t ClearObject();
    virtual Result ConvertToDataType(THRSTR* run, uint32_t target);
    virtual int32_t CompareObjects(ZymObjectInterface* other);
    virtual int32_t GetBoolean();
    virtual std::string Describe(THRSTR* run);
    virtual uint32_t GetFlags();
    virtual std::string GetName();
    virtual std::vector<std::string> GetPropertyNameList(int32_t listKind);
    // Tells a collection what the object keeps alive: `Mark` for each of its values, and for each
    // object that it refers to by other means.
    virtual void MarkChildren();
    // Releases what the object holds; a script's Delete and the sweep both come here.
    virtual int32_t FreeContents();

    bool ExposesDataPointer() { return GetFlags() & 1; }
    bool IsLive() const { return marker == ObjectLiveMarker; }
    void Mark();
    LinkRecord* HoldLink() { return links_.HoldLink(this); }
    // How many values and other links refer to the object.
    int32_t References() const { return static_cast<int32_t>(links_.CountHolders()); }
    // From now on every value that refers to the object reads Null; the next collection frees it.
    void MarkDeleted();

    Result GetObjectName(THRSTR*) { return Value(name); }

    // For the rows of its members.
    template <auto Function>
    static constexpr auto Get = &ObjectFunction<Function>::Run;
    template <auto Function>
    static constexpr auto Set = &ObjectFunction<Function>::Run;
    template <auto Function>
    static constexpr auto Call = &ObjectFunction<Function>::Run;

    std::string name;
    int32_t kind = ObjectKind::Base;
    int32_t marker = ObjectLiveMarker;
    uint32_t pinned = 0;
    uint32_t mark = 0;     // of the collection that reached the object last
    uint32_t deleted = 0;  // the next collection frees it without calling Delete
    uint32_t runningCalls = 0;
    int32_t outsideReferences = 0;  // the collector's: those that come from outside all objects
    // Set by a class whose objects live through counted references alone: with none left, the next
    // collection frees the object at once. Others wait for a collection that looks at everything,
    // since something may keep them by marking them.
    bool freedWithoutReferences = false;
    // Set by a class whose objects belong to somebody else, who alone frees them by deleting them.
    // They keep others as long as something refers to them.
    bool ownedElsewhere = false;
    // Set by a class whose objects can be deleted during their own calls: a form that waits for its
    // user has to know.
    bool deletedDuringCalls = false;
    bool shownOutside = false;  // by `ShowOutside`

  private:
    friend class ObjectCall;
    friend int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object);
    bool deletePending_ = false;
    LinkTarget<ZymObjectInterface> links_;
};

// Extension libraries keep the addresses of objects, and may come with one that is gone: so each is
// shown first, and looked up when it comes back.
void ShowOutside(ZymObjectInterface* object);
ZymObjectInterface* FindShownOutside(ZymObjectInterface* address);

// Keeps an object alive while one of its operations runs:
//     if (ObjectCall call{object}) status = call->Delete(run, 0);
class ObjectCall {
  public:
    explicit ObjectCall(ZymObjectInterface* object);
    ObjectCall(const ObjectCall&) = delete;
    ObjectCall& operator=(const ObjectCall&) = delete;
    ~ObjectCall();
    explicit operator bool() const { return object_ != nullptr; }
    ZymObjectInterface* operator->() const { return object_; }
    ZymObjectInterface& operator*() const { return *object_; }

  private:
    ZymObjectInterface* object_;
    LinkRecord* link_;  // empty when the object's owner destroys it during the call
};

// A script's Delete: the object is emptied at once, values that refer to it read Null, and the next
// collection frees it. One that is pinned or refuses stays.
int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object);

// A method of the object as a value that can be called later. `data` goes before the arguments.
Value MakeMethodValue(ZymObjectInterface* object, std::string_view method, Value data = {});

// An object of a class that keeps it like a value does, and marks it in `MarkChildren`.
template <class Object = ZymObjectInterface>
class ObjectReference {
  public:
    ObjectReference() = default;
    explicit ObjectReference(Object* object) : value_(object) {}
    Object* Get() const { return static_cast<Object*>(value_.AsObject()); }
    Object* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    void Mark() const { value_.Mark(); }
    const Value& AsValue() const { return value_; }

  private:
    Value value_;
};

inline bool IsZymObjectOfKind(const Value& value, int32_t kind) {
    const ZymObjectInterface* object = value.AsObject();
    return object && object->kind == kind;
}
