// The containers that keep their values in a row: EArray, whose size only changes when a script
// sets it; EVector, which grows; EStackList, which gives back last what came first.
//
// Positions count from 1. An element is read as a reference to its place, so that assigning through
// it changes the element. Containers are shared when the value that holds them is copied.
#pragma once

#include "core/data_list.h"
#include "objects/model/object_manager.h"
#include "objects/model/object_members.h"

class ListObject : public ZymObjectInterface {
  public:
    ListObject(const char* typeName, int32_t objectKind);

    int32_t ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result) override;
    void MarkChildren() override { elements.MarkValues(); }
    int32_t FreeContents() override { return elements.FreeStorage(); }
    int32_t GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) override;
    int32_t SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) override;

    // For a container that grows: room for so many elements, without defaults.
    int32_t SetUpCount(THRSTR* run, int32_t capacity, int32_t growth);
    // Appends the value, growing by the increment when the container is full.
    int32_t AppendValue(THRSTR* run, DataPacket* value) {
        return elements.AppendGrowing(run, value, increment);
    }

    ZymVarDataList elements;
    int32_t increment = 0;

  protected:
    int32_t GetCount(THRSTR* run, DataPacket* result);
    int32_t GetSlotCount(THRSTR* run, DataPacket* result);
    int32_t SetSlotCount(THRSTR* run, DataPacket* value);
    int32_t GetIncrement(THRSTR* run, DataPacket* result);
    int32_t SetIncrement(THRSTR* run, DataPacket* value);

    int32_t FindPos(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t Sort(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t SortIndirect(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t AppendAll(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PopLast(THRSTR* run, NamedArgList* arguments, DataPacket* result);

    // Initial capacity and increment; 10 each unless they are given.
    int32_t SetUpGrowing(THRSTR* run, NamedArgList* list);
};

class ZymFixedArrayObject : public ObjectWithMembers<ZymFixedArrayObject, ListObject> {
  public:
    ZymFixedArrayObject() : ObjectWithMembers("EArray", ObjectKind::EArray) {}
    int32_t SetUp(THRSTR* run, NamedArgList* list);
    int32_t SetUpCount(THRSTR* run, int32_t count, int32_t increment);
    static constexpr const char* shownProperties[] = {"ObjectName", "Count", nullptr};
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

  private:
    int32_t SetSize(THRSTR* run, DataPacket* value);
};

class ZymVectorObject : public ObjectWithMembers<ZymVectorObject, ListObject> {
  public:
    ZymVectorObject() : ObjectWithMembers("EVector", ObjectKind::EVector) {}
    int32_t SetUp(THRSTR* run, NamedArgList* list) { return SetUpGrowing(run, list); }
    static constexpr const char* shownProperties[] = {"ObjectName", "Count", "SlotCount",
                                                      "SlotIncr", nullptr};
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

    // A position beyond the last one appends.
    int32_t InsertValueAt(THRSTR* run, int32_t position, DataPacket* value);

  private:
    int32_t Insert(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t Remove(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t ClearAll(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PopFront(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t PushFront(THRSTR* run, NamedArgList* arguments, DataPacket* result);
};

class ZymStackListObject : public ObjectWithMembers<ZymStackListObject, ListObject> {
  public:
    ZymStackListObject() : ObjectWithMembers("EStackList", ObjectKind::EStackList) {}
    int32_t SetUp(THRSTR* run, NamedArgList* list) { return SetUpGrowing(run, list); }
    static constexpr const char* shownProperties[] = {
        "ObjectName", "Count", "SlotCount", "SlotIncr", "Peek", "IsEmpty", nullptr};
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

    int32_t GetValueByIndex(THRSTR*, DataPacket*, DataPacket*) override { return Status::NoIndex; }
    int32_t SetValueByIndex(THRSTR*, DataPacket*, DataPacket*) override { return Status::NoIndex; }
    int32_t PushValue(THRSTR* run, DataPacket* value) { return AppendValue(run, value); }

  private:
    int32_t Peek(THRSTR* run, DataPacket* result);
    int32_t IsEmpty(THRSTR* run, DataPacket* result);
};

template <class Object>
class ListObjectFactory : public NewObjectFactory<Object> {
  public:
    using NewObjectFactory<Object>::NewObjectFactory;

    int32_t NewObjectWithCount(THRSTR* run, int32_t count, int32_t increment,
                               DataPacket* result) override {
        auto* object = MakeScriptObject<Object>();
        if (!object) return Status::InternalError;
        object->SetUpCount(run, count, increment);
        return result->SetObject(run, object);
    }
};
using FixedArrayObjectFactory = ListObjectFactory<ZymFixedArrayObject>;
using VectorObjectFactory = ListObjectFactory<ZymVectorObject>;
using StackListObjectFactory = ListObjectFactory<ZymStackListObject>;
