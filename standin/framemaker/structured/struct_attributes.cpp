// Attributes of conversion objects: in the records of the host for an import, in others for an
// export.
#include <new>

#include "base/strings.h"
#include "standin/framemaker/objects/value.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/struct_calls.h"

namespace framemaker {

namespace {

using namespace StructApiError;

std::vector<std::string> TextsOf(const HostStringList& list) {
    std::vector<std::string> texts;
    for (uint32_t i = 0; i < list.count; ++i) texts.push_back(Text(list.items[i]));
    return texts;
}

HostAttributeEx ToRecord(const ConversionAttribute& attribute) {
    return {StrDup(attribute.name),
            Value::Strings(attribute.values).Release().strings,
            {},
            static_cast<uint8_t>(attribute.flags),
            1,
            0};
}
ConversionAttribute FromRecord(const HostAttributeEx& record) {
    return {Text(record.name), TextsOf(record.values), record.flags};
}

// In the place of the one with its name, or after the others.
int32_t Put(ConversionObject& object, ConversionAttribute attribute) {
    if (attribute.name.empty()) return FailStruct(InvalidAttribute);
    ConversionAttribute* old = object.FindAttribute(attribute.name);
    if (old)
        *old = std::move(attribute);
    else
        object.attributes.push_back(std::move(attribute));
    return 0;
}

HostAttributeExList GetReadCVAttrList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->attributes.empty()) return {};
    const size_t count = object->attributes.size();
    auto* items = static_cast<HostAttributeEx*>(HostAllocateZeroed(count, sizeof(HostAttributeEx)));
    if (!items) throw std::bad_alloc();
    for (size_t i = 0; i < count; ++i) items[i] = ToRecord(object->attributes[i]);
    return {static_cast<uint32_t>(count), items};
}
int32_t SetReadCVAttrList(uint64_t handle, const HostAttributeExList* attributes) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->attributes.clear();
    int32_t error = 0;
    for (uint32_t i = 0; i < attributes->count; ++i)
        if (int32_t refused = Put(*object, FromRecord(attributes->items[i]))) error = refused;
    return error;
}
HostAttributeEx GetReadCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    const ConversionAttribute* attribute = object ? object->FindAttribute(Text(name)) : nullptr;
    if (attribute) return ToRecord(*attribute);
    if (object) FailStruct(InvalidAttribute);
    return {};
}
int32_t SetReadCVAttr(uint64_t handle, const HostAttributeEx* attribute) {
    ConversionObject* object = Conversion::Find(handle);
    return object ? Put(*object, FromRecord(*attribute)) : StructError();
}

// ---- Attributes of the export ----

HostStructAttribute ToExportRecord(const ConversionAttribute& attribute) {
    return {StrDup(attribute.name), new HostStructStrings{attribute.values}, attribute.flags};
}
ConversionAttribute FromExportRecord(const HostStructAttribute& record) {
    return {Text(record.name), record.values ? record.values->texts : std::vector<std::string>(),
            record.flags};
}

void FreeWriteCVAttr(HostStructAttribute* attribute) {
    HostFree(attribute->name);
    delete attribute->values;
    *attribute = {};
}
void FreeWriteCVAttrList(HostStructAttributeList* attributes) {
    for (uint32_t i = 0; i < attributes->count; ++i) FreeWriteCVAttr(&attributes->items[i]);
    HostFree(attributes->items);
    *attributes = {};
}

HostStructAttributeList GetWriteCVAttrList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object ? MakeAttributeRecords(object->attributes) : HostStructAttributeList{};
}
int32_t SetWriteCVAttrList(uint64_t handle, const HostStructAttributeList* attributes) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->attributes.clear();
    int32_t error = 0;
    for (uint32_t i = 0; i < attributes->count; ++i)
        if (int32_t refused = Put(*object, FromExportRecord(attributes->items[i]))) error = refused;
    return error;
}
HostStructAttribute GetWriteCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    const ConversionAttribute* attribute = object ? object->FindAttribute(Text(name)) : nullptr;
    if (attribute) return ToExportRecord(*attribute);
    if (object) FailStruct(InvalidAttribute);
    return {};
}
int32_t SetWriteCVAttr(uint64_t handle, const HostStructAttribute* attribute) {
    ConversionObject* object = Conversion::Find(handle);
    return object ? Put(*object, FromExportRecord(*attribute)) : StructError();
}
int32_t AddCVAttr(uint64_t handle, const char* name, const HostStringList* values, uint32_t flags) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    return Put(*object,
               {Text(name), values ? TextsOf(*values) : std::vector<std::string>(), flags});
}
int32_t DeleteCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    const bool isGone = std::erase_if(object->attributes, [&](const ConversionAttribute& one) {
                            return one.name == Text(name);
                        }) != 0;
    return isGone ? 0 : FailStruct(InvalidAttribute);
}

}  // namespace

HostStructAttributeList MakeAttributeRecords(const std::vector<ConversionAttribute>& attributes) {
    if (attributes.empty()) return {};
    auto* items = static_cast<HostStructAttribute*>(
        HostAllocateZeroed(attributes.size(), sizeof(HostStructAttribute)));
    if (!items) throw std::bad_alloc();
    for (size_t i = 0; i < attributes.size(); ++i) items[i] = ToExportRecord(attributes[i]);
    return {static_cast<uint32_t>(attributes.size()), items};
}
void FreeAttributeRecords(HostStructAttributeList& attributes) {
    FreeWriteCVAttrList(&attributes);
}

void ServeConversionAttributes(StructCalls& calls) {
    calls.GetReadCVAttrList = GetReadCVAttrList;
    calls.SetReadCVAttrList = SetReadCVAttrList;
    calls.GetReadCVAttr = GetReadCVAttr;
    calls.SetReadCVAttr = SetReadCVAttr;
    calls.AddCVAttr = AddCVAttr;
    calls.DeleteCVAttr = DeleteCVAttr;
    calls.GetWriteCVAttrList = GetWriteCVAttrList;
    calls.SetWriteCVAttrList = SetWriteCVAttrList;
    calls.GetWriteCVAttr = GetWriteCVAttr;
    calls.SetWriteCVAttr = SetWriteCVAttr;
    calls.FreeWriteCVAttr = FreeWriteCVAttr;
    calls.FreeWriteCVAttrList = FreeWriteCVAttrList;
}

}  // namespace framemaker
