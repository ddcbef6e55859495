#include "objects/extensions/library_object.h"

#include "objects/extensions/library_call.h"

WinDllZymObject::WinDllZymObject(const ZymObjectWinDll& library, void* object, const char* typeName,
                                 bool collectable)
    : ZymObjectInterface(typeName ? typeName : ""), exports_(library.Exports()), object_(object) {
    ownedElsewhere = !collectable;
    deletedDuringCalls = true;  // include/zym_extension.h tells the libraries
    ShowOutside(this);
}

void WinDllZymObject::Forget() {
    object_ = nullptr;
    MarkDeleted();
}

// ---- What the library does ----

Result WinDllZymObject::RunMethod(THRSTR* run, std::string_view method, Arguments arguments) {
    if (!exports_.EOBJrun) return Failure{Status::MissingObject};
    LibraryCall call(run);
    PassedArguments passed(arguments);
    Result result = call.Answer(exports_.EOBJrun(
        call.Run(), call.Script(), this, std::string(method).c_str(), passed, call.Result()));
    passed.MarkIgnored(arguments);
    return result;
}

// An object that the library keeps stays alive.
int32_t WinDllZymObject::Delete(THRSTR*, uint32_t) {
    if (!exports_.EOBJdelete) return Status::MissingObject;
    const CellScope cells;
    const int32_t status = exports_.EOBJdelete(0, this, 0);
    return status || !object_ ? status : Status::ReadOnly;
}

Result WinDllZymObject::GetValueByIndex(THRSTR* run, const Value& index) {
    if (!exports_.EOBJgetValueByIndex) return Failure{Status::MissingObject};
    LibraryCall call(run);
    PassedHolder passed(index);
    return call.Answer(
        exports_.EOBJgetValueByIndex(call.Run(), call.Script(), this, passed, call.Result()));
}

Result WinDllZymObject::GetValueByProperty(THRSTR* run, const Value& name) {
    if (!exports_.EOBJgetValueByProperty) return Failure{Status::MissingObject};
    LibraryCall call(run);
    PassedHolder passed(name);
    return call.Answer(
        exports_.EOBJgetValueByProperty(call.Run(), call.Script(), this, passed, call.Result()));
}

int32_t WinDllZymObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    if (!exports_.EOBJsetValueByIndex) return Status::MissingObject;
    const LibraryCall call(run);
    PassedHolder passedIndex(index), passedValue(value);
    return exports_.EOBJsetValueByIndex(call.Run(), call.Script(), this, passedIndex, passedValue);
}

int32_t WinDllZymObject::SetValueByProperty(THRSTR* run, const Value& name, Value value) {
    if (!exports_.EOBJsetValueByProperty) return Status::MissingObject;
    const LibraryCall call(run);
    PassedHolder passedName(name), passedValue(value);
    return exports_.EOBJsetValueByProperty(call.Run(), call.Script(), this, passedName,
                                           passedValue);
}

Result WinDllZymObject::GetDefaultValue(THRSTR* run) {
    if (!exports_.EOBJgetDefaultValue) return Failure{ObjectHasNone};
    LibraryCall call(run);
    return call.Answer(
        exports_.EOBJgetDefaultValue(call.Run(), call.Script(), this, call.Result()));
}

int32_t WinDllZymObject::SetDefaultValue(THRSTR* run, Value value, uint32_t) {
    if (!exports_.EOBJsetDefaultValue) return ObjectHasNone;
    const LibraryCall call(run);
    PassedHolder passed(value);
    return exports_.EOBJsetDefaultValue(call.Run(), call.Script(), this, passed);
}

Result WinDllZymObject::GetDataPointer(THRSTR* run) {
    if (!exports_.EOBJgetDataPointer) return Failure{ObjectHasNone};
    LibraryCall call(run);
    return call.Answer(exports_.EOBJgetDataPointer(call.Run(), call.Script(), this, call.Result()));
}

// The library keeps the value in a slot, which gets it back.
int32_t WinDllZymObject::SetDataPointer(THRSTR* run, Value value) {
    LibraryCall call(run);
    const int32_t status =
        exports_.EOBJgetDataPointer(call.Run(), call.Script(), this, call.Result());
    return status ? status : call.SetSlot(std::move(value));
}

Result WinDllZymObject::ConvertToDataType(THRSTR* run, uint32_t target) {
    int32_t status = EOBJ_USE_DEFAULT;
    if (exports_.EOBJconvertToDataType) {
        LibraryCall call(run);
        status = exports_.EOBJconvertToDataType(call.Run(), call.Script(), this,
                                                static_cast<int32_t>(target), call.Result());
        if (status != EOBJ_USE_DEFAULT) return call.Answer(status);
    }
    return ZymObjectInterface::ConvertToDataType(run, target);
}

int32_t WinDllZymObject::CompareObjects(ZymObjectInterface* other) {
    int32_t order = EOBJ_USE_DEFAULT;
    // A library would take another one's object for its own.
    const auto* libraryObject = dynamic_cast<WinDllZymObject*>(other);
    const bool isForeign = libraryObject && &libraryObject->exports_ != &exports_;
    if (exports_.EOBJcompareObjects && !isForeign) {
        const LibraryCall call(nullptr);
        if (!call.Run()) return Status::InternalError;
        ShowOutside(other);
        order = exports_.EOBJcompareObjects(call.Run(), call.Script(), this, other);
    }
    return order == EOBJ_USE_DEFAULT ? ZymObjectInterface::CompareObjects(other) : order;
}

int32_t WinDllZymObject::GetBoolean() {
    int32_t answer = EOBJ_USE_DEFAULT;
    if (exports_.EOBJgetBoolean) {
        const LibraryCall call(nullptr);
        if (!call.Run()) return Status::InternalError;
        answer = exports_.EOBJgetBoolean(call.Run(), call.Script(), this);
    }
    return answer == EOBJ_USE_DEFAULT ? ZymObjectInterface::GetBoolean() : answer;
}

uint32_t WinDllZymObject::GetFlags() {
    return exports_.EOBJgetFlags ? static_cast<uint32_t>(exports_.EOBJgetFlags(this)) : 0;
}

std::vector<std::string> WinDllZymObject::GetPropertyNameList(int32_t listKind) {
    if (!exports_.EOBJgetPropertyNameList) return {};
    const LibraryCall call(nullptr);
    const char* const* names =
        call.Run() ? exports_.EOBJgetPropertyNameList(call.Run(), call.Script(), this, listKind)
                   : nullptr;
    std::vector<std::string> list;
    for (; names && *names; ++names) list.emplace_back(*names);
    return list;
}

void WinDllZymObject::MarkChildren() {
    if (exports_.EOBJmarkChildren) exports_.EOBJmarkChildren(this);
}

// ---- What the library asks for ----

ZymObjectInterface* NewWinDllZymObject(ZymObjectWinDll* library, void* object, const char* typeName,
                                       int32_t, int32_t collectable, int32_t* error) {
    if (error) *error = 0;
    return library ? new WinDllZymObject(*library, object, typeName, collectable != 0) : nullptr;
}

void* GetWinDllObjectHandle(ZymObjectInterface* object, int32_t* error) {
    if (error) *error = 0;
    const auto* known = dynamic_cast<WinDllZymObject*>(object);
    return known ? known->LibraryObject() : nullptr;
}

int32_t MarkWinDllObjectDeleted(ZymObjectInterface* object) {
    if (auto* known = dynamic_cast<WinDllZymObject*>(object)) known->Forget();
    return 0;
}
