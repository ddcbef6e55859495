/*
 * Keeps a script's routine in a handler and calls it with named variables. Each Add makes a host
 * text for the name and a cell for the value, which the array owns until it dies; FireEvent lends
 * them to the engine for one call.
 */
#include "corvak/iface/events.h"

namespace corvak {

using extension::PacketCallbacks;

int32_t EventHandler::SetData(const Value& value) {
    if (value.Is(extension::ZymTypeSubVar)) return EVarData::SetData(value);
    if (!value.Is(extension::ZymTypeString)) return Status::InvalidDataType;
    int32_t error = 0;
    DPKTSTR* routine = ConvertHostValue(extension::ZymTypeSubVar, value.Cell(), &error);
    // Decided by the type of the answer, not by the error, and before TakeData, so a failed
    // conversion leaves the former routine in place.
    if (!Value(routine).Is(extension::ZymTypeSubVar)) {
        ReleaseHostValue(routine);
        return Status::InvalidDataType;
    }
    TakeData(routine);
    return 0;
}

NamedVarArray::~NamedVarArray() {
    for (extension::NamedArg& item : items_) {
        Ask(engine.memory, &extension::HostMemoryCallbacks::HostMemFree,
            static_cast<void*>(item.name));
        if (item.value) ReleaseHostValue(item.value);
    }
}

DPKTSTR* NamedVarArray::Add(const char* name) {
    // The row is made first: if the vector can't grow, no host block exists yet that nobody would
    // free.
    items_.push_back({});
    items_.back() = {NewHostText(name), NewHostPacket()};
    return items_.back().value;
}

void NamedVarArray::Add(const char* name, int32_t number) {
    Ask(engine.packets, &PacketCallbacks::PacketApiSetInteger, Add(name), number);
}

void NamedVarArray::Add(const char* name, const std::string& text) {
    Ask(engine.packets, &PacketCallbacks::PacketApiSetString, Add(name), text.c_str());
}

void NamedVarArray::Add(const char* name, const ExtObject* object) {
    DPKTSTR* cell = Add(name);
    if (object && object->Handle())
        Ask(engine.packets, &PacketCallbacks::PacketApiSetZymObject, cell, object->Handle());
}

void NamedVarArray::AddHandle(const char* name, uint64_t handle) {
    Ask(engine.packets, &PacketCallbacks::PacketApiSetHandle, Add(name), handle);
}

int32_t FireEvent(ExtObject& object, const EVarData& handler, NamedVarArray& variables) {
    if (!handler.GetData()) return 0;
    EVarData held;  // the routine may give the object another handler
    held.SetData(Value(handler.GetData()));
    extension::DataPacket routine{held.GetData()};
    // Holds the object until the status is back, even if the routine deletes it.
    const ObjectCall call(object);
    const CallScope scope(object.Context().run, object.Context().script);
    // The list points into the vector's own storage, so nothing may be added to the variables
    // while the routine runs.
    extension::NamedArgList list{static_cast<int32_t>(variables.items_.size()),
                                 variables.items_.data()};
    return Ask(engine.session, &extension::SessionCallbacks::SessionApiCallSubReference,
               callContext.run, &routine, &list);
}

}  // namespace corvak
