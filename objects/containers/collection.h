// ECollection: an ordered collection whose members are script objects themselves. A member holds a
// value and a key, knows its neighbours and its collection, and stays whole while a script keeps
// it.
//
// A collection and its members hold each other. What leaves the collection is deleted like by a
// script: whoever still refers to that member reads Null.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <variant>

#include "core/var_data.h"
#include "objects/model/object_manager.h"
#include "objects/model/object_members.h"

class CollectionZymObject;
class CollectionMemberZymObject;

class CollectionMemberLink : public EDoubleListObject {
  public:
    explicit CollectionMemberLink(CollectionMemberZymObject* member) : member(member) {}

    CollectionMemberZymObject* member;
    ObjectReference held;    // of the member, while it is in a collection
    ObjectReference parent;  // the collection
};

class CollectionLink : public EDoubleListHeader {
  public:
    CollectionMemberLink* First() const { return static_cast<CollectionMemberLink*>(head); }
    CollectionMemberLink* Last() const { return static_cast<CollectionMemberLink*>(tail); }
};

// Finds members by keys that are numbers or texts. Each key has the first member that was added
// with it, which is also the first in the collection: a member with a key joins at its end.
class MemberIndex {
  public:
    static bool Covers(const DPKTSTR* key) {
        return key && (key->typeCode == DataType::Integer || key->typeCode == DataType::String);
    }
    CollectionMemberZymObject* Find(const DPKTSTR* key) const;
    // Both answer false when the index is of no use any more: there was no memory, or another
    // member may have the key of the one that leaves.
    bool Add(CollectionMemberZymObject* member);
    bool Remove(const CollectionMemberZymObject* member);

  private:
    using Key = std::variant<int32_t, std::string_view>;  // the text is that of the member's key
    static Key KeyOf(const DPKTSTR* key);

    std::unordered_map<Key, CollectionMemberZymObject*> members_;
    bool hasDuplicates_ = false;
};

class CollectionZymObject : public ObjectWithMembers<CollectionZymObject> {
  public:
    CollectionZymObject();
    ~CollectionZymObject() override { FreeContents(); }
    int32_t SetUp(THRSTR* run, NamedArgList* list) { return PushBack(run, list, nullptr); }

    int32_t GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) override;
    int32_t SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) override;
    int32_t ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result) override;
    static constexpr const char* shownProperties[] = {"FirstMember", "LastMember", "ObjectName",
                                                      "Count", nullptr};
    void MarkChildren() override;
    int32_t FreeContents() override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

    // Both compare exactly: values of different types never match, nor texts of different case.
    CollectionMemberZymObject* FindMemberByKey(THRSTR* run, DataPacket* key);
    CollectionMemberZymObject* FindMemberByValue(THRSTR* run, DataPacket* value);
    int32_t AddMemberAtTail(THRSTR* run, DataPacket* value, DataPacket* key);
    int32_t PushBackValue(THRSTR* run, DataPacket* value);
    int32_t PushFrontValue(THRSTR* run, DataPacket* value);
    int32_t InsertAfterMember(THRSTR* run, CollectionMemberZymObject* anchor, DataPacket* value) {
        return InsertMember(run, anchor, false, value);
    }
    int32_t InsertBeforeMember(THRSTR* run, CollectionMemberZymObject* anchor, DataPacket* value) {
        return InsertMember(run, anchor, true, value);
    }
    int32_t RemoveMember(CollectionMemberZymObject* member);

    CollectionLink members;

  private:
    int32_t GetCount(THRSTR* run, DataPacket* result);
    int32_t GetFirst(THRSTR* run, DataPacket* result);
    int32_t GetLast(THRSTR* run, DataPacket* result);
    int32_t PopBack(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PopFront(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PushBack(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PushFront(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t FindMember(THRSTR* run, NamedArgList* arguments, DataPacket* result);

    CollectionMemberZymObject* Find(EVarData CollectionMemberZymObject::*slot, DataPacket* wanted);
    bool HasIndex();
    int32_t InsertMember(THRSTR* run, CollectionMemberZymObject* anchor, bool before,
                         DataPacket* value);
    // Storing the value can run scripts, so the place is looked for afterwards.
    static ObjectReference MakeMember(THRSTR* run, DataPacket* value, int32_t* status);
    void LinkIn(const ObjectReference& member, CollectionMemberLink* after);
    int32_t Pop(THRSTR* run, CollectionMemberLink* link, DataPacket* result);
    void RemoveAndRetire(CollectionMemberZymObject* member);

    std::unique_ptr<MemberIndex> index_;  // for collections in which a walk takes long
};

class CollectionMemberZymObject : public ObjectWithMembers<CollectionMemberZymObject> {
  public:
    CollectionMemberZymObject();
    ~CollectionMemberZymObject() override { FreeContents(); }

    int32_t GetDataPointer(THRSTR* run, DataPacket* result) override;
    int32_t SetDefaultValue(THRSTR* run, DataPacket* value, uint32_t reserved) override;
    uint32_t GetFlags() override { return 1; }  // an index goes to the value
    static constexpr const char* shownProperties[] = {"Value",      "NextMember", "PrevMember",
                                                      "IsMember",   "Parent",     "Index",
                                                      "ObjectName", "Count",      nullptr};
    void MarkChildren() override;
    int32_t FreeContents() override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods() { return {}; }

    CollectionZymObject* Collection() const {
        return static_cast<CollectionZymObject*>(link.parent.Get());
    }
    // A script object gives its default value, if it has one.
    int32_t StoreValue(THRSTR* run, DataPacket* value);

    CollectionMemberLink link{this};
    EVarData value;
    EVarData key;

  private:
    int32_t GetValue(THRSTR* run, DataPacket* result);
    int32_t SetValue(THRSTR* run, DataPacket* value);
    int32_t GetTypeName(THRSTR* run, DataPacket* result);
    int32_t GetSize(THRSTR* run, DataPacket* result);
    int32_t GetNext(THRSTR* run, DataPacket* result);
    int32_t SetNext(THRSTR* run, DataPacket* value);
    int32_t GetPrevious(THRSTR* run, DataPacket* result);
    int32_t SetPrevious(THRSTR* run, DataPacket* value);
    int32_t GetIsMember(THRSTR* run, DataPacket* result);
    int32_t GetIndex(THRSTR* run, DataPacket* result);
    int32_t GetParent(THRSTR* run, DataPacket* result);
};

using CollectionObjectFactory = NewObjectFactory<CollectionZymObject>;
