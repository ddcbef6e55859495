// The library as the engine sees it: the functions that it looks up by name.
#include <cstdio>
#include <cstring>

#include "base/guarded.h"
#include "base/program_info.h"
#include "corvak/data/odbc_info.h"
#include "corvak/forms/form_window.h"
#include "corvak/iface/ext_types.h"
#include "corvak/iface/library.h"
#include "hostkit/shortage.h"

using namespace corvak;

namespace extension {

// Finds the object and holds it while the operation runs. Without an object nothing happens.
template <class Operation>
static int32_t WithObject(ZymObjectInterface* handle, Operation operation) {
    // A null handle gives status 0, and a handle that the engine can't resolve gives the engine's
    // error. The ObjectCall lasts until the operation has returned, so an operation may destroy
    // its own object.
    return GuardedStatus([&] {
        int32_t status = 0;
        ExtObject* object = ResolveObjectHandle(handle, &status);
        if (!object) return status;
        const ObjectCall call(*object);
        return operation(*object);
    });
}

template <class Operation>
static int32_t WithObject(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                          Operation operation) {
    // Opens the scope only once the object is found, and leaves the same run and script in the
    // object. FireEvent later takes them from there, when no call from the engine is being served.
    return WithObject(handle, [&](ExtObject& object) {
        const CallScope scope(run, script);
        object.SetContext(callContext);
        return operation(object);
    });
}

// An absent holder becomes a value without a cell, so the operations needn't test for one.
static Value ValueIn(const DataPacket* holder) {
    return Value(holder ? holder->packet : nullptr);
}

// ---- The library ----

int32_t EOBJgetComponentType() {
    return 2;
}

int32_t EOBJgetVersion(int32_t* major, int32_t* minor) {
    *major = 4;
    *minor = 0;
    return 3;
}

int32_t EOBJsetCallbackFunctions(const HostMemoryCallbacks* memory, const PacketCallbacks* packets,
                                 const SessionCallbacks* session, intptr_t, intptr_t) {
    // Only the three pointers are kept, so the tables themselves must outlive the library's use of
    // them. Until this has run, whatever goes through Ask gets zero or null.
    engine = {memory, packets, session};
    return 0;
}

// The status tells the statement that called what went wrong, a window has nobody else to tell.
static void PrintThrown(const Thrown& thrown) noexcept {
    if (thrown.status == Status::MemoryFailure) return;
    // The fixed part of the line has 30 characters, so 50 more than the text's own array leaves
    // room for the longest message. The buffer is on the stack and needs no memory from the heap.
    char line[sizeof thrown.text + 50];
    std::snprintf(line, sizeof line, "CorvakW_64--Internal Error (%s)\n", thrown.text);
    Ask(engine.session, &SessionCallbacks::SessionApiPrint, line);
}

// The mark is set last. Before it EOBJgetObjCount answers 0, and EOBJnew and EOBJgetDefaultObject
// find no type.
int32_t EOBJinit(ZymObjectWinDll* hostLibrary, NamedArgList*) {
    PrepareForShortage();
    programServices.tellThrown = PrintThrown;
    library.hostLibrary = hostLibrary;
    library.initialised = true;
    return 0;
}

// Windows close first, while their objects are still in the list. Forget then only unlinks what is
// left and deletes nothing.
int32_t EOBJterm() {
    FormWnd::CloseAll();
    liveObjects.Forget();
    EOdbcInfo::Drop();
    return 0;
}

int32_t EOBJgetObjCount() {
    return library.initialised ? static_cast<int32_t>(ExtTypeTable().size()) : 0;
}

int32_t EOBJgetObjName(int32_t index, char* name, int32_t size, int32_t* typeId) {
    // Counts from 1: index 1 is row 0 of the table. Before EOBJinit the count is 0, so no index
    // passes.
    if (index < 1 || index > EOBJgetObjCount()) return Status::InvalidParameter;
    const ExtType& type = ExtTypeTable()[index - 1];
    *typeId = type.id;
    // A buffer without room still gets the type's id. The test must come before the subtraction
    // below, where a size of 0 would wrap round to a huge number.
    if (size < 1) return 0;
    // One byte is kept for the ending zero: a name of six letters in a buffer of 5 gives four
    // letters and the zero.
    const size_t length = std::min(std::strlen(type.name), static_cast<size_t>(size) - 1);
    std::memcpy(name, type.name, length);
    name[length] = 0;
    return 0;
}

// ---- Making and destroying objects ----

int32_t EOBJnew(THRSTR* run, ZymScript* script, int32_t, const char* typeName, NamedArgList* values,
                DataPacket* result) {
    return GuardedStatus([&]() -> int32_t {
        const ExtType* type = library.initialised && typeName ? FindExtType(typeName) : nullptr;
        if (!type || !type->make) return Status::InvalidObject;
        // Opened before the object is made, because a new object begins with the run and script of
        // callContext.
        const CallScope scope(run, script);
        // Owned until the end, so a failed Create or an exception doesn't leave the object behind.
        OwnedObject<ExtObject> object(type->make(type->id));
        if (const int32_t status = object->Create(ArgumentsOf(values))) return status;
        Result(result).Set(object.get());
        // The object now belongs to the engine. The status can be other than 0 although the object
        // exists: AssignInitial keeps it for a text that didn't fit its property.
        return object.release()->UnreadValue();
    });
}

int32_t EOBJgetDefaultObject(THRSTR* run, ZymScript* script, int32_t, const char* typeName,
                             NamedArgList*, DataPacket* result) {
    return GuardedStatus([&]() -> int32_t {
        const ExtType* type = library.initialised && typeName ? FindExtType(typeName) : nullptr;
        // Just one type has a default object, and it is shared: each call answers the same one
        // instead of making another.
        if (!type || type->id != ExtTypeId::OdbcInfo) return Status::InvalidObject;
        EOdbcInfo& info = EOdbcInfo::Get();
        const CallScope scope(run, script);
        Result(result).Set(&info);
        return 0;
    });
}

int32_t EOBJdelete(intptr_t, ZymObjectInterface* handle, intptr_t) {
    return WithObject(handle, [](ExtObject& object) {
        // An object that refuses stays, and the engine still gets 0. Otherwise Destroy unregisters
        // it at once, but the deletion waits, since WithObject still holds the object here.
        if (object.CanDelete()) ExtObject::Destroy(&object);
        return 0;
    });
}

int32_t EOBJdeleteAll(THRSTR*, intptr_t) {
    return 0;
}

// Comes without a run, so the object's context stays as it was.
void EOBJmarkChildren(ZymObjectInterface* handle) {
    WithObject(handle, [](ExtObject& object) {
        object.MarkUserData();
        object.MarkChildren();
        return 0;
    });
}

// ---- Members ----

int32_t EOBJrun(THRSTR* run, ZymScript* script, ZymObjectInterface* handle, const char* method,
                NamedArgList* arguments, DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        // Cleared before each method, so that ErrorCode and ErrorMsg tell of the latest call only.
        // Reading or setting a property leaves them alone.
        object.ClearError();
        Result result(holder);
        return object.Run(method ? method : "", ArgumentsOf(arguments), result);
    });
}

