// The base of every object that scripts can hold.
//
// Collectable objects stand in the list of live objects and are freed by the collector
// (core/collector.h) alone; the others belong to whoever made them. Values refer to an object
// through its link, so a deleted one reads Null.
//
// Call an object only through `ObjectCall`: it counts the calls that are running, and an object
// whose method, property or event is running is neither swept nor deleted under it. A Delete that
// comes meanwhile is carried out when the last call has returned.
#pragma once

#include "core/data_packet.h"
#include "core/link.h"
#include "core/lists.h"
#include "core/named_arguments.h"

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

class ZymObjectInterface : public EDoubleListObject {
  public:
    explicit ZymObjectInterface(const char* name, bool collectable = true);
    explicit ZymObjectInterface(bool collectable);
    ZymObjectInterface(const ZymObjectInterface&) = delete;
    ZymObjectInterface& operator=(const ZymObjectInterface&) = delete;
    ~ZymObjectInterface() override;

    virtual int32_t RunMethod(THRSTR* run, const char* method, NamedArgList* arguments,
                              DataPacket* result);
    virtual int32_t Delete(THRSTR* run, uint32_t reserved);
    virtual int32_t GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result);
    virtual int32_t GetValueByProperty(THRSTR* run, DataPacket* name, DataPacket* result);
    virtual int32_t SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value);
    virtual int32_t SetValueByProperty(THRSTR* run, DataPacket* name, DataPacket* value);
    virtual int32_t GetDefaultValue(THRSTR* run, DataPacket* result);
    virtual int32_t GetDataPointer(THRSTR* run, DataPacket* result);
    virtual int32_t SetDefaultValue(THRSTR* run, DataPacket* value, uint32_t reserved);
    virtual ZymObjectInterface* CopyObject(int32_t* error);
    virtual int32_t ClearObject();
    virtual int32_t ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result);
    virtual int32_t CompareObjects(ZymObjectInterface* other);
    virtual int32_t GetBoolean();
    virtual char* Describe(THRSTR* run);
    virtual uint32_t GetFlags();
    virtual char* GetNameCopy();
    virtual int32_t GetName(char* buffer, uint32_t size);
    // `callerFrees` tells whether the array and its names were made for this call.
    virtual const char* const* GetPropertyNameList(int32_t listKind, uint32_t* callerFrees);
    // Tells a collection what the object keeps alive: `MarkData` for each of its slots, `Mark` for
    // each object that it refers to by other means.
    virtual void MarkChildren();
    // Releases what the object holds; a script's Delete and the sweep both come here.
    virtual int32_t FreeContents();

    bool ExposesDataPointer() { return GetFlags() & 1; }
    bool IsLive() const { return marker == ObjectLiveMarker; }
    void Mark();
    LinkRecord* HoldLink() { return links_.HoldLink(this); }
    // From now on every value that refers to the object reads Null; the next collection frees it.
    void MarkDeleted();

    char* name = nullptr;
    int32_t kind = ObjectKind::Base;
    int32_t marker = ObjectLiveMarker;
    uint32_t pinned = 0;
    uint32_t mark = 0;     // of the collection that reached the object last
    uint32_t deleted = 0;  // the next collection frees it without calling Delete
    uint32_t runningCalls = 0;
    // How many values and `ObjectReference`s refer to the object.
    int32_t references = 0;
    int32_t outsideReferences = 0;  // the collector's: those that come from outside all objects
    // Set by a class whose objects live through counted references alone: with none left, the next
    // collection frees the object at once. Others wait for a collection that looks at everything,
    // since something may keep them by marking them.
    bool freedWithoutReferences = false;

  private:
    friend class ObjectCall;
    friend int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object);
    bool deletePending_ = false;
    LinkTarget<ZymObjectInterface> links_;
};

// Keeps an object alive while one of its operations runs:
//     if (ObjectCall call{object}) status = call->RunMethod(run, name, arguments, &result);
class ObjectCall {
  public:
    explicit ObjectCall(ZymObjectInterface* object);
    ObjectCall(const ObjectCall&) = delete;
    ObjectCall& operator=(const ObjectCall&) = delete;
    ~ObjectCall();
    explicit operator bool() const { return object_ != nullptr; }
    ZymObjectInterface* operator->() const { return object_; }

  private:
    ZymObjectInterface* object_;
    LinkRecord* link_;  // empty when the object's owner destroys it during the call
};

// A script's Delete: the object is emptied at once, values that refer to it read Null, and the next
// collection frees it. One that is pinned or refuses stays.
int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object);

// ---- Counted references ----

// The object of a link; null once it is gone or deleted.
inline ZymObjectInterface* LiveObject(const LinkRecord* link) {
    auto* object = LinkRecord::Follow<ZymObjectInterface>(link);
    return object && object->IsLive() ? object : nullptr;
}
// The link of an object, counted as one reference to it; null for no object, or without memory.
LinkRecord* HoldObject(ZymObjectInterface* object);
LinkRecord* HoldObjectLink(LinkRecord* link);
void DropObjectLink(LinkRecord* link);
void MarkObjectLink(const LinkRecord* link);

// For C++ code: keeps the object, like a value that refers to it. A member of an object's class has
// to be marked in `MarkChildren`.
class ObjectReference {
  public:
    ObjectReference() = default;
    explicit ObjectReference(ZymObjectInterface* object) : link_(HoldObject(object)) {}
    ObjectReference(const ObjectReference& other) : link_(HoldObjectLink(other.link_)) {}
    ObjectReference(ObjectReference&& other) noexcept
        : link_(std::exchange(other.link_, nullptr)) {}
    ObjectReference& operator=(ObjectReference other) noexcept {
        std::swap(link_, other.link_);
        return *this;
    }
    ~ObjectReference() { DropObjectLink(link_); }

    ZymObjectInterface* Get() const { return LiveObject(link_); }
    explicit operator bool() const { return Get() != nullptr; }
    // False when memory was short while the reference was made.
    bool Holds(const ZymObjectInterface* object) const { return link_ || !object; }
    void Mark() const { MarkObjectLink(link_); }

  private:
    LinkRecord* link_ = nullptr;
};

bool IsZymObjectOfKind(const DPKTSTR* cell, int32_t kind);
int32_t GetZymObjectKind(const DPKTSTR* cell);  // 2 when the cell holds no object
