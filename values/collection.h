// ECollection: an ordered collection whose members are script objects themselves. A member holds a
// value and a key, knows its neighbours and its collection, and stays whole while a script keeps
// it.
//
// A collection and its members hold each other. What leaves the collection is deleted like by a
// script: whoever still refers to that member reads Null.
#pragma once

#include <vector>

#include "values/object_manager.h"
#include "values/zym_object.h"

class CollectionZymObject;
class CollectionMemberZymObject;

class CollectionMemberLink : public EDoubleListObject {
  public:
    explicit CollectionMemberLink(CollectionMemberZymObject* member) : member(member) {}

    CollectionMemberZymObject* member;
    ObjectReference<> held;    // of the member, while it is in a collection
    ObjectReference<> parent;  // the collection
};

class CollectionLink : public EDoubleListHeader {
  public:
    CollectionMemberLink* First() const { return static_cast<CollectionMemberLink*>(head); }
    CollectionMemberLink* Last() const { return static_cast<CollectionMemberLink*>(tail); }
};

// Finds members by keys that are numbers or texts: the first that has a key, and how many do. A
// member with a key joins at the collection's end, so the next one with the same stands behind.
class MemberIndex {
  public:
    static bool Covers(const Value& key) {
        return key.Is(DataType::Integer) || key.Is(DataType::String);
    }
    CollectionMemberZymObject* Find(const Value& key) const {
        return entries_[PlaceOf(key, HashOf(key))].first;
    }
    void Add(CollectionMemberZymObject* member);
    // While the member is still in its list.
    void Remove(const CollectionMemberZymObject* member);

  private:
    struct Entry {
        CollectionMemberZymObject* first = nullptr;
        int32_t count = 0;
        uint32_t hash = 0;  // of the key
    };
    static uint32_t HashOf(const Value& key);
    // Of the key's entry, or where it would stand: each stands where its hash says, or at the next
    // place that was free.
    size_t PlaceOf(const Value& key, uint32_t hash) const;
    size_t LastPlace() const { return entries_.size() - 1; }
    void MakeRoom();
    void Free(size_t place);

    std::vector<Entry> entries_ = std::vector<Entry>(64);  // a power of two, half of them at most
    size_t used_ = 0;
};

class CollectionZymObject : public ZymObjectInterface {
  public:
    CollectionZymObject();
    ~CollectionZymObject() override { FreeContents(); }
    int32_t SetUp(THRSTR* run, Arguments arguments) { return PushBack(run, arguments).Status(); }

    const ObjectMembers& Members() const override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    ZymObjectInterface* FindMemberObject(const Value& index) override;
    Result ConvertToDataType(THRSTR* run, uint32_t target) override;
    void MarkChildren() override;
    int32_t FreeContents() override;

    // Both compare exactly: values of different types never match, nor texts of different case.
    CollectionMemberZymObject* FindMemberByKey(const Value& key);
    CollectionMemberZymObject* FindMemberByValue(const Value& value);
    // Before the anchor or behind it; without one at the beginning or the end.
    int32_t InsertMember(THRSTR* run, CollectionMemberZymObject* anchor, bool before, Value value,
                         Value key = Value::Empty());
    int32_t RemoveMember(CollectionMemberZymObject* member);

    CollectionLink members;

  private:
    Result GetCount(THRSTR* run);
    Result GetFirst(THRSTR* run);
    Result GetLast(THRSTR* run);
    // Assigning to the first or last member adds another one there.
    int32_t AddFirst(THRSTR* run, Value value);
    int32_t AddLast(THRSTR* run, Value value);
    Result PopBack(THRSTR* run, Arguments arguments);
    Result PopFront(THRSTR* run, Arguments arguments);
    Result PushBack(THRSTR* run, Arguments arguments);
    Result PushFront(THRSTR* run, Arguments arguments);
    Result FindMember(THRSTR* run, Arguments arguments);

    CollectionMemberZymObject* Find(Value CollectionMemberZymObject::*part, const Value& wanted);
    Result Pop(CollectionMemberLink* link);
    void RemoveAndRetire(CollectionMemberZymObject* member);

    std::unique_ptr<MemberIndex> index_;  // for collections in which a walk takes long
};

class CollectionMemberZymObject : public ZymObjectInterface {
  public:
    CollectionMemberZymObject();
    ~CollectionMemberZymObject() override { FreeContents(); }

    const ObjectMembers& Members() const override;
    // An index goes to the value.
    uint32_t GetFlags() override { return 1; }
    Value* FindPlace(const Value* key, bool isIndex) override;
    int32_t SetDefaultValue(THRSTR* run, Value value, uint32_t reserved) override;
    void MarkChildren() override;
    int32_t FreeContents() override;

    CollectionZymObject* Collection() const {
        return static_cast<CollectionZymObject*>(link.parent.Get());
    }

    CollectionMemberLink link{this};
    Value value;
    Value key = Value::Empty();

  private:
    Result GetValue(THRSTR* run);
    int32_t SetValue(THRSTR* run, Value value);
    Result GetTypeName(THRSTR* run);
    Result GetSize(THRSTR* run);
    Result GetNext(THRSTR* run);
    int32_t SetNext(THRSTR* run, Value value);
    Result GetPrevious(THRSTR* run);
    int32_t SetPrevious(THRSTR* run, Value value);
    Result GetIsMember(THRSTR* run);
    Result GetIndex(THRSTR* run);
    Result GetParent(THRSTR* run);
};

using CollectionObjectFactory = NewObjectFactory<CollectionZymObject>;
