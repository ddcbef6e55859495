#include "corvak/iface/values.h"

#include <utility>

#include "base/status.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

using extension::PacketCallbacks;

// ---- Value ----

template <class Target, class Reader>
int32_t Value::Read(uint32_t type, Target& target, Reader reader) const {
    if (!cell_) return Status::InvalidDataType;
    if (Is(type)) {
        target = reader(*cell_);
        return 0;
    }
    int32_t error = 0;
    DPKTSTR* converted = ConvertHostValue(type, cell_, &error);
    if (!converted) return error ? error : Status::InvalidDataType;
    target = reader(*converted);
    ReleaseHostValue(converted);
    return 0;
}

bool Value::IsGiven() const {
    if (!Is(extension::ZymTypeString)) return !IsNull();
    return cell_->value.text && *cell_->value.text;
}

int32_t Value::Get(int32_t& number) const {
    return Read(extension::ZymTypeInteger, number,
                [](const DPKTSTR& cell) { return cell.value.integer; });
}

int32_t Value::Get(bool& flag) const {
    return Read(extension::ZymTypeInteger, flag,
                [](const DPKTSTR& cell) { return cell.value.integer != 0; });
}

int32_t Value::Get(double& number) const {
    return Read(extension::ZymTypeReal, number,
                [](const DPKTSTR& cell) { return cell.value.real; });
}

int32_t Value::Get(std::string& text) const {
    return Read(extension::ZymTypeString, text,
                [](const DPKTSTR& cell) { return cell.value.text ? cell.value.text : ""; });
}

int32_t Value::Get(std::vector<std::string>& texts) const {
    return Read(extension::ZymTypeStrings, texts, [](const DPKTSTR& cell) {
        const HostStringList& list = cell.value.strings;
        std::vector<std::string> copy(list.count);
        for (uint32_t i = 0; i < list.count; ++i)
            if (list.items[i]) copy[i] = list.items[i];
        return copy;
    });
}

int32_t Value::Get(std::vector<int32_t>& numbers) const {
    return Read(extension::ZymTypeInts, numbers, [](const DPKTSTR& cell) {
        const HostIntList& list = cell.value.ints;
        return std::vector<int32_t>(list.items, list.items + list.count);
    });
}

int32_t Value::Get(uint64_t& handle) const {
    if (!Is(extension::ZymTypeHandle)) return Status::InvalidDataType;
    handle = cell_->value.handle;
    return 0;
}

int32_t Value::Get(Value& value) const {
    value = *this;
    return 0;
}

ExtObject* Value::Object() const {
    return Is(extension::ZymTypeZymObject) ? ResolveObjectHandle(cell_->value.object) : nullptr;
}

// ---- EVarData ----

EVarData::~EVarData() {
    TakeData(nullptr);
}

int32_t EVarData::SetData(const Value& value) {
    if (value.Cell() && value.Cell() == data) return 0;
    DPKTSTR* copy = value.Cell() ? CopyHostValue(value.Cell()) : nullptr;
    if (value.Cell() && !copy) return Status::MemoryFailure;
    TakeData(copy);
    return 0;
}

void EVarData::TakeData(DPKTSTR* cell) {
    DPKTSTR* former = DetachData();
    data = cell;
    if (cell) cell->binding = this;
    if (former) ReleaseHostValue(former);
}

template <class Entry, class... Arguments>
void EVarData::Store(Entry entry, Arguments... arguments) {
    if (!data) TakeData(NewHostPacket());
    if (data) Ask(engine.packets, entry, data, arguments...);
}

void EVarData::SetNull() {
    Store(&PacketCallbacks::PacketApiClear);
}

void EVarData::Set(int32_t number) {
    Store(&PacketCallbacks::PacketApiSetInteger, number);
}

void EVarData::Set(double number) {
    Store(&PacketCallbacks::PacketApiSetReal, number);
}

void EVarData::Set(const std::string& text) {
    Store(&PacketCallbacks::PacketApiSetString, text.c_str());
}

void EVarData::Set(const std::vector<uint32_t>& numbers) {
    const HostUIntList list{static_cast<uint32_t>(numbers.size()),
                            const_cast<uint32_t*>(numbers.data())};
    Store(&PacketCallbacks::PacketApiSetUInts, &list);
}

DPKTSTR* EVarData::GetData() const {
    if (data) Ask(engine.packets, &PacketCallbacks::PacketApiDropDeadObject, data);
    return data;
}

DPKTSTR* EVarData::DetachData() {
    if (data) data->binding = nullptr;
    return std::exchange(data, nullptr);
}

// ---- Result ----

template <class Entry, class... Arguments>
int32_t Result::Build(Entry entry, Arguments... arguments) {
    if (!holder_) return 0;
    int32_t error = 0;
    holder_->packet = Ask(engine.packets, entry, callContext.run, holder_->packet, arguments...,
                          &error, static_cast<int32_t>(extension::ZymReuseCell));
    return error;
}

int32_t Result::SetNull() {
    return Build(&PacketCallbacks::PacketApiResultNull);
}

int32_t Result::Set(int32_t number) {
    return Build(&PacketCallbacks::PacketApiResultInteger, number);
}

int32_t Result::Set(double number) {
    return Build(&PacketCallbacks::PacketApiResultReal, number);
}

int32_t Result::Set(const char* text) {
    return Build(&PacketCallbacks::PacketApiResultString, text);
}

int32_t Result::Set(const std::vector<std::string>& texts) {
    HostStringList list = NewHostStrings(texts);
    return Build(&PacketCallbacks::PacketApiResultAdoptStrings, &list);
}

int32_t Result::Set(const std::vector<int32_t>& numbers) {
    const HostIntList list{static_cast<uint32_t>(numbers.size()),
                           const_cast<int32_t*>(numbers.data())};
    return Build(&PacketCallbacks::PacketApiResultInts, &list);
}

int32_t Result::Set(const ExtObject* object) {
    if (!object || !object->Handle()) return SetNull();
    return Build(&PacketCallbacks::PacketApiResultZymObject, object->Handle());
}

int32_t Result::Set(const EVarData& slot) {
    DPKTSTR* cell = slot.GetData();
    if (!cell) return SetNull();
    Take(cell);
    return 0;
}

int32_t Result::SetHandle(uint64_t handle) {
    return Build(&PacketCallbacks::PacketApiResultHandle, handle);
}

int32_t Result::SetReference(EVarData& slot) {
    return Build(&PacketCallbacks::PacketApiResultVarDataReference,
                 static_cast<extension::EVarData*>(&slot));
}

int32_t Result::SetMethod(const ExtObject& object, const std::string& name) {
    return Build(&PacketCallbacks::PacketApiResultSubVar, object.Handle(), name.c_str());
}

}  // namespace corvak
