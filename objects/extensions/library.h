// Libraries that bring object types: `CorvakW_64.dll` beside the engine.
//
// A library is loaded once, at the start, and stays. Its types then stand beside the built-in ones.
// An export that it lacks is never called; the operation answers what is said in
// library_object.cpp.
#pragma once

#include "include/zym_extension.h"
#include "values/object_manager.h"

// The exports that the engine calls.
#define LIBRARY_EXPORTS(ROW)      \
    ROW(EOBJgetComponentType)     \
    ROW(EOBJgetVersion)           \
    ROW(EOBJsetCallbackFunctions) \
    ROW(EOBJinit)                 \
    ROW(EOBJgetObjCount)          \
    ROW(EOBJgetObjName)           \
    ROW(EOBJnew)                  \
    ROW(EOBJgetDefaultObject)     \
    ROW(EOBJdelete)               \
    ROW(EOBJdeleteAll)            \
    ROW(EOBJrun)                  \
    ROW(EOBJgetValueByIndex)      \
    ROW(EOBJgetValueByProperty)   \
    ROW(EOBJsetValueByIndex)      \
    ROW(EOBJsetValueByProperty)   \
    ROW(EOBJgetFlags)             \
    ROW(EOBJsetDefaultValue)      \
    ROW(EOBJgetDefaultValue)      \
    ROW(EOBJgetDataPointer)       \
    ROW(EOBJconvertToDataType)    \
    ROW(EOBJcompareObjects)       \
    ROW(EOBJgetBoolean)           \
    ROW(EOBJgetPropertyNameList)  \
    ROW(EOBJmarkChildren)

struct LibraryExports {
#define MEMBER(name) decltype(&extension::name) name = nullptr;
    LIBRARY_EXPORTS(MEMBER)
#undef MEMBER
};

class ZymObjectWinDll : public ObjectLibrary {
  public:
    // 0, or -2405 when the file is there but can't be loaded.
    int32_t Load(const char* fileName, ZymObjectManager& manager);
    bool IsLoaded() const { return exports_.EOBJinit; }
    int32_t DeleteAll(THRSTR* run) const override;

    const LibraryExports& Exports() const { return exports_; }

    // What the library says of itself.
    int32_t componentType = 1;
    int32_t versionMajor = 1;
    int32_t versionMinor = 0;

  private:
    void Bind(void* module);
    int32_t Init(ZymObjectManager& manager);

    LibraryExports exports_;
};
