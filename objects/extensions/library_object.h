// An object of an extension library, as scripts hold it. Every operation is a call into the
// library.
//
// The library knows the object by the address of this one. It registers each object that it makes,
// and says when it destroys one: from then on every value that refers to it reads Null.
#pragma once

#include "objects/extensions/library.h"
#include "values/zym_object.h"

class WinDllZymObject : public ZymObjectInterface {
  public:
    WinDllZymObject(const ZymObjectWinDll& library, void* object, const char* typeName,
                    bool collectable);

    Result RunMethod(THRSTR* run, std::string_view method, Arguments arguments) override;
    int32_t Delete(THRSTR* run, uint32_t reserved) override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    Result GetDefaultValue(THRSTR* run) override;
    int32_t SetDefaultValue(THRSTR* run, Value value, uint32_t reserved) override;
    Result GetDataPointer(THRSTR* run) override;
    int32_t SetDataPointer(THRSTR* run, Value value) override;
    Result ConvertToDataType(THRSTR* run, uint32_t target) override;
    int32_t CompareObjects(ZymObjectInterface* other) override;
    int32_t GetBoolean() override;
    uint32_t GetFlags() override;
    std::vector<std::string> GetPropertyNameList(int32_t listKind) override;
    void MarkChildren() override;

    void* LibraryObject() const { return object_; }
    // The library destroys its object.
    void Forget();

  private:
    const LibraryExports& exports_;
    void* object_;  // the library's; null once it is gone
};

// ---- For libraries ----

ZymObjectInterface* NewWinDllZymObject(ZymObjectWinDll* library, void* object, const char* typeName,
                                       int32_t typeId, int32_t collectable, int32_t* error);
// Both ignore what is no object of a library.
void* GetWinDllObjectHandle(ZymObjectInterface* object, int32_t* error);
int32_t MarkWinDllObjectDeleted(ZymObjectInterface* object);
