/*
 * Gives every object its life, its place in the engine and its common properties. The constructor
 * registers the object and may list it; Destroy unregisters it at once but deletes it only when no
 * call is in progress. Handles from the engine are looked up in the registered set before they are
 * used as objects. A property is sought in the common table first, then in the table of the type.
 */
#include "corvak/iface/ext_object.h"

#include <unordered_set>
#include <utility>

#include "corvak/iface/ext_types.h"
#include "corvak/iface/library.h"
#include "corvak/iface/system_texts.h"

namespace corvak {

using extension::SessionCallbacks;

// ---- Life ----

// Another library's objects have handles, too, and would be taken for this one's. It stays: the
// last objects go when the process ends.
static auto& registered = *new std::unordered_set<const void*>;

ExtObject::ExtObject(int32_t typeId, bool listed) : typeId_(typeId) {
    Register();
    if (listed) liveObjects.Add(*this);
}

ExtObject::~ExtObject() {
    Unregister();
    liveObjects.Remove(*this);
}

void ExtObject::Register() {
    const ExtType* type = FindExtType(typeId_);
    // A type that isn't in the table gets no handle, and scripts can't reach the object.
    if (!type) return;
    int32_t error = 0;
    // Entered before the engine hears of the object, so a lookup during the registration already
    // finds it.
    registered.insert(this);
    handle_ = Ask(engine.session, &SessionCallbacks::SessionApiRegisterObject, library.hostLibrary,
                  static_cast<void*>(this), type->name, typeId_,
                  static_cast<int32_t>(type->collectable), &error);
}

// Runs twice for a destroyed object, from Destroy and from the destructor. The exchange empties
// the handle, so the engine hears of it once. The set forgets the object first, and lookups
// meanwhile answer null.
void ExtObject::Unregister() {
    registered.erase(this);
    if (ZymObjectInterface* handle = std::exchange(handle_, nullptr))
        Ask(engine.session, &SessionCallbacks::SessionApiUnregisterObject, handle);
}

void ExtObject::Destroy(ExtObject* object) {
    if (!object) return;
    object->destroyed_ = true;
    object->Unregister();
    // With calls in progress the object stays in memory, marked as destroyed, because they still
    // use it.
    if (!object->callsInProgress_) Delete(object);
}

void ExtObject::Delete(ExtObject* object) {
    // Whoever shares the place sees null from here on, before the destructor starts.
    if (object->place_) *object->place_ = nullptr;
    // A script that runs meanwhile, since a window loses the focus, may ask for the same.
    ++object->callsInProgress_;
    delete object;
}

ObjectPlace ExtObject::Place() {
    // Made at the first request; later ones share it, so a single write in Delete reaches them
    // all.
    if (!place_) place_ = std::make_shared<ExtObject*>(this);
    return place_;
}

ExtObject* ResolveObjectHandle(ZymObjectInterface* handle, int32_t* status) {
    int32_t error = 0;
    void* object =
        handle ? Ask(engine.session, &SessionCallbacks::SessionApiGetObjectHandle, handle, &error)
               : nullptr;
    if (status) *status = error;
    // The pointer is only compared until the set knows it, since it may belong to another library.
    // Null is never in the set.
    return registered.contains(object) ? static_cast<ExtObject*>(object) : nullptr;
}

// ---- The list of live objects ----

void ExtObjectList::Add(ExtObject& object) {
    object.next_ = first;
    object.link_ = &first;
    if (first) first->link_ = &object.next_;
    first = &object;
    ++count;
}

void ExtObjectList::Remove(ExtObject& object) {
    // Null for an object that was never listed or is already out, so the destructor can call this
    // for every object.
    if (!object.link_) return;
    *object.link_ = object.next_;
    if (object.next_) object.next_->link_ = object.link_;
    object.link_ = nullptr;
    --count;
}

void ExtObjectList::Forget() {
    while (first) Remove(*first);
}

// ---- The properties of every object ----

static const char* const baseNames[] = {"ObjectName", "ErrorCode",  "ErrorMsg",
                                        "UserData",   "UserString", "UserInteger",
                                        "TempString", "ObjectSize", nullptr};

// Lets a script assign ObjectSize without an error; with no setter the answer would be ReadOnly.
static int32_t IgnoreValue(ExtObject&, const Value&) {
    return 0;
}

// What doesn't convert is of the wrong type, whatever the engine says of it.
template <auto member>
static int32_t WritesOfType(ExtObject& object, const Value& value) {
    return Writes<member>(object, value) ? Status::InvalidDataType : 0;
}

// Rows without a setter, ObjectName and ErrorMsg, are read-only. UserData takes Writes and so
// passes on its status unchanged.
const Property ExtObject::baseProperties[] = {
    {"ObjectName", Reads<&ExtObject::TypeName>},
    {"ErrorCode", Reads<&ExtObject::errorCode_>, Writes<&ExtObject::SetErrorCode>},
    {"ErrorMsg", Reads<&ExtObject::ErrorText>},
    {"UserData", Reads<&ExtObject::userData_>, Writes<&ExtObject::userData_>},
    {"UserString", Reads<&ExtObject::userString_>, WritesOfType<&ExtObject::userString_>},
    {"UserInteger", Reads<&ExtObject::userInteger_>, WritesOfType<&ExtObject::userInteger_>},
    {"TempString", Reads<&ExtObject::tempString_>, WritesOfType<&ExtObject::tempString_>},
    {"ObjectSize", Reads<&ExtObject::ObjectSize>, IgnoreValue},
};
const Members ExtObject::baseMembers{baseProperties, {}, baseNames};

int32_t ExtObject::GetBaseProperty(std::string_view name, Result& result) {
    const Property* row = baseMembers.FindProperty(name);
    return row ? row->get(*this, result) : Status::InvalidProperty;
}

int32_t ExtObject::SetBaseProperty(std::string_view name, const Value& value) {
    const Property* row = baseMembers.FindProperty(name);
    if (!row) return Status::InvalidProperty;
    return row->set ? row->set(*this, value) : Status::ReadOnly;
}

int32_t ExtObject::Assign(std::string_view name, const Value& value) {
    const int32_t status = SetBaseProperty(name, value);
    // Only a name that the common table lacks goes on to the type; ReadOnly or a wrong type is
    // final.
    return status == Status::InvalidProperty ? SetProperty(name, value) : status;
}

void ExtObject::AssignInitial(extension::NamedArg& option) {
    const Value value(option.value);
    const int32_t status = Assign(option.name ? option.name : "", value);
    // A given text of the wrong type is remembered, and EOBJnew answers it after making the
    // object. Other failures go to Ignore. With several such texts the last one counts.
    if (status == Status::InvalidDataType && value.Is(extension::ZymTypeString) && value.IsGiven())
        unreadValue_ = status;
    else if (status)
        Ignore(option);
}

std::string ExtObject::TypeName() const {
    const ExtType* type = FindExtType(typeId_);
    return type ? type->name : "";
}

// Drops the message as well: after setting 5, ErrorCode is 5 and ErrorMsg reads "No Error".
int32_t ExtObject::SetErrorCode(int32_t code) {
    SetError(code, "");
    return 0;
}

std::string ExtObject::ErrorText() const {
    return errorMessage_.empty() ? "No Error" : errorMessage_;
}

void ExtObject::SetError(int32_t code, std::string text) {
    errorCode_ = code;
    errorMessage_ = std::move(text);
}

void ExtObject::SetSystemError(int32_t code) {
    SetError(code, GetSystemErrorText(code));
}

// ---- What a type may replace ----

int32_t ExtObject::Create(Arguments values) {
    for (extension::NamedArg& value : values) AssignInitial(value);
    return 0;
}

std::string ExtObject::Text() const {
    const std::string name = TypeName();
    return name.empty() ? "Unknown" : name;
}

int32_t ExtObject::ToText(int32_t type, Result& result) {
    return type == extension::ZymTypeString ? result.Set(Text()) : Status::InvalidDataType;
}

int32_t ExtObject::GetProperty(std::string_view name, Result& result) {
    const Members& members = GetMembers();
    // The type has no table of its own, and the common one was searched before.
    if (&members == &baseMembers) return Status::InvalidProperty;
    if (const Property* row = members.FindProperty(name)) return row->get(*this, result);
    // The name may be a method's; then the result is a reference to the method on this object, not
    // a value.
    return MakePropertyReference(name, result);
}

int32_t ExtObject::SetProperty(std::string_view name, const Value& value) {
    const Members& members = GetMembers();
    if (&members == &baseMembers) return Status::InvalidProperty;
    const Property* row = members.FindProperty(name);
    if (!row) return Status::UnknownProperty;
    return row->set ? row->set(*this, value) : Status::ReadOnly;
}

int32_t ExtObject::Run(std::string_view method, Arguments arguments, Result& result) {
    const Method* row = GetMembers().FindMethod(method);
    return row ? row->call(*this, *row, arguments, result) : Status::MissingSubroutine;
}

int32_t ExtObject::MakePropertyReference(std::string_view name, Result& result) {
    if (!GetMembers().FindMethod(name)) return Status::UnknownProperty;
    return result.SetMethod(*this, std::string(name));
}

// Kind 0 is the type's own list, and each step up goes to its base, ending at the common names.
// For a type without a base, 1 gives the common names and 2 gives null, as the walk stops there
// with a step left. A type that shows no list starts at the common names.
const char* const* ExtObject::PropertyNameList(int32_t kind) const {
    const Members* members = GetMembers().shown ? &GetMembers() : &baseMembers;
    for (; kind > 0 && members != &baseMembers; --kind)
        members = members->base ? members->base : &baseMembers;
    return kind == 0 ? members->shown : nullptr;
}

}  // namespace corvak