int32_t EOBJgetValueByIndex(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                            DataPacket* index, DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        return object.GetByIndex(ValueIn(index), result);
    });
}

int32_t EOBJsetValueByIndex(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                            DataPacket* index, DataPacket* value) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        return object.SetByIndex(ValueIn(index), ValueIn(value));
    });
}

// The text of a name value; null when the value is none.
static const char* NameIn(const DataPacket* holder) {
    if (!ValueIn(holder).Is(ZymTypeVarName)) return nullptr;
    const char* name = holder->packet->value.text;
    // A name without text becomes an empty one, so that null keeps its single meaning: the value
    // is no name.
    return name ? name : "";
}

int32_t EOBJgetValueByProperty(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                               DataPacket* name, DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        // No name at all asks for the object's own value. A value of another type than a name
        // leaves the result untouched and gives 0.
        if (!ValueIn(name).Cell()) return object.GetDefaultValue(result);
        const char* text = NameIn(name);
        if (!text) return 0;
        const int32_t status = object.GetBaseProperty(text, result);
        // InvalidProperty means that the common table doesn't have the name, and only then is the
        // type asked. A common name such as UserData therefore wins over a type's own.
        return status == Status::InvalidProperty ? object.GetProperty(text, result) : status;
    });
}

int32_t EOBJsetValueByProperty(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                               DataPacket* name, DataPacket* value) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        const char* text = NameIn(name);
        // What is no name sets nothing and gives 0, also when the name is absent; the default
        // value has its own function.
        return text ? object.Assign(text, ValueIn(value)) : 0;
    });
}

const char* const* EOBJgetPropertyNameList(THRSTR* run, ZymScript* script,
                                           ZymObjectInterface* handle, int32_t kind) {
    // The list leaves through this variable because WithObject can only answer a status. It stays
    // null when no object is found.
    const char* const* names = nullptr;
    WithObject(run, script, handle, [&](ExtObject& object) {
        names = object.PropertyNameList(kind);
        return 0;
    });
    return names;
}

// ---- The object as a value ----

int32_t EOBJgetDefaultValue(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                            DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        return object.GetDefaultValue(result);
    });
}

int32_t EOBJsetDefaultValue(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                            DataPacket* value) {
    return WithObject(run, script, handle,
                      [&](ExtObject& object) { return object.SetDefaultValue(ValueIn(value)); });
}

int32_t EOBJgetDataPointer(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                           DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        return object.GetDataPointer(result);
    });
}

int32_t EOBJconvertToDataType(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                              int32_t type, DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        return object.ToText(type, result);
    });
}

int32_t EOBJcompareObjects(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                           ZymObjectInterface* otherHandle) {
    // An object compared with itself, or with something that isn't this library's, is left to the
    // engine's own comparison.
    const ExtObject* other = handle == otherHandle ? nullptr : ResolveObjectHandle(otherHandle);
    if (!other) return EOBJ_USE_DEFAULT;
    return WithObject(run, script, handle,
                      [&](ExtObject& object) { return object.CompareTo(*other); });
}

int32_t EOBJcopyObject(THRSTR* run, ZymScript* script, ZymObjectInterface* handle,
                       DataPacket* holder) {
    return WithObject(run, script, handle, [&](ExtObject& object) {
        Result result(holder);
        return object.CopyFrom(result);
    });
}

int32_t EOBJclearObject(THRSTR* run, ZymScript* script, ZymObjectInterface* handle) {
    return WithObject(run, script, handle, [](ExtObject& object) { return object.Clear(); });
}

int32_t EOBJgetFlags(ZymObjectInterface* handle) {
    return WithObject(handle, [](ExtObject& object) { return object.GetFlags(); });
}

}  // namespace extension
