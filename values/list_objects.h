// The containers that keep their values in a row: EArray, whose size only changes when a script
// sets it; EVector, which grows; EStackList, which gives back last what came first.
//
// Positions count from 1. Containers are shared when the value that holds them is copied.
#pragma once

#include "values/data_list.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

class ListObject : public ZymObjectInterface {
  public:
    ListObject(const char* typeName, int32_t objectKind);

    Result ConvertToDataType(THRSTR* run, uint32_t target) override;
    void MarkChildren() override { elements.MarkValues(); }
    int32_t FreeContents() override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    Value* FindPlace(const Value* key, bool isIndex) override;

    // For a container that grows: room for so many elements, without defaults.
    int32_t SetUpCount(int32_t capacity, int32_t growth);

    ZymVarDataList elements;
    int32_t increment = 0;

  protected:
    Result GetCount(THRSTR* run);
    Result GetSlotCount(THRSTR* run);
    int32_t SetSlotCount(THRSTR* run, Value value);
    Result GetIncrement(THRSTR* run);
    int32_t SetIncrement(THRSTR* run, Value value);

    Result FindPos(THRSTR* run, Arguments arguments);
    Result Sort(THRSTR* run, Arguments arguments);
    Result SortIndirect(THRSTR* run, Arguments arguments);
    Result AppendAll(THRSTR* run, Arguments arguments);
    Result PopLast(THRSTR* run, Arguments arguments);

    // Initial capacity and increment; 10 each unless they are given.
    int32_t SetUpGrowing(THRSTR* run, Arguments arguments);
};

class ZymFixedArrayObject : public ListObject {
  public:
    ZymFixedArrayObject() : ListObject("EArray", ObjectKind::EArray) {}
    int32_t SetUp(THRSTR* run, Arguments arguments);
    int32_t SetUpCount(int32_t count, int32_t growth);
    const ObjectMembers& Members() const override;

  private:
    int32_t SetSize(THRSTR* run, Value value);
};

class ZymVectorObject : public ListObject {
  public:
    ZymVectorObject() : ListObject("EVector", ObjectKind::EVector) {}
    int32_t SetUp(THRSTR* run, Arguments arguments) { return SetUpGrowing(run, arguments); }
    const ObjectMembers& Members() const override;

  private:
    Result Insert(THRSTR* run, Arguments arguments);
    Result Remove(THRSTR* run, Arguments arguments);
    Result ClearAll(THRSTR* run, Arguments arguments);
    Result PopFront(THRSTR* run, Arguments arguments);
    Result PushFront(THRSTR* run, Arguments arguments);
};

class ZymStackListObject : public ListObject {
  public:
    ZymStackListObject() : ListObject("EStackList", ObjectKind::EStackList) {}
    int32_t SetUp(THRSTR* run, Arguments arguments) { return SetUpGrowing(run, arguments); }
    const ObjectMembers& Members() const override;

    Result GetValueByIndex(THRSTR*, const Value&) override { return Failure{Status::NoIndex}; }
    int32_t SetValueByIndex(THRSTR*, const Value&, Value) override { return Status::NoIndex; }
    Value* FindPlace(const Value* key, bool isIndex) override;

  private:
    Result Peek(THRSTR* run);
    int32_t SetPeek(THRSTR* run, Value value);
    Result IsEmpty(THRSTR* run);
};

template <class Object>
class ListObjectFactory : public NewObjectFactory<Object> {
  public:
    using NewObjectFactory<Object>::NewObjectFactory;

    Result NewObjectWithCount(THRSTR*, int32_t count, int32_t increment) override {
        const ObjectReference<Object> object(new Object);
        object->SetUpCount(count, increment);
        return object.AsValue();
    }
};
using FixedArrayObjectFactory = ListObjectFactory<ZymFixedArrayObject>;
using VectorObjectFactory = ListObjectFactory<ZymVectorObject>;
using StackListObjectFactory = ListObjectFactory<ZymStackListObject>;
